#pragma once

#include <QColor>
#include <QString>

// What people call a colour, for those who don't see it: "Turquoise".
QString nameOfColor(const QColor& color);

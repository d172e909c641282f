#pragma once

#include <QColor>
#include <QString>

// What people call a colour, for those who don't see it: "Light Turquoise".
QString nameOfColor(const QColor& color);

#pragma once

#include <QColor>
#include <QList>

// What the card of the sync's lights shines in: nine colours that lead softly through the given
// ones. `glow`, from 0 to 1, dims them as a dimmed light would look, down to black.
QList<QColor> syncCardColors(const QList<QColor>& colors, double glow);

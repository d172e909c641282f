#pragma once

#include <QColor>
#include <QEasingCurve>
#include <QList>

// A face in colours is darkened from above to below, the more the dimmer its lights: the
// brightness can be seen, and white letters can be read.
enum class ShadeVariant { Card, Header };

// How black the shade is at a height, 0 at the top to 1 at the bottom. All values 0 to 1.
double shadeOverlayAlpha(ShadeVariant variant, double level, double position);

// Whether letters have to be dark to be read on these colours under their shade.
bool prefersDarkForeground(const QList<QColor>& colors, bool lit, double level,
                           ShadeVariant variant = ShadeVariant::Card);
QColor foregroundColorOverColors(const QList<QColor>& colors, bool lit, double level,
                                 ShadeVariant variant = ShadeVariant::Card);

// The curve that CSS calls cubic-bezier(x1, y1, x2, y2).
QEasingCurve cubicBezier(double x1, double y1, double x2, double y2);

#pragma once

#include <QColor>
#include <QEasingCurve>
#include <QList>

// Light falls on a face from above, and reaches the less far down the dimmer it is: the brightness
// can be seen, and the colours stay what they are.
enum class ShadeVariant { Card, Header };

// How black the shade is at a height, 0 at the top to 1 at the bottom. All values 0 to 1.
double shadeOverlayAlpha(ShadeVariant variant, double level, double position);

// Whether dark letters leave these colours more as they are than white ones, at any brightness.
bool prefersDarkForeground(const QList<QColor>& colors, bool lit);
QColor foregroundColorOverColors(const QList<QColor>& colors, bool lit);

// The curve that CSS calls cubic-bezier(x1, y1, x2, y2).
QEasingCurve cubicBezier(double x1, double y1, double x2, double y2);

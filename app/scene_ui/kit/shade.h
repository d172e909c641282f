#pragma once

#include <QEasingCurve>

// How black the shade on a face is, at a height from 0 at its top to 1 at its foot. Light falls
// from above and reaches the less far down the dimmer it is: the brightness can be seen, and the
// colours stay what they are.
double shadeOverlayAlpha(double level, double position);

// The curve that CSS calls cubic-bezier(x1, y1, x2, y2).
QEasingCurve cubicBezier(double x1, double y1, double x2, double y2);

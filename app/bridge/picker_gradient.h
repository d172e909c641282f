#pragma once

#include <QColor>
#include <QList>

class HueCppPickerMapper;
class PickerPathBinding;

// `count` colours along a smooth path over the wheel through the given ones, of which 8 count.
// Empty when there is no path. Throws where the colour library has no answer.
QList<QColor> buildNativePickerGradient(HueCppPickerMapper& mapper, PickerPathBinding& paths,
                                        const QList<QColor>& colors, int count);

// Evenly spread over the given colours, blended channel by channel.
QList<QColor> resampleColors(const QList<QColor>& colors, int count);

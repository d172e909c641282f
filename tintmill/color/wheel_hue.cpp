/*
 * Translates between places on the rim of a colour wheel and hues by interpolating in tables of 19
 * points. Each of the two tables is kept twice, as written and inverted at compile time, so that
 * both directions run through the same points and undo each other up to rounding. The four
 * functions only choose the table; CircularLookup does the work and needs its inputs ascending.
 */
#include "color/wheel_hue.h"

#include <algorithm>
#include <array>

#include "color/lookup.h"

namespace hue_recovered {
namespace {

// Positions ascend while hues descend round the circle, passing from 0 to 0.938 between positions
// 0.82 and 0.87. The shorter way there is -0.062, so position 0.845 comes to -0.031, which is hue
// 0.969. No hue may occur twice or break the descent, or the inverse table would join the wrong
// neighbours.
constexpr std::array<CurvePoint, 19> kWheelHue{{{0.02, 0.796078431372549},
                                                {0.08, 0.756862745098039},
                                                {0.13, 0.728104575163399},
                                                {0.18, 0.607843137254902},
                                                {0.23, 0.567320261437908},
                                                {0.28, 0.541994750656168},
                                                {0.35, 0.457300275482094},
                                                {0.38, 0.399346405228758},
                                                {0.43, 0.291503267973856},
                                                {0.49, 0.209150326797386},
                                                {0.54, 0.159240924092409},
                                                {0.58, 0.152705061082024},
                                                {0.63, 0.137254901960784},
                                                {0.69, 0.098039215686275},
                                                {0.75, 0.047058823529412},
                                                {0.82, 0.0},
                                                {0.87, 0.937908496732026},
                                                {0.91, 0.895424836601307},
                                                {0.96, 0.874509803921569}}};

// A change here changes both display functions, since kHueDisplay is derived from it.
constexpr std::array<CurvePoint, 19> kDisplayHue{{{0.02, 0.796078431372549},
                                                  {0.08, 0.756862745098039},
                                                  {0.12, 0.716},
                                                  {0.195, 0.616},
                                                  {0.24, 0.567320261437909},
                                                  {0.28, 0.541994750656168},
                                                  {0.35, 0.457300275482094},
                                                  {0.38, 0.386},
                                                  {0.43, 0.291503267973856},
                                                  {0.49, 0.22},
                                                  {0.54, 0.159240924092409},
                                                  {0.58, 0.152705061082024},
                                                  {0.63, 0.137254901960784},
                                                  {0.69, 0.098039215686275},
                                                  {0.75, 0.05},
                                                  {0.82, 0.0},
                                                  {0.87, 0.926},
                                                  {0.91, 0.895424836601307},
                                                  {0.96, 0.874509803921569}}};

// The same, asked the other way round.
constexpr auto Inverse(std::array<CurvePoint, 19> table) {
  // After the swap the hues are the inputs, mostly in falling order, and the circular search would
  // stop at the wrong row. Sorted, kHueWheel begins with {0.0, 0.82} and ends with {0.938, 0.87}.
  // The table comes by value, so the source stays as it is.
  for (CurvePoint& row : table) std::swap(row.input, row.output);
  std::sort(table.begin(), table.end(),
            [](const CurvePoint& a, const CurvePoint& b) { return a.input < b.input; });
  return table;
}
constexpr auto kHueWheel = Inverse(kWheelHue);
constexpr auto kHueDisplay = Inverse(kDisplayHue);

}  // namespace

// Position 0.5 lies a fifth of the way from 0.49 to 0.54 and gives hue 0.199.
double WheelHueAt(double position) { return CircularLookup(kWheelHue, position); }

double WheelPositionOf(double hue) { return CircularLookup(kHueWheel, hue); }

double DisplayHueAt(double position) { return CircularLookup(kDisplayHue, position); }

// Hue 1/3 falls between the hues 0.2915 and 0.386, at positions 0.43 and 0.38, and gives 0.408.
double DisplayPositionOf(double hue) { return CircularLookup(kHueDisplay, hue); }

}  // namespace hue_recovered

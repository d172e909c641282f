/*
 * Spreads colours over lights and writes the outcome as a short text, so that a whole course of
 * events fits in one row of a table. Letters name the colours, words name the lights that come and
 * go, and a result such as bulb=M | RG has what the lights show before the bar and the colours
 * still to be given out behind it. planOf() makes the first plan, withLight() and withoutLight()
 * return the next, and textOf() writes down the last. The remaining tests look at whites and at
 * what counts as a different colour.
 */
#include "light_command_plan.h"

#include <gtest/gtest.h>

namespace {

constexpr auto yes = CapabilitySupport::Supported;
constexpr auto no = CapabilitySupport::Unsupported;

struct NamedColor {
  char letter;
  RgbColor color;
};
// d is a darker G with the same chromaticity. G has to stand before it, because nameOf() takes the
// first match.
constexpr NamedColor kColors[] = {
    {'R', {1, 0, 0}}, {'G', {0, 1, 0}}, {'M', {1, 0, 1}}, {'d', {0, 0.5, 0}}, {'Y', {1, 1, 0}}};

LightCommandPlan planOf(const char* letters) {
  QList<RgbColor> colors;
  for (const char* letter = letters; *letter; ++letter) {
    for (const NamedColor& known : kColors) {
      if (known.letter == *letter) colors << known.color;
    }
  }
  // This brightness comes back as dimmed=60% where a lamp cannot show the colours.
  return buildPlanFromColors(colors, 0.6);
}

// The beginning of the name decides what a light can do, and the whole name is its identity, so
// bulb1 and bulb2 are two lights of one kind.
LightCapabilities lightOf(const QString& name) {
  const LightIdentity identity = LightIdentity::forDevice(name);
  if (name.startsWith("strip")) {
    return {.identity = identity,
            .brightness = yes,
            .color = yes,
            .temperature = yes,
            .gradient = yes,
            .editableColorSlots = QSet<int>{0, 1, 2, 3, 4}};
  }
  if (name.startsWith("bulb")) {
    return {.identity = identity, .color = yes, .gradient = yes, .editableColorSlots = {{0}}};
  }
  if (name.startsWith("white")) {
    return {.identity = identity, .color = no, .temperature = yes, .gradient = no};
  }
  if (name.startsWith("dimmed")) {
    return {.identity = identity, .brightness = yes, .color = no, .gradient = no};
  }
  if (name.startsWith("unresolved")) return {.identity = identity, .gradient = yes};
  // What is left unset is unknown, which is not the same as no: such a light gets no target at
  // all.
  return {.identity = identity};
}

// Colours as letters: a shade counts as its colour, since the lights see no difference.
QString nameOf(const Chromaticity& color) {
  for (const NamedColor& known : kColors) {
    if (rgbToXy(known.color) == color.xy()) return QString(QLatin1Char(known.letter));
  }
  return "?";
}

QString textOf(const LightTarget& target) {
  // A white target is written once as its temperature. Otherwise each command adds one mark, so a
  // strip with five slots gives five letters.
  if (const auto* white = std::get_if<TemperatureColorTarget>(&target.colorTarget)) {
    return QString("%1K").arg(white->temperature.kelvin());
  }
  QString text;
  for (const LightCommand& command : target.commands()) {
    const auto* color = std::get_if<XyColorTarget>(&command.colorTarget());
    const auto& brightness = command.brightness();
    // The colour goes first, so the brightness of a coloured command does not appear in the text.
    text += color        ? nameOf(color->color)
            : brightness ? QString("%1%").arg(*brightness * 100)
                         : QString("on");
  }
  return text;
}

QString textOf(const LightCommandPlan& plan) {
  QStringList texts;
  for (const auto& planned : plan.targets()) {
    texts << planned.light.device().deviceId() + '=' + textOf(planned.target);
  }
  QString left;
  for (const LightCommand& command : plan.palette()) {
    for (const NamedColor& known : kColors) {
      // Compared at the command's own brightness, so that brightness plays no part. Unlike in
      // nameOf(), d and G stay apart here.
      if (command == LightCommand::fromRgb(known.color, *command.brightness())) {
        left += QLatin1Char(known.letter);
      }
    }
  }
  return texts.join(' ') + " | " + left;
}

TEST(LightCommandPlan, SpreadsColorsOverLights) {
  // RGM on a strip gives MRRGG: five slots for three colours, with M the one shown once. The bulb
  // therefore takes M, and nothing is left. When the strip leaves, R and G are shown nowhere and
  // go back behind the bar, while M stays with the bulb. The next bulb takes R from there, and G
  // remains.
  const struct {
    const char* what;
    const char* colors;
    const char* comingAndGoing;  // "-bulb": it leaves.
    const char* plan;
  } cases[] = {
      {"one after the other, then from the beginning", "RGM", "bulb1 bulb2 bulb3 bulb4",
       "bulb1=R bulb2=G bulb3=M bulb4=R | "},
      {"a strip shows them all before any twice, a bulb the rarest, a white lamp a white", "RGM",
       "strip bulb white", "strip=MRRGG bulb=M white=2700K | "},
      {"a strip hands back what nobody else shows", "RGM", "strip bulb white -strip",
       "bulb=M white=2700K | RG"},
      {"the next one takes that first", "RGM", "strip bulb -strip bulb2", "bulb=M bulb2=R | G"},
      {"what another one shows as well is not handed back", "R", "bulb1 bulb2 -bulb1",
       "bulb2=R | "},
      {"a dark colour never counts as used, since lights get it bright", "dR", "bulb1 bulb2",
       "bulb1=G bulb2=G | dR"},
      {"a white lamp comes near to a colour", "Y", "white", "white=3594K | Y"},
      {"without colours there is still light", "", "strip bulb white dimmed",
       "strip=2700K bulb=on white=2700K dimmed=80% | "},
      {"one that can only be dimmed", "RG", "dimmed", "dimmed=60% | RG"},
      {"nobody knows what they can do", "RG", "new unresolved", " | RG"},
      {"once is enough", "RG", "bulb bulb", "bulb=R | G"},
      {"it was never there", "RG", "-bulb", " | RG"},
  };
  for (const auto& c : cases) {
    LightCommandPlan plan = planOf(c.colors);
    for (const QString& light : QString(c.comingAndGoing).split(' ')) {
      // The 0.8 matters only when there are no colours: then a lamp that can just be dimmed gets
      // 80%, otherwise the 60% of planOf().
      plan = light.startsWith('-') ? plan.withoutLight(LightIdentity::forDevice(light.mid(1)))
                                   : plan.withLight(lightOf(light), {.brightness = 0.8});
    }
    EXPECT_EQ(textOf(plan), c.plan) << c.what;
  }
}

TEST(LightCommandPlan, KeepsToTheWhitesOfALamp) {
  LightCapabilities lamp = lightOf("white");
  // Both results lie at an end of this range: the 2700 K used without colours is raised to 3000,
  // and the 3594 K for yellow is lowered to 3500.
  lamp.temperatureRange.emplace(KelvinTemperature(3000), KelvinTemperature(3500));
  EXPECT_EQ(textOf(*resolveLightTarget(lamp, {}, {}).accepted), "3000K");
  EXPECT_EQ(textOf(*resolveLightTarget(lamp, {}, planOf("Y")).accepted), "3500K");
}

TEST(LightCommandPlan, FindsTheWhiteNextToAColor) {
  // The formula divides by 0.1858 - y, so the last colour would divide by zero and must give no
  // value. Magenta can be calculated but is too far from any white.
  const struct {
    const char* what;
    Chromaticity color;
    std::optional<int> kelvin;
  } cases[] = {{"a filament", {0.44757, 0.40745}, 2856},
               {"daylight", {0.3127, 0.329}, 6505},
               {"magenta", {0.3855, 0.1546}, std::nullopt},
               {"where the formula has a hole", {0.3, 0.1858}, std::nullopt}};
  for (const auto& c : cases) {
    const auto found = mcCamyKelvin(c.color);
    // Compares first whether there is a value at all, since the check below reads both.
    ASSERT_EQ(found.has_value(), c.kelvin.has_value()) << c.what << ": " << found.value_or(0);
    if (found) {
      EXPECT_NEAR(*found, *c.kelvin, 2) << c.what;
    }
  }
}

TEST(LightCommandPlan, MovesOnlyWhatLooksDifferentOnLights) {
  EXPECT_TRUE(planHasMultipleColours(planOf("RG")));
  EXPECT_FALSE(planHasMultipleColours(planOf("Gd"))) << "two shades of green";
  // The strip has taken both colours and the palette is empty, so the colours already on lights
  // have to count too.
  EXPECT_TRUE(planHasMultipleColours(planOf("RG").withLight(lightOf("strip"), {})))
      << "also when the lights have taken them all";
  // Components up to 255 are brought to the range from 0 to 1, so 128 and 128 / 255 mean the same.
  EXPECT_EQ(LightCommand::fromRgb({255, 128, 0}, 1), LightCommand::fromRgb({1, 128 / 255.0, 0}, 1));
}

}  // namespace

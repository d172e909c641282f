/*
 * Shares the colours of a scene out among lights. resolveLightTarget() looks at what the lights of
 * a plan show already and at the palette left over, and picks a target by what the new light can
 * do: a gradient, one colour, a white, or a brightness. withLight() records that target and takes
 * equal commands out of the palette, and withoutLight() hands them back. Commands in use count
 * against a choice, so the lights spread over the colours before they repeat them.
 */
#include "light_command_plan.h"

#include "palette_reduction.h"

namespace {

template <typename Target>
LightCommands withTarget(LightCommands commands) {
  commands.removeIf([](const LightCommand& command) {
    return !std::holds_alternative<Target>(command.colorTarget());
  });
  return commands;
}

// Where a channel exceeds 1, all three count as 0 to 255.
RgbColor normalized(const RgbColor& color) {
  // {255, 128, 0} becomes about {1, 0.502, 0}, while {1, 0.5, 0} stays as it is. The clamp below
  // catches negative channels and those above 255.
  const double most = std::max({color.red, color.green, color.blue}) > 1 ? 255 : 1;
  const auto share = [most](double channel) { return std::clamp(channel / most, 0.0, 1.0); };
  return {share(color.red), share(color.green), share(color.blue)};
}

bool looksEqual(const std::optional<RgbColor>& a, const std::optional<RgbColor>& b) {
  // With one side missing they are equal only if both are, and the lines below may then read both.
  if (!a || !b) return a == b;
  const auto isNear = [](double x, double y) { return std::abs(x - y) < 0.0001; };
  return isNear(a->red, b->red) && isNear(a->green, b->green) && isNear(a->blue, b->blue);
}

LightTarget gradientTarget(const QSet<int>& editable, const LightCommands& used,
                           const LightCommands& colors, const LightIntent& intent) {
  // A set has no order of its own. Sorted, the places take the colours in the order of their hues.
  QList<int> places(editable.begin(), editable.end());
  std::sort(places.begin(), places.end());
  // With three places and two colours, one colour is picked twice. The caller sees to it that
  // there are places and colours, which first() and std::get() below rely on.
  const LightCommands picked = orderByHue(pickCommandsForSlots(used, colors, places.size()));
  QMap<int, Chromaticity> gradient;
  for (qsizetype i = 0; i < places.size(); ++i) {
    gradient.insert(places[i], std::get<XyColorTarget>(picked[i].colorTarget()).color);
  }
  // A target has one brightness, so the first colour in hue order decides for the whole gradient.
  return {.brightness = picked.first().brightness().value_or(intent.brightness),
          .colorTarget = GradientColorTarget(gradient)};
}

LightTarget whiteTarget(const LightCapabilities& can, const LightCommands& used,
                        const LightCommands& all, const LightIntent& intent) {
  // The fallback when no command yields a white. The default intent gives 2700.
  const int usual = qRound(1e6 / intent.mired);
  int kelvin = usual;
  double brightness = intent.brightness;
  // Real whites go before colours, even when a colour is used less.
  if (const auto whites = withTarget<TemperatureColorTarget>(all); !whites.isEmpty()) {
    const LightCommand best = leastUsedCommand(used, whites);
    kelvin = std::get<TemperatureColorTarget>(best.colorTarget()).temperature.kelvin();
    brightness = best.brightness().value_or(brightness);
  } else if (const auto colors = withTarget<XyColorTarget>(all); !colors.isEmpty()) {
    const LightCommand best = leastUsedCommand(used, colors);
    // A colour too far from white falls back to the usual temperature, but its brightness still
    // counts.
    kelvin = mcCamyKelvin(std::get<XyColorTarget>(best.colorTarget()).color).value_or(usual);
    brightness = best.brightness().value_or(brightness);
  }
  // With a range of 2200 to 6500, a wish for 2000 becomes 2200.
  if (const auto& range = can.temperatureRange) {
    kelvin = std::clamp(kelvin, range->min().kelvin(), range->max().kelvin());
  }
  return {.brightness = brightness,
          .colorTarget = TemperatureColorTarget{KelvinTemperature(kelvin)}};
}

LightTarget dimmedTarget(const LightCommands& used, LightCommands all, const LightIntent& intent) {
  // Commands without a brightness have nothing to offer here. Of the rest, those without a colour
  // go first.
  all.removeIf([](const LightCommand& command) { return !command.brightness(); });
  const LightCommands colorless = withTarget<NoColorTarget>(all);
  const LightCommands& candidates = colorless.isEmpty() ? all : colorless;
  return {.brightness = candidates.isEmpty() ? intent.brightness
                                             : leastUsedCommand(used, candidates).brightness()};
}

}  // namespace

// ---- One command

std::optional<RgbColor> displayRgbOf(const ColorTarget& target) {
  if (const auto* xy = std::get_if<XyColorTarget>(&target)) return xyToRgb(xy->color.xy());
  if (const auto* white = std::get_if<TemperatureColorTarget>(&target)) {
    return xyToRgb(kelvinToXy(white->temperature.kelvin()));
  }
  return std::nullopt;
}

LightCommand::LightCommand(ColorTarget colorTarget, std::optional<double> brightness,
                           std::optional<RgbColor> rgb)
    : colorTarget_(std::move(colorTarget)), brightness_(brightness), rgb_(rgb) {
  if (brightness) requireUnitInterval("brightness", *brightness);
}

LightCommand LightCommand::fromRgb(const RgbColor& color, double brightness) {
  // The scaled colour is kept beside the chromaticity, which alone would lose how dark the shade
  // is.
  const RgbColor shown = normalized(color);
  const XyPoint xy = rgbToXy(shown);
  return LightCommand(XyColorTarget{Chromaticity(xy.x, xy.y)}, brightness, shown);
}

bool operator==(const LightCommand& a, const LightCommand& b) {
  // Targets and brightness have to match exactly. Comparing the stored colours first often spares
  // working out the shown ones, which may differ by rounding.
  return a.colorTarget_ == b.colorTarget_ && a.brightness_ == b.brightness_ &&
         (a.rgb_ == b.rgb_ || looksEqual(a.rgb(), b.rgb()));
}

LightCommands LightTarget::commands() const {
  const auto* gradient = std::get_if<GradientColorTarget>(&colorTarget);
  if (!gradient) return {LightCommand(colorTarget, brightness)};
  LightCommands commands;
  // Split into single colours, so that they can be compared and counted like those of other
  // lights.
  for (const Chromaticity& color : gradient->colors()) {
    commands << LightCommand(XyColorTarget{color}, brightness);
  }
  return commands;
}

// ---- The plan

LightCommands LightCommandPlan::assignedCommands() const {
  LightCommands commands;
  for (const PlannedLight& planned : targets_) commands << planned.target.commands();
  return commands;
}

LightCommandPlan LightCommandPlan::withLight(const LightCapabilities& can,
                                             const LightIntent& intent) const {
  const bool isKnown =
      std::any_of(targets_.begin(), targets_.end(),
                  [&](const PlannedLight& known) { return known.light == can.identity; });
  // A light that is in the plan already gets an empty resolution, and so leaves by the same way as
  // a rejected one.
  const TargetResolution found =
      isKnown ? TargetResolution() : resolveLightTarget(can, intent, *this);
  if (!found.accepted) return *this;
  LightCommandPlan plan = *this;
  plan.targets_ << PlannedLight{can.identity, *found.accepted};
  // Takes out one of several equal commands. The others remain for the next lights.
  for (const LightCommand& shown : found.accepted->commands()) plan.palette_.removeOne(shown);
  return plan;
}

LightCommandPlan LightCommandPlan::withoutLight(const LightIdentity& light) const {
  LightCommandPlan plan = *this;
  LightCommands freed;
  plan.targets_.removeIf([&](const PlannedLight& planned) {
    if (planned.light != light) return false;
    freed = planned.target.commands();
    return true;
  });
  // Worked out after the light is gone, so its own colours no longer count as shown.
  const LightCommands shown = plan.assignedCommands();
  for (const LightCommand& command : freed) {
    // If another light still shows red, red does not return to the palette. A gradient that had it
    // twice returns it once.
    if (!shown.contains(command) && !plan.palette_.contains(command)) plan.palette_ << command;
  }
  return plan;
}

LightCommandPlan buildPlanFromColors(const QList<RgbColor>& colors, double brightness) {
  LightCommands palette;
  for (const RgbColor& color : colors) palette << LightCommand::fromRgb(color, brightness);
  return LightCommandPlan(palette);
}

LightCommandPlan buildScenePlan(const SceneModel& scene) {
  QList<RgbColor> colors;
  for (const SceneColorPoint& point : scene.colors) colors << RgbColor::of(point.color());
  return buildPlanFromColors(colors, intentOf(scene).brightness);
}

LightIntent intentOf(const SceneModel& scene) {
  // std::clamp() would let NaN through, and LightCommand throws for a brightness outside 0..1.
  return {.brightness = std::isnan(scene.brightness) ? 1 : std::clamp(scene.brightness, 0.0, 1.0)};
}

TargetResolution resolveLightTarget(const LightCapabilities& can, const LightIntent& intent,
                                    const LightCommandPlan& plan) {
  constexpr auto yes = CapabilitySupport::Supported;
  const auto isUnknown = [](CapabilitySupport support) {
    return support == CapabilitySupport::Unknown;
  };
  // One known capability is enough to go on, even if it says that something is not supported.
  if (isUnknown(can.gradient) && isUnknown(can.color) && isUnknown(can.temperature) &&
      isUnknown(can.brightness)) {
    return {.rejection = QStringLiteral("All light capabilities are unknown")};
  }
  // Waits for the places rather than planning the light with a single colour. The check also makes
  // it possible to read editableColorSlots below.
  if (can.gradient == yes && !can.editableColorSlots) {
    return {.rejection = QStringLiteral("Gradient light editableColorSlots not yet resolved")};
  }
  const LightCommands used = plan.assignedCommands();
  // Colours in use stay candidates, so that there is a choice when the palette is empty. With red
  // in use and blue left, blue wins by 0 uses to 1.
  const LightCommands all = used + plan.palette();
  const LightCommands colors = withTarget<XyColorTarget>(all);
  if (can.gradient == yes && can.editableColorSlots->size() >= 2 && !colors.isEmpty()) {
    return {gradientTarget(*can.editableColorSlots, used, colors, intent)};
  }
  if (can.color == yes && !colors.isEmpty()) {
    const LightCommand best = leastUsedCommand(used, colors);
    return {LightTarget{.brightness = best.brightness().value_or(intent.brightness),
                        .colorTarget = best.colorTarget()}};
  }
  // Lights with colours come here, too, when the plan has no colour to give them.
  if (can.temperature == yes) return {whiteTarget(can, used, all, intent)};
  if (can.brightness == yes) return {dimmedTarget(used, all, intent)};
  // This is accepted, not rejected: the light joins the plan without a brightness.
  return {LightTarget()};
}

// ---- The steps of it

LightCommands pickCommandsForSlots(const LightCommands& used, const LightCommands& candidates,
                                   qsizetype count) {
  struct Candidate {
    LightCommand command;
    qsizetype uses;
    bool isPicked = false;
  };
  std::vector<Candidate> pool;
  // Equal candidates become one entry, or a colour listed twice would be picked twice before
  // others had their turn.
  for (const LightCommand& command : candidates) {
    const bool isKnown = std::any_of(
        pool.begin(), pool.end(), [&](const Candidate& known) { return known.command == command; });
    if (!isKnown) pool.push_back({command, used.count(command)});
  }
  LightCommands picked;
  // There has to be a candidate when count is above 0, as the result of the search is read
  // unchecked.
  while (picked.size() < count) {
    const auto next =
        std::min_element(pool.begin(), pool.end(), [](const Candidate& a, const Candidate& b) {
          // Unpicked ones go first, then those with fewer uses. With red in use twice, blue once
          // and green not at all, four picks give green, blue, red, green.
          return std::pair(a.isPicked, a.uses) < std::pair(b.isPicked, b.uses);
        });
    picked << next->command;
    next->isPicked = true;
    ++next->uses;
  }
  return picked;
}

LightCommand leastUsedCommand(const LightCommands& used, const LightCommands& candidates) {
  return pickCommandsForSlots(used, candidates, 1).first();
}

LightCommands orderByHue(const LightCommands& commands) {
  // Two colours have no order around a circle.
  if (commands.size() < 3) return commands;
  const auto hueOf = [](const LightCommand& command) {
    return hueAndLightness(command.rgb().value_or(RgbColor{1, 1, 1})).hue;
  };
  std::vector<LightCommand> ordered(commands.begin(), commands.end());
  // Equal hues keep the order in which they were picked.
  std::stable_sort(
      ordered.begin(), ordered.end(),
      [&](const LightCommand& a, const LightCommand& b) { return hueOf(a) < hueOf(b); });
  // Hues of 10, 20, 200 and 210 degrees have their widest gap between 20 and 200, so the row
  // becomes 200, 210, 10, 20.
  ordered = rotateAfterLargestHueGap(std::move(ordered), hueOf);
  return LightCommands(ordered.begin(), ordered.end());
}

std::optional<int> mcCamyKelvin(const Chromaticity& color) {
  const double divisor = color.y() - 0.1858;
  if (std::abs(divisor) < 0.000001) return std::nullopt;
  const double n = (color.x() - 0.332) / divisor;
  // For x 0.3127 and y 0.329, n is about -0.135 and the result about 6505.
  const double kelvin = ((-449 * n + 3525) * n - 6823.3) * n + 5520.33;
  // Written as a negation so that NaN is turned away as well.
  if (!(kelvin >= 1000 && kelvin <= 25000)) return std::nullopt;
  return int(std::lround(kelvin));
}

QSet<QRgb> distinctPlanColours(const LightCommandPlan& plan) {
  QSet<QRgb> colors;
  for (const LightCommand& command : withTarget<XyColorTarget>(plan.allCommands())) {
    // Taken from the target and not from rgb(), which may hold the shade as it was given. The
    // target is there to read, as withTarget() leaves nothing but single colours.
    colors << displayRgbOf(command.colorTarget())->toColor().rgb();
  }
  return colors;
}

/*
 * Decides which commands a light answers from the properties of its model, and lists the models of
 * the simulated lights. Nothing here depends on a light's address or number, so a new entry in the
 * roster gets its abilities from its fields alone.
 */
#include "light_model.h"

bool LightModel::understands(uint16_t command) const {
  using namespace light_command;
  // Other types, such as the switch, leave the commands for light unanswered.
  const bool shines = type == 1;
  switch (command) {
    case Brightness:
    case Temperature:
    case Timer:
    case FadeTime:
      return shines;
    case Color:
    case PresetScene:
    case CustomScene:
    case Effect:
      // The reading lamp has no colour points and stays silent here, yet takes brightness and
      // temperature.
      return shines && colorPoints > 0;
    case SwitchType:
      return type == 4;
    case CurrentPower:
    case EnergyToday:
    case EnergyTotal:
    case EnergyOfDay:
    case ClearEnergy:
    case StripLength:
    case TemperatureRange:
    case Microphone:
    case MusicColor:
      // Having a kelvinRange is not enough for TemperatureRange: the desk bulb has one but no
      // extras, and doesn't answer.
      return hasExtras;
    case MusicFrame:
    case SegmentCount:
      return segments > 0;
    // Also reached by numbers that have no name, so a new command is understood by every light
    // until it gets a case above.
    default:
      return true;
  }
}

QList<LightModel> simulatedRoster() {
  // Fields left out keep their defaults: the strip has 5 colour points, the bulb draws 9 watts.
  return {
      {.address = QStringLiteral("C4:5D:83:10:1A:2B"),
       .name = QStringLiteral("Shelf strip"),
       .number = "LS05",
       .icon = 2,
       .fineBrightness = true,
       .kelvinRange = {{1000, 20000}},
       .hasExtras = true,
       .segments = 10,
       .watts = 24,
       .rssi = -48},
      {.address = QStringLiteral("C4:5D:83:10:3C:4D"),
       .name = QStringLiteral("Desk bulb"),
       .number = "LB01",
       .colorPoints = 1,
       .kelvinRange = {{2000, 6500}},
       .segments = 1,
       .rssi = -55},
      {.address = QStringLiteral("C4:5D:83:10:5E:6F"),
       .name = QStringLiteral("Reading lamp"),
       .number = "LW00",
       .icon = 4,
       .colorPoints = 0,
       .kelvinRange = {{2700, 6500}},
       .rssi = -62},
      {.address = QStringLiteral("C4:5D:83:10:70:81"),
       .name = QStringLiteral("Wall switch"),
       .number = "SW04",
       .icon = 7,
       .type = 4,
       .colorPoints = 0,
       .watts = 0.3,
       .rssi = -70},
      {.address = QStringLiteral("C4:5D:83:10:92:A3"),
       .name = QStringLiteral("Floor lamp"),
       .number = "LP10",
       .icon = 4,
       .colorPoints = 3,
       .segments = 3,
       .watts = 18,
       .rssi = -58},
  };
}

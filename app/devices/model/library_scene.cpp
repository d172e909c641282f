#include "library_scene.h"

#include <QHash>
#include <cmath>

namespace {

const QHash<QString, int>& builtInSceneKelvinByName() {
  static const struct {
    const char* name;
    double mired;
  } scenes[] = {
      // Extreme
      {"Color burst", 455},
      {"Crystalline", 370},
      {"Glowing grins", 454.545},
      {"Hocus pocus", 416.667},
      {"Jolly", 384.615},
      {"Malibu pink", 455},
      {"Pandemonium", 222.222},
      {"Phantom", 250},
      {"Spellbound", 499.9},
      {"Witching hour", 400},
      {"Woodland toadstool", 308},
      // Cultural
      {"Cancun", 455},
      {"Festive fun", 455},
      {"Glitz and glam", 400},
      {"Golden star", 455},
      {"Lovebirds", 445},
      {"Nutcracker", 400},
      {"Promise", 370},
      {"Pumpkin patch", 370},
      {"Rio", 455},
      {"Rosy sparkle", 370},
      {"Silent night", 455},
      {"Smitten", 385},
      {"Snow sparkle", 370.37},
      {"Under the tree", 455},
      // Dark
      {"Amber robin", 370},
      {"Beginnings", 455},
      {"City of love ", 455},
      {"Coastal nights", 266},
      {"Downtown drizzle", 319},
      {"Emerald flutter", 379},
      {"Fruity popsicle", 243.885},
      {"Island warmth", 332.661},
      {"Juicy watermelon", 237.072},
      {"Memento", 486},
      {"Ocean escape", 200},
      {"Pumpkin spice", 370},
      {"Resplendent", 454},
      {"Rome", 331},
      {"Ruby romance ", 435},
      {"Sailing away", 220.04},
      {"Santorini", 269.49},
      {"Scarlet dream", 486},
      {"Summer splash", 284.989},
      {"Sunset allure", 454.545},
      // Natural
      {"Adrift", 373},
      {"Amethyst valley", 206},
      {"Arise", 273.883},
      {"Baby's breath", 156.006},
      {"Blossom", 335},
      {"Crocus", 310},
      {"Dreamy dusk", 455},
      {"Fall harvest", 370},
      {"First light", 455},
      {"Hazy days", 443},
      {"Horizon", 455},
      {"Majestic morning", 324},
      {"Misty ridge", 320},
      {"Narcissa", 416},
      {"Nighttime", 500},
      {"November haze", 370},
      {"Pensive", 448},
      {"Precious", 324},
      {"Rolling hills", 415},
      {"Shine", 357.143},
      {"Sleepy", 500},
      {"Still waters", 294},
      {"Storybook", 370.37},
      {"Sunflare", 455},
      {"Unwind", 500},
      {"Valley dawn", 455},
      {"Warm embrace", 455},
      // Plants
      {"Daily Light", 153.846},
      {"Veg Boost", 164.484},
      {"Anti-Stretch", 153.846},
      {"Seed & Root", 184.024},
      {"Bud Boost", 347.279},
      {"Full Bloom", 237.742},
      {"Fruit Color", 361.731},
      {"Succulent Color", 203.915},
      {"Succulent Form", 154.535},
      {"Chlorophyll", 162.419},
      {"Photo Boost", 265.798},
      {"Terrarium", 158.347},
      // Plants, by their longer names
      {"Growth Supplement", 153.846},
      {"Vegetative Boost", 164.484},
      {"Stretch Prevention", 153.846},
      {"Seedling & Rooting", 184.024},
      {"Bud Induction", 347.279},
      {"Flowering Boost", 237.742},
      {"Fruit Coloring", 361.731},
      {"Succulent Coloring", 203.915},
      {"Succulent Compaction", 154.535},
      {"Chlorophyll Synthesis", 162.419},
      {"Photosynthesis Boost", 265.798},
      {"Terrarium & Moss", 158.347},
  };
  static const QHash<QString, int> kelvins = [] {
    QHash<QString, int> kelvins;
    for (const auto& scene : scenes) {
      kelvins.insert(QString::fromUtf8(scene.name), miredToKelvin(scene.mired));
    }
    return kelvins;
  }();
  return kelvins;
}

}  // namespace

int LibraryScene::colorTemperature() const {
  const bool isStated = statedTemperature != SceneKelvin() || !sceneId.isEmpty();
  return isStated ? int(statedTemperature) : kelvinForSceneName(name);
}

QString LibraryScene::remoteImageUrl() const {
  return remoteImageLargeUrl.isEmpty() ? remoteImageThumbUrl : remoteImageLargeUrl;
}

QList<PickedColor> displayOrderedColors(QList<PickedColor> colors) {
  const auto warmth = [](const PickedColor& color) {
    return 0.6 * color.point.cieX + 0.4 * color.point.cieY;
  };
  std::stable_sort(colors.begin(), colors.end(), [&](const PickedColor& a, const PickedColor& b) {
    return warmth(a) > warmth(b);
  });
  return colors;
}

int kelvinForSceneName(const QString& name) {
  return builtInSceneKelvinByName().value(name, SceneKelvin());
}

int miredToKelvin(double mired) {
  if (!(mired > 0)) return SceneKelvin();
  return int(std::round(std::clamp(1e6 / mired, 1000.0, 6500.0)));
}

/*
 * Keeps a record, by light, of what lies below a film or a mark, and stores it in the preferences.
 * Records found at the start go into left_, as do those of lights that have disappeared. Each
 * signal leads to refresh(), which describes covered lights, forgets uncovered ones and hands a
 * light from left_ to uncover() once it is lit. uncover() then waits for the light and puts back
 * what was recorded, unless somebody has used it meanwhile.
 */
#include "covered_lights.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "preferences.h"

using namespace std::chrono_literals;

static const QString kCovered = QStringLiteral("covered_lights");
static const QString kIsOn = QStringLiteral("on");
static const QString kBrightness = QStringLiteral("brightness");
static const QString kMode = QStringLiteral("mode");
static const QString kMark = QStringLiteral("mark");
static const QString kScene = QStringLiteral("scene");
static const QString kMoves = QStringLiteral("moves");
static const QString kKelvin = QStringLiteral("kelvin");
static const QString kColors = QStringLiteral("colors");

static QJsonArray pointsOf(const QList<PickedColor>& colors) {
  QJsonArray points;
  for (const PickedColor& color : colors) points << QJsonArray{color.xy().x, color.xy().y};
  return points;
}

// Somebody has used it since. Frames don't change its white, nor its mode, unless to that of
// colours.
static bool showsAnother(const BleDevice& light, const QJsonObject& below) {
  const std::optional<LightMode> mode = light.lightMode();
  // Without a recorded mode nothing can be compared, and a light in colour mode may just be
  // showing a frame.
  if (!below.contains(kMode) || !mode || mode == LightMode::Color) return false;
  const bool isSame = below[kMode].toInt() == int(*mode);
  // A light recorded at 2700 kelvin that now shows 4000 has been changed by somebody, although its
  // mode is the same.
  return !isSame || (mode == LightMode::Temperature &&
                     below[kKelvin].toInt() != light.colorTemperature().value_or(0));
}

CoveredLights::CoveredLights(Services services) : services_(services) {
  const QByteArray known = services.preferences.text(kCovered).toUtf8();
  covered_ = QJsonDocument::fromJson(known).object();
  // All records of the last run are left over at first, so refresh() won't overwrite them with
  // what the lights show now.
  for (const QString& id : covered_.keys()) left_ << id;
  watch_.followAll(services.devices);
  // With listener_ as its context, the connection ends together with this object.
  QObject::connect(&services.loans, &LightLoans::marksChanged, &listener_,
                   [this] { refreshMarks_.request(); });
}

CoveredLights::~CoveredLights() {
  // A change still waiting for its 500 ms would otherwise be lost.
  if (saving_.isActive()) save();
}

void CoveredLights::refresh() {
  const QJsonObject known = covered_;
  // keys() returns a list of its own, so the loop may change covered_.
  for (const QString& id : covered_.keys()) {
    if (left_.contains(id) || services_.devices.findById(id)) continue;
    left_ << id;  // It was removed, perhaps out of reach.
    QJsonObject below = covered_[id].toObject();
    // If the light turns up again, it is uncovered only when lit, and must then stay lit.
    below[kIsOn] = true;
    covered_[id] = below;
  }
  for (const auto& light : services_.devices.devices()) {
    if (light->hasToldLook()) refresh(*light);
  }
  if (covered_ != known) saving_.start(500ms, [this] { save(); });
}

void CoveredLights::refresh(BleDevice& light) {
  const QString& id = light.deviceId();
  if (left_.contains(id)) {
    QJsonObject known = covered_[id].toObject();
    if (!light.power()) {
      // A light that is off keeps its record and waits. When it is switched on later, showBelow()
      // must not turn it off again because it was off below the film.
      known[kIsOn] = true;  // For whoever lights it from now on.
      covered_[id] = known;
      return;
    }
    // The record leaves both places before uncover() starts, so another refresh can't start it
    // twice; `known` travels along as a copy.
    left_.remove(id);
    covered_.remove(id);
    spawn(uncover(light.shared_from_this(), known), "[CoveredLights]");
  }
  // What is on its way to the light may not reach it.
  if (light.isCovered() != light.taken().isCovered) afterAnswer_.start(1s, [this] { refresh(); });
  const bool isMarked = !services_.loans.markOn(id).isEmpty();
  if (!light.taken().isCovered && !isMarked) {
    covered_.remove(id);
  } else if (isMarked || !covered_.contains(id)) {
    // A mark can change at any time, so a marked light is described anew on each refresh. One that
    // is only covered keeps its first record.
    covered_[id] = describe(light);
  }
}

QCoro::Task<void> CoveredLights::uncover(std::shared_ptr<BleDevice> light, QJsonObject known) {
  // Turns null when this object goes while the coroutine waits; services_ must not be touched
  // after that. The light itself is held by the shared pointer.
  const QPointer alive(&listener_);
  // Taken before the wait, to tell afterwards whether the light has changed in between.
  const LightLook found = light->taken();
  co_await light->hearOut();  // One that lights itself to wake somebody says so last.
  const bool isUsed = !light->taken().showsLike(found) || showsAnother(*light, known);
  // One that wakes somebody, or has done so since, shows no frame any more.
  if (!alive || !light->power() || isFade(light->lightMode()) || isUsed) co_return;
  services_.loans.uncoverAgain(*light, [&](LightLook& look) { showBelow(look, known); });
}

// A light tells what lies below a film, but not what lies below a mark.
QJsonObject CoveredLights::describe(const BleDevice& light) const {
  const std::optional<LightLook> below = services_.loans.lookBelow(light.deviceId());
  QJsonObject known{{kIsOn, !below || below->power}};
  if (below && below->mode) known[kMode] = int(*below->mode);
  if (below && below->mode == LightMode::Temperature) {
    known[kKelvin] = below->colorTemperature.value_or(0);
  }
  const QList<PickedColor> mark = services_.loans.markOn(light.deviceId());
  // Below a film, power and white are enough to know. Only for a mark are brightness, scene and
  // colours recorded as well.
  if (!below || mark.isEmpty()) return known;
  known[kMark] = pointsOf(mark);
  known[kBrightness] = below->brightness;
  if (below->takenScene && below->scene) {
    known[kScene] = SceneMemory::numberOf(below->scene->scene());
    known[kMoves] = below->scenePlaying;
  }
  if (below->colors) known[kColors] = pointsOf(*below->colors);
  return known;
}

// Somebody may have given a marked light another colour since.
void CoveredLights::showBelow(LightLook& look, const QJsonObject& known) const {
  LightLook marked;
  marked.showColors(colorsIn(known[kMark]));
  // Only a light that still shows its mark gets the recorded look back: the scene if it is found,
  // else the white, else the colours.
  if (known.contains(kMark) && look.showsLike(marked)) {
    const auto scene = services_.scenes.sceneWith(known[kScene].toInt());
    if (scene) {
      look.showScene(scene, scene->scene(), known[kMoves].toBool());
    } else if (known.contains(kKelvin)) {
      look.showTemperature(known[kKelvin].toInt());
    } else if (known.contains(kColors)) {
      look.showColors(colorsIn(known[kColors]));
    }
    // Stays inside this branch, because only records of a mark have a brightness; elsewhere it
    // would read as 0.
    look.brightness = known[kBrightness].toDouble();
  }
  look.power = known[kIsOn].toBool();
}

QList<PickedColor> CoveredLights::colorsIn(const QJsonValue& points) const {
  QList<PickedColor> colors;
  // A missing entry counts as an empty array and gives no colours.
  for (const QJsonValue& point : points.toArray()) {
    colors << services_.lights.pickedColorFromXy({point[0].toDouble(), point[1].toDouble()});
  }
  return colors;
}

void CoveredLights::save() {
  // Writes all records, also of lights not reached in this run, so that the next start can try
  // them again.
  const QByteArray text = QJsonDocument(covered_).toJson(QJsonDocument::Compact);
  services_.preferences.set(kCovered, QString::fromUtf8(text));
}

/*
 * Builds the application around simulated lamps and a stepped clock, and compares what its cards
 * claim with what the lamps really show. Commands go from the application's controllers through
 * the simulated Bluetooth plug-in to a lamp, whose glow is then read directly, past the
 * application. The checks give their findings as words, and an empty list means that nothing is
 * wrong. Nothing moves unless the clock is advanced, so a caller has to wait after an action
 * before it compares.
 */
#include "evening_at_home.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "area_cards.h"
#include "color/chromaticity.h"
#include "color_maths.h"
#include "command_requests.h"
#include "desktop_sync_session.h"
#include "home_scene_controller.h"
#include "light_frame.h"
#include "paired_light_list.h"
#include "scene_device_scope.h"
#include "scene_global_controller.h"
#include "scene_rules.h"
#include "translation_store.h"

using namespace std::chrono_literals;
using Mode = SimulatedLamp::Mode;

namespace {

// Wheels and cards paint one colour of a light a little differently.
bool isNear(const QColor& one, const QColor& other) {
  // A pale colour has hardly a hue, so the turn between the hues is weighed with the smaller
  // saturation. With saturations 0.2 and 0.8, hues 0.1 apart give 0.02 and pass; with 0.8 for both
  // they give 0.08 and don't. The remainder takes the short way round the circle: 0.98 and 0.02
  // are 0.04 apart, not 0.96.
  const auto [pale, strong] = std::minmax({one.hsvSaturationF(), other.hsvSaturationF()});
  const float turn = std::remainder(one.hsvHueF() - other.hsvHueF(), 1.f);
  return pale * std::abs(turn) < 0.05f && strong - pale < 0.7f;
}

// A screen has blues that no light can show: it then glows as near to them as it can.
bool isNearest(const QColor& onCard, XyPoint ofLamp) {
  // Both points are first moved into the triangle of what a light can show. A blue outside it
  // therefore equals the point at the edge to which the lamp has gone.
  const XyPoint step =
      clampToGamutTriangle(rgbToXy(RgbColor::of(onCard))) - clampToGamutTriangle(ofLamp);
  return std::hypot(step.x, step.y) < 0.02;
}

// A scene's own wheel paints it as any screen would, the others as one with the lights' wide range.
bool isAlike(const QColor& onCard, const QColor& ofLamp) {
  // The lamp's colour is converted a second time for the wide range, because the card may have
  // been painted either way. One match of the three is enough.
  const XyPoint xy = rgbToXy(RgbColor::of(ofLamp));
  const auto [red, green, blue] = hue_recovered::XyToSrgb({xy.x, xy.y}, 0.835);
  return isNear(onCard, ofLamp) || isNear(onCard, RgbColor{red, green, blue}.toColor()) ||
         isNearest(onCard, xy);
}

// Looks both ways, so neither side may have a colour that the other lacks. Number and order don't
// count: one red on the card equals five times that red on the lamp. An empty list equals only
// another empty one.
bool isSame(const QList<QColor>& card, const QList<QColor>& lamp) {
  const auto isOnLamp = [&](const QColor& color) {
    return std::ranges::any_of(lamp, [&](const QColor& each) { return isAlike(color, each); });
  };
  const auto isOnCard = [&](const QColor& color) {
    return std::ranges::any_of(card, [&](const QColor& each) { return isAlike(each, color); });
  };
  return std::ranges::all_of(card, isOnLamp) && std::ranges::all_of(lamp, isOnCard);
}

QString namesOf(const QList<QColor>& colors) {
  QStringList names;
  for (const QColor& color : colors) names << color.name();
  return names.join(u' ');
}

// Reads x and y as two numbers of 16 bits, high byte first, where 65535 stands for 1. The bytes 8e
// 95 are 36501 and give about 0.557. Four bytes must follow from at.
XyPoint pointAt(const QByteArray& bytes, int at) {
  const auto number = [&](int i) {
    return (quint8(bytes[i]) << 8 | quint8(bytes[i + 1])) / 65535.0;
  };
  return {number(at), number(at + 2)};
}

// Has the same form as the colours in a lamp's glow, so that the two can be compared byte by byte.
QByteArray bytesOf(const SceneModel& scene) {
  QByteArray bytes;
  for (const PickedColor& color : scene.colorsForLight()) bytes += encodeBleXyColor(color.xy());
  return bytes;
}

}  // namespace

EveningAtHome::EveningAtHome(const QList<LightModel>& roster, Folder folder)
    : folder_(std::move(folder)),
      context(
          Storage(folder_->path(), folder_->path()),
          [&](Clock& clock, const Settings&) {
            // This runs while context is being constructed. folder_ and plugin_ are declared
            // before context and so exist already; declared after it, plugin_ would be set back to
            // null by its own initializer.
            const auto plugin = std::make_shared<SimulatedBlePlugin>(clock, roster);
            plugin->keepMemoryIn(folder_->filePath("lights"));
            plugin_ = plugin.get();
            return plugin;
          },
          {}, std::make_unique<SteppedClock>()) {
  initTranslations();
  translationStore().setLocale({"en", {}});
  context.devices.loadDevices();
  for (const LightModel& model : roster) {
    // In the folder of an earlier evening the devices have just been loaded, and adding them again
    // would double them.
    if (context.devices.findById(model.address)) continue;
    context.devices.addDevice(
        BleDevice::create(model.icon, model.address, model.name, context.lightServices));
  }
  context.scenes.initialize();
  context.effectPresets.syncBuiltIns();
  context.effectPresets.reload();
  context.attachTo(engine_);
  defineRoutes(context, engine_);
  context.navigator.reset("/");
  context.reconnects.onFirstFrameDisplayed();
  // Gives the lamps time to connect, since tests expect them to be ready from the start.
  wait(30s);
}

// What is under way ends before the application does.
EveningAtHome::~EveningAtHome() {
  // The pages' controllers go first. What they leave to be done on the clock can then still run,
  // while context and the lamps exist.
  context.container.clear();
  context.reconnects.setVisible(false);
  wait(1min);
}

PairedLight& EveningAtHome::card(int index) {
  // Rows follow the same order as light() and lamp(), so one index means one light in all three.
  const QAbstractItemModel& cards = *page<SceneDeviceScope>().lights();
  return *cards.index(index, 0).data(PairedLightList::LightRole).value<PairedLight*>();
}

void EveningAtHome::letRepeat(int index) {
  SimulatedLight& lamp = this->lamp(index);
  const auto repeat = [this, &lamp](bool toTheLight, const QByteArray& bytes) {
    // Only what goes to the lamp is repeated. Its own words pass here too, and repeating those
    // would go on for ever.
    auto told = LightFrame::open(bytes);
    if (!toTheLight || !told || told->payload.isEmpty()) return;
    if (told->command == light_command::MusicFrame) {
      // A frame of music is told as a plain colour: the four bytes after the first two, once for
      // each colour of a light.
      told = {light_command::Color, told->payload.mid(2, 4).repeated(kLightColors)};
    }
    switch (told->command) {
      case light_command::Brightness:
      case light_command::Color:
      case light_command::Temperature:
      case light_command::Power:
        // The sealed bytes are copied into the task, because told is gone when it runs 250 ms
        // later.
        clock().schedule(250ms, [&lamp, bytes = told->seal()] { lamp.say(bytes); });
    }
  };
  QObject::connect(&lamp, &SimulatedLight::bytesTravelled, &listener_, repeat);
}

// For 40 degrees the hues are 40, 112, 184, 256 and 328. The scene isn't stored yet; keep() does
// that, and tap() needs the id of a stored one.
SceneModel EveningAtHome::scene(int hue) {
  SceneModel scene{.name = QStringLiteral("From %1 degrees").arg(hue), .speed = 9};
  for (int i = 0; i < 5; ++i) {
    const QColor color = QColor::fromHsv((hue + i * 72) % 360, 200, 255);
    // Such as a light can show, or it would tell others.
    scene.colors
        << context.colors.colorOfXy(context.colors.mapper.colorToColorPoint(color).xy()).point;
  }
  return completeScene(scene);
}

void EveningAtHome::tap(const SceneModel& scene) { page<HomeSceneController>().toggle(scene.id); }

// ---- What a light shows

QString EveningAtHome::lookOf(int index) {
  // The order matters: a lamp that is off reads as that whatever lies below, and music hides the
  // mode under it. Brightness has two decimals, so 0.301 and 0.304 look the same.
  const SimulatedLamp::Glow& glow = lamp(index).glow();
  if (!glow.on) return QStringLiteral("off");
  const QString brightness = QString::number(glow.brightness, 'f', 2);
  if (!glow.music.isEmpty()) return brightness + QStringLiteral(" music");
  switch (glow.mode) {
    case Mode::Scene:
      return QStringLiteral("%1 scene %2 %3")
          .arg(brightness, glow.colors.toHex(),
               glow.scenePlays ? QStringLiteral("moves") : QStringLiteral("rests"));
    case Mode::White:
      return QStringLiteral("%1 white %2").arg(brightness).arg(glow.kelvin);
    case Mode::Color:
      return QStringLiteral("%1 colours %2").arg(brightness, glow.colors.toHex());
    case Mode::Effect:
      return QStringLiteral("%1 effect %2").arg(brightness, glow.effect.toHex());
    // Sleep and Wake end here. Their brightness is left out, as it changes all the time and tests
    // compare the word alone.
    default:
      return QStringLiteral("fades");
  }
}

QList<QColor> EveningAtHome::colorsOf(const SimulatedLamp::Glow& glow) {
  if (glow.mode == Mode::White) return {context.lightServices.kelvinToColor(glow.kelvin)};
  // The colour of an effect follows its first four bytes. What is left over after the last full
  // group of four is ignored.
  const QByteArray shown = glow.mode == Mode::Effect ? glow.effect.mid(4) : glow.colors;
  QList<QColor> colors;
  for (int at = 0; at + 4 <= shown.size(); at += 4) {
    colors << context.colors.colorOfXy(pointAt(shown, at)).color();
  }
  return colors;
}

// ---- What home says of it

static bool isFading(const SimulatedLamp::Glow& glow) {
  return glow.mode == Mode::Sleep || glow.mode == Mode::Wake;
}

// In the moment in which it begins to wake somebody, nobody has asked it yet.
static bool isJustRinging(const SimulatedLamp::Glow& glow) {
  return glow.mode == Mode::Wake && glow.brightness == 0;
}

QStringList EveningAtHome::untruthsAbout(int index) {
  const PairedLight& card = this->card(index);
  const SimulatedLamp::Glow& glow = lamp(index).glow();
  // A lamp without power can only be wrongly called ready. One with power that isn't ready yet is
  // not judged, and a wrong "on" or "off" ends the check, since the rest would follow from it.
  if (!lamp(index).isPluggedIn()) {
    return card.ready() ? QStringList("ready, without power") : QStringList();
  }
  if (!card.ready()) return {};
  if (card.on() != glow.on) return {card.on() ? "on" : "off"};
  if (!glow.on) return {};

  QStringList untruths;
  const auto sync = context.container.findIf<DesktopSyncSession>();
  if (!glow.music.isEmpty()) {  // Nobody sees what lies below.
    if (!sync || !sync->isRunning()) return {"without its last frame"};
    return card.status() == "Sync active" ? QStringList() : QStringList("following no music");
  }
  if (isJustRinging(glow)) return {};
  // A fading lamp moves on between two reports, so its card may lag by 0.03 instead of 0.005.
  if (std::abs(card.brightness() - glow.brightness) > (isFading(glow) ? 0.03 : 0.005)) {
    untruths << QStringLiteral("brightness %1, not %2").arg(card.brightness()).arg(glow.brightness);
  }
  const bool moves = glow.mode == Mode::Scene && glow.scenePlays;
  if (card.moving() != moves) untruths << (moves ? "at rest" : "moving");
  if (!isFading(glow) && !isSame(card.colors(), colorsOf(glow))) {
    untruths << QStringLiteral("colours %1, not %2")
                    .arg(namesOf(card.colors()), namesOf(colorsOf(glow)));
  }
  return untruths;
}

QStringList EveningAtHome::untruthsAboutAll() {
  // A room is checked like the whole home, but counts only the lamps with its own ids. Its
  // findings carry its name.
  QStringList untruths = untruthsAbout(page<SceneGlobalController>(), [](auto&) { return true; });
  for (const QVariant& room : page<AreaCards>().areas()) {
    const AreaLights& area = *room.value<AreaLights*>();
    const QStringList ids = context.areas.areaDeviceIds().value(area.areaId());
    const auto isIn = [&](const QString& deviceId) { return ids.contains(deviceId); };
    for (const QString& untruth : untruthsAbout(area, isIn)) {
      untruths << area.name() + ": " + untruth;
    }
  }
  return untruths;
}

QStringList EveningAtHome::untruthsAbout(const SceneGlobalController& all, const IsMember& isIn) {
  int ready = 0;
  std::vector<double> lit;
  bool fades = false;
  for (int i = 0; i < count(); ++i) {
    if (!card(i).ready() || !isIn(light(i)->deviceId())) continue;
    ++ready;
    const SimulatedLamp::Glow& glow = lamp(i).glow();
    if (!glow.music.isEmpty()) return {};  // It is as bright as the music.
    if (!glow.on) continue;
    if (isJustRinging(glow)) return {};
    fades |= isFading(glow);
    lit.push_back(glow.brightness);
  }
  QStringList untruths;
  if (all.controllableCount() != ready) untruths << "another number of lights";
  // The two are equal just when they contradict each other: "on" with no lamp lit, or "off" with
  // one.
  if (all.anyLightOn() == lit.empty()) return untruths << (lit.empty() ? "on" : "off");
  if (lit.empty()) return untruths;
  // Night lights don't count. What lies near the limit may be one or not.
  const double limit = std::min(0.15, *std::ranges::max_element(lit) / 2);
  const auto isNear = [&](double glow) { return std::abs(glow - limit) < (fades ? 0.03 : 0.005); };
  if (std::ranges::any_of(lit, isNear)) return untruths;
  // With lamps at 0.8 and 0.02 the limit is 0.15, so the mean is 0.8. With 0.1 and 0.02 it is
  // 0.05, and the mean is 0.1. The brightest lamp stays, as the limit is at most half of it, so
  // the list isn't empty when it is divided by.
  std::erase_if(lit, [&](double glow) { return glow < limit; });
  const double brightness = std::accumulate(lit.begin(), lit.end(), 0.0) / double(lit.size());
  if (std::abs(all.globalBrightness() - brightness) > (fades ? 0.03 : 0.005)) {
    untruths << QStringLiteral("brightness %1, not %2").arg(all.globalBrightness()).arg(brightness);
  }
  return untruths;
}

QStringList EveningAtHome::untruthsAboutTheScene(int index) {
  const SimulatedLamp::Glow& glow = lamp(index).glow();
  if (!lamp(index).isPluggedIn() || !glow.music.isEmpty()) return {};  // Nobody sees it.
  const bool hasColors = lamp(index).model().colorPoints > 0;
  for (const ActiveSceneSession& session : context.sceneRuntime.currentState().sessions) {
    const bool isMember = std::ranges::any_of(session.members(), [&](const auto& member) {
      return sameDeviceId(member.light().device().deviceId(), lamp(index).address());
    });
    const auto scene = context.scenes.findById(session.scene().sceneId().toInt());
    if (!isMember) continue;
    if (!scene) return {"a scene that is gone"};
    const bool moves = session.status() == ScenePlaybackStatus::DynamicPlaying;
    // A lamp with colours must show exactly the bytes of the stored scene and move or rest as the
    // session says. One without colours only has to be white.
    const bool shows = hasColors ? glow.mode == Mode::Scene && glow.colors == bytesOf(*scene) &&
                                       glow.scenePlays == moves
                                 : glow.mode == Mode::White;
    if (!glow.on || !shows) {
      return {QStringLiteral("scene \"%1\"%2").arg(scene->name, moves ? " moving" : "")};
    }
  }
  return {};
}

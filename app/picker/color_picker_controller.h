#pragma once

#include "bluetooth_availability_gate.h"
#include "color_picker_coordinator.h"
#include "color_wheel_controller.h"
#include "color_wheel_pins.h"
#include "effect_card.h"
#include "effect_preset.h"
#include "navigator.h"
#include "night_light.h"
#include "picker_services.h"
#include "scene_picks.h"

class EffectPresetCatalogue;
class Notices;
class SceneManager;

// Which of its pages a colour picker shows: white, one of two wheels, or effects. It follows what
// the light shows, until the person chooses.
PickerPage resolvePickerPage(std::optional<LightMode> mode, bool specialAvailable,
                             const std::optional<SceneModel>& scene, bool colorSupported,
                             bool effectSupported);

// The page of the colour picker. The wheels and the panel of whites have controllers of their own.
class ColorPickerController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with the colour picker")
  OBSERVABLE(ColorPickerController, picker_enums::PickerPage, pageMode, storePageMode,
             PickerPage::StandardPage)
  // Those that the light can do, in their order.
  OBSERVABLE(ColorPickerController, QList<int>, offeredPages, storeOfferedPages)

  // Of the light that is coloured; the others are coloured with it.
  OBSERVABLE(ColorPickerController, QString, activeId, storeActiveId)
  OBSERVABLE(ColorPickerController, QStringList, selectedIds, storeSelectedIds)
  OBSERVABLE(ColorPickerController, QStringList, lightingIds, storeLightingIds)
  OBSERVABLE(ColorPickerController, double, brightness, storeBrightness, 1)
  // What the selected lights show, for the glow behind the page.
  OBSERVABLE(ColorPickerController, QList<QColor>, glowColors, storeGlowColors)
  // Several points that can lie in different ways.
  OBSERVABLE(ColorPickerController, bool, hasPointStyles, storeHasPointStyles, false)
  OBSERVABLE(ColorPickerController, picker_enums::PointMode, pointMode, storePointMode,
             PointMode::Bracket)
  // The key under which the colour library knows the special wheel.
  OBSERVABLE(ColorPickerController, QString, specialKey, storeSpecialKey)

  // The user's scene that the colours belong to, and its name; 0 and nothing without one.
  OBSERVABLE(ColorPickerController, int, editedSceneId, storeEditedSceneId, 0)
  Q_PROPERTY(QString editedSceneName READ editedSceneName NOTIFY editedSceneIdChanged)

  OBSERVABLE(ColorPickerController, QString, effectId, storeEffectId)
  OBSERVABLE(ColorPickerController, QList<EffectCard>, candles, storeCandles)
  OBSERVABLE(ColorPickerController, QList<EffectCard>, fireplaces, storeFireplaces)

 public:
  enum class PageModeSource { Automatic, User };

  struct Services {
    PickerServices picker;
    EffectPresetCatalogue& presets;
    SceneManager& scenes;
    Navigator& navigator;
    Notices& notices;
    BluetoothAvailabilityGate& bluetooth;
    // The wheels and their pins are made when they are first looked for.
    std::function<std::shared_ptr<ColorWheelController>(WheelKind)> wheelIf;
    std::function<ColorWheelPins*(WheelKind)> pins;
    // Whether the lights show this scene together.
    std::function<bool(int sceneId)> isShown = [](int) { return false; };
    // A new scene is shown by all lights.
    std::function<void(int sceneId)> showScene = [](int) {};
    // The editor of a scene has opened it. There all is tried, and lights go on showing that scene,
    // which can't hold an effect.
    bool isInEditor = false;
  };
  ColorPickerController(std::shared_ptr<ColorPickerCoordinator> coordinator, Services services);

  void setPageMode(PickerPage page, PageModeSource source = PageModeSource::User,
                   bool force = false);
  Q_INVOKABLE void choosePage(int page) { setPageMode(PickerPage(page)); }
  Q_INVOKABLE ColorWheelPins* pinsOf(picker_enums::PickerPage page);
  // The wheel of the page that is shown, if it is one.
  std::shared_ptr<ColorWheelController> activeWheelController() const;

  Q_INVOKABLE void chooseLight(const QString& deviceId);
  // Of all lights that are selected. `before` is what the person began at.
  Q_INVOKABLE void setBrightness(double brightness, double before = 0);
  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void choosePointMode(picker_enums::PointMode mode);
  Q_INVOKABLE void flipOrientation();

  // ---- Keeping what the wheel shows as a scene

  QString editedSceneName() const;
  Q_INVOKABLE QString defaultSceneName() const;
  // The colours on the wheel; none on a page without one.
  QList<SceneColorPoint> colorsToSave() const;
  // Into the edited scene. The person hears how it went.
  Q_INVOKABLE void savePickerScene();
  // As a new one. False when it could not be kept: the name is still there to try again.
  Q_INVOKABLE bool savePickerSceneAs(const QString& name);

  // ---- Effects

  void rebuildEffectSections();
  // The one that plays stops, and the light shows what it did before.
  Q_INVOKABLE void selectEffect(const QString& presetId);
  void applyEffect(const EffectSelection& selection, const QString& presetId);
  Q_INVOKABLE void editEffect(const QString& presetId);
  Q_INVOKABLE void addCustomEffect(light_enums::EffectType type);

  std::shared_ptr<BleDevice> light() const { return coordinator_->activeDevice(); }
  bool hasColorSlots() const;
  bool hasEffects() const { return hasColorSlots() && !services_.isInEditor; }

 protected:
  void onInit() override;

 private:
  std::optional<SceneModel> scene() const;
  bool isPageValid(PickerPage page) const;
  PickerPage resolvePage(bool specialAvailable) const;
  PickerPage normalizePage(PickerPage page) const;
  void choosePageAutomatically();

  void onDevicesChanged();
  void onLightChanged();
  void onSceneChanged();
  void watchLight();
  void watchWheel();
  QString playedPreset() const;
  void bindScene(bool keep, bool clear);
  void followEditedScene(bool clear);
  // With these lights, also where it has left them out until now.
  SceneModel withWhatIsShown(SceneModel scene, const QStringList& on) const;
  QList<SceneColorPoint> colorsOnWheel() const;
  bool saveScene(const std::function<SceneModel()>& save, const QString& toast);
  void refresh();
  QCoro::Task<void> stopEffect();
  void openEffectEditor(const EffectPresetModel& preset);

  const std::shared_ptr<ColorPickerCoordinator> coordinator_;
  const Services services_;
  ScenePicks picks_{services_.picker.devices, services_.picker.lightServices};
  PageModeSource source_ = PageModeSource::Automatic;
  DimmedTogether dimmed_;
  bool isStoppingEffect_ = false;
  std::unique_ptr<QObject> lightWatch_;  // Its connections end with it.
  std::unique_ptr<QObject> wheelWatch_;
};

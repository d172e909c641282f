#pragma once

#include <map>

#include "light_loans.h"
#include "scene_view_model_factory.h"
#include "throttled_writer.h"

// Shows scenes on lights for a try: while a person looks through the library or makes a scene. It
// borrows them with the first try, until the last word on it, which is one of four:
// restoreDeviceStates(), keepDeviceStates(), restoreDevicesOutside(), endWithSaved().
//
// Only the newest wish reaches a light, however fast they come. One that is not ready is left out.
class DevicePreviewService : public QObject {
  Q_OBJECT

 public:
  DevicePreviewService(Clock& clock, DeviceManager& devices, LightLoans& loans,
                       SceneViewModelFactory& viewModels)
      : clock_(clock),
        devices_(devices),
        loans_(loans),
        viewModels_(viewModels),
        borrowed_(loans) {}

  // `scene` may be any; buildPreviewScene() makes one of a few colours.
  void applyPreview(const SceneModel& scene);
  // The other lights are off meanwhile.
  void applyPreviewToDevices(const SceneModel& scene, const QStringList& deviceIds);
  void applySceneToDevice(const SceneModel& scene, const QString& deviceId);
  void switchOffDevice(const QString& deviceId);
  // `scene` is what these lights show already, only brighter or darker.
  void applyBrightnessToDevices(const SceneModel& scene, const QStringList& deviceIds);

  // Nothing has happened.
  void restoreDeviceStates();
  // The lights go on showing it.
  void keepDeviceStates() { borrowed_.keep(); }
  // Only these lights go on showing it.
  void restoreDevicesOutside(const QStringList& deviceIds);
  // The scene was saved, and somebody shows it on its lights. One that is away gets it when it
  // returns. One that has shown it already and was taken out of it meanwhile stays dark.
  void endWithSaved(const SceneModel& scene, const QSet<QString>& takenOut = {});

 private:
  struct Wish {
    enum class Kind { Scene, Brightness, Off } kind;
    std::shared_ptr<SceneViewModel> scene = {};
    std::optional<double> brightness = {};  // Instead of the scene's own.
  };
  using Writer = ThrottledWriter<Wish>;

  DeviceList readyLights() const;
  DeviceList lightsToTryOn(const QStringList& deviceIds);
  Wish wishFor(const BleDevice& light, const std::shared_ptr<SceneViewModel>& scene,
               const DeviceList& lights) const;
  void offer(const std::shared_ptr<BleDevice>& light, const Wish& wish);
  static QCoro::Task<bool> fulfil(std::shared_ptr<BleDevice> light, Wish wish);
  void giveBack(const QStringList& deviceIds);
  void end(const QStringList& givenBack);

  Clock& clock_;
  DeviceManager& devices_;
  LightLoans& loans_;
  SceneViewModelFactory& viewModels_;
  BorrowedLights borrowed_;
  std::map<std::shared_ptr<BleDevice>, std::unique_ptr<Writer>> writers_;
};

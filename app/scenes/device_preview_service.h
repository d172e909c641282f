#pragma once

#include <map>

#include "light_loans.h"
#include "throttled_writer.h"

// Shows scenes on lights for a try: while a person looks through the library or makes a scene. It
// borrows them with the first try, until the last word on it, which is one of three:
// restoreDeviceStates(), keepDeviceStates(), restoreDevicesOutside().
//
// Only the newest wish reaches a light, however fast they come. One that is not ready is left out.
class DevicePreviewService : public QObject {
  Q_OBJECT

 public:
  DevicePreviewService(Clock& clock, DeviceManager& devices, LightLoans& loans)
      : clock_(clock), devices_(devices), borrowed_(loans) {}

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
  // The scene was saved and is shown for good now, on these lights or on all. One that has shown
  // `sceneId` already was taken out of it meanwhile, and stays dark.
  void restoreDevicesOutside(const std::optional<QStringList>& deviceIds, int sceneId = 0);

 private:
  struct Wish {
    enum class Kind { Scene, Brightness, Off } kind;
    std::shared_ptr<SceneViewModel> scene = {};
  };
  using Writer = ThrottledWriter<Wish>;

  DeviceList readyLights() const;
  void offer(const std::shared_ptr<BleDevice>& light, const Wish& wish);
  static QCoro::Task<bool> fulfil(std::shared_ptr<BleDevice> light, Wish wish);
  void giveBack(const QStringList& deviceIds);

  Clock& clock_;
  DeviceManager& devices_;
  BorrowedLights borrowed_;
  std::map<std::shared_ptr<BleDevice>, std::unique_ptr<Writer>> writers_;
};

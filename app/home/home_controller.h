#pragma once

#include <QCoroTask>

#include "area_cards.h"
#include "bluetooth_availability_gate.h"
#include "container.h"
#include "editable_device_grid_controller.h"
#include "firmware_notice_controller.h"
#include "home_scene_controller.h"
#include "library_scene.h"
#include "navigator.h"
#include "notices.h"
#include "paired_light.h"
#include "route_visibility_observer.h"
#include "scene_device_scope.h"
#include "scene_global_controller.h"
#include "server_environment.h"

class BleAdapterFactory;
class BlePermissionService;

// What the tabs, the home page and its head share.
class HomeController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  // For each part of the page.
  Q_PROPERTY(SceneGlobalController* allLights READ allLights CONSTANT)
  Q_PROPERTY(SceneDeviceScope* scope READ scope CONSTANT)
  Q_PROPERTY(FirmwareNoticeController* firmwareNotice READ firmwareNotice CONSTANT)
  Q_PROPERTY(HomeSceneController* scenes READ scenes CONSTANT)
  Q_PROPERTY(AreaCards* areas READ areas CONSTANT)
  Q_PROPERTY(EditableDeviceGridController* editedLights READ editedLights CONSTANT)

 public:
  // Brightness lasts while somebody changes the brightness of all lights.
  enum class HomePageMode { Normal, Editing, Brightness };
  Q_ENUM(HomePageMode)
  OBSERVABLE(HomeController, HomePageMode, pageMode, storePageMode, HomePageMode::Normal)
  // The names of the scenes and lights that are chosen while the page is edited.
  OBSERVABLE(HomeController, QStringList, editSelection, storeEditSelection)
  // The first frame is over: what only adorns the page may come.
  OBSERVABLE(HomeController, bool, hasBeenSeen, storeHasBeenSeen)
  // Three scenes of the library at most, as ScenePreview. None before the first frame.
  OBSERVABLE(HomeController, QVariantList, scenePreviews, storeScenePreviews)

 public:
  struct Services {
    Clock& clock;
    Navigator& navigator;
    RouteVisibilityObserver& visibility;
    Notices& notices;
    ServerEnvironment& server;
    BlePermissionService& permissions;
    BluetoothAvailabilityGate& bluetooth;
    BleAdapterFactory* adapters;  // None: this computer reaches no light.
    // For the page alone, and kept by the container.
    SceneGlobalController* allLights = nullptr;
    SceneDeviceScope* scope = nullptr;
    FirmwareNoticeController* firmwareNotice = nullptr;
    AreaCards* areas = nullptr;
    std::shared_ptr<HomeSceneController> scenes;
    std::shared_ptr<EditableDeviceGridController> lights;
    std::function<QList<LibraryScene>()> libraryScenes;
    std::function<void(const std::shared_ptr<BleDevice>&)> openFirmwareUpdate;
    std::function<void()> createSceneFromPhoto;
  };
  explicit HomeController(Services services);

  SceneGlobalController* allLights() const { return services_.allLights; }
  SceneDeviceScope* scope() const { return services_.scope; }
  FirmwareNoticeController* firmwareNotice() const { return services_.firmwareNotice; }
  HomeSceneController* scenes() const { return services_.scenes.get(); }
  AreaCards* areas() const { return services_.areas; }
  EditableDeviceGridController* editedLights() const { return services_.lights.get(); }

  Q_INVOKABLE void setEditMode(bool editing);
  Q_INVOKABLE bool deletionEndsPrograms() const { return services_.lights->hasSelectedPrograms(); }
  Q_INVOKABLE void deleteSelected();  // The scenes first.
  Q_INVOKABLE void openLibrary();
  // With every change of the brightness of all lights, and when the slider is let go. While it is
  // held, its value stays in sight.
  Q_INVOKABLE void showBrightness(bool held);
  // Only a light that can be reached has colours to pick.
  Q_INVOKABLE void openColorPicker(PairedLight* light);
  Q_INVOKABLE void openFirmwareUpdate(PairedLight* light);
  // Asks for the photo first.
  Q_INVOKABLE void createSceneFromPhoto() { services_.createSceneFromPhoto(); }
  // For the testers of the vendor's server: it changes with the tenth tap.
  Q_INVOKABLE void tapHeading();

 protected:
  void onInit() override;
  void onReady() override;
  void onClose() override;

 private:
  void onPageShow();
  void startBluetooth();
  QCoro::Task<void> wakeBluetooth();
  QCoro::Task<void> wakeAdapter();
  QCoro::Task<void> visitLibrary();
  void refreshEditSelection();
  void loadPreviews();
  // Others every time.
  void showPreviews(QList<LibraryScene> scenes);

  const Services services_;
  enum class Bluetooth { Asleep, Waking, Awake } bluetooth_ = Bluetooth::Asleep;
  Timer brightnessEnd_;
  Timer bluetoothRetry_;
};

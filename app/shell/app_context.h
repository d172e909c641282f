#pragma once

#include <memory>

#include "app_database.h"
#include "app_launch.h"
#include "app_lifecycle.h"
#include "app_update_controller.h"
#include "area_manager.h"
#include "ble_adapter.h"
#include "ble_permissions.h"
#include "bluetooth_availability_gate.h"
#include "clock.h"
#include "color_bridge.h"
#include "container.h"
#include "covered_lights.h"
#include "debug_log.h"
#include "desktop_capture_client.h"
#include "device_color_writer.h"
#include "device_manager.h"
#include "device_preview_service.h"
#include "effect_preset_catalogue.h"
#include "feedback_service.h"
#include "firmware_flow_registry.h"
#include "firmware_update_controller.h"
#include "flags.h"
#include "home_card.h"
#include "image_picker.h"
#include "library_covers.h"
#include "light_clocks.h"
#include "light_loans.h"
#include "light_registry.h"
#include "light_services.h"
#include "navigator.h"
#include "notices.h"
#include "plugin_channels.h"
#include "preferences.h"
#include "pulsewell_native_ffi.h"
#include "reactive_ble_facade.h"
#include "reconnect_scheduler.h"
#include "route_visibility_observer.h"
#include "scene_library_repository.h"
#include "scene_memory.h"
#include "scene_runtime_store.h"
#include "server_environment.h"
#include "settings.h"
#include "storage.h"

class QQmlEngine;

// The road to the lights: the system's Bluetooth, or a room of simulated lights.
using MakeBlePlugin = std::function<std::shared_ptr<BlePlugin>(Clock&, const Settings&)>;

// What somebody was still waiting for comes too late when all else is gone.
struct LastAnswers {
  ~LastAnswers();
};

// All services that live as long as the application. Made first, gone last; nothing else is global.
// Members are destroyed from below: who uses another stands below it.
class AppContext {
 public:
  // Without a plug-in no light can be reached.
  explicit AppContext(Storage storage, const MakeBlePlugin& makeBlePlugin = {},
                      Settings settings = Settings::fromEnvironment(),
                      std::unique_ptr<Clock> clock = std::make_unique<SystemClock>());
  ~AppContext();
  AppContext(const AppContext&) = delete;
  AppContext& operator=(const AppContext&) = delete;

  // The program ends: closes all pages, and gives the lights a moment to show again what they did
  // before somebody tried something on them.
  void close();

  // The context behind a QML engine, for the singletons of the pages.
  static AppContext& of(QQmlEngine& engine);
  void attachTo(QQmlEngine& engine);

  const LastAnswers lastAnswers;
  const std::shared_ptr<Clock> clock;
  const Settings settings;
  const Storage storage;
  DebugLog log;
  AppLaunch launch;
  AppLifecycle lifecycle;
  PluginChannels plugins;
  DesktopCaptureClient capture{plugins};
  PulsewellNativeFfi rhythmEngine;
  Preferences preferences;
  ConsentFlag consent;
  ServerEnvironment serverEnvironment;
  AppDatabase database;
  BleAdapterFactory adapters;
  ColorBridge colors;
  LightServices lightServices;
  DeviceStatusService deviceStatus;
  DeviceManager devices;
  LightClocks lightClocks;
  Timer whoShines{*clock};  // Is asked now and then.
  UnfinishedUpdates unfinishedUpdates;
  FirmwareRepository firmware;
  FirmwareUpdateController firmwareUpdates;
  ReconnectScheduler reconnects;
  WindowsPermissionService blePermissions;
  QStringList refusedLights;  // Those that would not let us in since the start, the last one last.
  BluetoothAvailabilityGate bluetoothGate;
  AreaManager areas;
  LightRegistry lights;
  LightLoans loans;
  // How picked colours reach them.
  ReactiveBleFacade writeQueues;
  DeviceColorWriter colorWriter;
  SceneThumbnailCache sceneThumbnails;
  SceneManager scenes;
  SceneViewModelFactory sceneViewModels;
  SceneMemory sceneMemory;
  CoveredLights coveredLights;
  SceneRuntimeStore sceneRuntime;
  DevicePreviewService previews;
  SceneLibraryApiClient sceneLibraryServer;
  SceneLibraryRepository sceneLibrary;
  LibraryCovers libraryCovers;
  EffectPresetCatalogue effectPresets;
  Notices notices;
  Container container;
  Navigator navigator;
  RouteVisibilityObserver routeVisibility;
  FirmwareFlowRegistry firmwarePages;
  AppUpdateController appUpdates;
  FeedbackService feedback;
  // The cards of the home screen, where there are any.
  HomeCardStore homeCards;
  // The program's shell hands in the system's window for choosing files.
  ImagePicker pickImages = [](int) { return finished(QStringList()); };
};

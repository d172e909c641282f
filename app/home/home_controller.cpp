#include "home_controller.h"

#include <QRandomGenerator>

#include "ble_adapter.h"
#include "ble_permissions.h"
#include "log.h"
#include "scene_preview.h"
#include "tasks.h"

using namespace std::chrono_literals;

namespace {
const QString kRoute = QStringLiteral("/home");
}

HomeController::HomeController(Services services)
    : services_(services), brightnessEnd_(services.clock), bluetoothRetry_(services.clock) {
  const auto refresh = [this] { refreshEditSelection(); };
  connect(this, &HomeController::pageModeChanged, this, refresh);
  connect(services_.scenes.get(), &HomeSceneController::selectedSceneIdsChanged, this, refresh);
  connect(services_.lights.get(), &EditableDeviceGridController::selectedDeviceIdsChanged, this,
          refresh);
}

void HomeController::setEditMode(bool editing) {
  appLog(QStringLiteral("[HomeController] setEditMode %1").arg(QVariant(editing).toString()));
  storePageMode(editing ? HomePageMode::Editing : HomePageMode::Normal);
  services_.scenes->setEditing(editing);
  if (!editing) services_.lights->clearSelection();
}

void HomeController::refreshEditSelection() {
  const bool isEditing = pageMode() == HomePageMode::Editing;
  storeEditSelection(isEditing
                         ? services_.scenes->selectedNames() + services_.lights->selectedNames()
                         : QStringList());
}

void HomeController::deleteSelected() {
  if (services_.scenes->deleteSelectedScenes()) services_.lights->removeSelectedDevices();
}

void HomeController::showBrightness(bool held) {
  if (pageMode() == HomePageMode::Editing) return;
  storePageMode(HomePageMode::Brightness);
  if (held) return brightnessEnd_.stop();
  brightnessEnd_.start(300ms, [this] {
    if (pageMode() == HomePageMode::Brightness) storePageMode(HomePageMode::Normal);
  });
}

void HomeController::openColorPicker(PairedLight* light) {
  if (light->ready()) {
    services_.navigator.push(QStringLiteral("/color-picker"),
                             {.value = QVariant::fromValue(light->device())});
  } else {
    appLog(QStringLiteral("_openColorPicker availability=%1").arg(enumText(light->availability())));
    services_.notices.toast(services_.bluetooth.outOfReachText(light->name()));
  }
}

void HomeController::openFirmwareUpdate(PairedLight* light) {
  services_.openFirmwareUpdate(light->device());
}

void HomeController::tapHeading() {
  if (const auto change = services_.server.tap()) services_.notices.toast(*change);
}

void HomeController::onReady() {
  storeHasBeenSeen(true);
  startBluetooth();
  loadPreviews();
}

void HomeController::openLibrary() { spawn(visitLibrary(), "[SceneLibraryEntry]"); }

QCoro::Task<void> HomeController::visitLibrary() {
  const auto alive = keepAlive();
  const bool opened = co_await services_.scenes->openScenePod();
  if (opened) loadPreviews();  // It may hold others now.
}

void HomeController::loadPreviews() {
  try {
    showPreviews(services_.libraryScenes());
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[SceneLibraryEntry] Failed to load previews: ") +
           QString::fromUtf8(error.what()));
  }
}

void HomeController::showPreviews(QList<LibraryScene> scenes) {
  std::shuffle(scenes.begin(), scenes.end(), *QRandomGenerator::global());
  QVariantList previews;
  for (const LibraryScene& scene : scenes.mid(0, 3)) {
    previews.append(QVariant::fromValue(ScenePreview::of(scene)));
  }
  storeScenePreviews(previews);
}

void HomeController::onInit() {
  services_.visibility.registerRoute(
      kRoute, {.onShow = [this] { onPageShow(); },
               .onHide = [] { appLog(QStringLiteral("[HomeController] onPageHide")); }});
  appLog(QStringLiteral("[RouteAwareMixin] 注册控制器: HomeController"));
}

void HomeController::onClose() {
  // Who still waits for Bluetooth may outlive the clock.
  brightnessEnd_.stop();
  bluetoothRetry_.stop();
  services_.visibility.unregisterRoute(kRoute);
  appLog(QStringLiteral("[RouteAwareMixin] 注销控制器: HomeController"));
}

void HomeController::onPageShow() {
  appLog(QStringLiteral("[HomeController] onPageShow"));
  startBluetooth();
}

void HomeController::startBluetooth() {
  if (!services_.adapters || bluetooth_ != Bluetooth::Asleep) return;
  bluetooth_ = Bluetooth::Waking;
  spawn(wakeBluetooth(), "[HomeController]");
}

// Bluetooth takes a moment to come up, so it begins before somebody waits for it.
QCoro::Task<void> HomeController::wakeBluetooth() {
  const auto alive = keepAlive();
  Bluetooth result = Bluetooth::Asleep;
  try {
    const BlePermissionService::Summary allowed = co_await services_.permissions.readinessSummary();
    if (allowed.canScan) {
      co_await wakeAdapter();
      result = Bluetooth::Awake;
    } else {
      appLog(QStringLiteral("蓝牙初始化跳过: canScan=false isPermanentlyDenied=") +
             QVariant(allowed.anyPermanentlyDenied).toString());
    }
  } catch (const std::exception& error) {
    appLog(QStringLiteral("蓝牙初始化失败: ") + error.what());
    if (isClosed()) co_return;
    bluetoothRetry_.start(1s, [this] {
      bluetooth_ = Bluetooth::Asleep;
      startBluetooth();
    });
    co_return;
  }
  bluetooth_ = result;
}

// What is the matter with it, the person hears elsewhere.
QCoro::Task<void> HomeController::wakeAdapter() {
  try {
    const AdapterBluetoothState state = co_await services_.adapters->create()->bluetoothState();
    if (state != AdapterBluetoothState::On) {
      appLog(QStringLiteral("蓝牙未开启，当前状态: %1").arg(enumText(state)));
    }
  } catch (const std::exception& error) {
    appLog(QStringLiteral("蓝牙准备失败: ") + error.what());
  }
}

#include "moc_home_controller.cpp"

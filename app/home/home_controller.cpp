#include "home_controller.h"

#include <QRandomGenerator>

#include "ble_adapter.h"
#include "log.h"
#include "scene_preview.h"
#include "tasks.h"

using namespace std::chrono_literals;

HomeController::HomeController(Services services) : services_(services) {
  brightnessEnd_.setSingleShot(true);
  brightnessEnd_.setInterval(300ms);
  connect(&brightnessEnd_, &QTimer::timeout, this, [this] {
    if (pageMode() == HomePageMode::Brightness) storePageMode(HomePageMode::Normal);
  });
}

void HomeController::setEditMode(bool editing) {
  appLog(QStringLiteral("[HomeController] setEditMode %1").arg(QVariant(editing).toString()));
  storePageMode(editing ? HomePageMode::Editing : HomePageMode::Normal);
}

void HomeController::showBrightness(bool held) {
  if (pageMode() == HomePageMode::Editing) return;
  storePageMode(HomePageMode::Brightness);
  held ? brightnessEnd_.stop() : brightnessEnd_.start();
}

void HomeController::openColorPicker(PairedLight* light) {
  if (light->ready()) {
    services_.navigator.push(QStringLiteral("/color-picker"),
                             {.value = QVariant::fromValue(light->device())});
  } else {
    appLog(QStringLiteral("_openColorPicker availability=%1").arg(enumText(light->availability())));
  }
}

void HomeController::tapHeading() {
  if (const auto change = services_.server.tap()) services_.notices.toast(*change);
}

void HomeController::onReady() {
  if (services_.adapters) spawn(wakeBluetooth(), "[HomeController]");
  loadPreviews();
}

void HomeController::loadPreviews() {
  try {
    showPreviews(services_.libraryScenes());
  } catch (const std::exception& error) {  // The library can be opened without them.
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

// Bluetooth takes a moment to come up, so it begins before somebody waits for it.
QCoro::Task<void> HomeController::wakeBluetooth() {
  const auto alive = keepAlive();
  const AdapterBluetoothState state = co_await services_.adapters->create()->bluetoothState();
  if (state == AdapterBluetoothState::On) co_return;
  appLog(QStringLiteral("蓝牙未开启，当前状态: %1").arg(enumText(state)));
}

#pragma once

#include "bluetooth_availability_gate.h"
#include "container.h"
#include "desktop_capture_client.h"
#include "following_lights.h"
#include "notices.h"
#include "palette_choice.h"
#include "sync_frame_processor.h"

// What the sheet that chooses lights was closed with.
struct MusicSyncPickerResult {
  QStringList deviceIds;
  bool editsLayout = false;  // The person goes on to the room.
};

// The pages that a session opens. A person who closes one without an answer has changed nothing.
struct SyncPages {
  std::function<QCoro::Task<std::optional<MusicSyncPickerResult>>(QStringList deviceIds)>
      chooseLights;
  // That sheet makes lights glow to tell them apart. Waits until these show again what they did.
  std::function<QCoro::Task<void>(QStringList deviceIds)> lightsRestored;
  std::function<QCoro::Task<std::optional<CaptureSource>>(QList<CaptureSource>)> chooseSource;
  PaletteChoice::Editor editPalette;
  std::function<QCoro::Task<void>(QStringList deviceIds, SyncMode mode)> editLayout;
  // Where the person's lights stand.
  std::function<QCoro::Task<SpatialLayoutRecord>()> loadLayout;
};

// Lets lights follow music, a game or a film: what the person has chosen for it, its start and its
// end. There is one at a time, whichever pages show it, and the sync ends with it.
//
// The lights are borrowed while they follow, and show afterwards what they did before. One for
// which the person chooses something else meanwhile follows no more, and the sync ends with the
// last.
class DesktopSyncSession : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(PaletteChoice* palettes READ palettes CONSTANT)

  // ---- Whether it runs
  OBSERVABLE(DesktopSyncSession, bool, isRunning, storeRunning, false)
  OBSERVABLE(DesktopSyncSession, bool, isBusy, storeBusy, false)  // It starts or stops.
  // Why the last one ended by itself, as a key. Empty: it did not, or another has begun.
  OBSERVABLE(DesktopSyncSession, QString, stopReason, storeStopReason)
  // None before Bluetooth has told. Without it nothing starts, and what runs has stopped.
  OBSERVABLE(DesktopSyncSession, std::optional<AdapterBluetoothState>, bluetooth, storeBluetooth)

  // ---- What the person has chosen
  OBSERVABLE(DesktopSyncSession, sync_values::SyncMode, mode, storeMode, SyncMode::Music)
  OBSERVABLE(DesktopSyncSession, QStringList, deviceIds, storeDeviceIds)
  // A screen or a window, for games and films.
  OBSERVABLE(DesktopSyncSession, std::optional<CaptureSource>, source, storeSource)
  OBSERVABLE(DesktopSyncSession, int, sensitivity, storeSensitivity, 2)           // 1..4
  OBSERVABLE(DesktopSyncSession, double, maxBrightness, storeMaxBrightness, 1.0)  // 0.1..1
  OBSERVABLE(DesktopSyncSession, bool, videoWithAudio, storeVideoWithAudio, true)
  OBSERVABLE(DesktopSyncSession, SpatialLayoutRecord, layout, storeLayout)

  // ---- What it hears, sees and shows: ten times a second at most
  OBSERVABLE(DesktopSyncSession, CaptureSyncState, lastFrame, storeLastFrame)
  OBSERVABLE(DesktopSyncSession, double, peakRise, storePeakRise, 0)  // Of the loudness, 0..1.
  // Of the lights. Empty while nothing runs.
  OBSERVABLE(DesktopSyncSession, QList<QColor>, previewColors, storePreviewColors)
  OBSERVABLE(DesktopSyncSession, double, previewLevel, storePreviewLevel, 0)

 public:
  struct Services {
    Clock& clock;
    DeviceManager& devices;
    DeviceStatusService& deviceStatus;
    LightLoans& loans;
    BluetoothAvailabilityGate& bluetooth;
    DesktopCaptureClient& capture;
    HueSpatialNativeFfi& renderer;
    PulsewellNativeFfi& rhythmEngine;
    Preferences& preferences;
    Notices& notices;
    SyncPages pages;
  };
  explicit DesktopSyncSession(Services services);
  ~DesktopSyncSession() override;

  PaletteChoice* palettes() { return &palettes_; }
  // The chosen lights that can follow now.
  DeviceList eligibleLights() const;

  // Starts or stops. Why a start failed, the person is told.
  Q_INVOKABLE void toggleSync(bool on);

  Q_INVOKABLE void chooseDevices();
  Q_INVOKABLE void chooseSource();

  // Not while a sync runs.
  Q_INVOKABLE void setMode(sync_values::SyncMode mode);
  Q_INVOKABLE void setSensitivity(int level);
  // With every step of the slider; kept when it is let go.
  Q_INVOKABLE void setMaxBrightness(double brightness);
  Q_INVOKABLE void keepMaxBrightness() { applySettings(); }
  Q_INVOKABLE void setVideoWithAudio(bool isOn);
  Q_INVOKABLE void setLightsOn(bool isOn);

 signals:
  // Somebody wants to start, but no light is chosen: the lights' card shakes its head.
  void lightsWanted();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  QCoro::Task<void> toggle(bool on);
  QCoro::Task<void> start();
  QCoro::Task<void> loadLayout();
  QCoro::Task<void> pickLights();
  QCoro::Task<void> pickSource();
  SyncFrameProcessor::Stage stage();
  void askForLights();
  bool startCapture() const;
  void stop();
  void showBrightness(double brightness);
  void stopBecause(const char* reason);
  // None: it has gone.
  std::optional<CaptureSource> sourceAsListed() const;

  void watchBluetooth();
  bool hasBluetooth() const;
  void selectDefaultDisplay();
  void loadSettings();
  // Keeps them, and tells the capture, which may be running.
  void applySettings();
  void pushLights();
  void receive(const CaptureSyncState& state);
  void onCaptureEnd();
  void notify(const char* title, const char* message);

  const Services services_;
  SyncSettingsStore settings_;
  PaletteChoice palettes_;
  FollowingLights following_;
  SyncFrameProcessor processor_;
  Timer lightsWanted_;
  double lastPeak_ = 0;
  std::optional<Clock::Milliseconds> lastRefresh_;
};

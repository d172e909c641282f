#pragma once

#include "desktop_sync_session.h"
#include "lights_watch.h"

// A palette as the page of the sync shows it.
struct PaletteTile {
  Q_GADGET
  QML_VALUE_TYPE(paletteTile)
  Q_PROPERTY(QString id MEMBER id)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QList<QColor> colors MEMBER colors)

 public:
  QString id;
  QString name;
  QList<QColor> colors;

  bool operator==(const PaletteTile&) const = default;
};

// A screen or a window that the lights can follow.
struct SyncSource {
  Q_GADGET
  QML_VALUE_TYPE(syncSource)
  Q_PROPERTY(QString title MEMBER title)
  Q_PROPERTY(QString program MEMBER program)
  Q_PROPERTY(bool isScreen MEMBER isScreen)

 public:
  QString title;
  QString program;
  bool isScreen = false;

  bool operator==(const SyncSource&) const = default;
};

// What the page of the sync shows of its session.
class SyncView : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(DesktopSyncSession* session READ session CONSTANT)
  OBSERVABLE(SyncView, int, lightCount, storeLightCount, 0)
  OBSERVABLE(SyncView, QString, lightNames, storeLightNames)
  OBSERVABLE(SyncView, bool, anyLightOn, storeAnyLightOn, false)
  OBSERVABLE(SyncView, QString, sourceTitle, storeSourceTitle)
  OBSERVABLE(SyncView, QString, stats, storeStats)
  OBSERVABLE(SyncView, double, loudness, storeLoudness, 0)
  OBSERVABLE(SyncView, QList<PaletteTile>, palettes, storePalettes)
  // Why nothing can start, in place of the button's text and as a key. Empty: it can.
  OBSERVABLE(SyncView, QString, problem, storeProblem)
  OBSERVABLE(SyncView, bool, isBluetoothOff, storeBluetoothOff, false)
  // The colours of the lights, or of the palette while they are not known.
  OBSERVABLE(SyncView, QList<QColor>, colors, storeColors)
  OBSERVABLE(SyncView, double, glow, storeGlow, 0)  // 0..1
  // What the card of the lights shines in. Empty while they follow nothing.
  OBSERVABLE(SyncView, QList<QColor>, cardColors, storeCardColors)

 public:
  SyncView(std::shared_ptr<DesktopSyncSession> session, DeviceManager& devices,
           DeviceStatusService& status, Notices& notices);

  DesktopSyncSession* session() const { return session_.get(); }

  Q_INVOKABLE void openBluetoothSettings();

 protected:
  void onInit() override;

 private:
  void refresh();
  void refreshColors();

  const std::shared_ptr<DesktopSyncSession> session_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  Notices& notices_;
  Coalesced refresh_{[this] { refresh(); }};
  LightsWatch watch_{{.look = {&BleDevice::powerChanged},
                      .abilities = {&DeviceCapabilities::phoneMicrophoneRhythmSupportChanged},
                      .links = &status_},
                     [this] { refresh_.request(); }};
  Coalesced refreshColors_{[this] { refreshColors(); }};
};

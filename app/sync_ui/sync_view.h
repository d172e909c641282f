#pragma once

#include "desktop_sync_session.h"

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

// A light, a screen or a window that a person can choose for the sync.
struct SyncOption {
  Q_GADGET
  QML_VALUE_TYPE(syncOption)
  Q_PROPERTY(QString id MEMBER id)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QString note MEMBER note)
  Q_PROPERTY(bool chosen MEMBER chosen)

 public:
  QString id;
  QString name;
  QString note;
  bool chosen = false;

  bool operator==(const SyncOption&) const = default;
};

// What the page of the sync shows of its session.
class SyncView : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(DesktopSyncSession* session READ session CONSTANT)
  OBSERVABLE(SyncView, int, lightCount, storeLightCount, 0)
  OBSERVABLE(SyncView, bool, anyLightOn, storeAnyLightOn, false)
  OBSERVABLE(SyncView, QString, sourceTitle, storeSourceTitle)
  OBSERVABLE(SyncView, QString, stats, storeStats)
  OBSERVABLE(SyncView, double, loudness, storeLoudness, 0)
  OBSERVABLE(SyncView, QList<PaletteTile>, palettes, storePalettes)
  // Why nothing can start, as the keys of a title and a text. Empty: it can.
  OBSERVABLE(SyncView, QString, problem, storeProblem)

 public:
  SyncView(std::shared_ptr<DesktopSyncSession> session, DeviceManager& devices,
           DeviceStatusService& status);

  DesktopSyncSession* session() const { return session_.get(); }

 protected:
  void onInit() override;

 private:
  void followLights();
  void refresh();

  const std::shared_ptr<DesktopSyncSession> session_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  std::unique_ptr<QObject> lightWatch_;
  Coalesced refresh_{[this] { refresh(); }};
};

// Lights that can follow music and the screen, for the sheet that chooses among them.
QList<SyncOption> lightOptions(DeviceManager& devices, DeviceStatusService& status,
                               const QStringList& chosen);

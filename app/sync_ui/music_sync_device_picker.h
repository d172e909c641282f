#pragma once

#include <QQmlListProperty>

#include "desktop_sync_session.h"
#include "music_sync_preview_session.h"

// A light in the sheet that chooses those which follow music.
class SyncPickerLight : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with the sheet")
  Q_PROPERTY(QString deviceId READ deviceId CONSTANT)
  Q_PROPERTY(int iconNumber READ iconNumber CONSTANT)
  OBSERVABLE(SyncPickerLight, QString, name, storeName)
  // What stands for a light without an icon of its own.
  OBSERVABLE(SyncPickerLight, light_enums::DeviceCategory, kind, storeKind)
  OBSERVABLE(SyncPickerLight, QString, picture, storePicture)
  OBSERVABLE(SyncPickerLight, bool, ready, storeReady, false)
  OBSERVABLE(SyncPickerLight, bool, capable, storeCapable, false)
  OBSERVABLE(SyncPickerLight, bool, selected, storeSelected, false)

 public:
  SyncPickerLight(std::shared_ptr<BleDevice> light, DeviceStatusService& status, QObject* parent);

  const QString& deviceId() const { return light_->deviceId(); }
  int iconNumber() const { return light_->iconCode(); }
  bool isOn() const { return light_->power(); }

 private:
  void refresh();

  const std::shared_ptr<BleDevice> light_;
  DeviceStatusService& status_;
};

// Chooses up to three lights. Meanwhile each shows on which side it is: the chosen ones glow blue,
// the others pink. Those that are off stay so until somebody taps them.
class MusicSyncDevicePicker : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its sheet")
  Q_PROPERTY(QQmlListProperty<SyncPickerLight> lights READ lights CONSTANT)
  Q_PROPERTY(int most READ most CONSTANT)
  OBSERVABLE(MusicSyncDevicePicker, int, count, storeCount, 0)
  OBSERVABLE(MusicSyncDevicePicker, bool, canSave, storeCanSave, false)
  OBSERVABLE(MusicSyncDevicePicker, bool, canEditLayout, storeCanEditLayout, false)

 public:
  MusicSyncDevicePicker(const QStringList& chosen, const DeviceList& devices,
                        DeviceStatusService& status, Notices& notices,
                        std::shared_ptr<MusicSyncPreviewSession> previews);

  QQmlListProperty<SyncPickerLight> lights() { return {this, &lights_}; }
  int most() const { return 3; }

  Q_INVOKABLE void toggle(SyncPickerLight* light);
  // What the sheet closes with.
  Q_INVOKABLE QVariant result(bool editsLayout) const;

  // The sheet has closed. The lights show again what they showed before.
  void endPreviews() { previews_->restoreAllOnce(); }

 protected:
  void onReady() override;
  void onClose() override { endPreviews(); }

 private:
  void refresh();
  void preview(const SyncPickerLight& light);

  Notices& notices_;
  const std::shared_ptr<MusicSyncPreviewSession> previews_;
  QList<SyncPickerLight*> lights_;  // Its children.
};

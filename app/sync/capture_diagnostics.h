#pragma once

#include <QtQml/qqml.h>

#include "container.h"
#include "desktop_capture_client.h"
#include "observable.h"

// For the support: captures without any light, and shows what comes in.
class CaptureDiagnostics : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(CaptureDiagnostics, CapturePermissionStatus, permission, storePermission,
             CapturePermissionStatus::Unknown)
  OBSERVABLE(CaptureDiagnostics, QList<CaptureSource>, sources, storeSources)
  OBSERVABLE(CaptureDiagnostics, std::optional<CaptureSource>, source, storeSource)
  OBSERVABLE(CaptureDiagnostics, CaptureSyncState, lastFrame, storeLastFrame)

 public:
  explicit CaptureDiagnostics(DesktopCaptureClient& capture) : capture_(capture) {}

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void requestPermission();
  Q_INVOKABLE void selectSource(int index);  // Not while a capture runs.
  Q_INVOKABLE void toggleCapture();
  Q_INVOKABLE void presentSystemPicker() { capture_.presentSystemPicker(); }
  Q_INVOKABLE void openSystemPermissionSettings() { capture_.openSystemPermissionSettings(); }
  Q_INVOKABLE void relaunchApp() { capture_.relaunchApp(); }

 signals:
  // Shown for four seconds.
  void told(const QString& message);
  // The system wants the application to start anew before it may capture.
  void relaunchWanted();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  DesktopCaptureClient& capture_;
  bool hasStarted_ = false;
  Subscription frames_;
  Subscription relaunches_;
};

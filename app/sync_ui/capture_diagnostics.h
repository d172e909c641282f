/*
 * Holds the state of a diagnostic capture and the actions on it. The permission, the sources, the
 * chosen source and the last frame are stored; the other readable values are worked out from them
 * at each read and share their change signals. The actions go to the capture client, and what they
 * bring about comes back through its signals or a refresh.
 */
#pragma once

#include <QtQml/qqml.h>

#include "capture_colors.h"
#include "container.h"
#include "desktop_capture_client.h"
#include "observable.h"

// For the support: captures without any light, and shows what comes in.
class CaptureDiagnostics : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool isGranted READ isGranted NOTIFY permissionChanged)
  Q_PROPERTY(QStringList sourceTexts READ sourceTexts NOTIFY sourcesChanged)
  Q_PROPERTY(int sourceIndex READ sourceIndex NOTIFY sourceChanged)
  Q_PROPERTY(bool isCapturing READ isCapturing NOTIFY lastFrameChanged)
  Q_PROPERTY(double fps READ fps NOTIFY lastFrameChanged)
  Q_PROPERTY(double loudness READ loudness NOTIFY lastFrameChanged)
  Q_PROPERTY(double frameCount READ frameCount NOTIFY lastFrameChanged)
  Q_PROPERTY(QList<QColor> edges READ edges NOTIFY lastFrameChanged)
  Q_PROPERTY(QString sampleText READ sampleText NOTIFY lastFrameChanged)
  OBSERVABLE(CaptureDiagnostics, CapturePermissionStatus, permission, storePermission,
             CapturePermissionStatus::Unknown)
  OBSERVABLE(CaptureDiagnostics, QList<CaptureSource>, sources, storeSources)
  OBSERVABLE(CaptureDiagnostics, std::optional<CaptureSource>, source, storeSource)
  OBSERVABLE(CaptureDiagnostics, CaptureSyncState, lastFrame, storeLastFrame)

 public:
  explicit CaptureDiagnostics(DesktopCaptureClient& capture) : capture_(capture) {}

  // Denied, Restricted and Unknown all count as not granted.
  bool isGranted() const { return permission() == CapturePermissionStatus::Granted; }
  QStringList sourceTexts() const;
  int sourceIndex() const;  // -1: none.
  bool isCapturing() const { return lastFrame().isCapturing; }
  double fps() const { return lastFrame().fps; }
  double loudness() const { return lastFrame().audioPeak; }
  // A double, since numbers in QML are doubles; whole counts stay exact up to 2^53.
  double frameCount() const { return double(lastFrame().processedFrames); }
  QList<QColor> edges() const { return edgeSamples(lastFrame().colorGrid); }
  // Takes the loudness as an argument, so a binding that passes the loudness property is evaluated
  // again with each change of the frame. The method has no change signal of its own.
  Q_INVOKABLE QList<QColor> gradient(double loudness) const {
    return rhythmGradientColors(loudness);
  }
  QString sampleText() const;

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
  // The system wants the application to start anew before it may capture. Comes once.
  void relaunchWanted();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  // Not owned. It has to outlive this object, as onClose still calls it.
  DesktopCaptureClient& capture_;
  // True after a successful start from here until toggleCapture stops it. It tells onClose whether
  // the capture is its own to stop.
  bool hasStarted_ = false;
  // Isn't set back, so relaunchWanted comes once in the life of this object.
  bool hasAskedForRelaunch_ = false;
};

#pragma once

#include <QObject>

#include "capture_event_reader.h"
#include "plugin_channels.h"
#include "sync_values.h"

// A light as a line through the room, from -1 to 1 in each direction.
struct SpatialFixture {
  QString deviceId;
  int segmentCount = 1;
  double startX = 0, startY = 0, startZ = 0;
  double endX = 0, endY = 0, endZ = 0;
};

// The way to the plug-in that captures the screen and what the computer plays. Nothing here throws:
// where there is no plug-in, or it refuses, the answers are those of a computer that can't capture.
class DesktopCaptureClient : public QObject {
  Q_OBJECT

 public:
  explicit DesktopCaptureClient(PluginChannels& plugins);

  CapturePermissionStatus checkPermission() const;
  bool requestPermission() const;
  void openSystemPermissionSettings() const { send("openSystemPermissionSettings"); }
  void presentSystemPicker() const { send("presentSystemPicker"); }
  void relaunchApp() const { send("relaunchApp"); }

  QList<CaptureSource> getAvailableSources() const;
  // Takes the place of a capture that runs.
  bool startCapture(CaptureTargetType type, qint64 id, bool hasSound = true) const;
  void stopCapture() const { send("stopCapture"); }

  void configureGraphicsAudioBaseScale(double scale) const;
  void setRhythmPalette(const QList<XyPoint>& points, const QList<QColor>& colors) const;
  void setRhythmSegmentCount(int count) const;         // 1..16
  void setRhythmMasterBrightness(double value) const;  // 0..4
  void setAudioSensitivity(int level) const;           // 1..4
  void setSpatialFixtures(const QList<SpatialFixture>& fixtures) const;

 signals:
  void frameEvents(const CaptureSyncState& state);
  // The system wants the application to start anew before it may capture.
  void relaunchRequests();
  // The system allows the capture by now. Ours needs no leave, and never tells.
  void permissionGrants();

 private:
  // Null when it failed or answered nothing.
  channel::Value send(const char* method, channel::Map arguments = {}) const;
  void receive(const channel::Value& event);

  PluginChannels& plugins_;
  CaptureEventReader reader_;
};

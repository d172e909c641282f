/*
 * Drives a capture by hand and turns what the capture client reports into values that a page can
 * show. Frames come in by signal and are stored whole, so the running state, the rate, the
 * loudness and the colours follow from the last one. Permission and sources are read when refresh
 * runs: at the start, after a grant or on request.
 */
#include "capture_diagnostics.h"

void CaptureDiagnostics::onInit() {
  connect(&capture_, &DesktopCaptureClient::frameEvents, this, &CaptureDiagnostics::storeLastFrame);
  connect(&capture_, &DesktopCaptureClient::relaunchRequests, this, [this] {
    // The exchange sets the flag and hands back its old value, so a client that asks repeatedly is
    // passed on once.
    if (!std::exchange(hasAskedForRelaunch_, true)) emit relaunchWanted();
  });
  connect(&capture_, &DesktopCaptureClient::permissionGrants, this, &CaptureDiagnostics::refresh);
  refresh();
}

void CaptureDiagnostics::onClose() {
  // Comes before the stop, so that whatever the client emits while stopping no longer reaches this
  // object.
  capture_.disconnect(this);
  if (hasStarted_) capture_.stopCapture();  // Else it belongs to a sync.
}

void CaptureDiagnostics::refresh() {
  storePermission(capture_.checkPermission());
  storeSources(capture_.getAvailableSources());
  // Each refresh puts the choice back to the first source. With an empty list the earlier choice
  // stays, and sourceIndex gives -1 for it.
  if (!sources().isEmpty()) storeSource(sources().first());
}

void CaptureDiagnostics::requestPermission() {
  const bool isGranted = capture_.requestPermission();
  refresh();
  emit told(isGranted ? QStringLiteral("录屏与系统音频授权成功！")
                      : QStringLiteral("系统授权弹窗已调起。如果在【系统设置】中勾选允许，App "
                                       "将提示自动重启激活。"));
}

QStringList CaptureDiagnostics::sourceTexts() const {
  QStringList texts;
  for (const CaptureSource& source : sources()) {
    texts << QStringLiteral("%1 (%2) [%3x%4]")
                 .arg(source.title, source.appName)
                 .arg(int(source.bounds.width()))
                 .arg(int(source.bounds.height()));
  }
  return texts;
}

int CaptureDiagnostics::sourceIndex() const {
  return source() ? int(sources().indexOf(*source())) : -1;
}

QString CaptureDiagnostics::sampleText() const {
  const QColor sample = edges().first();
  const XyYColor measured = srgbToXyY(sample);
  return QStringLiteral("sRGB 采样色: RGB(%1, %2, %3)\nCIE 1931 坐标: x = %4, y = %5 (亮度 Y: %6)")
      .arg(sample.red())
      .arg(sample.green())
      .arg(sample.blue())
      .arg(measured.x, 0, 'f', 4)
      .arg(measured.y, 0, 'f', 4)
      .arg(measured.luminance, 0, 'f', 3);
}

void CaptureDiagnostics::selectSource(int index) {
  if (!lastFrame().isCapturing && index >= 0 && index < sources().size()) {
    storeSource(sources()[index]);
  }
}

void CaptureDiagnostics::toggleCapture() {
  if (lastFrame().isCapturing) {
    // Cleared so that onClose doesn't stop a capture that somebody else starts later.
    hasStarted_ = false;
    return capture_.stopCapture();
  }
  // Without a chosen source this is a display with the id 0, the defaults of CaptureSource.
  const CaptureSource target = source().value_or(CaptureSource());
  hasStarted_ = capture_.startCapture(target.targetType, target.id);
  if (!hasStarted_) emit told(QStringLiteral("启动采集失败，请检查系统权限与设备状态。"));
}

#include "moc_capture_diagnostics.cpp"

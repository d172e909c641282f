/*
 * Gives typed access to the capture plug-in. Requests go out as a method name with a map of
 * arguments, mostly through send(), which reduces every failure to a null value that the callers
 * turn into false or an empty list. In the other direction, the constructor listens on both
 * channels and turns what arrives into signals; receive() sorts the stream into relaunch requests
 * and frames.
 */
#include "desktop_capture_client.h"

#include <algorithm>

#include "log.h"

namespace {

using channel::IntegerIn;
using channel::List;
using channel::Map;
using channel::NumberIn;
using channel::TextIn;
using channel::Value;

const QString kCalls = QStringLiteral("com.vantrel.desktop_capture");
const QString kEvents = QStringLiteral("com.vantrel.desktop_capture/stream");

// Null and values of other types count as false, so a call that failed looks like one that was
// refused.
bool isTrue(const Value& value) {
  const bool* const flag = value.As<bool>();
  return flag && *flag;
}

CaptureSource sourceFrom(const Value& map) {
  // Clamped before the cast so that the enum never holds a number outside 0 to 2: a type of 7
  // becomes 2.
  const auto type = std::clamp<qint64>(IntegerIn(map, "targetType"), 0, 2);
  return {.id = IntegerIn(map, "id"),
          .title = QString::fromStdString(TextIn(map, "title", "Screen / Window")),
          .appName = QString::fromStdString(TextIn(map, "appName")),
          .targetType = CaptureTargetType(type),
          .bounds = {NumberIn(map, "left"), NumberIn(map, "top"), NumberIn(map, "width"),
                     NumberIn(map, "height")}};
}

Map mapOf(const SpatialFixture& fixture) {
  return {{"deviceId", fixture.deviceId.toStdString()},
          {"segmentCount", fixture.segmentCount},
          {"startX", fixture.startX},
          {"startY", fixture.startY},
          {"startZ", fixture.startZ},
          {"endX", fixture.endX},
          {"endY", fixture.endY},
          {"endZ", fixture.endZ}};
}

}  // namespace

DesktopCaptureClient::DesktopCaptureClient(PluginChannels& plugins) : plugins_(plugins) {
  plugins.listen(kEvents, [this](const Value& event) { receive(event); });
  // The channel for our calls also carries calls from the plug-in to us; those with other method
  // names are ignored.
  plugins.listen(kCalls, [this](const Value& call) {
    if (TextIn(call, "method") == "onPermissionGranted") emit permissionGrants();
  });
}

CapturePermissionStatus DesktopCaptureClient::checkPermission() const {
  // Bypasses send(), which would make a failed call look like a null answer. Here a failure is
  // Unknown, while an answer without an integer counts as status 0.
  const auto answer = plugins_.call(kCalls, {"checkPermission", {}});
  const Value* const value = std::get_if<Value>(&answer);
  if (!value) return CapturePermissionStatus::Unknown;
  return CapturePermissionStatus(std::clamp<qint64>(value->AsInteger().value_or(0), 0, 3));
}

bool DesktopCaptureClient::requestPermission() const { return isTrue(send("requestPermission")); }

QList<CaptureSource> DesktopCaptureClient::getAvailableSources() const {
  const Value answer = send("getAvailableSources");
  QList<CaptureSource> sources;
  const List* const maps = answer.As<List>();
  // An answer that is no list, such as the null of a failed call, gives no sources.
  for (const Value& map : maps ? *maps : List()) sources.append(sourceFrom(map));
  return sources;
}

bool DesktopCaptureClient::startCapture(CaptureTargetType type, qint64 id, bool hasSound) const {
  return isTrue(
      send("startCapture",
           {{"targetType", int(type)}, {"targetId", int64_t(id)}, {"enableAudio", hasSound}}));
}

void DesktopCaptureClient::configureGraphicsAudioBaseScale(double scale) const {
  send("configureGraphicsAudioBaseScale", {{"baseScale", scale}});
}

void DesktopCaptureClient::setRhythmPalette(const QList<XyPoint>& points,
                                            const QList<QColor>& colors) const {
  List xyPairs, rgbBytes;
  // Both lists are flat, without a mark between entries: two points become x, y, x, y, and pure
  // red becomes 255, 0, 0. The order within each group is what gives the numbers their meaning.
  for (const XyPoint& point : points) xyPairs.insert(xyPairs.end(), {point.x, point.y});
  for (const QColor& color : colors) {
    rgbBytes.insert(rgbBytes.end(), {color.red(), color.green(), color.blue()});
  }
  send("setRhythmPalette", {{"xyPairs", std::move(xyPairs)}, {"rgbBytes", std::move(rgbBytes)}});
}

void DesktopCaptureClient::setRhythmSegmentCount(int count) const {
  // A count outside the range is moved to the nearest end, not refused: 0 becomes 1 and 40 becomes
  // 16.
  send("setRhythmSegmentCount", {{"count", std::clamp(count, 1, 16)}});
}

void DesktopCaptureClient::setRhythmMasterBrightness(double value) const {
  send("setRhythmMasterBrightness", {{"value", std::clamp(value, 0.0, 4.0)}});
}

void DesktopCaptureClient::setAudioSensitivity(int level) const {
  // Our levels count from 1, those sent from 0: level 2 goes out as 1, and 9 is first cut to 4 and
  // goes out as 3.
  send("setAudioSensitivity", {{"level", std::clamp(level, 1, 4) - 1}});
}

void DesktopCaptureClient::setSpatialFixtures(const QList<SpatialFixture>& fixtures) const {
  List list;
  for (const SpatialFixture& fixture : fixtures) list.push_back(mapOf(fixture));
  // The call carries the full list each time, and goes out for an empty one too.
  send("setSpatialFixtures", {{"fixtures", std::move(list)}});
}

// Only a MethodError is logged. Any other outcome without a value returns null silently.
Value DesktopCaptureClient::send(const char* method, Map arguments) const {
  auto answer = plugins_.call(kCalls, {method, std::move(arguments)});
  if (Value* const value = std::get_if<Value>(&answer)) return std::move(*value);
  // It does not know every method, but a capture that can't start has a reason.
  if (const auto* const error = std::get_if<channel::MethodError>(&answer)) {
    appLog(QStringLiteral("[DesktopCaptureClient] %1: %2")
               .arg(QString::fromUtf8(method), QString::fromStdString(error->message)));
  }
  return {};
}

void DesktopCaptureClient::receive(const Value& event) {
  // Events that are no map are dropped. A relaunch request ends the handling, so it is never read
  // as a frame as well.
  if (!event.As<Map>()) return;
  if (channel::BoolIn(event, "needsRelaunch")) return emit relaunchRequests();
  emit frameEvents(reader_.read(event));
}

#include "moc_desktop_capture_client.cpp"

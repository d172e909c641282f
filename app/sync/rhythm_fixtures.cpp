#include "rhythm_fixtures.h"

#include <algorithm>
#include <cstring>

#include "desktop_capture_client.h"
#include "light_channels.h"
#include "pulsewell_native_ffi.h"

namespace {

QList<SpatialFixture> fixturesOf(const DeviceList& lights, const SpatialLayoutRecord& layout) {
  QList<SpatialFixture> fixtures;
  for (int index = 0; index < lights.size(); ++index) {
    const BleDevice& light = *lights[index];
    const LightEnds ends = endsOf(layout, light.deviceId(), index);
    fixtures.append({.deviceId = light.deviceId(),
                     .segmentCount = light.capabilities().rhythmSegmentCount(),
                     .startX = ends.start.x,
                     .startY = ends.start.y,
                     .startZ = ends.start.z,
                     .endX = ends.end.x,
                     .endY = ends.end.y,
                     .endZ = ends.end.z});
  }
  return fixtures;
}

PulsewellFixture engineFixture(const SpatialFixture& fixture) {
  PulsewellFixture record{.device_id = {},
                          .segment_count = fixture.segmentCount,
                          .start_x = float(fixture.startX),
                          .start_y = float(fixture.startY),
                          .start_z = float(fixture.startZ),
                          .end_x = float(fixture.endX),
                          .end_y = float(fixture.endY),
                          .end_z = float(fixture.endZ)};
  const QByteArray id = fixture.deviceId.toLatin1().left(sizeof record.device_id - 1);
  std::memcpy(record.device_id, id.constData(), size_t(id.size()));
  return record;
}

}  // namespace

void pushRhythmFixtures(const DeviceList& lights, const SpatialLayoutRecord& layout,
                        const DesktopCaptureClient& capture, PulsewellNativeFfi& engine) {
  capture.setRhythmSegmentCount(
      lights.isEmpty() ? 3 : lights.first()->capabilities().rhythmSegmentCount());
  if (lights.isEmpty()) return;
  const QList<SpatialFixture> fixtures = fixturesOf(lights, layout);
  std::vector<PulsewellFixture> engineFixtures;
  std::ranges::transform(fixtures, std::back_inserter(engineFixtures), engineFixture);
  engine.setSpatialFixtures(engineFixtures);
  capture.setSpatialFixtures(fixtures);
}

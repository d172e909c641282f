/*
 * Turns captured states into colours for the segments of the lights. Music goes from receive
 * straight through showMusic to the writer, while a state of a game or film is kept in newest_
 * until tick takes it up in steps of 33 ms. From there nextPicture picks the frame, render has it
 * coloured for the fixtures, and sendColors deals the colours out to the lights. What was shown
 * last is remembered in lastPicture_, lastAudio_ and shownOn_, so whether something is new must be
 * asked before these move on.
 */
#include "sync_frame_processor.h"

#include <algorithm>
#include <cmath>

#include "color_maths.h"
#include "hue_spatial_native_ffi.h"
#include "light_channels.h"
#include "pulsewell_native_ffi.h"

namespace {

using namespace std::chrono_literals;

constexpr Clock::Milliseconds kInterval = 33ms;
// A picture that comes so little before its step is shown at once.
constexpr Clock::Milliseconds kEarly = 5ms;
// How long to wait for the next picture before the last is shown again: they come a little early
// and a little late.
constexpr Clock::Milliseconds kGrace = 16ms;
// A film fades, a busy light leaves pictures out, and the system sends none while nothing changes:
// so long the last one is shown again and again, until every light has arrived at it.
constexpr Clock::Milliseconds kAfterglow = 1000ms;
// A film that stands still hears sound for so long: after that, its last beat would stay.
constexpr Clock::Milliseconds kLastBeat = kAfterglow / 2;
constexpr Clock::Milliseconds kPausePerLight = 50ms;

// The type of the argument picks the overload: byteOf(1.0) is 255, since a double is a share of 1,
// but byteOf(1) is 1, since an int already is the byte's value.
uint8_t byteOf(double share) { return uint8_t(std::clamp(std::round(share * 255), 0.0, 255.0)); }
uint8_t byteOf(int code) { return uint8_t(std::clamp(code, 0, 255)); }

int segmentCountOf(const BleDevice& light) { return light.capabilities().rhythmSegmentCount(); }

RhythmSegmentColor colorOf(const RhythmSegment& segment) {
  return {.brightness = byteOf(segment.brightness),
          .transition = byteOf(segment.transition),
          .color = segment.point};
}

// Those of this light in the order of its segments; none when they are not exactly its own.
template <typename Outputs, typename IdOf, typename IndexOf>
Outputs outputsFor(const BleDevice& light, const Outputs& all, IdOf idOf, IndexOf indexOf) {
  Outputs own;
  const auto isOwn = [&](const QString& id) { return id == light.deviceId(); };
  std::ranges::copy_if(all, std::back_inserter(own), isOwn, idOf);
  // All or nothing: a light of five segments with only four outputs gets none, and the caller
  // turns to its next source.
  if (qsizetype(own.size()) != segmentCountOf(light)) return {};
  std::ranges::stable_sort(own, {}, indexOf);
  return own;
}

// The fixtures stand in the order of the lights, and within a light in that of its segments. They
// carry no id, so sendColors finds its colours by this order alone.
void placeFixtures(const SyncFrameProcessor::Stage& stage, std::vector<RenderFixture>& fixtures) {
  fixtures.clear();
  for (int index = 0; index < stage.lights.size(); ++index) {
    const BleDevice& light = *stage.lights[index];
    const int count = segmentCountOf(light);
    for (const Vector3D& place : channelPositions(stage.layout, light.deviceId(), count, index)) {
      fixtures.push_back({.id = {}, .x = place.x, .y = place.y, .z = place.z});
    }
  }
}

}  // namespace

// The writer's question is answered from the stage as it is at that moment, so a light that has
// left it no longer counts.
SyncFrameProcessor::SyncFrameProcessor(Clock& clock, HueSpatialNativeFfi& renderer,
                                       PulsewellNativeFfi& rhythmEngine,
                                       std::function<Stage()> stage)
    : clock_(clock),
      renderer_(renderer),
      rhythmEngine_(rhythmEngine),
      stage_(std::move(stage)),
      writer_(clock, [this](const auto& light) { return stage_().lights.contains(light); }),
      tick_(clock) {}

void SyncFrameProcessor::start() {
  stop();
  isRunning_ = true;
}

QFuture<void> SyncFrameProcessor::stop() {
  isRunning_ = false;
  tick_.stop();
  const QFuture<void> lastFrames = writer_.stop();
  newest_.reset();
  waiting_.reset();
  shownOn_.reset();
  // Only greater numbers are taken as new, so these go back to 0 for a capture that counts from
  // the start again.
  lastRhythm_ = lastPicture_ = lastAudio_ = 0;
  return lastFrames;
}

void SyncFrameProcessor::receive(const CaptureSyncState& state) {
  if (!isRunning_ || !state.isCapturing) return;
  if (stage_().mode == SyncMode::Music) return showMusic(state);
  // Replaces a state that still waits for its step, so the timer finds only the newest.
  newest_ = state;
  tickWhenDue();
}

// ---- Music

void SyncFrameProcessor::showMusic(const CaptureSyncState& state) {
  if (state.hasRhythm) {
    if (state.rhythmSequence <= lastRhythm_) return;  // Heard already.
    lastRhythm_ = state.rhythmSequence;
  }
  const Stage stage = stage_();
  for (qsizetype place = 0; place < stage.lights.size(); ++place) {
    const auto& light = stage.lights[place];
    const bool isAlone = stage.lights.size() == 1;
    const bool hasTime = !writer_.isBusy(*light) && mayWrite(*light, stage.lights.size());
    Segments segments = rhythmOf(state, *light);
    for (auto& segment : segments) {
      // 200 of 255 dimmed to 0.5 becomes 100. Dividing by 255.0 also makes it a double, which
      // byteOf must get to read it as a share.
      segment.brightness = byteOf(segment.brightness / 255.0 * stage.dimmed[place]);
    }
    // A light that is alone is scheduled each time, even while busy. Among several, one that is
    // busy or was written too recently is left out.
    isAlone || hasTime ? writer_.schedule(light, segments) : writer_.leaveOut(light, segments);
  }
  // The page gets the rhythm of the state itself, without the dimming of single lights.
  Preview preview;
  for (const RhythmSegment& segment : state.segments) {
    const double level = state.hasRhythm ? std::clamp(segment.brightness, 0.0, 1.0) : 0;
    preview.colors.append(xyToColor(segment.point, level));
    preview.level = std::max(preview.level, level);
  }
  emit previewed(preview);
}

// Who knows where the light stands knows best; else it shows the rhythm of everywhere.
SyncFrameProcessor::Segments SyncFrameProcessor::rhythmOf(const CaptureSyncState& state,
                                                          const BleDevice& light) const {
  // Three sources in turn, and the first that has anything serves the whole light, so its segments
  // never mix two of them.
  Segments segments;
  for (const SpatialSegment& segment :
       outputsFor(light, state.spatialSegments, &SpatialSegment::deviceId,
                  &SpatialSegment::segmentIndex)) {
    segments.append(colorOf(segment.rhythm));
  }
  if (!segments.isEmpty()) return segments;
  for (const PulsewellSpatialOutput& output :
       outputsFor(light, rhythmEngine_.spatialOutputs(), &PulsewellNativeFfi::deviceIdOf,
                  &PulsewellSpatialOutput::segment_index)) {
    segments.append(colorOf({.brightness = output.brightness,
                             .transition = output.transition_code,
                             .point = {output.x, output.y}}));
  }
  if (!segments.isEmpty()) return segments;
  for (int i = 0; i < segmentCountOf(light); ++i) {
    // Goes round when the light has more segments than the state: with five there, the light's
    // sixth shows the first again.
    RhythmSegment segment = state.segments[size_t(i) % state.segments.size()];
    if (!state.hasRhythm) segment.brightness = 0;
    segments.append(colorOf(segment));
  }
  return segments;
}

// ---- Games and films

// Steps of a fixed length, rather than pauses: so a picture that comes a moment late delays none
// after it. One that comes when nothing is due is shown at once.
void SyncFrameProcessor::tickWhenDue() {
  // Due at 1000, a picture at 997 is shown at once, while one at 980 waits 20 ms.
  const Clock::Milliseconds wait = due_ - clock_.elapsed();
  if (wait <= kEarly) return tick();
  tick_.start(wait, [this] { tick(); });
}

void SyncFrameProcessor::tick() {
  const Clock::Milliseconds now = clock_.elapsed();
  const bool isInStep = now - due_ < kInterval;
  // In step, the next time is counted from the last: due at 1000 and shown at 1010, the next is
  // 1033. From 33 ms late on it is counted from now: shown at 1040, the next is 1073.
  due_ = (isInStep ? due_ : now) + kInterval;
  // A still picture is also new to a light that has come back, and to all at another brightness.
  Stage stage = stage_();
  // Asked before showPicture, which moves lastPicture_ on. The two times below must also be set by
  // then, since nextPicture and render read them.
  const bool hasMoved = isNewPicture(*newest_);
  if (hasMoved) movedAt_ = now;
  // After a start shownOn_ is empty and equals no stage, so the first tick counts as fresh too.
  if (hasMoved || stage != shownOn_) freshSince_ = now;
  showPicture(*newest_, stage);
  shownOn_ = std::move(stage);
  // Repeats end by themselves once the picture is no longer fresh; then it takes another state to
  // go on. With the next step at 1033 and now at 1010, the wait is 39 ms.
  if (isPictureFresh()) tick_.start(due_ + kGrace - now, [this] { tick(); });
}

bool SyncFrameProcessor::isPictureFresh() const {
  return clock_.elapsed() - freshSince_ < kAfterglow;
}

void SyncFrameProcessor::showPicture(const CaptureSyncState& state, const Stage& stage) {
  // Must come before nextPicture, which marks the state as seen.
  const bool isRepeated = !hasNews(state, stage) && stage == shownOn_;
  // Called even when all lights are busy, so that a film's waiting picture still moves on.
  const auto picture = nextPicture(state, stage);
  const auto isBusy = [this](const auto& light) { return writer_.isBusy(*light); };
  // Also true of a stage without lights, so nothing is rendered for it.
  if (!picture || std::all_of(stage.lights.begin(), stage.lights.end(), isBusy)) return;
  const std::vector<RenderFixtureColor> colors = render(*picture, stage);
  if (!colors.empty()) sendColors(colors, stage, isRepeated);
}

void SyncFrameProcessor::sendColors(const std::vector<RenderFixtureColor>& colors,
                                    const Stage& stage, bool isRepeated) {
  Preview preview;
  size_t next = 0;
  for (qsizetype place = 0; place < stage.lights.size(); ++place) {
    const auto& light = stage.lights[place];
    // With 0.8 for the stage and 0.5 for the light, a fixture at full brightness is sent as 0.4,
    // which is 102 of 255.
    const double most = stage.brightness * stage.dimmed[place];
    Segments segments;
    // Runs for lights that are not written below, too, or the next light would take their colours.
    // After a light of three segments, the second begins at colors[3].
    for (int i = 0; i < segmentCountOf(*light); ++i, ++next) {
      const RenderFixtureColor& color = colors[next];
      const double brightness = color.brightness * most;
      segments.append(
          RhythmSegmentColor{.brightness = byteOf(brightness), .color = {color.x, color.y}});
      preview.colors.append(QColor(byteOf(color.red), byteOf(color.green), byteOf(color.blue)));
      preview.level = std::max(preview.level, brightness);
    }
    if (!mayWrite(*light, stage.lights.size())) continue;
    isRepeated ? writer_.repeat(light, segments) : writer_.writeNow(light, segments);
  }
  emit previewed(preview);
}

bool SyncFrameProcessor::isNewPicture(const CaptureSyncState& state) const {
  return state.processedFrames > lastPicture_;
}

// Another picture, or in a game another sound.
bool SyncFrameProcessor::hasNews(const CaptureSyncState& state, const Stage& stage) const {
  // Sound alone is no news for a film.
  const bool hearsSound = stage.mode == SyncMode::Game && stage.followsAudio;
  return isNewPicture(state) || (hearsSound && state.audioCapturedAtNs > lastAudio_);
}

std::optional<SyncFrameProcessor::Picture> SyncFrameProcessor::nextPicture(
    const CaptureSyncState& state, const Stage& stage) {
  // Leaves before the numbers move, so a state without a usable frame does not use up its number.
  if (!state.videoFrame || !state.videoFrame->isValid()) return std::nullopt;
  if (!hasNews(state, stage) && !isPictureFresh()) return std::nullopt;
  const bool isNew = isNewPicture(state);
  lastPicture_ = std::max(lastPicture_, state.processedFrames);
  lastAudio_ = std::max(lastAudio_, state.audioCapturedAtNs);

  const Picture newest{*state.videoFrame, state.audioLeft, state.audioRight,
                       state.audioCapturedAtNs};
  if (stage.mode == SyncMode::Game) return newest;
  // For a film, picture 1 shows nothing yet and picture 2 brings up 1. A tick with no new picture
  // then shows 2, so the last one is not held back.
  const std::optional<Picture> before = std::exchange(waiting_, newest);
  return isNew ? before : newest;
}

std::vector<RenderFixtureColor> SyncFrameProcessor::render(const Picture& picture,
                                                           const Stage& stage) {
  const CapturedVideoFrame& frame = picture.frame;
  // Only points into the frame, so the picture has to outlive the renderer's call.
  const BgraFrame pixels{frame.pixels.data(), frame.width, frame.height, frame.bytesPerRow};
  const GraphicsAudioLevels sound{1, 1, float(picture.audioLeft), float(picture.audioRight),
                                  picture.audioCapturedAtNs};
  // A film's sound counts for 500 ms after its last new picture; a game's has no such limit.
  const bool isHeard = stage.mode == SyncMode::Game || clock_.elapsed() - movedAt_ < kLastBeat;
  const bool hasSound = stage.followsAudio && isHeard && picture.audioCapturedAtNs > 0;
  placeFixtures(stage, fixtures_);
  return stage.mode == SyncMode::Game
             ? renderer_.renderGame(pixels, fixtures_, hasSound ? &sound : nullptr)
             : renderer_.renderVideo(pixels, fixtures_, hasSound ? &sound : nullptr);
}

bool SyncFrameProcessor::mayWrite(const BleDevice& light, qsizetype lightCount) const {
  const auto last = writer_.lastWrite(light);
  // With three lights, each must have rested 150 ms since its last write. One never written may go
  // at once.
  return lightCount < 2 || !last || clock_.elapsed() - *last >= lightCount * kPausePerLight;
}

#include "moc_sync_frame_processor.cpp"

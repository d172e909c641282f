/*
 * Drives the plugin by method calls, with fakes in place of the screen, the sound, the main thread
 * and the clock. A test starts a capture, hands pictures or sound to the receiver that the fake
 * was given, and lets the main thread serve its posts, upon which events land in events_. Time
 * moves only by Advance(), so the limits on the rate can be checked to the millisecond. The last
 * test goes below the plugin to CaptureSession, whose looks at the music run on a thread of their
 * own.
 */
#include "glasstap.h"

#include <gmock/gmock.h>

#include <limits>
#include <thread>

#include "../fake_ports.h"

namespace desktop_capture {
namespace {

using channel::List;
using channel::Map;
using channel::MethodError;
using channel::MethodReply;
using channel::NotImplemented;
using channel::Value;
using namespace std::chrono_literals;

// The plugin owns the fakes through its unique_ptrs; the raw pointers only let a test reach them
// and hold as long as plugin_ lives. plugin_ comes last because it is built from the members above
// it and must be gone before clock_ and events_, which it refers to.
class GlasstapTest : public testing::Test {
 protected:
  MethodReply Call(const char* method, Value arguments = {}) {
    return plugin_.HandleMethodCall({method, std::move(arguments)});
  }

  // Without sound, so that nothing but the test makes events.
  void StartDisplay() {
    ASSERT_EQ(Call("startCapture",
                   Map{{"targetType", 0}, {"targetId", int64_t(5)}, {"enableAudio", false}}),
              MethodReply(Value(true)));
  }

  // Answers a null Value both when there is no event yet and when the last one lacks the key, so
  // comparing with Value() asks whether something was left out.
  const Value& LastEvent(const char* key) {
    static const Value kAbsent;
    const Value* const value = events_.empty() ? nullptr : events_.back().Find(key);
    return value ? *value : kAbsent;
  }

  FakeClock clock_;
  FakeSources* const sources_ = new FakeSources;
  FakeFrames* const frames_ = new FakeFrames;
  FakeSound* const sound_ = new FakeSound;
  FakeMainThread* const main_thread_ = new FakeMainThread;
  std::vector<Value> events_;
  Glasstap plugin_{{std::unique_ptr<SourceList>(sources_), std::unique_ptr<FrameGrabber>(frames_),
                    std::unique_ptr<SoundInput>(sound_), std::unique_ptr<MainThread>(main_thread_)},
                   clock_,
                   [this](const Value& event) { events_.push_back(event); }};
};

}  // namespace

TEST_F(GlasstapTest, AnswersEveryCallWhateverItsArguments) {
  constexpr double kInfinity = std::numeric_limits<double>::infinity();
  // Odd arguments get a plain answer here, not an error: an infinite scale and three numbers that
  // make no pairs are refused with false, while a level of 7 or a text in place of the map is
  // accepted. Names are matched with their case, so startcapture is unknown.
  const struct {
    const char* method;
    Value arguments;
    MethodReply reply;
  } cases[] = {
      {"checkPermission", {}, Value(0)},
      {"requestPermission", {}, Value(true)},
      {"supportsSystemSharingPicker", {}, Value(false)},
      {"relaunchApp", {}, Value()},
      {"getAvailableSources", {}, Value(List{})},
      {"setAudioSensitivity", Map{{"level", 7}}, Value(true)},
      {"setAudioSensitivity", "loud", Value(true)},
      {"configureGraphicsAudioBaseScale", Map{{"baseScale", kInfinity}}, Value(false)},
      {"configureGraphicsAudioBaseScale", Map{{"baseScale", 9}}, Value(true)},
      {"setRhythmPalette", Map{{"xyPairs", List{0.3, 0.3, 0.4}}}, Value(false)},
      {"setRhythmPalette", Map{{"xyPairs", List{0.3, 0}}, {"rgbBytes", List{300, "x"}}},
       Value(true)},
      {"setSpatialFixtures", Map{}, NotImplemented{}},
      {"startcapture", Map{}, NotImplemented{}},
  };
  for (const auto& c : cases) EXPECT_EQ(Call(c.method, c.arguments), c.reply) << c.method;
}

TEST_F(GlasstapTest, ACaptureThatCannotStartSaysWhy) {
  plugin_.Listen();
  // The first three fail while the arguments are read, so the running capture goes on. The last
  // two get past that, and the old capture has ended by the time they fail.
  const struct {
    const char* what;
    Value arguments;
    const char *code, *message;
    bool leaves_capture;
  } cases[] = {
      {"no map", "display", "invalid_arguments", "startCapture requires an argument map", true},
      {"no such target", Map{{"targetType", 3}}, "invalid_target",
       "targetType must be display, window, or audioOnly", true},
      {"a number of another kind", Map{{"targetType", 1.0}}, "invalid_target",
       "targetType must be display, window, or audioOnly", true},
      {"nothing to capture", Map{{"targetType", 2}, {"enableAudio", false}}, "capture_start_failed",
       "audio-only capture requires enableAudio=true", false},
      {"the window has gone", Map{{"targetType", 1}}, "capture_start_failed", "gone", false},
  };
  for (const auto& c : cases) {
    frames_->failure.clear();
    StartDisplay();
    frames_->failure = "gone";
    EXPECT_EQ(Call("startCapture", c.arguments), MethodReply(MethodError{c.code, c.message}))
        << c.what;
    EXPECT_EQ(frames_->receiver != nullptr, c.leaves_capture) << c.what;
    // Sound is on unless enableAudio says otherwise, so the last case also shows that no sound
    // input is left running when the grabber fails.
    EXPECT_EQ(sound_->receiver, nullptr) << c.what;
  }
}

TEST_F(GlasstapTest, TellsWhatItSees) {
  plugin_.Listen();
  StartDisplay();
  EXPECT_EQ(frames_->target.id, 5);
  frames_->Show(0xFFFF8000, 4, 3);
  main_thread_->ServePosts();
  EXPECT_EQ(LastEvent("isCapturing"), Value(true));
  EXPECT_EQ(LastEvent("processedFrames"), Value(int64_t(1)));
  EXPECT_EQ(LastEvent("hueVideoWidth"), Value(4));
  EXPECT_EQ(LastEvent("hueVideoHeight"), Value(3));
  EXPECT_EQ(LastEvent("hueVideoBytesPerRow"), Value(16));
  EXPECT_EQ(LastEvent("hueVideoFrame").As<channel::SharedBytes>()->size(), 48u);
  EXPECT_EQ(
      LastEvent("screenColorField"),
      Value(Map{
          {"version", 1}, {"columns", 3}, {"rows", 3}, {"colors", List(9, int64_t(0xFFFF8000))}}));
  EXPECT_EQ(LastEvent("seg2X"), Value(double(0.4f)));
  EXPECT_EQ(LastEvent("transitionCode"), Value(64));
}

TEST_F(GlasstapTest, TellsItThirtyTimesASecondAtMost) {
  plugin_.Listen();
  StartDisplay();
  main_thread_->ServePosts();
  ASSERT_EQ(events_.size(), 1u);

  clock_.Advance(5ms);
  // Calls the receiver directly because Show() asks WantsFrame() first, which holds pictures back
  // by the clock.
  frames_->receiver->OnFrame({1, 1, channel::Bytes(4)});
  frames_->receiver->OnFrame({1, 1, channel::Bytes(4)});
  EXPECT_EQ(main_thread_->posts, 1) << "Both wait for one event";
  main_thread_->ServePosts();
  EXPECT_EQ(events_.size(), 1u);
  // The first event went out 5 ms ago, so 28 of the 33 ms are left.
  EXPECT_EQ(main_thread_->timer, 28ms);
  clock_.Advance(28ms);
  main_thread_->listener->OnTimer();
  EXPECT_EQ(events_.size(), 2u);
  EXPECT_EQ(LastEvent("processedFrames"), Value(int64_t(2)));

  clock_.Advance(40ms);
  frames_->Show(0xFF000000);
  main_thread_->ServePosts();
  EXPECT_EQ(events_.size(), 3u) << "After a quiet time it follows at once";
}

TEST_F(GlasstapTest, LooksThirtyTimesASecondAtMost) {
  StartDisplay();
  EXPECT_TRUE(frames_->Show(0xFF000000));
  clock_.Advance(32ms);
  EXPECT_FALSE(frames_->Show(0xFF000000));
  clock_.Advance(1ms);
  EXPECT_TRUE(frames_->Show(0xFF000000));
}

TEST_F(GlasstapTest, LooksWhenItCanTellWhatItSees) {
  StartDisplay();
  EXPECT_LE(frames_->receiver->TimeToNextFrame(), 0ms);
  frames_->Show(0xFFFFFFFF);
  EXPECT_EQ(frames_->receiver->TimeToNextFrame(), 33ms);
  clock_.Advance(10ms);
  main_thread_->ServePosts();  // The application was busy.
  // The wait counts from the moment the post was served, not from the picture; otherwise 23 ms
  // would be left here.
  EXPECT_EQ(frames_->receiver->TimeToNextFrame(), 33ms);
  clock_.Advance(33ms);
  EXPECT_LE(frames_->receiver->TimeToNextFrame(), 0ms);
}

TEST_F(GlasstapTest, SendsAPictureOnceToEachListener) {
  StartDisplay();
  frames_->Show(0xFF00FF00);
  main_thread_->ServePosts();
  EXPECT_TRUE(events_.empty()) << "Nobody listens";

  // A second goes by so that the limit on events can't hold this one back, and OnPosted() is
  // called by hand because no new picture asks for it.
  const auto has_picture_next = [this] {
    clock_.Advance(1s);
    main_thread_->listener->OnPosted();
    return LastEvent("hueVideoFrame") != Value();
  };
  plugin_.Listen();
  EXPECT_TRUE(has_picture_next());
  EXPECT_FALSE(has_picture_next());
  plugin_.Listen();
  EXPECT_TRUE(has_picture_next());
}

TEST_F(GlasstapTest, AStopIsTold) {
  plugin_.Listen();
  StartDisplay();
  frames_->Show(0xFFFFFFFF);
  // The event is sent within the call. The picture's own post is still unserved, and must not
  // bring another event later.
  EXPECT_EQ(Call("stopCapture"), MethodReply(Value()));
  ASSERT_EQ(events_.size(), 1u);
  EXPECT_EQ(LastEvent("isCapturing"), Value(false));
  EXPECT_EQ(LastEvent("processedFrames"), Value(int64_t(1)));
  EXPECT_EQ(LastEvent("hueVideoFrame"), Value(channel::Bytes{}));
  EXPECT_EQ(frames_->receiver, nullptr);
  main_thread_->ServePosts();
  EXPECT_EQ(events_.size(), 1u) << "Nothing comes after it";
  Call("stopCapture");
  // Stopping twice is allowed and tells an event again, now with the count back at 0.
  EXPECT_EQ(LastEvent("processedFrames"), Value(int64_t(0)));
}

TEST_F(GlasstapTest, ALostSourceIsTold) {
  plugin_.Listen();
  StartDisplay();
  frames_->receiver->OnSourceLost();
  main_thread_->ServePosts();
  EXPECT_EQ(LastEvent("isCapturing"), Value(false));
  // The fake still has its receiver here, so the refusal comes from WantsFrame().
  EXPECT_FALSE(frames_->Show(0xFFFFFFFF));
}

TEST_F(GlasstapTest, ASecondCaptureTakesThePlaceOfTheFirst) {
  plugin_.Listen();
  StartDisplay();
  frames_->Show(0xFFFFFFFF);
  StartDisplay();
  // The first capture leaves neither an event of its end nor its count of 1 in the next event.
  EXPECT_TRUE(events_.empty());
  main_thread_->ServePosts();
  EXPECT_EQ(LastEvent("isCapturing"), Value(true));
  EXPECT_EQ(LastEvent("processedFrames"), Value(int64_t(0)));
}

TEST_F(GlasstapTest, SoundDoesNotHoldUpPictures) {
  plugin_.Listen();
  ASSERT_EQ(Call("startCapture", Map{{"targetType", 0}}), MethodReply(Value(true)));
  frames_->Show(0xFFFFFFFF);
  main_thread_->ServePosts();
  const std::vector<float> loud(512, 0.5f);
  const SoundPacket packet{{1, 48000, 4, 32, 32, true}, loud.data(), loud.size()};
  sound_->receiver->OnPacket(packet);
  EXPECT_EQ(main_thread_->posts, 0) << "The next picture brings it";
  // 66 ms are two intervals of 33 without a picture; after that, sound no longer waits for one.
  clock_.Advance(66ms);
  sound_->receiver->OnPacket(packet);
  EXPECT_EQ(main_thread_->posts, 1) << "There is no next picture";
  main_thread_->ServePosts();
  clock_.Advance(33ms);
  // Once a picture has been asked for, sound leaves the event to it; OnSameFrame() brings the
  // event just as OnFrame() would.
  EXPECT_TRUE(frames_->receiver->WantsFrame());
  sound_->receiver->OnPacket(packet);
  EXPECT_EQ(main_thread_->posts, 0);
  frames_->receiver->OnSameFrame();
  EXPECT_EQ(main_thread_->posts, 1) << "One that repeats the last brings it as well";
}

TEST_F(GlasstapTest, MusicBecomesRhythm) {
  plugin_.Listen();
  ASSERT_EQ(Call("startCapture", Map{{"targetType", 2}}), MethodReply(Value(true)));
  EXPECT_EQ(frames_->receiver, nullptr);
  const std::vector<float> loud(4096, 0.5f);
  const SoundFormat format{1, 48000, 4, 32, 32, true};
  sound_->receiver->OnPacket({format, loud.data(), loud.size()});
  main_thread_->ServePosts();
  EXPECT_EQ(LastEvent("audioPeakLevel"), Value(0.5));
  EXPECT_EQ(LastEvent("fps"), Value(0.0));
  EXPECT_EQ(LastEvent("hueVideoFrame"), Value());
  sound_->receiver->OnSoundLost();
  clock_.Advance(1s);
  main_thread_->listener->OnPosted();
  EXPECT_EQ(LastEvent("isCapturing"), Value(false));
}

// Music is looked at more often than events leave.
TEST(CaptureSession, AJumpOfTheLightsIsToldThoughTheMusicWentOn) {
  FakeClock clock;
  FakeFrames frames;
  FakeSound sound;
  std::atomic<int> looks = 0;
  CaptureSession session(frames, sound, clock, [&] { ++looks; });
  const auto listen = [&] {
    clock.Advance(1min);
    // The first may have begun before.
    for (const int enough = looks + 2; looks < enough;) std::this_thread::sleep_for(1ms);
  };
  // TakeState() also uses the news up: a code of 0, for a jump, stays through further looks until
  // it is taken, and the look after that gives 224 again.
  const auto haste = [&] { return session.TakeState(0).rhythm.segments[0].transition_code; };

  session.sound_feed().SetSensitivity(0);  // Shines in silence as well.
  session.sound_feed().SetMasterBrightness(0);
  session.Start({.target = {TargetType::kAudioOnly}});
  const std::vector<float> silence(512);
  sound.receiver->OnPacket({{1, 48000, 4, 32, 32, true}, silence.data(), silence.size()});
  listen();
  haste();  // The first sound counts as a beat.
  session.sound_feed().SetMasterBrightness(1);
  listen();
  listen();
  EXPECT_EQ(haste(), 0);
  listen();
  EXPECT_EQ(haste(), 224) << "Once";
}

}  // namespace desktop_capture

/*
 * Checks how loosely typed events become a CaptureSyncState: defaults for values of a wrong kind,
 * the picture kept from one event to the next, the sizes of pictures, the forms of the screen's
 * colours, and damaged bytes. A reader remembers what it read before, so cases that must not touch
 * each other have a reader of their own.
 */
#include "capture_event_reader.h"

#include <gmock/gmock.h>

#include <limits>

#include "../tintmill/fuzz.h"
#include "value_bytes.h"

namespace {

using channel::Bytes;
using channel::List;
using channel::Map;
using channel::Value;

// The sizes are given apart from each other so that they can contradict. Two pixels of 4 bytes
// make rows of 8, and two rows make 16.
Map eventWithFrame(int64_t number, int width, int height, int bytesPerRow, size_t size) {
  return {{"isCapturing", true},          {"processedFrames", number},
          {"hueVideoFrame", Bytes(size)}, {"hueVideoWidth", width},
          {"hueVideoHeight", height},     {"hueVideoBytesPerRow", bytesPerRow}};
}

Map eventWithField(int version, size_t colors) {
  return {{"screenColorField", Map{{"version", version},
                                   {"columns", 3},
                                   {"rows", 3},
                                   {"colors", List(colors, int64_t(0xFFFF8000))}}}};
}

}  // namespace

TEST(CaptureEventReader, TakesDefaultsForWhatMakesNoSense) {
  CaptureEventReader reader;
  // The number 1 is no bool, and a text is no coordinate, so the point falls back to 0.4 for both.
  // 12.9 loses its fraction, 1e300 fits no integer and becomes 0, and 7.0 is taken as 7. The third
  // segment is not mentioned at all and gets the transition 96.
  const CaptureSyncState state = reader.read(Map{{"fps", std::numeric_limits<double>::quiet_NaN()},
                                                 {"isCapturing", 1},
                                                 {"seg1X", "left"},
                                                 {"seg1Brightness", 0.5},
                                                 {"seg2TransitionCode", 12.9},
                                                 {"processedFrames", 1e300},
                                                 {"nativeRhythmFrameSequence", 7.0}});
  EXPECT_EQ(state.fps, 0);
  EXPECT_FALSE(state.isCapturing);
  EXPECT_EQ(state.segments[0].point, (XyPoint{0.4, 0.4}));
  EXPECT_EQ(state.segments[0].brightness, 0.5);
  EXPECT_EQ(state.segments[1].transition, 12);
  EXPECT_EQ(state.segments[2].transition, 96);
  EXPECT_EQ(state.processedFrames, 0);
  EXPECT_EQ(state.rhythmSequence, 7);
}

TEST(CaptureEventReader, KeepsThePictureWhileThereIsNoNewerOne) {
  CaptureEventReader reader;
  EXPECT_TRUE(reader.read(eventWithFrame(7, 2, 2, 8, 16)).videoFrame);
  // The number is still 7, so the picture from before is the current one. With 8 there has been a
  // newer one that the event does not bring, and the old one must not pass for it.
  EXPECT_TRUE(reader.read(Map{{"isCapturing", true}, {"processedFrames", 7}}).videoFrame);
  EXPECT_FALSE(reader.read(Map{{"isCapturing", true}, {"processedFrames", 8}}).videoFrame);
}

TEST(CaptureEventReader, RefusesPicturesThatAreTooShort) {
  const struct {
    const char* what;
    int bytesPerRow;
    size_t size;
    bool isFrame;
  } cases[] = {
      {"exactly full", 8, 16, true},
      {"rows too short", 7, 16, false},
      {"a byte is missing", 8, 15, false},
  };
  for (const auto& c : cases) {
    CaptureEventReader reader;
    const auto state = reader.read(eventWithFrame(1, 2, 2, c.bytesPerRow, c.size));
    EXPECT_EQ(state.videoFrame.has_value(), c.isFrame) << c.what;
    // A bad picture does not spoil the rest of its event.
    EXPECT_TRUE(state.isCapturing) << c.what;
  }
}

TEST(CaptureEventReader, ReadsTheColorsOfTheScreen) {
  const QColor orange(255, 128, 0), black(Qt::black), red(Qt::red), green(0, 255, 0);
  // Two zones for nine cells: the first fills the first three, the last the last three, and the
  // middle stays black.
  const List zones = {int64_t(red.rgba()), int64_t(green.rgba())};
  const struct {
    const char* what;
    Map event;
    std::array<QColor, 9> colors;
  } cases[] = {
      {"the usual form",
       eventWithField(1, 9),
       {orange, orange, orange, orange, orange, orange, orange, orange, orange}},
      {"a form of the future", eventWithField(2, 9), ScreenColorGrid().colors},
      {"a color is missing", eventWithField(1, 8), ScreenColorGrid().colors},
      {"edges and middle",
       Map{{"sampledZones", zones}},
       {red, red, red, black, black, black, green, green, green}},
  };
  // A form that is refused leaves the grid as a new ScreenColorGrid has it.
  for (const auto& c : cases) {
    EXPECT_EQ(CaptureEventReader().read(c.event).colorGrid.colors, c.colors) << c.what;
  }
}

TEST(CaptureEventReaderFuzz, AnyEventIsRead) {
  const Map usual = eventWithFrame(1, 2, 2, 8, 16);
  Fuzz(5'000, [&](std::mt19937& random) {
    // One reader for three events, so that a picture kept from the first meets the damaged ones
    // after it.
    CaptureEventReader reader;
    for (int i = 0; i < 3; ++i) {
      Bytes bytes = channel::ToBytes(Value(i == 1 ? eventWithField(1, 9) : usual));
      // Up to five bytes are changed, sometimes none, so whole events are read as well.
      for (int changes = int(random() % 6); changes > 0; --changes) {
        bytes[random() % bytes.size()] = uint8_t(random());
      }
      const auto event = channel::ValueFromBytes(bytes);
      // Damage may leave bytes that are no value, or a value that is no map; there is nothing to
      // read then.
      if (!event || !event->As<Map>()) continue;
      const CaptureSyncState state = reader.read(*event);
      ASSERT_TRUE(!state.videoFrame || state.videoFrame->isValid());
    }
  });
}

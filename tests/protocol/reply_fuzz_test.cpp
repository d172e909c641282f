#include <cstring>
#include <random>

#include "../tintmill/fuzz.h"
#include "ble_packet.h"
#include "light_replies.h"
#include "rhythm_group_status.h"
#include "session_with_light.h"

#ifdef Q_OS_WIN
#include <qt_windows.h>
#else
#include <sys/mman.h>
#endif

// Whatever bytes arrive from a light, they are read within their bounds and give sensible values or
// none. VANTREL_FUZZ_SECONDS makes the test go on with fresh seeds.

namespace {

// Bytes that end where memory ends: reading on crashes the test, sanitizer or not.
class GuardedBytes {
 public:
#ifdef Q_OS_WIN
  GuardedBytes()
      : memory_(static_cast<char*>(
            VirtualAlloc(nullptr, 2 * kSize, MEM_RESERVE | MEM_COMMIT, PAGE_READWRITE))) {
    DWORD before = 0;
    VirtualProtect(memory_ + kSize, kSize, PAGE_NOACCESS, &before);
  }
  ~GuardedBytes() { VirtualFree(memory_, 0, MEM_RELEASE); }
#else
  GuardedBytes()
      : memory_(static_cast<char*>(
            mmap(nullptr, 2 * kSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0))) {
    mprotect(memory_ + kSize, kSize, PROT_NONE);
  }
  ~GuardedBytes() { munmap(memory_, 2 * kSize); }
#endif

  QByteArrayView hold(const QByteArray& bytes) {
    char* start = memory_ + kSize - bytes.size();
    std::memcpy(start, bytes.data(), bytes.size());
    return {start, bytes.size()};
  }

 private:
  static constexpr size_t kSize = 65'536;  // Whole pages, on every machine.
  char* const memory_;
};

QByteArray randomBytes(std::mt19937& random, int size) {
  QByteArray bytes(size, Qt::Uninitialized);
  for (char& byte : bytes) byte = char(random());
  return bytes;
}

// Mostly packets that a light could send, for pure noise never gets past the checksum.
QByteArray randomNotification(std::mt19937& random) {
  static const QMetaEnum commands = QMetaEnum::fromType<CommandType>();
  static const int sizes[] = {0, 1, 2, 3, 4, 5, 6, 8, 10, 11, 12, 20, 22, 23, 26, 59};
  const int size = random() % 4 == 0 ? random() % 256 : sizes[random() % std::size(sizes)];
  const QByteArray payload = randomBytes(random, size);
  switch (random() % 4) {
    case 0:
      return payload;
    case 1:
      return QByteArray::fromHex(random() % 2 ? "7f30" : "7f31") + payload;
    case 2: {
      QByteArray broken =
          encodeBlePacket(CommandType(commands.value(random() % commands.keyCount())), payload);
      broken[qsizetype(random() % broken.size())] = char(random());
      return broken.chopped(qsizetype(random() % 3));
    }
    default:
      return encodeBlePacket(CommandType(commands.value(random() % commands.keyCount())), payload);
  }
}

void readEverything(QByteArrayView payload) {
  const auto pick = [](XyPoint xy) { return PickedColor::create(xy, {}, Qt::white); };
  const auto isPart = [](double value) { return value >= 0 && value <= 1; };
  parseByte(payload);
  parseWord(payload);
  parseText(payload, 11);
  if (const auto reply = parseBrightness(payload)) {
    ASSERT_TRUE(isPart(reply->brightness));
  }
  if (const auto reply = parseColors(payload)) {
    ASSERT_EQ(reply->colors.size(), 5);
  }
  if (const auto effect = parseEffect(payload, pick)) {
    ASSERT_TRUE(isPart(effect->color.xy().x));
  }
  if (const auto mic = parseDeviceMicSettings(payload)) {
    ASSERT_NE(mic->mode, DeviceMicMode::Unknown);
  }
  parseColorTemperature(payload);
  parseColorTemperatureRange(payload);
  parseDeviceInfo(payload);
  parseCurrentMode(payload);
  parsePowerOnSettings(payload);
  parseProgramScheduleData(payload);
  parseFadeTime(payload);
  parseEnergy(payload);
}

void feed(GuardedBytes& memory, const QByteArray& notification) {
  const QByteArrayView bytes = memory.hold(notification);
  try {
    const RhythmGroupState state = parseRhythmGroupStatus(bytes);
    ASSERT_LE(state.followerCount, 3);
  } catch (const RhythmGroupParseException&) {
  }
  if (const auto packet = parseBlePacket(bytes)) {
    ASSERT_LE(packet->frame().size(), bytes.size());
    ASSERT_TRUE(parseBlePacket(packet->frame()));
  }
  readEverything(bytes);
}

TEST(ReplyFuzz, NothingIsReadPastItsEnd) {
  GuardedBytes memory;
  Fuzz(20, [&memory](std::mt19937& random) {
    for (int i = 0; i < 2000 && !testing::Test::HasFailure(); ++i) {
      const QByteArray notification = randomNotification(random);
      feed(memory, notification);
      if (testing::Test::HasFailure()) ADD_FAILURE() << notification.toHex().toStdString();
    }
  });
}

using SessionFuzz = SessionWithLight;

TEST_F(SessionFuzz, ALightMaySayAnything) {
  const auto before = qInstallMessageHandler([](auto, const auto&, const auto&) {});
  ASSERT_EQ(meet(), "");
  Fuzz(3, [this](std::mt19937& random) {
    for (int i = 0; i < 500; ++i) lamp().say(randomNotification(random));
    clock.advance(1s);
    ASSERT_TRUE(device->isAuthorized());
    ASSERT_GE(device->brightness(), 0);
    ASSERT_LE(device->brightness(), 1);
    ASSERT_LE(device->temperatureMinimum(), device->temperatureMaximum());
    ASSERT_GE(device->capabilities().rhythmSegmentCount(), 1);
  });
  qInstallMessageHandler(before);
  // It still takes commands.
  device->setBrightness(device->brightness() < 0.5 ? 0.75 : 0.25);
  clock.advance(1s);
  EXPECT_NEAR(lamp().glow().brightness, device->brightness(), 0.005);
}

}  // namespace

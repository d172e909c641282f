/*
 * Pins the PNG encoder to exact bytes, sizes and error texts, and tries the file writer on real
 * folders. The tests of encoding and alpha work in memory alone. The two that write files each
 * make a TemporaryFolder of their own, so they share nothing and can count what is left in it
 * afterwards.
 */
#include "color/png_file.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "../temporary_folder.h"

namespace hue_recovered {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::ElementsAreArray;

// A file that cannot be opened reads as an empty vector, so a comparison with the expected bytes
// fails in the ordinary way.
std::vector<uint8_t> Read(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

TEST(EncodeRgbaToPngBytes, WritesAnOpaqueRedPixel) {
  const uint8_t expected[] = {
      0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A, 0x00, 0x00, 0x00, 0x0D, 0x49, 0x48, 0x44,
      0x52, 0x00, 0x00, 0x00, 0x01, 0x00, 0x00, 0x00, 0x01, 0x08, 0x06, 0x00, 0x00, 0x00, 0x1F,
      0x15, 0xC4, 0x89, 0x00, 0x00, 0x00, 0x10, 0x49, 0x44, 0x41, 0x54, 0x78, 0x01, 0x01, 0x05,
      0x00, 0xFA, 0xFF, 0x00, 0xFF, 0x00, 0x00, 0xFF, 0x05, 0x00, 0x01, 0xFF, 0xFA, 0x5C, 0x88,
      0xD1, 0x00, 0x00, 0x00, 0x00, 0x49, 0x45, 0x4E, 0x44, 0xAE, 0x42, 0x60, 0x82};
  const uint8_t red[] = {0xFF, 0, 0, 0xFF};
  std::vector<uint8_t> png;
  ASSERT_TRUE(EncodeRgbaToPngBytes(1, 1, red, &png));
  // The whole file is compared, so even another way of compressing the same pixel fails here.
  EXPECT_THAT(png, ElementsAreArray(expected));
}

TEST(EncodeRgbaToPngBytes, RefusesWhatIsNoPicture) {
  // 16 bytes make 2 by 2 pixels of 4 bytes, while 2 by 3 would need 24. The output starts with
  // content to show that a refusal leaves it alone.
  const std::vector<uint8_t> pixels(16);
  std::vector<uint8_t> png{1, 2, 3};
  std::string error;
  EXPECT_FALSE(EncodeRgbaToPngBytes(0, 2, pixels, &png, &error));
  EXPECT_EQ(error, "invalid dimensions");
  EXPECT_FALSE(EncodeRgbaToPngBytes(2, 3, pixels, &png, &error));
  EXPECT_EQ(error, "rgba byte size mismatch");
  EXPECT_THAT(png, ElementsAre(1, 2, 3));
}

TEST(ZlibStoredStream, CutsAtTheLongestBlock) {
  // A block's length has 16 bits, hence the limit of 65535. One byte more takes a second block: 2
  // + 65536 + 5 * 2 + 4 = 65552 bytes. 131070 is exactly two full blocks and must not bring an
  // empty third.
  const struct { size_t length, blocks; } cases[] = {{1, 1}, {65535, 1}, {65536, 2}, {131070, 2}};
  for (const auto& c : cases) {
    const auto stream = ZlibStoredStream(std::vector<uint8_t>(c.length, 7));
    EXPECT_EQ(stream.size(), 2 + c.length + 5 * c.blocks + 4) << c.length;
    EXPECT_EQ(stream[2], c.blocks == 1) << "only the last block says so";
  }
}

TEST(ConvertPremultipliedRgbaToStraight, DividesByTheAlpha) {
  // Colours become value * 255 / alpha, rounded: 1 at alpha 2 gives 127.5 and so 128. Alpha 0
  // clears the pixel instead of dividing by zero.
  std::vector<uint8_t> pixels = {1, 0, 0, 2, 100, 0, 200, 200, 200, 9, 9, 0, 7, 8, 9, 255};
  ConvertPremultipliedRgbaToStraight(pixels);
  EXPECT_THAT(pixels, ElementsAre(128, 0, 0, 2, 128, 0, 255, 200, 0, 0, 0, 0, 7, 8, 9, 255));
}

TEST(WriteFileAtomically, ReplacesAFileInFoldersThatWereMissing) {
  const TemporaryFolder folder;
  const fs::path file = folder / u8"灯光" / "b" / "wheel.png";
  const std::vector<uint8_t> first{1, 2, 3}, second{4};
  ASSERT_EQ(WriteFileAtomically(Utf8(file), first), FileOutcome::kWritten);
  ASSERT_EQ(WriteFileAtomically(Utf8(file), second), FileOutcome::kWritten);
  EXPECT_EQ(Read(file), second);
  EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1)
      << "a temporary file was left behind";
}

TEST(WriteFileAtomically, SaysWhyNothingWasWritten) {
  const TemporaryFolder folder;
  const std::vector<uint8_t> bytes{1};
  std::ofstream(folder / "file") << "x";
  // A folder with something in it cannot be replaced by a file, so this target fails at the last
  // step, the rename.
  fs::create_directories(folder / "folder" / "inside");
  std::string error;
  EXPECT_EQ(WriteFileAtomically("", bytes, &error), FileOutcome::kNotOpened);
  EXPECT_EQ(error, "output path is empty");
  EXPECT_EQ(WriteFileAtomically(Utf8(folder / "file" / "a.png"), bytes, &error),
            FileOutcome::kNotOpened);
  EXPECT_EQ(error, "failed to create parent directory: " + Utf8(folder / "file"));
  EXPECT_EQ(WriteFileAtomically(Utf8(folder / "folder"), bytes, &error),
            FileOutcome::kNotCompleted);
  EXPECT_EQ(error, "failed to rename temp file to target");
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.path()), {}), 2)
      << "nothing may be left behind";
}

}  // namespace
}  // namespace hue_recovered

/*
 * Builds an uncompressed PNG in memory and writes bytes to disk by way of a temporary file. The
 * encoder puts a filter byte before each row, wraps the rows in a zlib stream of stored blocks and
 * frames that with PNG chunks, each with its own checksum. Premultiplied pixels have to go through
 * ConvertPremultipliedRgbaToStraight before encoding, as the encoder takes the bytes as they are.
 * Writing is independent of PNG and serves any bytes.
 */
#include "color/png_file.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <system_error>

#ifdef _WIN32
#include <process.h>
#else
#include <unistd.h>
#endif

namespace hue_recovered {
namespace {

// Each entry is the CRC effect of one byte value, lowest bit first. For 128 the single set bit
// reaches the bottom after seven shifts, so the eighth leaves exactly the polynomial, 0xEDB88320.
constexpr std::array<uint32_t, 256> kCrcTable = [] {
  std::array<uint32_t, 256> table{};
  for (uint32_t i = 0; i < table.size(); ++i) {
    uint32_t value = i;
    for (int bit = 0; bit < 8; ++bit) value = (value >> 1) ^ (value & 1 ? 0xEDB88320u : 0u);
    table[i] = value;
  }
  return table;
}();

uint32_t Crc32(std::span<const uint8_t> data) {
  uint32_t crc = 0xFFFFFFFFu;
  for (const uint8_t byte : data) crc = kCrcTable[(crc ^ byte) & 0xFF] ^ (crc >> 8);
  return ~crc;
}

uint32_t Adler32(std::span<const uint8_t> data) {
  constexpr uint32_t kModulus = 65521;
  // With a and b reduced beforehand, b reaches at most 255 * n * (n + 1) / 2 + (n + 1) * 65520.
  // For n = 5552 that is 4294690200, just below 2^32; one more byte could overflow.
  constexpr size_t kSumsFitFor = 5552;  // Bytes until b could leave 32 bits.
  uint32_t a = 1, b = 0;
  while (!data.empty()) {
    const auto piece = data.first(std::min(data.size(), kSumsFitFor));
    for (const uint8_t byte : piece) b += a += byte;
    a %= kModulus;
    b %= kModulus;
    data = data.subspan(piece.size());
  }
  return (b << 16) | a;
}

void Append(std::vector<uint8_t>& out, std::span<const uint8_t> data) {
  out.insert(out.end(), data.begin(), data.end());
}

bool Fail(std::string* error, std::string message) {
  if (error != nullptr) *error = std::move(message);
  return false;
}

std::string ToUtf8(const std::filesystem::path& path) {
  const std::u8string text = path.u8string();
  return {text.begin(), text.end()};
}

// Unique among all writers of all programs.
std::filesystem::path TemporaryBeside(std::filesystem::path target) {
  // The counter keeps threads of one process apart, the process id keeps processes apart. Staying
  // in the target's folder lets the later rename work within one file system.
  static std::atomic<unsigned> count{0};
#ifdef _WIN32
  const int process = _getpid();
#else
  const int process = getpid();
#endif
  target += ".tmp." + std::to_string(process) + "." + std::to_string(count++);
  return target;
}

bool WriteBytes(std::ofstream& file, std::span<const uint8_t> bytes) {
  file.write(reinterpret_cast<const char*>(bytes.data()),
             static_cast<std::streamsize>(bytes.size()));
  // Buffered bytes may reach the disk only on closing, so the state is asked for afterwards; a
  // full disk could otherwise pass as success.
  file.close();
  return file.good();
}

}  // namespace

void AppendUint32BigEndian(std::vector<uint8_t>& out, uint32_t value) {
  for (int shift = 24; shift >= 0; shift -= 8) out.push_back(static_cast<uint8_t>(value >> shift));
}

// The length counts the data alone, while the checksum covers type and data, hence `begin` is
// taken after the length. The terminating zero of `type` is not written. The data must fit a
// 32-bit length.
void AppendPngChunk(std::vector<uint8_t>& out, const char (&type)[5],
                    std::span<const uint8_t> data) {
  AppendUint32BigEndian(out, static_cast<uint32_t>(data.size()));
  const size_t begin = out.size();
  out.insert(out.end(), type, type + 4);
  Append(out, data);
  AppendUint32BigEndian(out, Crc32(std::span(out).subspan(begin)));
}

std::vector<uint8_t> ZlibStoredStream(std::span<const uint8_t> data) {
  constexpr size_t kBlock = 65535;
  // Taken first, because the loop below eats up `data`.
  const uint32_t checksum = Adler32(data);
  std::vector<uint8_t> out;
  out.reserve(data.size() + 5 * (data.size() / kBlock) + 16);
  out.insert(out.end(), {0x78, 0x01});
  // The body runs at least once, since even empty data needs a final block. 65536 bytes make a
  // block of 65535 with flag 0 and one of a single byte with flag 1, whose header is 01 01 00 FE
  // FF.
  do {
    const auto block = data.first(std::min(data.size(), kBlock));
    data = data.subspan(block.size());
    const auto low = static_cast<uint8_t>(block.size());
    const auto high = static_cast<uint8_t>(block.size() >> 8);
    out.insert(out.end(), {static_cast<uint8_t>(data.empty()), low, high,
                           static_cast<uint8_t>(~low), static_cast<uint8_t>(~high)});
    Append(out, block);
  } while (!data.empty());
  AppendUint32BigEndian(out, checksum);
  return out;
}

bool EncodeRgbaToPngBytes(int width, int height, std::span<const uint8_t> pixels,
                          std::vector<uint8_t>* out, std::string* error) {
  if (width < 1 || height < 1) return Fail(error, "invalid dimensions");
  // In 64 bits, four times the largest width times the largest height still fits, so the size
  // check cannot wrap around. On failure `out` is left alone.
  const uint64_t row_length = 4 * static_cast<uint64_t>(width);
  if (pixels.size() != row_length * static_cast<uint64_t>(height)) {
    return Fail(error, "rgba byte size mismatch");
  }

  std::vector<uint8_t> rows;
  rows.reserve(pixels.size() + static_cast<size_t>(height));
  for (; !pixels.empty(); pixels = pixels.subspan(row_length)) {
    rows.push_back(0);  // No filter.
    Append(rows, pixels.first(row_length));
  }

  std::vector<uint8_t> header;
  AppendUint32BigEndian(header, static_cast<uint32_t>(width));
  AppendUint32BigEndian(header, static_cast<uint32_t>(height));
  header.insert(header.end(), {8, 6, 0, 0, 0});  // 8 bits a channel, RGBA.

  const std::vector<uint8_t> data = ZlibStoredStream(rows);
  std::vector<uint8_t> png;
  // The signature takes 8 bytes, IHDR 25, and IDAT and IEND 12 each besides the data: 57.
  png.reserve(data.size() + 57);
  png.insert(png.end(), {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'});
  AppendPngChunk(png, "IHDR", header);
  AppendPngChunk(png, "IDAT", data);
  AppendPngChunk(png, "IEND", {});
  *out = std::move(png);
  return true;
}

// Scales colour back up by 255 / alpha: 64 at alpha 128 is 127.5 and rounds to 128. A channel
// larger than its alpha is capped at 255, and fully transparent pixels become black. Bytes after
// the last whole pixel are not touched.
void ConvertPremultipliedRgbaToStraight(std::span<uint8_t> pixels) {
  for (size_t i = 0; i + 3 < pixels.size(); i += 4) {
    const uint8_t alpha = pixels[i + 3];
    if (alpha == 255) continue;
    const float factor = alpha == 0 ? 0.0f : 255.0f / static_cast<float>(alpha);
    for (size_t channel = i; channel < i + 3; ++channel) {
      const float straight = std::round(static_cast<float>(pixels[channel]) * factor);
      pixels[channel] = static_cast<uint8_t>(std::min(straight, 255.0f));
    }
  }
}

FileOutcome WriteFileAtomically(const std::string& path, std::span<const uint8_t> bytes,
                                std::string* error) {
  namespace fs = std::filesystem;
  if (path.empty()) {
    Fail(error, "output path is empty");
    return FileOutcome::kNotOpened;
  }
  // Going through u8string makes the path UTF-8 on every platform, whatever the native encoding
  // is.
  const fs::path target(std::u8string(path.begin(), path.end()));
  const fs::path parent = target.parent_path();
  std::error_code problem;
  // create_directories also returns false when the folder exists already, for instance because
  // another writer was quicker, so the folder is looked for once more before giving up.
  if (!parent.empty() && !fs::is_directory(parent, problem) &&
      !fs::create_directories(parent, problem) && !fs::is_directory(parent, problem)) {
    Fail(error, "failed to create parent directory: " + ToUtf8(parent));
    return FileOutcome::kNotOpened;
  }

  const fs::path temporary = TemporaryBeside(target);
  std::ofstream file(temporary, std::ios::binary | std::ios::trunc);
  if (!file) {
    Fail(error, "failed to open temp file");
    return FileOutcome::kNotOpened;
  }
  if (!WriteBytes(file, bytes)) {
    fs::remove(temporary, problem);
    Fail(error, "failed to flush/close temp file");
    return FileOutcome::kNotCompleted;
  }
  // The file is closed by now, and the rename replaces an older target in one step. Up to here the
  // target is untouched, so each failure needs to remove only the temporary file.
  fs::rename(temporary, target, problem);
  if (problem) {
    std::error_code ignored;
    fs::remove(temporary, ignored);
    Fail(error, "failed to rename temp file to target");
    return FileOutcome::kNotCompleted;
  }
  return FileOutcome::kWritten;
}

}  // namespace hue_recovered

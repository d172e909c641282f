#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// Pictures as files, without a compression library: the rows are stored as they are.
namespace hue_recovered {

// Pixels are rows from top to bottom, each pixel red, green, blue and straight alpha.
bool EncodeRgbaToPngBytes(int width, int height, std::span<const uint8_t> pixels,
                          std::vector<uint8_t>* out, std::string* error = nullptr);

// The pictures of the renderers have their alpha multiplied in, those of a PNG do not.
void ConvertPremultipliedRgbaToStraight(std::span<uint8_t> pixels);

enum class FileOutcome { kWritten, kNotOpened, kNotCompleted };

// Nobody ever sees half a file, and an older one stays until the new one is complete. Missing
// folders are made. The path is UTF-8.
FileOutcome WriteFileAtomically(const std::string& path, std::span<const uint8_t> bytes,
                                std::string* error = nullptr);

// The parts of the above.
std::vector<uint8_t> ZlibStoredStream(std::span<const uint8_t> data);
void AppendPngChunk(std::vector<uint8_t>& out, const char (&type)[5],
                    std::span<const uint8_t> data);
void AppendUint32BigEndian(std::vector<uint8_t>& out, uint32_t value);

}  // namespace hue_recovered

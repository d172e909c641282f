/*
 * Draws picker discs as RGBA pixels, into a caller's buffer or into a PNG file. The buffer calls
 * check size and length, then hand DrawDisc a function that gives the colour for a point of the
 * disc: standard wheel, special palette or temperature. The file calls make their own buffer,
 * draw, and let WritePng convert, encode and store the pixels. When a step fails they return its
 * status and copy a message into the caller's text buffer, if there is one.
 */
#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <string>

#include "color/guarded.h"
#include "color/png_file.h"
#include "picker/c_records.h"
#include "picker/color_wheel.h"
#include "picker/special_session.h"
#include "picker/temperature_display.h"
#include "picker/wheel_picture.h"
#include "tintmill.h"

using namespace hue_recovered;

namespace {

// 23170 * 23170 * 4 is 2147395600, just below the largest int32_t of 2147483647; a side of 23171
// would go past it.
constexpr int32_t kLargestSide = 23170;  // Its pixels still have a 32-bit length.

int32_t CheckBuffer(int32_t size, int32_t length) {
  if (size <= 0) return 2;
  // Counts whole pixels, so 39999 bytes hold 9999 and are too few for a side of 100. The product
  // is taken in 64 bits because a large side would overflow 32. A negative length is refused as
  // well.
  return length / 4 < int64_t{size} * size ? 3 : 0;
}

YAxis AxisOf(int32_t invert_y) { return invert_y != 0 ? YAxis::kUp : YAxis::kDown; }

// Height alone decides: y from -1 to 1 becomes 0 to 1, with the middle of the disc at 0.5, and x
// plays no part.
Rgb TemperatureColorAt(const Point2d& point) {
  return TemperatureDisplay::NormalizedToWheelRgb((point.y + 1.0) * 0.5);
}

// Drawn with y up in each case; `invert_y` counts only for the special and temperature discs.
void DrawStandardWheel(int32_t size, uint8_t* out) {
  const PtColorWheel wheel;
  DrawDisc(
      size, YAxis::kUp,
      [&](const Point2d& point) {
        Rgb color;
        wheel.PositionToRgb(DiscToPolar(point), &color);
        return color;
      },
      out);
}

void DrawSpecialWheel(const PickerRenderRequest& request, uint8_t* out) {
  const auto anchors =
      CollectPaletteAnchors(request.anchor_count, request.anchor_points, request.anchor_colors);
  const YAxis axis = AxisOf(request.invert_y);
  if (anchors.empty()) return DrawDisc(request.size, axis, BuildSpecialVisualPaletteRgb, out);
  // Built once for the whole disc. The lambda holds it by reference, so it has to live until
  // DrawDisc returns.
  const AnchorPalette palette(anchors);
  DrawDisc(
      request.size, axis, [&](const Point2d& point) { return palette.ColorAt(point); }, out);
}

// Cuts the message to what the caller has room for.
int32_t Fail(int32_t status, const std::string& text, char* message, int32_t message_length) {
  if (message != nullptr && message_length >= 1) {
    // strncpy leaves out the terminator when the text fills the buffer, so the last byte is set by
    // hand. With room for 5, "Render failed." arrives as "Rend".
    std::strncpy(message, text.c_str(), static_cast<size_t>(message_length));
    message[message_length - 1] = '\0';
  }
  return status;
}

// 0 when the file is there, 1 when the picture could not be encoded and 2 when it could not be
// written.
int32_t WritePng(int32_t size, std::vector<uint8_t>& pixels, const char* path,
                 std::string* problem) {
  // Changes the caller's pixels in place; PNG stores colour that isn't multiplied by alpha.
  ConvertPremultipliedRgbaToStraight(pixels);
  std::vector<uint8_t> png;
  if (!EncodeRgbaToPngBytes(size, size, pixels, &png, problem)) {
    problem->insert(0, "PNG encode failed: ");
    return 1;
  }
  // A folder that isn't there is a mistake of the caller's, and none is made.
  const std::filesystem::path folder =
      std::filesystem::path(std::u8string(path, path + std::strlen(path))).parent_path();
  // With an error code is_directory answers false instead of throwing, so a folder that can't be
  // examined counts as missing. A bare file name has no folder and goes through.
  std::error_code ignored;
  const bool hasFolder = folder.empty() || std::filesystem::is_directory(folder, ignored);
  const FileOutcome outcome = hasFolder ? WriteFileAtomically(path, png) : FileOutcome::kNotOpened;
  if (outcome == FileOutcome::kWritten) return 0;
  *problem = std::string("File write failed: ") +
             (outcome == FileOutcome::kNotOpened ? "Cannot open file for writing: "
                                                 : "Failed to write all bytes to: ") +
             path;
  return 2;
}

// Where the first row of a disc begins.
int FirstColumn(int32_t size) {
  // Half the chord of a circle of radius (size + 1) / 2, cut at (size - 1) / 2 from its centre:
  // the squares differ by exactly `size`. For a side of 100 that is 10, so the row starts at
  // floor(49.5 - 10) + 1 = 40.
  const double half_width = std::sqrt(static_cast<double>(size));
  return std::max(0, static_cast<int>(std::floor((size - 1) / 2.0 - half_width)) + 1);
}

}  // namespace

int32_t hue_recovered_render_picker_rgba(const PickerRenderRequest* request, uint8_t* out,
                                         int32_t out_length) {
  return Guarded(4, [&] {
    if (request == nullptr || out == nullptr) return 1;
    // Handed over before the buffer is checked, as the temperature call makes the same check.
    // Modes other than 1 and 2 draw the standard wheel.
    if (request->mode == 2) {
      const TemperatureRenderRequest temperature{request->size, request->invert_y};
      return hue_recovered_render_temperature_rgba(&temperature, out, out_length);
    }
    const int32_t status = CheckBuffer(request->size, out_length);
    if (status != 0) return status;
    if (request->mode == 1) {
      DrawSpecialWheel(*request, out);
    } else {
      DrawStandardWheel(request->size, out);
    }
    return 0;
  });
}

int32_t hue_recovered_render_temperature_rgba(const TemperatureRenderRequest* request, uint8_t* out,
                                              int32_t out_length) {
  return Guarded(4, [&] {
    if (request == nullptr || out == nullptr) return 1;
    const int32_t status = CheckBuffer(request->size, out_length);
    if (status == 0) DrawDisc(request->size, AxisOf(request->invert_y), TemperatureColorAt, out);
    return status;
  });
}

int32_t hue_recovered_generate_palette_png_file(const PickerRenderRequest* request,
                                                const char* path, char* message,
                                                int32_t message_length) {
  return Guarded(4, [&] {
    if (request == nullptr || path == nullptr) {
      return Fail(1, "Request or path is null.", message, message_length);
    }
    // One byte is enough for a size that is going to be refused.
    const int32_t size = request->size;
    // The limit also keeps the cast of the buffer's length to int32_t below from overflowing. For
    // a refused size the render call finds either a side that isn't positive or a buffer too
    // short, and returns the status.
    const bool is_possible = size >= 0 && size <= kLargestSide;
    std::vector<uint8_t> pixels(is_possible ? static_cast<size_t>(size) * size * 4 : 1);
    int32_t status = hue_recovered_render_picker_rgba(request, pixels.data(),
                                                      static_cast<int32_t>(pixels.size()));
    if (status != 0) return Fail(status, "Render failed.", message, message_length);
    std::string problem;
    status = WritePng(size, pixels, path, &problem);
    // A failed encoding becomes 2 and a failed write 3. Rendering uses these numbers too, so the
    // message tells the cases apart.
    return status == 0 ? 0 : Fail(1 + status, problem, message, message_length);
  });
}

int32_t hue_recovered_generate_special_session_palette_png_file(int32_t size, int32_t invert_y,
                                                                const char* token, const char* path,
                                                                char* message,
                                                                int32_t message_length) {
  return Guarded(2, [&] {
    const auto fail = [&](int32_t status, const std::string& text) {
      return Fail(status, text, message, message_length);
    };
    if (token == nullptr || path == nullptr) return fail(1, "Token or path is null.");
    if (size < 1) return fail(2, "Session render failed: Size must be positive.");
    if (size > kLargestSide) return fail(2, "Session render failed: Size is too large.");
    const auto session = SpecialSessionRegistry::Find(token);
    // An unknown token is reported as a failure at the first pixel of the disc, which is (40,0)
    // for a side of 100.
    if (session == nullptr) {
      return fail(2, "Session render failed: Session render failed at (" +
                         std::to_string(FirstColumn(size)) + ",0)");
    }
    std::vector<uint8_t> pixels(static_cast<size_t>(size) * static_cast<size_t>(size) * 4);
    DrawDisc(
        size, AxisOf(invert_y), [&](const Point2d& p) { return session->ColorAt(p); },
        pixels.data());
    std::string problem;
    const int32_t status = WritePng(size, pixels, path, &problem);
    // Encoding and writing failures become 3 and 4, because 2 already stands for a failed render.
    return status == 0 ? 0 : fail(2 + status, problem);
  });
}

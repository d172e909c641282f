// Asks the colour library from a terminal, the way other programs do: through its C header.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "tintmill.h"

namespace {

using Arguments = std::span<const std::string>;

// stod stops quietly at the first character that does not fit, so the length it used is compared
// with the whole text: "12" passes, "12x" throws. The exception carries the text, which main
// prints after the name of the command.
double Number(const std::string& text) {
  size_t length = 0;
  const double value = std::stod(text, &length);
  if (length != text.size()) throw std::invalid_argument(text);
  return value;
}

// The library's failures and wrong arguments end the program the same way.
void Check(int32_t status, const char* message = "") {
  // A status of -2 with the message "no size" becomes "status -2: no size"; without a message the
  // colon is left out. Callers may pass the buffer that the library fills in the same expression,
  // because it is read in here, after that call has returned.
  if (status != 0) {
    throw std::runtime_error("status " + std::to_string(status) + (*message ? ": " : "") + message);
  }
}

// Reads six hex digits as red, green and blue from 0 to 1. FF8000 gives 255 / 255 = 1, 128 / 255 =
// 0.502 and 0.
HueRgb ColorOf(const std::string& hex) {
  const unsigned long value = std::stoul(hex, nullptr, 16);
  const auto channel = [&](int shift) {
    return static_cast<double>((value >> shift) & 0xFF) / 255.0;
  };
  return {channel(16), channel(8), channel(0)};
}

// Colours run from 0 to 1 in the library's structs and are shown on a scale of 0 to 255.
void Print(const HueRgb& color) {
  std::printf("colour %.0f,%.0f,%.0f\n", color.red * 255, color.green * 255, color.blue * 255);
}
void Print(const HueXy& xy) { std::printf("xy %.4f %.4f\n", xy.x, xy.y); }
void Print(const HuePoint& point) { std::printf("point %.4f %.4f\n", point.x, point.y); }

void ShowPoint(Arguments arguments) {
  // The braces set the remaining fields of the request to zero.
  HuePickerPointRequest request{};
  request.x = Number(arguments[0]);
  request.y = Number(arguments[1]);
  HueRgb color;
  HueXy xy;
  // Both answers come from the same request, and nothing is printed until both calls have
  // succeeded.
  Check(hue_recovered_picker_display_point_to_rgb(&request, &color));
  Check(hue_recovered_picker_display_point_to_xy(&request, &xy));
  Print(color);
  Print(xy);
}

void ShowColor(Arguments arguments) {
  const HueRgb color = ColorOf(arguments[0]);
  const HuePickerRgbRequest request{color.red, color.green, color.blue, 0, 0};
  HuePoint point;
  Check(hue_recovered_picker_display_rgb_to_point(&request, &point));
  Print(point);
  // The point just found goes back to the library, so the chromaticity shown is that of the place
  // on the wheel, not one worked out directly from the colour given.
  HuePickerPointRequest at{};
  at.x = point.x;
  at.y = point.y;
  HueXy xy;
  Check(hue_recovered_picker_display_point_to_xy(&at, &xy));
  Print(xy);
}

void ShowXy(Arguments arguments) {
  const HuePickerXyRequest request{Number(arguments[0]), Number(arguments[1]), 0, 0};
  HuePoint point;
  Check(hue_recovered_picker_xy_to_display_point(&request, &point));
  Print(point);
}

void ShowKelvin(Arguments arguments) {
  HueRgb color;
  Check(hue_recovered_temperature_kelvin_to_rgb(Number(arguments[0]), &color));
  Print(color);
}

// The modes are chosen in kCommands: 0 is the standard wheel, 1 the special one, 2 the colour
// temperatures.
void DrawPicture(Arguments arguments, int32_t mode) {
  PickerRenderRequest request{};
  request.mode = mode;
  // The cast drops a fraction, so 256.9 becomes 256.
  request.size = static_cast<int32_t>(Number(arguments[1]));
  // Starts empty, so that Check can read it even when a failing call leaves no text.
  char message[512] = "";
  Check(hue_recovered_generate_palette_png_file(&request, arguments[0].c_str(), message,
                                                sizeof message),
        message);
}

// The colours stand around the wheel in the order they are given.
void DrawPalette(Arguments arguments) {
  // Skips the file and the size. The table asks for at least three arguments, so at least one
  // colour is left.
  const Arguments colors = arguments.subspan(2);
  HueSpecialSessionDescriptor session{};
  session.version = 2;
  session.token = "probe";
  // Colours after the eighth are ignored.
  session.anchor_count = static_cast<int32_t>(std::min<size_t>(colors.size(), 8));
  for (int32_t i = 0; i < session.anchor_count; ++i) {
    // A full turn divided evenly: four colours stand at 0, 90, 180 and 270 degrees, that is about
    // (1, 0), (0, 1), (-1, 0) and (0, -1).
    const double angle = 6.283185307179586 * i / session.anchor_count;
    const HueRgb color = ColorOf(colors[static_cast<size_t>(i)]);
    session.anchor_points[i] = {std::cos(angle), std::sin(angle)};
    session.anchor_colors[i] = {color.red, color.green, color.blue, 0};
  }
  // The session has to be known to the library before a picture is asked for by its token.
  Check(hue_recovered_special_session_upsert(&session));
  char message[512] = "";
  Check(hue_recovered_generate_special_session_palette_png_file(
            static_cast<int32_t>(Number(arguments[1])), 0, session.token, arguments[0].c_str(),
            message, sizeof message),
        message);
}

// A picture file of the simplest kind, binary PPM, which most programs can write.
struct Picture {
  int32_t width = 0, height = 0;
  std::vector<uint8_t> bytes;  // Blue, green, red and, with four bytes a pixel, an unused one.
};

// Reads the text header, then turns the pixels from red, green, blue into the order the library's
// requests take. With four bytes a pixel, 255 fills the last one.
Picture ReadPicture(const std::string& path, int32_t bytes_per_pixel) {
  std::ifstream file(path, std::ios::binary);
  std::string kind;
  int32_t largest = 0;
  Picture picture;
  file >> kind >> picture.width >> picture.height >> largest;
  // Exactly one whitespace character separates the header from the pixels. Skipping more could
  // swallow pixel bytes that look like spaces.
  file.get();
  // A header that breaks off or holds something else than numbers leaves a zero behind, so these
  // tests catch it too.
  if (kind != "P6" || largest != 255 || picture.width < 1 || picture.height < 1) {
    throw std::invalid_argument(path + " is no binary PPM file");
  }
  // Reads whole pixels up to the end of the file; one or two bytes left over end the loop and are
  // dropped.
  for (char rgb[3]; file.read(rgb, sizeof rgb);) {
    for (const int channel : {2, 1, 0}) picture.bytes.push_back(static_cast<uint8_t>(rgb[channel]));
    if (bytes_per_pixel == 4) picture.bytes.push_back(255);
  }
  // Counted in 64 bits, since 50000 x 50000 pixels of 4 bytes are 10,000,000,000, more than an
  // int32_t holds. Bytes beyond this size do no harm.
  const uint64_t size = uint64_t(picture.width) * picture.height * bytes_per_pixel;
  if (picture.bytes.size() < size) throw std::invalid_argument(path + " ends too early");
  return picture;
}

void ShowPhoto(Arguments arguments) {
  const Picture photo = ReadPicture(arguments[0], 3);
  // The rows follow each other without padding, so a row takes three bytes times the width. The
  // request points into `photo`, which has to live until the call is over.
  const ProcessImageRequest request{
      photo.bytes.data(), photo.width, photo.height,
      3 * photo.width,    1,           static_cast<int32_t>(Number(arguments[1]))};
  ProcessImageResult palette;
  Check(hue_recovered_process_image(&request, &palette));
  for (int32_t i = 0; i < palette.count; ++i) {
    const HueWeightedRgb& color = palette.colors[i];
    Print(HueRgb{color.red, color.green, color.blue});
  }
  std::printf("white %.0f K\n", palette.whiteKelvin);
}

void PrintEntries(const HuePaletteResult& palette) {
  for (int32_t i = 0; i < palette.count; ++i) {
    const HueWeightedRgb& color = palette.entries[i];
    Print(HueRgb{color.red, color.green, color.blue});
  }
}

// The environment chooses the stages. A third argument is the file that tells what they did.
void ExtractPalette(Arguments arguments) {
  const Picture photo = ReadPicture(arguments[0], 3);
  const HueExtractPaletteRequest request{
      photo.bytes.data(), photo.width, photo.height,
      3 * photo.width,    1,           static_cast<int32_t>(Number(arguments[1]))};
  // Set before the extraction, so that it is in place when the stages run.
  if (arguments.size() > 2) Check(hue_set_debug_jsonl_path(arguments[2].c_str()));
  HuePaletteResult palette;
  Check(hue_extract_palette(&request, &palette));
  PrintEntries(palette);
  std::printf("white %.0f K\n", palette.kelvin);
}

void ExtendPalette(Arguments arguments) {
  std::vector<HueWeightedRgb> colors;
  // The first argument is the wanted number of colours, the rest are the colours to start from.
  for (const std::string& hex : arguments.subspan(1)) {
    const HueRgb color = ColorOf(hex);
    colors.push_back({color.red, color.green, color.blue, 1});
  }
  HuePaletteResult palette;
  Check(hue_extend_palette(colors.data(), static_cast<int32_t>(colors.size()),
                           static_cast<int32_t>(Number(arguments[0])), &palette));
  PrintEntries(palette);
}

// Each pair of numbers is the place of a light.
void ShowFrame(Arguments arguments) {
  const Picture picture = ReadPicture(arguments[0], 4);
  const BgraFrame frame{picture.bytes.data(), picture.width, picture.height, 4 * picture.width};
  std::vector<RenderFixture> lights;
  // Takes the numbers in pairs after the file name. A last number without a partner makes no
  // light.
  for (size_t i = 1; i + 1 < arguments.size(); i += 2) {
    lights.push_back({"", Number(arguments[i]), 0, Number(arguments[i + 1])});
  }
  // Sized beforehand because the library writes one result for each light through the pointer.
  std::vector<RenderFixtureColor> colors(lights.size());
  Check(hue_recovered_render_game_bgra(&frame, lights.data(), static_cast<int32_t>(lights.size()),
                                       colors.data()));
  for (const RenderFixtureColor& color : colors) {
    Print(HueRgb{color.red, color.green, color.blue});
    Print(HueXy{color.x, color.y});
  }
}

// One word of the command line and what it does. The number of arguments and the span given to
// `run` both leave out the command's own name.
struct Command {
  const char* name;
  const char* arguments;
  const char* help;
  size_t least_arguments;
  void (*run)(Arguments);
};

// The help lists the commands in this order. The lambdas capture nothing, so they turn into plain
// function pointers; they serve to fix the mode of DrawPicture.
constexpr Command kCommands[] = {
    {"point", "X Y", "the colour of a point of the wheel, y downwards", 2, ShowPoint},
    {"colour", "RRGGBB", "where a colour lies on the wheel", 1, ShowColor},
    {"xy", "X Y", "where a chromaticity lies on the wheel", 2, ShowXy},
    {"kelvin", "K", "what a colour temperature looks like", 1, ShowKelvin},
    {"wheel", "FILE SIZE", "writes the standard wheel as a PNG", 2,
     [](Arguments arguments) { DrawPicture(arguments, 0); }},
    {"special", "FILE SIZE", "writes the special wheel without a palette", 2,
     [](Arguments arguments) { DrawPicture(arguments, 1); }},
    {"temperatures", "FILE SIZE", "writes the wheel of colour temperatures", 2,
     [](Arguments arguments) { DrawPicture(arguments, 2); }},
    {"palette", "FILE SIZE RRGGBB...", "writes the wheel of a palette of up to 8 colours", 3,
     DrawPalette},
    {"photo", "FILE COUNT", "the palette of a photo, a binary PPM file", 2, ShowPhoto},
    {"extract", "FILE COUNT [LOG]", "the same by the extractor for other programs", 2,
     ExtractPalette},
    {"extend", "COUNT RRGGBB...", "brings a palette to this many colours", 2, ExtendPalette},
    {"frame", "FILE X Z ...", "what a game's picture does to lights around the screen", 3,
     ShowFrame},
};

int PrintHelp() {
  std::printf("tintmill-probe asks the colour library.\n\n");
  for (const Command& command : kCommands) {
    std::printf("  %-13s%-21s%s\n", command.name, command.arguments, command.help);
  }
  // The exit status for a command line that cannot be used. A command that fails ends with 1, one
  // that succeeds with 0.
  return 2;
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  for (const Command& command : kCommands) {
    // The test for no arguments comes first: it keeps arguments[0] from being read and the
    // subtraction below from wrapping around.
    if (arguments.empty() || arguments[0] != command.name) continue;
    // A known command with too few arguments leaves the loop and ends in the help.
    if (arguments.size() - 1 < command.least_arguments) break;
    try {
      command.run(Arguments(arguments).subspan(1));
      return 0;
    } catch (const std::exception& problem) {
      std::cerr << command.name << ": " << problem.what() << "\n";
      return 1;
    }
  }
  return PrintHelp();
}

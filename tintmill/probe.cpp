// Asks the colour library from a terminal, the way other programs do: through its C header.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <iostream>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "tintmill.h"

namespace {

using Arguments = std::span<const std::string>;

double Number(const std::string& text) {
  size_t length = 0;
  const double value = std::stod(text, &length);
  if (length != text.size()) throw std::invalid_argument(text);
  return value;
}

// The library's failures and wrong arguments end the program the same way.
void Check(int32_t status, const char* message = "") {
  if (status != 0) {
    throw std::runtime_error("status " + std::to_string(status) + (*message ? ": " : "") + message);
  }
}

HueRgb ColorOf(const std::string& hex) {
  const unsigned long value = std::stoul(hex, nullptr, 16);
  const auto channel = [&](int shift) {
    return static_cast<double>((value >> shift) & 0xFF) / 255.0;
  };
  return {channel(16), channel(8), channel(0)};
}

void Print(const HueRgb& color) {
  std::printf("colour %.0f,%.0f,%.0f\n", color.red * 255, color.green * 255, color.blue * 255);
}
void Print(const HueXy& xy) { std::printf("xy %.4f %.4f\n", xy.x, xy.y); }
void Print(const HuePoint& point) { std::printf("point %.4f %.4f\n", point.x, point.y); }

void ShowPoint(Arguments arguments) {
  HuePickerPointRequest request{};
  request.x = Number(arguments[0]);
  request.y = Number(arguments[1]);
  HueRgb color;
  HueXy xy;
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

void DrawPicture(Arguments arguments, int32_t mode) {
  PickerRenderRequest request{};
  request.mode = mode;
  request.size = static_cast<int32_t>(Number(arguments[1]));
  char message[512] = "";
  Check(hue_recovered_generate_palette_png_file(&request, arguments[0].c_str(), message,
                                                sizeof message),
        message);
}

// The colours stand around the wheel in the order they are given.
void DrawPalette(Arguments arguments) {
  const Arguments colors = arguments.subspan(2);
  HueSpecialSessionDescriptor session{};
  session.version = 2;
  session.token = "probe";
  session.anchor_count = static_cast<int32_t>(std::min<size_t>(colors.size(), 8));
  for (int32_t i = 0; i < session.anchor_count; ++i) {
    const double angle = 6.283185307179586 * i / session.anchor_count;
    const HueRgb color = ColorOf(colors[static_cast<size_t>(i)]);
    session.anchor_points[i] = {std::cos(angle), std::sin(angle)};
    session.anchor_colors[i] = {color.red, color.green, color.blue, 0};
  }
  Check(hue_recovered_special_session_upsert(&session));
  char message[512] = "";
  Check(hue_recovered_generate_special_session_palette_png_file(
            static_cast<int32_t>(Number(arguments[1])), 0, session.token, arguments[0].c_str(),
            message, sizeof message),
        message);
}

struct Command {
  const char* name;
  const char* arguments;
  const char* help;
  size_t least_arguments;
  void (*run)(Arguments);
};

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
};

int PrintHelp() {
  std::printf("tintmill-probe asks the colour library.\n\n");
  for (const Command& command : kCommands) {
    std::printf("  %-13s%-21s%s\n", command.name, command.arguments, command.help);
  }
  return 2;
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  for (const Command& command : kCommands) {
    if (arguments.empty() || arguments[0] != command.name) continue;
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

/*
 * Checks how displays and windows become the maps an application chooses from: their titles, which
 * windows are left out, and how a program's name is drawn from its file. Each test fills a
 * FakeSources and reads what SourceMaps() makes of it.
 */
#include "source_maps.h"

#include <gmock/gmock.h>

#include "../fake_ports.h"

namespace desktop_capture {
namespace {

std::vector<std::string> TextsOf(const channel::List& maps, const char* key) {
  std::vector<std::string> texts;
  for (const channel::Value& map : maps) texts.push_back(*map.Find(key)->As<std::string>());
  return texts;
}

}  // namespace

TEST(SourceMaps, NameMonitorsByTheirOrderAndSize) {
  FakeSources sources;
  // The number is the place in the list, counted from 1. The primary display uses up number 2
  // without showing it, so the next is Display 3.
  sources.displays = {{7, "HDMI-1", false, {-2560, 0, 2560, 1440}},
                      {8, "DP-1", true, {0, 0, 1920, 1080}},
                      {9, "DP-2", false, {1920, 0, 800, 600}}};
  const channel::List maps = SourceMaps(sources);
  EXPECT_THAT(TextsOf(maps, "title"),
              testing::ElementsAre("Display 1 (2560x1440)", "Primary Display (1920x1080)",
                                   "Display 3 (800x600)"));
  EXPECT_EQ(maps.front(), channel::Value(channel::Map{{"id", int64_t(7)},
                                                      {"title", "Display 1 (2560x1440)"},
                                                      {"appName", "HDMI-1"},
                                                      {"targetType", 0},
                                                      {"left", -2560.0},
                                                      {"top", 0.0},
                                                      {"width", 2560.0},
                                                      {"height", 1440.0}}));
}

TEST(SourceMaps, LeaveOutWhatNobodyWouldChoose) {
  FakeSources sources;
  // 64 pixels each way are enough and 63 in width are not, however high the window. One without a
  // title is left out though it is large.
  sources.windows = {{1, "Narrow", "a", {0, 0, 63, 900}},
                     {2, "Just large enough", "a", {0, 0, 64, 64}},
                     {3, "", "nameless", {0, 0, 900, 900}}};
  EXPECT_THAT(TextsOf(SourceMaps(sources), "title"), testing::ElementsAre("Just large enough"));
}

TEST(SourceMaps, NameTheProgramOfAWindow) {
  // The name is what follows the last slash or backslash, cut at a colon and then at the last dot,
  // unless that dot comes first: archive.tar.gz gives archive.tar, .hidden stays. An empty path
  // gives a fixed name.
  const struct {
    const char *file, *name;
  } cases[] = {
      {R"(C:\Program Files\chrome.exe)", "chrome"},
      {"/usr/bin/archive.tar.gz", "archive.tar"},
      {"/opt/.hidden", ".hidden"},
      {"game.exe:stream", "game"},
      {"", "Windows Application"},
  };
  for (const auto& c : cases) {
    FakeSources sources;
    sources.windows = {{1, "Window", c.file, {0, 0, 100, 100}}};
    EXPECT_THAT(TextsOf(SourceMaps(sources), "appName"), testing::ElementsAre(c.name));
  }
}

}  // namespace desktop_capture

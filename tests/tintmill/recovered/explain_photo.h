/*
 * Runs the palette extraction with its debug output sent to a temporary JSON file and returns the
 * text. The file is named after the running test, so this works only inside one.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "test_photo.h"

// What the library writes down about the palette of a photo.
inline std::string Explain(const TestPhoto& photo, int paletteSize = 5) {
  const std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
  const auto file = std::filesystem::path(testing::TempDir()) / ("palette_of_" + name + ".json");
  const ProcessImageRequest request = photo.Request(paletteSize);
  ProcessImageResult result{};
  hue_recovered_set_debug_json_path(file.string().c_str());
  EXPECT_EQ(hue_recovered_process_image(&request, &result), 0);
  // The path is reset so that later calls no longer write there.
  hue_recovered_set_debug_json_path(nullptr);
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  std::filesystem::remove(file);
  return text.str();
}

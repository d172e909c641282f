#pragma once

#include <QLibrary>
#include <QString>
#include <QStringList>
#include <cstdint>
#include <vector>

// A light as the rhythm engine knows it: a line through the room.
struct PulsewellFixture {
  char device_id[64];  // Cut to 63 characters.
  int32_t segment_count;
  float start_x, start_y, start_z;
  float end_x, end_y, end_z;
};
static_assert(sizeof(PulsewellFixture) == 92);

// What one segment of a light shall show.
struct PulsewellSpatialOutput {
  char device_id[64];  // May fill all 64 bytes, without an end.
  int32_t segment_index;
  float brightness;  // 0..1
  int32_t transition_code;
  float x, y;
  float red, green, blue;
};
static_assert(sizeof(PulsewellSpatialOutput) == 96);

// `pulsewell`, the vendor's engine for music in a room. It doesn't come with the program: where it
// is missing, it answers nothing, and the lights take the rhythm of the capture plug-in.
class PulsewellNativeFfi {
 public:
  static QStringList usualPlaces();

  // Opens the engine at the first question.
  explicit PulsewellNativeFfi(const QStringList& places = usualPlaces()) : places_(places) {}

  // Takes the place of the lights before. Does nothing with an empty list.
  void setSpatialFixtures(const std::vector<PulsewellFixture>& fixtures);
  std::vector<PulsewellSpatialOutput> spatialOutputs();

  static QString deviceIdOf(const PulsewellSpatialOutput& output);

 private:
  void open();
  QFunctionPointer require(const char* symbol);

  const QStringList places_;
  QLibrary library_;
  bool isOpened_ = false;
  void* engine_ = nullptr;  // Lives as long as the process.
  void (*setFixtures_)(void*, const PulsewellFixture*, int32_t) = nullptr;
  int32_t (*outputs_)(void*, PulsewellSpatialOutput*, int32_t) = nullptr;
};

#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "biquad.h"

namespace desktop_capture {

// 0 to 5. The louder side has the full level, the other its share of it.
struct StereoLevels {
  float left = 0;
  float right = 0;
};

// Tells how strongly sound shall light up games and films, on either side. The levels follow the
// balance of the sound; a sudden rise of its energy lifts them to the top.
class GraphicsAudioMeter {
 public:
  static constexpr int kBlock = 1024;

  // The level of ordinary sound: 0 to 5, NaN counts as 5.
  void SetBaseScale(float scale);

  // Takes samples of both sides, as many as there are, and answers the levels at this time.
  StereoLevels Feed(std::span<const float> left, std::span<const float> right, int64_t nanoseconds);

  // What the next levels move towards, from exactly `kBlock` samples of each side.
  void ProcessBlock(const float* left, const float* right, uint64_t milliseconds);
  const StereoLevels& targets() const { return targets_; }

 private:
  float Analysed(float left, float right);
  uint64_t TimeSinceLastBlock(uint64_t now);
  float LevelOf(float energy, float flux, uint64_t elapsed);

  float base_scale_ = 1;
  std::vector<float> left_, right_;
  std::array<float, kBlock> energies_ = {};  // Of each sample of the last block.
  StereoLevels targets_, levels_;

  // How big a rise of energy was lately, and how far that may be forgotten.
  float reference_ = 0, floor_ = 0;
  uint64_t last_block_ = 0;
  uint64_t silent_ = 0, warm_up_ = 0, since_rise_ = 0;  // In milliseconds.

  std::array<Biquad, 4> low_pass_ = {
      {{6.0747905e-05f, 0.00012149581f, 6.0747905e-05f, -1.9694135f, 0.96965647f},
       {6.088855e-05f, 0.0001217771f, 6.088855e-05f, -1.973973f, 0.9742165f},
       {6.115013e-05f, 0.00012230026f, 6.115013e-05f, -1.9824535f, 0.982698f},
       {6.149532e-05f, 0.00012299063f, 6.149532e-05f, -1.9936441f, 0.9938901f}}};
  std::array<Biquad, 4> high_pass_ = {
      {{0.3626944f, -0.7253888f, 0.3626944f, -0.40152982f, 0.049247816f},
       {0.3909911f, -0.7819822f, 0.3909911f, -0.43285635f, 0.13110799f},
       {0.45684987f, -0.91369975f, 0.45684987f, -0.5057669f, 0.32163253f},
       {0.5857637f, -1.1715274f, 0.5857637f, -0.6484842f, 0.6945706f}}};
};

}  // namespace desktop_capture

#pragma once

#include <cstddef>
#include <vector>

namespace desktop_capture {

// The loudest and the quietest band of each block of the last 2.5 seconds.
class LoudnessHistory {
 public:
  LoudnessHistory(int sample_rate, int block);

  void Add(float loudest, float quietest);
  float Loudest() const;
  float Quietest() const;
  // Of the loudest bands of the last second.
  float Median() const;

 private:
  std::vector<float> loudest_, quietest_;
  size_t next_ = 0;
  size_t second_;  // In blocks.
};

}  // namespace desktop_capture

#include "loudness_history.h"

#include <algorithm>

namespace desktop_capture {

LoudnessHistory::LoudnessHistory(int sample_rate, int block)
    : loudest_(std::max(1, int(sample_rate * 2.5 / block))),
      quietest_(loudest_.size()),
      second_(std::max(1, sample_rate / block)) {}

void LoudnessHistory::Add(float loudest, float quietest) {
  loudest_[next_] = loudest;
  quietest_[next_] = quietest;
  next_ = (next_ + 1) % loudest_.size();
}

float LoudnessHistory::Loudest() const { return *std::ranges::max_element(loudest_); }
float LoudnessHistory::Quietest() const { return *std::ranges::min_element(quietest_); }

float LoudnessHistory::Median() const {
  std::vector<float> last(std::min(loudest_.size(), second_));
  for (size_t i = 0; i < last.size(); ++i) {
    last[i] = loudest_[(next_ + loudest_.size() - 1 - i) % loudest_.size()];
  }
  std::ranges::sort(last);
  const size_t middle = last.size() / 2;
  return last.size() % 2 ? last[middle] : (last[middle - 1] + last[middle]) / 2;
}

}  // namespace desktop_capture

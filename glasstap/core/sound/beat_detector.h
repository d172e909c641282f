#pragma once

namespace desktop_capture {

// Finds beats: moments that are louder than the music before them. At most five a second.
class BeatDetector {
 public:
  // Whether a beat is reported with this block, whose loudest band is this loud.
  bool Hear(float loudest, int milliseconds);
  // Moves the thresholds. `power` is the time in 1/30 s.
  void Tick(float seconds, float power);

 private:
  struct Threshold {
    float value = 0;
    float target = 0;
    bool passed = false;

    void Compare(float loudest, float weight) {
      target = (1.5f - weight * value) * loudest;
      passed |= loudest > value;
    }
  };

  Threshold beat_;
  Threshold strong_;        // Gets harder to pass, the longer ago it was passed.
  float since_strong_ = 0;  // In milliseconds, at most 5000.
  int window_ = 0;          // In milliseconds.
};

}  // namespace desktop_capture

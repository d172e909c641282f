#pragma once

#include <cstddef>
#include <cstdint>

namespace desktop_capture {

struct SoundFormat {
  int channels = 0;
  int sample_rate = 0;
  int bytes_per_frame = 0;  // All channels of one moment.
  int bits_per_sample = 0;  // As stored.
  int valid_bits = 0;       // Of those stored, from the top.
  bool is_float = false;
};

struct SoundPacket {
  SoundFormat format;
  const void* data = nullptr;  // Null: silence.
  size_t frames = 0;
};

// Port: what the machine plays.
class SoundInput {
 public:
  // Called on any one thread at a time.
  class Receiver {
   public:
    virtual void OnPacket(const SoundPacket& packet) = 0;
    // The device went, for instance.
    virtual void OnSoundLost() = 0;

   protected:
    ~Receiver() = default;
  };

  virtual ~SoundInput() = default;

  // Main thread. Returns as soon as recording has begun, without waiting for a packet. Throws
  // CaptureError and then leaves nothing running.
  virtual void Start(Receiver& receiver) = 0;

  // Main thread, also when nothing runs. Waits for a call of the receiver in progress; none
  // follows. Must not be called by the receiver.
  virtual void Stop() = 0;
};

}  // namespace desktop_capture

#pragma once

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <thread>

// A sound server of the test's own, with one silent sound card. While it lives, this process and
// those that it starts use it instead of the machine's.
class SoundServer {
 public:
  SoundServer();
  ~SoundServer();
  SoundServer(const SoundServer&) = delete;
  SoundServer& operator=(const SoundServer&) = delete;

  void Stop();

 private:
  const std::filesystem::path home_;
  FILE* server_ = nullptr;  // Runs until this is closed.
};

// Plays a pure tone on the left side until it is destroyed.
class PlayedTone {
 public:
  PlayedTone(double hertz, float amplitude);
  ~PlayedTone();
  PlayedTone(const PlayedTone&) = delete;
  PlayedTone& operator=(const PlayedTone&) = delete;

 private:
  void Play(double hertz, float amplitude);

  std::atomic<bool> is_over_ = false;
  std::thread thread_;
};

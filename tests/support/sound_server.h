#pragma once

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <string>
#include <thread>

// A sound server of the test's own, with silent speakers and headphones. While it lives, this
// process and those that it starts use it instead of the machine's.
class SoundServer {
 public:
  SoundServer();
  ~SoundServer();
  SoundServer(const SoundServer&) = delete;
  SoundServer& operator=(const SoundServer&) = delete;

  // They are the default then, and the speakers afterwards.
  void PlugInHeadphones();
  void PullOutHeadphones();
  void Stop();

 private:
  // Until that output is the default one.
  void Run(const std::string& command, const std::string& output);
  void WaitUntilReady();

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

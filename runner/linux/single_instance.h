#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <thread>

// Lets one program at a time work on a data folder, and lets a second start call the first one.
// The claim ends with the process, however that ends.
class SingleInstance {
 public:
  explicit SingleInstance(std::filesystem::path folder) : folder_(std::move(folder)) {}
  ~SingleInstance() { Release(); }

  // False when another process holds the folder. Where nothing can be locked, everybody may start.
  bool Claim();
  // The same, but one that is just ending gets time to do so.
  bool Claim(std::chrono::milliseconds patience);
  void Release();

  // Calls the process that holds the folder. False when it does not hear, since it is just starting
  // or ending.
  bool Call();
  // Hears the calls of others, on a thread of its own, until `StopListening`.
  void Listen(std::function<void()> called);
  void StopListening();

 private:
  std::filesystem::path folder_;
  int lock_ = -1;
  int socket_ = -1;
  std::thread listener_;
};

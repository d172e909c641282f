/*
 * Draws wheel pictures into files in the background and lets the caller ask by path how far a
 * picture is. generate_async checks its arguments and queues a copy of the request. One detached
 * thread takes requests in the order they came, draws and writes the file, then notes the outcome
 * in a map that is_file_ready reads. One mutex guards both queue and map, but it is not held while
 * a picture is made, so neither call has to wait for the drawing. Paths are compared as plain
 * text, so ask with the same spelling.
 */
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "color/guarded.h"
#include "color/png_file.h"
#include "picker/wheel_image.h"

namespace hue_reverse {
namespace {

using hue_recovered::Guarded;

// The answers of `is_file_ready`.
enum class JobState : int32_t { Pending = 0, Ready = 1, Failed = -1, Unknown = -2 };
// Lies below the values of JobState, so is_file_ready can return it without it being taken for a
// state.
constexpr int32_t kBadArgument = -3;
constexpr int32_t kNotQueued = -4;

struct WheelImageJob {
  JobState state = JobState::Failed;  // Until it is queued.
  uint64_t generation = 0;
};

struct QueuedImage {
  std::string path;
  WheelImageRequest request;
  uint64_t generation;
};

// Makes one picture after the other on a thread of its own, which nobody stops.
class WheelImageWorker {
 public:
  // Never destroyed: the thread still waits on its members while the process ends.
  static WheelImageWorker& Get() {
    static WheelImageWorker& worker = *new WheelImageWorker;
    return worker;
  }

  // A path whose picture is not finished yet keeps its first request.
  void Add(const std::string& path, const WheelImageRequest& request) {
    // The thread starts with the first picture. If starting it throws, call_once leaves the flag
    // unset and the next call tries again.
    std::call_once(started_, [this] { std::thread([this] { Run(); }).detach(); });
    const std::lock_guard lock(mutex_);
    WheelImageJob& job = jobs_[path];
    if (job.state == JobState::Pending) return;
    // The push comes before the job changes: if it throws, the job does not stay pending with
    // nothing in the queue.
    queue_.push_back({path, request, job.generation + 1});
    ++job.generation;
    job.state = JobState::Pending;
    queued_.notify_one();
  }

  JobState StateOf(const std::string& path) {
    const std::lock_guard lock(mutex_);
    const auto job = jobs_.find(path);
    return job == jobs_.end() ? JobState::Unknown : job->second.state;
  }

 private:
  void Run() {
    while (true) {
      const QueuedImage image = Next();
      const int32_t made = Guarded(0, [&] { return Make(image) ? 1 : 0; });
      // The outcome is set after the file has been written, so whoever sees Ready can open the
      // file.
      Finish(image, made != 0 ? JobState::Ready : JobState::Failed);
    }
  }

  QueuedImage Next() {
    std::unique_lock lock(mutex_);
    queued_.wait(lock, [this] { return !queue_.empty(); });
    QueuedImage image = std::move(queue_.front());
    queue_.pop_front();
    return image;
  }

  static bool Make(const QueuedImage& image) {
    std::vector<uint8_t> png;
    return RenderWheelImagePng(image.request, &png) &&
           hue_recovered::WriteFileAtomically(image.path, png) ==
               hue_recovered::FileOutcome::kWritten;
  }

  void Finish(const QueuedImage& image, JobState state) {
    const std::lock_guard lock(mutex_);
    // Add made this entry and nothing removes entries, so at() finds it.
    WheelImageJob& job = jobs_.at(image.path);
    if (job.generation == image.generation) job.state = state;
  }

  std::once_flag started_;
  std::mutex mutex_;
  std::condition_variable queued_;
  std::deque<QueuedImage> queue_;
  std::unordered_map<std::string, WheelImageJob> jobs_;
};

}  // namespace
}  // namespace hue_reverse

using namespace hue_reverse;

int32_t generate_async(const char* path, const WheelImageRequest* request) {
  if (path == nullptr || *path == '\0' || request == nullptr || ProblemOf(*request) != nullptr) {
    return kBadArgument;
  }
  return Guarded(kNotQueued, [&] {
    WheelImageWorker::Get().Add(path, *request);
    return 0;
  });
}

int32_t is_file_ready(const char* path) {
  if (path == nullptr || *path == '\0') return kBadArgument;
  return Guarded(static_cast<int32_t>(JobState::Failed),
                 [&] { return static_cast<int32_t>(WheelImageWorker::Get().StateOf(path)); });
}

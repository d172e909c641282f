#include "sound_server.h"

#include <pulse/simple.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <numbers>
#include <stdexcept>
#include <vector>

namespace {

constexpr char kCard[] = R"(
context.objects = [ { factory = adapter args = {
  factory.name = support.null-audio-sink node.name = test media.class = Audio/Sink
  audio.position = [ FL FR ] object.linger = true } } ]
)";

// Ends with its input, however the test ends.
constexpr char kServer[] = R"(
cd "$VANTREL_SOUND_HOME"
export HOME=$PWD XDG_RUNTIME_DIR=$PWD
exec dbus-run-session -- sh -c '
  pipewire & sound=$!
  until [ -S pipewire-0 ]; do sleep 0.01; done
  wireplumber & manager=$!
  pipewire-pulse & pulse=$!
  until [ -S pulse/native ] && wpctl inspect @DEFAULT_AUDIO_SINK@ >/dev/null; do sleep 0.01; done
  touch ready
  cat
  kill $manager $pulse $sound
  wait' >log 2>&1
)";

std::filesystem::path NewFolder() {
  std::string name = std::filesystem::temp_directory_path() / "vantrel-sound-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the sound server");
  return name;
}

}  // namespace

SoundServer::SoundServer() : home_(NewFolder()) {
  std::filesystem::create_directories(home_ / ".config/pipewire/pipewire.conf.d");
  std::ofstream(home_ / ".config/pipewire/pipewire.conf.d/card.conf") << kCard;
  setenv("VANTREL_SOUND_HOME", home_.c_str(), true);
  setenv("PULSE_SERVER", ("unix:" + (home_ / "pulse/native").string()).c_str(), true);
  server_ = popen(kServer, "we");
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (!exists(home_ / "ready")) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("no sound server");
    usleep(5'000);
  }
}

SoundServer::~SoundServer() {
  Stop();
  unsetenv("PULSE_SERVER");
  std::filesystem::remove_all(home_);
}

void SoundServer::Stop() {
  if (server_) pclose(server_);
  server_ = nullptr;
}

PlayedTone::PlayedTone(double hertz, float amplitude)
    : thread_([this, hertz, amplitude] { Play(hertz, amplitude); }) {}

PlayedTone::~PlayedTone() {
  is_over_ = true;
  thread_.join();
}

void PlayedTone::Play(double hertz, float amplitude) {
  constexpr int kRate = 48000;
  constexpr pa_sample_spec kFormat = {PA_SAMPLE_FLOAT32LE, kRate, 2};
  constexpr pa_buffer_attr kBuffer = {uint32_t(-1), kRate / 10 * 8, uint32_t(-1), uint32_t(-1),
                                      uint32_t(-1)};
  pa_simple* const player = pa_simple_new(nullptr, "test", PA_STREAM_PLAYBACK, nullptr, "tone",
                                          &kFormat, nullptr, &kBuffer, nullptr);
  std::vector<float> samples(kRate / 100 * 2);
  for (int64_t i = 0; player && !is_over_;) {
    for (size_t k = 0; k < samples.size(); k += 2, ++i) {
      const double turns = hertz * double(i) / kRate;
      samples[k] = amplitude * float(std::sin(2 * std::numbers::pi * turns));
    }
    if (pa_simple_write(player, samples.data(), samples.size() * sizeof(float), nullptr) < 0) break;
  }
  if (player) pa_simple_free(player);
}

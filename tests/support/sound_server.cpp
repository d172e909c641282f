/*
 * Runs PipeWire, WirePlumber and the PulseAudio service in a temporary home, steers them through a
 * shell at the end of a pipe, and plays a tone into them. Test and shell meet through a file named
 * ready: it is removed before a command goes out, and the shell touches it again once the wanted
 * output is the default one. Closing the pipe ends the inner shell, which then kills the three
 * servers. The tone has its own thread and connection and finds the server by PULSE_SERVER, so the
 * server has to be made first.
 */
#include "sound_server.h"

#include <pulse/pulseaudio.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <numbers>
#include <stdexcept>
#include <vector>

namespace {

// With a priority of 2000 against 1000 the speakers are the default until a command configures the
// headphones.
constexpr char kOutputs[] = R"(
context.objects = [
  { factory = adapter args = {
    factory.name = support.null-audio-sink node.name = speakers media.class = Audio/Sink
    audio.position = [ FL FR ] object.linger = true priority.session = 2000 } }
  { factory = adapter args = {
    factory.name = support.null-audio-sink node.name = headphones media.class = Audio/Sink
    audio.position = [ FL FR ] object.linger = true priority.session = 1000 } } ]
)";

// Takes commands, and ends with them, however the test ends.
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
  sh
  kill $manager $pulse $sound
  wait' >log 2>&1
)";

// mkdtemp writes the final name over the six X, so it needs a string that may be changed.
std::filesystem::path NewFolder() {
  std::string name = std::filesystem::temp_directory_path() / "vantrel-sound-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the sound server");
  return name;
}

}  // namespace

SoundServer::SoundServer() : home_(NewFolder()) {
  std::filesystem::create_directories(home_ / ".config/pipewire/pipewire.conf.d");
  std::ofstream(home_ / ".config/pipewire/pipewire.conf.d/outputs.conf") << kOutputs;
  // The shell command starts with a cd to this variable and inherits it, so it has to be set
  // before popen.
  setenv("VANTREL_SOUND_HOME", home_.c_str(), true);
  setenv("PULSE_SERVER", ("unix:" + (home_ / "pulse/native").string()).c_str(), true);
  // The e keeps the pipe out of programs that are started later. One that held it open would keep
  // the inner shell from seeing the end of its input.
  server_ = popen(kServer, "we");
  WaitUntilReady();
}

SoundServer::~SoundServer() {
  // pclose waits for the shell, so the folder is removed after the servers have been told to end.
  Stop();
  unsetenv("PULSE_SERVER");
  std::filesystem::remove_all(home_);
}

void SoundServer::PlugInHeadphones() {
  Run(R"(pw-metadata 0 default.configured.audio.sink '{ "name": "headphones" }' Spa:String:JSON)",
      "headphones");
}

void SoundServer::PullOutHeadphones() { Run("pw-cli destroy headphones", "speakers"); }

void SoundServer::Run(const std::string& command, const std::string& output) {
  // A file left from the command before would end the wait at once.
  remove(home_ / "ready");
  const std::string has_output =
      "wpctl inspect @DEFAULT_AUDIO_SINK@ | grep -q '\"" + output + "\"'";
  // The shell runs a line when it has its newline, and then polls until the default output carries
  // this name in quotes.
  fputs((command + "; until " + has_output + "; do sleep 0.01; done; touch ready\n").c_str(),
        server_);
  // Without this the command could stay in the buffer, and the wait would end after 60 seconds
  // with an exception.
  fflush(server_);
  WaitUntilReady();
}

void SoundServer::WaitUntilReady() {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (!exists(home_ / "ready")) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("no sound server");
    usleep(5'000);
  }
}

void SoundServer::Stop() {
  if (server_) pclose(server_);
  // A test may stop the server itself; the destructor then finds null and does not close the pipe
  // twice.
  server_ = nullptr;
}

PlayedTone::PlayedTone(double hertz, float amplitude)
    : thread_([this, hertz, amplitude] { Play(hertz, amplitude); }) {}

PlayedTone::~PlayedTone() {
  // Play looks at the flag before each turn of its loop, and a turn blocks until something
  // happens, so the join can last until the next event.
  is_over_ = true;
  thread_.join();
}

// With a loop of its own, since the thread sanitizer does not understand the library's threads.
void PlayedTone::Play(double hertz, float amplitude) {
  constexpr int kRate = 48000;
  constexpr size_t kFrame = 2 * sizeof(float);
  constexpr pa_sample_spec kFormat = {PA_SAMPLE_FLOAT32LE, kRate, 2};
  // The second value is the length to keep buffered: 4800 frames of 8 bytes are 38400 bytes, a
  // tenth of a second. The others are left to the server.
  constexpr pa_buffer_attr kBuffer = {uint32_t(-1), kRate / 10 * kFrame, uint32_t(-1), uint32_t(-1),
                                      uint32_t(-1)};
  pa_mainloop* const loop = pa_mainloop_new();
  pa_context* const server = pa_context_new(pa_mainloop_get_api(loop), "test");
  pa_context_connect(server, nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
  const auto serve = [&] { return !is_over_ && pa_mainloop_iterate(loop, true, nullptr) >= 0; };
  while (pa_context_get_state(server) != PA_CONTEXT_READY && serve()) continue;

  pa_stream* const player = pa_stream_new(server, "tone", &kFormat, nullptr);
  if (player) {
    pa_stream_connect_playback(player, nullptr, &kBuffer, PA_STREAM_NOFLAGS, nullptr, nullptr);
  }
  // The count of frames goes on across writes, so the sine has no jump where two pieces meet.
  for (int64_t i = 0; player && serve();) {
    const bool is_ready = pa_stream_get_state(player) == PA_STREAM_READY;
    // Room for 38400 bytes gives 4800 frames and so 9600 floats. Before the stream is ready the
    // list stays empty and the loop just turns on.
    std::vector<float> samples(is_ready ? pa_stream_writable_size(player) / kFrame * 2 : 0);
    if (samples.empty()) continue;
    for (size_t k = 0; k < samples.size(); k += 2, ++i) {
      const double turns = hertz * double(i) / kRate;
      // Even places are the left side; the odd ones keep the zero that the vector gave them.
      samples[k] = amplitude * float(std::sin(2 * std::numbers::pi * turns));
    }
    // Without a function to free them the library copies the samples, so the vector may go after
    // the call.
    pa_stream_write(player, samples.data(), samples.size() * sizeof(float), nullptr, 0,
                    PA_SEEK_RELATIVE);
  }
  if (player) pa_stream_unref(player);
  pa_context_disconnect(server);
  pa_context_unref(server);
  pa_mainloop_free(loop);
}

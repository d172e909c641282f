/*
 * Hosts the application on Linux: loads the engine from its library, lets it open the window, and
 * connects it with the tray icon and with later starts of the program. LinuxHost supplies the
 * steps and RunProgram drives them. The engine pointer is set in OpenWindow and used by callbacks
 * until RunUntilClosed destroys it, so those that come from another thread must be stopped first.
 */
#include <dlfcn.h>
#include <unistd.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <thread>

#include "../program.h"
#include "../tray_menu.h"
#include "single_instance.h"

namespace {

// Where the application keeps its data, too.
std::filesystem::path DataFolder() {
  const auto variable = [](const char* name) {
    const char* const value = std::getenv(name);
    // A path must not be made from null, so a missing variable counts as empty.
    return std::filesystem::path(value ? value : "");
  };
  const std::filesystem::path data = variable("XDG_DATA_HOME");
  // An absolute HOME replaces the "/" before it: /home/a gives /home/a/.local/share. An empty one
  // still gives an absolute path, /.local/share.
  return (data.is_absolute() ? data : "/" / variable("HOME") / ".local/share") / kTitle;
}

const EngineApi* LoadEngine(const std::filesystem::path& library) {
  // Lazily: few of the functions that are bound here are called before there is a window.
  void* const loaded = dlopen(library.c_str(), RTLD_LAZY | RTLD_LOCAL);
  void* const entry = loaded ? dlsym(loaded, "vantrel_engine_api") : nullptr;
  if (entry) return reinterpret_cast<decltype(&vantrel_engine_api)>(entry)();
  // Tells of whichever step failed, the loading or the search for the symbol.
  std::fprintf(stderr, "vantrel: %s\n", dlerror());
  return nullptr;
}

// The engine makes the top-level window; the desktop places and frames it.
class LinuxHost final : public Host {
 public:
  explicit LinuxHost(std::vector<std::string> arguments) : arguments_(std::move(arguments)) {}

  bool ClaimInstance() override {
    // Waits as long as an ending instance may take at most, by the limit in RunUntilClosed.
    return instance_.Claim(std::chrono::milliseconds(kExitLimitMilliseconds));
  }
  void ShowRunningInstance() override { instance_.Call(); }
  void SetUp() override {}

  std::optional<std::filesystem::path> ProgramFile() override {
    std::error_code error;
    const auto file = std::filesystem::read_symlink("/proc/self/exe", error);
    return error ? std::nullopt : std::optional(file);
  }

  std::vector<std::string> Arguments() override { return arguments_; }

  bool OpenWindow(const Project& project) override {
    api_ = LoadEngine(project.library);
    if (api_) engine_ = StartEngine(*api_, project, kWindowWidth, kWindowHeight);
    if (!engine_) return false;
    const auto add_tray_icon = [](void* self) { static_cast<LinuxHost*>(self)->AddTrayIcon(); };
    api_->on_next_frame(engine_, add_tray_icon, this);
    // Last, because the callback uses `engine_`. It runs on the listener's thread, which
    // bring_forward allows.
    instance_.Listen([this] { api_->bring_forward(engine_); });
    return true;
  }

  void RunUntilClosed() override {
    api_->run(engine_);
    // Joins the listener before the engine goes, so that no late call reaches a destroyed one.
    instance_.StopListening();
    // If the process still exists when the limit is over, this thread ends it, so a hanging
    // shutdown cannot keep the lock from the next start.
    std::thread([] {
      std::this_thread::sleep_for(std::chrono::milliseconds(kExitLimitMilliseconds));
      _exit(1);
    }).detach();
    api_->destroy(engine_);
  }

  void TearDown() override {}
  void ReleaseInstance() override { instance_.Release(); }

 private:
  void AddTrayIcon() {
    // With null, setlocale() only asks for the present locale: "zh_CN.UTF-8" gives true.
    const auto menu =
        TrayMenu(std::string_view(std::setlocale(LC_MESSAGES, nullptr)).starts_with("zh"));
    const auto chosen = [](void* self, int32_t command) {
      const auto* const host = static_cast<LinuxHost*>(self);
      if (command == kExit) return host->api_->close(host->engine_);
      // Reached by a click on the icon itself, command 0, and by any item but kExit.
      host->api_->bring_forward(host->engine_);
    };
    api_->add_tray_icon(engine_, kTitle, menu.data(), int32_t(menu.size()), chosen, this);
  }

  std::vector<std::string> arguments_;
  SingleInstance instance_{DataFolder()};
  const EngineApi* api_ = nullptr;
  Engine* engine_ = nullptr;
};

}  // namespace

int main(int argc, char** argv) {
  // Leaves out the program's name; with argc 0 the range is empty instead of starting past the
  // end.
  LinuxHost host({argv + (argc > 0 ? 1 : 0), argv + argc});
  return RunProgram(host);
}

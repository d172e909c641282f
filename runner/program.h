#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine_api.h"

// What the engine is started with: its files, which lie in the folder "data" beside the program,
// and the program's arguments.
struct Project {
  Project(const std::filesystem::path& program_file, std::vector<std::string> arguments);

  std::filesystem::path assets;
  std::filesystem::path icu_data;
  std::filesystem::path library;
  std::string entry_point;
  std::vector<std::string> arguments;
};

// Starts the engine on the application, with the plug-ins of the program. Its view is a child of
// `parent`, or a window of its own. Null when that fails.
Engine* StartEngine(const EngineApi& api, const Project& project, int width, int height,
                    void* parent = nullptr);

// What the program needs of the system it runs on, in the order of its use.
class Host {
 public:
  virtual ~Host() = default;

  // False when the program already runs for this user.
  virtual bool ClaimInstance() = 0;
  virtual void ShowRunningInstance() = 0;
  virtual void SetUp() = 0;
  virtual std::optional<std::filesystem::path> ProgramFile() = 0;
  virtual std::vector<std::string> Arguments() = 0;
  // The main window with the application in it.
  virtual bool OpenWindow(const Project& project) = 0;
  virtual void RunUntilClosed() = 0;
  virtual void TearDown() = 0;
  virtual void ReleaseInstance() = 0;
};

// The program from start to end. Answers its exit code: 1 when it could not open its window.
int RunProgram(Host& host);

inline constexpr char kTitle[] = "vantrel";
// At 96 dots per inch.
inline constexpr int kWindowWidth = 420;
inline constexpr int kWindowHeight = 780;
// How long the application may take to end before the program ends without it, with exit code 1.
inline constexpr int kExitLimitMilliseconds = 10'000;

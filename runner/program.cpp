#include "program.h"

#include "glasstap_c_api.h"

Project::Project(const std::filesystem::path& program_file, std::vector<std::string> arguments)
    : arguments(std::move(arguments)) {
  const std::filesystem::path data = program_file.parent_path() / "data";
  assets = data / "ui_assets";
  icu_data = data / "icudtl.dat";
  library = data / "app.so";
}

Engine* StartEngine(const EngineApi& api, const Project& project, int width, int height,
                    void* parent) {
  std::vector<const char*> arguments;
  for (const std::string& argument : project.arguments) arguments.push_back(argument.c_str());
  const EngineProject record = {
      .assets_path = project.assets.c_str(),
      .icu_data_path = project.icu_data.c_str(),
      .library_path = project.library.c_str(),
      .entry_point = project.entry_point.c_str(),
      .arguments = arguments.data(),
      .argument_count = int32_t(arguments.size()),
      .parent_window = parent,
  };
  Engine* const engine = api.create(&record, width, height);
  if (engine) GlasstapCApiRegisterWithRegistrar(api.plugin_registrar(engine));
  return engine;
}

int RunProgram(Host& host) {
  if (!host.ClaimInstance()) {
    host.ShowRunningInstance();
    host.ReleaseInstance();
    return 0;
  }
  host.SetUp();
  const auto program_file = host.ProgramFile();
  const bool opened = program_file && host.OpenWindow(Project(*program_file, host.Arguments()));
  if (opened) host.RunUntilClosed();
  host.TearDown();
  host.ReleaseInstance();
  return opened ? 0 : 1;
}

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>

namespace {

using namespace std::chrono_literals;

// The exit code of the program beside an engine that behaves like this.
int RunBeside(const std::string& engine) {
  const auto program =
      std::filesystem::read_symlink("/proc/self/exe").parent_path() / "with_fake_engine/vantrel";
  const std::string home = testing::TempDir() + "home-" + std::to_string(getpid());
  const std::string command =
      "XDG_DATA_HOME=" + home + " FAKE_ENGINE=" + engine + " " + program.string();
  const int status = std::system(command.c_str());
  std::filesystem::remove_all(home);
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

TEST(Program, SaysByItsExitCodeWhatWentWrong) {
  EXPECT_EQ(RunBeside("works"), 0);
  EXPECT_EQ(RunBeside("fails"), 1);
}

TEST(Program, DoesNotWaitForeverForAnApplicationThatHangs) {
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(RunBeside("hangs"), 1);
  const auto time = std::chrono::steady_clock::now() - start;
  EXPECT_GT(time, 9s);
  EXPECT_LT(time, 30s);
}

}  // namespace

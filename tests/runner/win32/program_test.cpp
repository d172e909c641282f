// Starts the program with an engine that has no application, and looks at it from outside.
#include <gtest/gtest.h>
#include <windows.h>

#include <shellapi.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>

#include "win32/top_level_window.h"
#include "win32/tray_icon.h"

namespace {

using namespace std::chrono_literals;

std::filesystem::path Folder() {
  wchar_t file[MAX_PATH];
  GetModuleFileNameW(nullptr, file, MAX_PATH);
  return std::filesystem::path(file).parent_path() / "with_fake_engine";
}

// Asks every 20 ms until it holds. The condition is asked before the clock, so it is tried at
// least once, and one that holds already costs no wait.
bool Soon(const std::function<bool()>& holds, std::chrono::milliseconds limit = 60s) {
  const auto end = std::chrono::steady_clock::now() + limit;
  while (!holds()) {
    if (std::chrono::steady_clock::now() > end) return false;
    Sleep(20);
  }
  return true;
}

// Whether the application covers all that lies within the window's frame.
bool IsFilled(HWND window) {
  RECT client = {}, content = {};
  GetClientRect(window, &client);
  GetClientRect(GetWindow(window, GW_CHILD), &content);
  // Client rectangles begin at 0, 0, so equal ones mean equal sizes.
  return EqualRect(&client, &content);
}

bool IsOnScreen(HWND window) {
  const RECT screen = {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
  RECT place = {}, both = {};
  GetWindowRect(window, &place);
  return IntersectRect(&both, &screen, &place) && EqualRect(&both, &place);
}

HWND MainWindow() { return FindWindowW(TopLevelWindow::kClassName, L"vantrel"); }

// A started process that lasts as long as the object. Leaving the scope kills what still runs, so
// that no window is left for MainWindow to find in the next test.
class Program {
 public:
  explicit Program(const char* behaviour = "", const std::wstring& arguments = L"",
                   const std::filesystem::path& folder = Folder(),
                   const std::filesystem::path& started_in = Folder()) {
    // The child inherits this process's environment, so the behaviour must be set before it is
    // created.
    SetEnvironmentVariableA("FAKE_ENGINE", behaviour);
    std::wstring line = L"\"" + (folder / "vantrel.exe").wstring() + L"\" " + arguments;
    STARTUPINFOW startup = {};
    startup.cb = sizeof(startup);
    EXPECT_TRUE(CreateProcessW(nullptr, line.data(), nullptr, nullptr, FALSE, 0, nullptr,
                               started_in.c_str(), &startup, &process_));
  }
  ~Program() {
    TerminateProcess(process_.hProcess, 99);
    // Termination is not immediate; the wait makes sure that the process is gone before the next
    // one starts.
    WaitForSingleObject(process_.hProcess, INFINITE);
    CloseHandle(process_.hProcess);
    CloseHandle(process_.hThread);
  }

  // 259 while it runs.
  int ExitCode(std::chrono::milliseconds limit = 60s) const {
    // Running out of time is no error here: the code then reads 259, which tests compare with
    // STILL_ACTIVE.
    WaitForSingleObject(process_.hProcess, DWORD(limit.count()));
    DWORD code = 0;
    GetExitCodeProcess(process_.hProcess, &code);
    return int(code);
  }

 private:
  PROCESS_INFORMATION process_ = {};
};

class ProgramTest : public testing::Test {
 protected:
  ProgramTest() {
    // An old log would already hold the line that OpenedWindow waits for. Both steps come before a
    // test starts its Program, which inherits the variable.
    std::filesystem::remove(log_);
    SetEnvironmentVariableW(L"FAKE_ENGINE_LOG", log_.c_str());
  }

  std::string Log() const {
    std::ifstream file(log_);
    return {std::istreambuf_iterator<char>(file), {}};
  }

  // The run line in the log tells that the start is over. The window stays hidden until the first
  // frame, so its being visible could not tell.
  HWND OpenedWindow() const {
    EXPECT_TRUE(Soon([this] { return Log().find("run\n") != std::string::npos; }));
    return MainWindow();
  }

  // Sent, not posted: it returns once the view has handled the message, so a test may look at the
  // window right after.
  static void DrawFirstFrame() { SendMessageW(GetWindow(MainWindow(), GW_CHILD), WM_APP, 0, 0); }

  const std::filesystem::path log_ = Folder() / "engine.log";
};

TEST_F(ProgramTest, ShowsItsWindowWithTheFirstFrameAndEndsWithIt) {
  // The quotes make one argument of two words, and the lone surrogate, which has no form in UTF-8,
  // is expected as an empty argument.
  const Program program("", L"plain \"two words\" \u00e4 \xD800");
  const HWND window = OpenedWindow();
  EXPECT_FALSE(IsWindowVisible(window));
  const HWND view = GetWindow(window, GW_CHILD);
  EXPECT_EQ(GetAncestor(view, GA_ROOT), window);
  DrawFirstFrame();
  EXPECT_TRUE(IsWindowVisible(window));

  PostMessageW(window, WM_CLOSE, 0, 0);
  EXPECT_EQ(program.ExitCode(), 0);
  EXPECT_EQ(Log(),
            "create 420x780\nassets data/ui_assets\n"
            "argument [plain]\nargument [two words]\nargument [\u00e4]\nargument []\n"
            "calls com.vantrel.desktop_capture\nevents com.vantrel.desktop_capture/stream\n"
            "redraw\nrun\ndestroy\nended\n");
}

TEST_F(ProgramTest, ASecondStartBringsTheFirstForward) {
  const Program first;
  const HWND window = OpenedWindow();
  // Waiting for the second program's end means that its call has been made before the window is
  // looked at.
  EXPECT_EQ(Program().ExitCode(), 0);
  EXPECT_TRUE(IsWindowVisible(window)) << "even before the first frame";

  ShowWindow(window, SW_MINIMIZE);
  EXPECT_EQ(Program().ExitCode(), 0);
  EXPECT_TRUE(Soon([&] { return !IsIconic(window); }));
  EXPECT_EQ(first.ExitCode(0ms), int(STILL_ACTIVE));
}

TEST_F(ProgramTest, WhoStartsAgainAtOnceWaitsForTheEnd) {
  const Program first("hangs");
  PostMessageW(OpenedWindow(), WM_CLOSE, 0, 0);
  // The log ends with destroy while the first still hangs, as ended has not been written. When run
  // comes last again, the next one has got through.
  ASSERT_TRUE(Soon([this] { return Log().ends_with("destroy\n"); }));
  const Program next;
  EXPECT_TRUE(Soon([this] { return Log().ends_with("run\n"); }));
  EXPECT_TRUE(MainWindow());
}

TEST_F(ProgramTest, SaysByItsExitCodeWhatWentWrong) {
  EXPECT_EQ(Program("fails").ExitCode(), 1);

  const Program hanging("hangs");
  PostMessageW(OpenedWindow(), WM_CLOSE, 0, 0);
  // Each call waits anew: still running after 5 s, then ended with 1 within a further 60 s.
  EXPECT_EQ(hanging.ExitCode(5s), int(STILL_ACTIVE)) << "the application has time to end";
  EXPECT_EQ(hanging.ExitCode(), 1);
}

TEST_F(ProgramTest, KeepsItsSize) {
  const Program program;
  const HWND window = OpenedWindow();
  DrawFirstFrame();
  RECT before = {}, after = {};
  GetWindowRect(window, &before);

  SendMessageW(window, WM_SYSCOMMAND, SC_MAXIMIZE, 0);
  SendMessageW(window, WM_NCLBUTTONDBLCLK, HTCAPTION, 0);
  EXPECT_FALSE(IsZoomed(window));
  // SWP_NOMOVE keeps the corner in place, so this call could change nothing but the size.
  SetWindowPos(window, nullptr, 0, 0, 900, 900, SWP_NOMOVE | SWP_NOZORDER);
  GetWindowRect(window, &after);
  EXPECT_TRUE(EqualRect(&before, &after));
}

TEST_F(ProgramTest, FillsItsWindowOnEachMonitor) {
  const Program program;
  const HWND window = OpenedWindow();
  EXPECT_TRUE(IsFilled(window));
  RECT before = {}, after = {};
  GetWindowRect(window, &before);
  SendMessageW(GetWindow(window, GW_CHILD), WM_APP + 1, 0, 0);
  GetWindowRect(window, &after);
  EXPECT_EQ(after.right - after.left, 2 * (before.right - before.left)) << "a finer monitor";
  EXPECT_TRUE(Soon([&] { return IsFilled(window); }, 5s));
  EXPECT_TRUE(IsOnScreen(window)) << "which has less room for it";
}

// Or a laptop that leaves its dock would hide the tabs.
TEST_F(ProgramTest, StaysOnAScreenThatHasChanged) {
  const Program program;
  const HWND window = OpenedWindow();
  DrawFirstFrame();
  for (const bool is_minimised : {false, true}) {
    // Puts the top 200 pixels above the lower edge of the screen, so a taller window hangs out
    // below. The second round minimises it first, and the place it returns to must be right as
    // well.
    SetWindowPos(window, nullptr, 100, GetSystemMetrics(SM_CYSCREEN) - 200, 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER);
    if (is_minimised) ShowWindow(window, SW_MINIMIZE);
    SendMessageW(window, WM_DISPLAYCHANGE, 32, 0);
    if (is_minimised) ShowWindow(window, SW_RESTORE);
    EXPECT_TRUE(Soon([&] { return IsOnScreen(window); }, 5s)) << is_minimised;
  }
}

TEST_F(ProgramTest, EndsBeforeItAnswersTheEndOfTheSession) {
  const Program program;
  const HWND window = OpenedWindow();
  EXPECT_TRUE(SendMessageW(window, WM_QUERYENDSESSION, 0, 0));
  SendMessageW(window, WM_ENDSESSION, FALSE, 0);
  EXPECT_TRUE(Log().ends_with("run\n")) << "another program wanted the session to go on";
  // Windows may end the process once this is answered, so destroy must be in the log as soon as
  // SendMessage returns.
  SendMessageW(window, WM_ENDSESSION, TRUE, 0);
  EXPECT_NE(Log().find("destroy\n"), std::string::npos);
  EXPECT_EQ(program.ExitCode(), 0);
}

TEST_F(ProgramTest, NamesALibraryThatIsMissing) {
  // Works on a copy, as the other tests need the library in its place.
  const std::filesystem::path folder = Folder().parent_path() / "with_missing_library";
  std::filesystem::remove_all(folder);
  std::filesystem::copy(Folder(), folder, std::filesystem::copy_options::recursive);
  std::filesystem::remove(folder / "tintmill.dll");
  const Program program("", L"", folder);
  HWND box = nullptr;
  ASSERT_TRUE(Soon([&] { return (box = FindWindowW(L"#32770", L"vantrel")) != nullptr; }));
  wchar_t text[200] = {};
  GetDlgItemTextW(box, 0xFFFF, text, 200);
  EXPECT_NE(std::wstring(text).find(L"tintmill.dll"), std::wstring::npos);
  PostMessageW(box, WM_COMMAND, IDOK, 0);
  EXPECT_EQ(program.ExitCode(), 1);
}

TEST_F(ProgramTest, LoadsNothingFromTheFolderThatItWasStartedIn) {
  const std::filesystem::path folder = Folder().parent_path() / "with_stray_library";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  std::filesystem::copy_file(Folder() / "tintmill.dll", folder / "stray.dll");
  const Program program("", L"", Folder(), folder);
  OpenedWindow();
  EXPECT_EQ(Log().find("stray"), std::string::npos);
}

TEST_F(ProgramTest, SharesTheWindowsMessagesWithTheEngine) {
  const Program program;
  const HWND window = OpenedWindow();
  SendMessageW(window, RegisterWindowMessageW(L"TaskbarCreated"), 0, 0);
  SendMessageW(window, kTrayMessage, 0, 0);
  // 0x8100 is the 33024 of the log. The two messages before it leave no line there, so they are
  // kept from the engine.
  EXPECT_EQ(SendMessageW(window, 0x8100, 0, 0), 42) << "the engine's answer counts";
  SendMessageW(window, WM_FONTCHANGE, 0, 0);
  const std::string log = Log();
  EXPECT_EQ(log.substr(log.find("run\n")), "run\nmessage 33024\nfonts\n");
}

TEST_F(ProgramTest, IsReachedThroughItsTrayIcon) {
  const Program program;
  const HWND window = OpenedWindow();
  SendMessageW(window, kTrayMessage, 0, NIN_SELECT);
  EXPECT_TRUE(IsWindowVisible(window));

  // The second item of the menu ends the program.
  PostMessageW(window, kTrayMessage, MAKEWPARAM(200, 200), WM_CONTEXTMENU);
  // An open menu runs its own message loop, so its message was posted; sending would block until
  // the menu closes. The keys go to the window and the menu's loop takes them: down twice marks
  // the second item.
  ASSERT_TRUE(Soon([] { return FindWindowW(L"#32768", nullptr) != nullptr; }));
  for (const WPARAM key : {VK_DOWN, VK_DOWN, VK_RETURN}) PostMessageW(window, WM_KEYDOWN, key, 0);
  EXPECT_EQ(program.ExitCode(), 0);
}

}  // namespace

// The plug-in as a program for Windows meets it.
#include <gmock/gmock.h>
#include <windows.h>

#include <functional>

#include "glasstap_c_api.h"
#include "value_bytes.h"
#include "window_messages.h"

namespace desktop_capture {
namespace {

using channel::List;
using channel::Map;
using channel::MethodError;
using channel::MethodReply;
using channel::Value;

// A program with a hidden window and one plug-in.
class Program : public PluginRegistrar {
 public:
  // The registrar is a set of plain function pointers, so these lambdas capture nothing and cast
  // self back to Program. What a plug-in registers lands in calls_, stream_ and messages_, from
  // where Call(), Listen() and Handle() use it.
  Program() : PluginRegistrar{} {
    handle_calls = [](PluginRegistrar* self, const char*, ChannelCallHandler handler) {
      static_cast<Program*>(self)->calls_ = handler;
    };
    handle_stream = [](PluginRegistrar* self, const char*, ChannelStreamHandler handler) {
      static_cast<Program*>(self)->stream_ = handler;
    };
    // An event comes as a size and a function that writes it, so the buffer must have that size
    // before write is called. The decoded values queue up in the order of sending.
    send_event = [](PluginRegistrar* self, const char*, ChannelEvent event) {
      channel::Bytes bytes(event.size);
      event.write(event.context, bytes.data());
      static_cast<Program*>(self)->events.push_back(*channel::ValueFromBytes(bytes));
    };
    view_window = [](PluginRegistrar* self) -> void* { return static_cast<Program*>(self)->view_; };
    handle_messages = [](PluginRegistrar* self, WindowMessageHandler handler) {
      static_cast<Program*>(self)->messages_ = handler;
    };

    WNDCLASSW description = {};
    description.lpfnWndProc = Handle;
    description.lpszClassName = L"GlasstapTest";
    RegisterClassW(&description);
    // ListsDisplaysAndTheWindowsOfOthers relies on this title: no window called "ours" may turn up
    // in the list.
    window_ = CreateWindowW(L"GlasstapTest", L"ours", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 300,
                            300, nullptr, nullptr, nullptr, nullptr);
    view_ = CreateWindowW(L"STATIC", L"", WS_CHILD, 0, 0, 9, 9, window_, nullptr, nullptr, nullptr);
    // CreateWindowW already sends messages. Until this pointer is set, Handle finds no Program and
    // passes them on to DefWindowProcW.
    SetWindowLongPtrW(window_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
  }
  ~Program() {
    // Where nothing has registered a stream handler, release is still null.
    if (stream_.release) stream_.release(stream_.plugin);
    DestroyWindow(window_);
  }
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;

  // Sends a method call as bytes and decodes the answer. That must come before call returns: reply
  // lives on this stack, and value() throws if it is still empty.
  MethodReply Call(const char* method, Value arguments = {}) const {
    std::optional<MethodReply> reply;
    const auto bytes = channel::ToBytes(channel::MethodCall{method, std::move(arguments)});
    // A plain function pointer can't capture, so the place for the reply travels along as the out
    // pointer.
    const auto receive = [](void* out, const uint8_t* answer, size_t size) {
      *static_cast<std::optional<MethodReply>*>(out) =
          channel::MethodReplyFromBytes({answer, size});
    };
    calls_.call(calls_.plugin, bytes.data(), bytes.size(), {&reply, receive});
    return reply.value();
  }

  void Listen() const { stream_.listen(stream_.plugin); }

  // Serves the window until this holds. False when that takes too long.
  static bool ServeUntil(const std::function<bool()>& holds) {
    const ULONGLONG end = GetTickCount64() + 60'000;
    while (!holds()) {
      if (GetTickCount64() > end) return false;
      // Waits for a message, but for 100 ms at most, so that a condition that changes without one,
      // such as another program's window, is still looked at about ten times a second.
      MsgWaitForMultipleObjects(0, nullptr, FALSE, 100, QS_ALLINPUT);
      MSG message;
      while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
    }
    return true;
  }

  std::vector<Value> events;

 private:
  static LRESULT CALLBACK Handle(HWND window, UINT message, WPARAM wparam, LPARAM lparam) {
    const auto* self = reinterpret_cast<Program*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    const WindowMessageHandler none = {};
    const WindowMessageHandler& plugin = self ? self->messages_ : none;
    intptr_t result = 0;
    // The plug-in sees a message first. Its result counts only if it says that it has handled the
    // message; otherwise the usual happens.
    if (plugin.handle && plugin.handle(plugin.plugin, window, message, wparam, lparam, &result)) {
      return result;
    }
    return DefWindowProcW(window, message, wparam, lparam);
  }

  ChannelCallHandler calls_ = {};
  ChannelStreamHandler stream_ = {};
  WindowMessageHandler messages_ = {};
  HWND window_ = nullptr, view_ = nullptr;
};

class OtherProgram {
 public:
  // The command is taken by value because CreateProcessW may write into the command line and needs
  // a buffer that can be changed.
  explicit OtherProgram(std::wstring command) {
    STARTUPINFOW startup = {};
    startup.cb = sizeof(startup);
    EXPECT_TRUE(CreateProcessW(nullptr, command.data(), nullptr, nullptr, FALSE, 0, nullptr,
                               nullptr, &startup, &process_));
  }
  ~OtherProgram() {
    // Closing the handles alone would leave the program running after the test.
    TerminateProcess(process_.hProcess, 0);
    CloseHandle(process_.hProcess);
    CloseHandle(process_.hThread);
  }
  OtherProgram(const OtherProgram&) = delete;
  OtherProgram& operator=(const OtherProgram&) = delete;

 private:
  PROCESS_INFORMATION process_ = {};
};

TEST(Plugin, ListsDisplaysAndTheWindowsOfOthers) {
  Program program;
  GlasstapCApiRegisterWithRegistrar(&program);
  const auto sources = [&] {
    // An error as the reply makes std::get throw, which ends the test there.
    return *std::get<Value>(program.Call("getAvailableSources")).As<List>();
  };
  const Value display = sources().at(0);
  EXPECT_THAT(*display.Find("title")->As<std::string>(), testing::StartsWith("Primary Display ("));
  EXPECT_EQ(*display.Find("targetType"), Value(0));
  EXPECT_EQ(*display.Find("width"), Value(double(GetSystemMetrics(SM_CXSCREEN))));

  const OtherProgram notepad(L"notepad.exe");
  // The new program needs a while to open its window, so the list is fetched anew in each round.
  // Once its entry is there, it must be of type 1, while the display above has type 0.
  EXPECT_TRUE(Program::ServeUntil([&] {
    for (const Value& source : sources()) {
      EXPECT_NE(*source.Find("title"), Value("ours"));
      if (*source.Find("appName") == Value("notepad"))
        return *source.Find("targetType") == Value(1);
    }
    return false;
  }));
}

// Wine has neither what captures the screen nor, here, a sound card.
TEST(Plugin, SaysWhatIsMissingForACapture) {
  Program program;
  GlasstapCApiRegisterWithRegistrar(&program);
  program.Listen();
  const auto start = [&](bool with_sound) {
    return program.Call("startCapture", Map{{"targetType", 0}, {"enableAudio", with_sound}});
  };
  EXPECT_EQ(start(false),
            MethodReply(MethodError{"capture_start_failed",
                                    "Windows Graphics Capture failed (HRESULT 0x80040154)"}));
  // The capture without sound has just failed too, yet here the failure of the sound is the one
  // that is told.
  EXPECT_EQ(start(true),
            MethodReply(MethodError{"capture_start_failed",
                                    "WASAPI loopback initialization failed (HRESULT 0x80070490)"}));
  // Failed starts send no event. The single one that follows comes with stopCapture, though
  // nothing was running.
  EXPECT_TRUE(program.events.empty());
  program.Call("stopCapture");
  EXPECT_EQ(program.events.size(), 1u);
}

TEST(WindowMessages, LeadToTheMainThread) {
  struct : MainThread::Listener {
    int posts = 0, timers = 0;
    void OnPosted() override { ++posts; }
    void OnTimer() override { ++timers; }
  } listener;
  Program program;
  WindowMessages messages(&program);
  messages.SetListener(&listener);
  messages.Post();  // Nobody knows the window yet.
  messages.FindHostWindow();
  messages.Post();
  messages.HoldPreciseTimers(true);
  messages.StartTimer(std::chrono::milliseconds(5));
  EXPECT_TRUE(Program::ServeUntil([&] { return listener.timers > 0; }));
  // Two posts were made, but the one before FindHostWindow is lost and doesn't come later.
  EXPECT_EQ(listener.posts, 1);
  messages.HoldPreciseTimers(false);

  messages.StartTimer(std::chrono::milliseconds(5));
  messages.StopTimer();
  // This post is a marker: when it arrives, messages have been served since StopTimer, and the
  // stopped timer must not be among them.
  messages.Post();
  EXPECT_TRUE(Program::ServeUntil([&] { return listener.posts > 1; }));
  // Still one also means that the first timer fired once and did not repeat.
  EXPECT_EQ(listener.timers, 1);
}

}  // namespace
}  // namespace desktop_capture

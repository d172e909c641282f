// The whole program in a window of Windows: what happens only there.
#include <gtest/gtest.h>
#include <qt_windows.h>

#include <QGuiApplication>
#include <QLibrary>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTimer>
#include <thread>

#include "win32/engine_host_window.h"
#include "win32/process_end.h"
#include "win32/text.h"
#include "window_user.h"

namespace {

// As it lies beside the tests.
std::filesystem::path programFile() {
  // GetModuleFileNameW returns how many characters it wrote, without the closing zero. Cutting the
  // string to that length keeps the padding of zeros out of the path.
  std::wstring test(MAX_PATH, L'\0');
  test.resize(GetModuleFileNameW(nullptr, test.data(), MAX_PATH));
  // The first parent_path drops the file's name, the second the folder of the tests: from
  // build/tests/some.exe it comes to build/bin/vantrel.exe.
  return std::filesystem::path(test).parent_path().parent_path() / "bin" / "vantrel.exe";
}

// Each test hands its steps to whileItRuns, which runs them in the event loop of the real program,
// in this very process. Whatever touches a window therefore belongs into a step. Checks of the log
// of packets may also follow after the program has ended.
class WindowsTest : public testing::Test, public WindowUser {
 protected:
  // Each test starts from an empty data folder in which consent is already given, so the program
  // opens on its main page. The environment is set here because whileItRuns loads and starts the
  // engine only later.
  WindowsTest() {
    data_.removeRecursively();
    // removeRecursively deletes the folder itself too, and QFile creates no folders, so the folder
    // must exist again before the preferences can be written.
    data_.mkpath(".");
    QFile preferences(data_.filePath("preferences.json"));
    EXPECT_TRUE(preferences.open(QIODevice::WriteOnly));
    preferences.write(R"({"KQAccountMgr_agreedPolicy": true})");
    qputenv("QT_QPA_PLATFORM", "windows");  // The others draw for themselves alone.
    qputenv("VANTREL_LIGHTS", "simulated");
    qputenv("VANTREL_SIM_LOG", packets_.toUtf8());
  }

  // Takes these steps while the program serves its window, and then ends it by a message. Answers
  // whether it came so far.
  bool whileItRuns(const std::vector<std::function<void()>>& steps, UINT end = WM_CLOSE) {
    const Project project(programFile(), {});
    // The temporary QLibrary may go at once: its destructor does not unload the library, so the
    // resolved function stays valid. It is null if the library or the symbol is not found.
    const auto engineApi = reinterpret_cast<decltype(&vantrel_engine_api)>(
        QLibrary(QString::fromStdWString(project.library.wstring())).resolve("vantrel_engine_api"));
    if (!engineApi) return false;
    EngineHostWindow program(*engineApi(), project);
    if (!program.OpenWindow(ToUtf16(kTitle), {0, 0, kWindowWidth, kWindowHeight})) return false;
    // The steps send their messages to top_, so it must be set before the first of them runs.
    top_ = program.window();
    size_t done = 0;
    // The function hands itself to the timer again and captures locals by reference. That holds
    // because RunUntilClosed returns only after the loop in which the steps run.
    const std::function<void()> next = [&] {
      // At least one step is needed, since the first is taken without a look at the size. A step
      // may wait in a loop of its own; the next one is timed only after it has returned.
      steps[done]();
      if (++done < steps.size()) return QTimer::singleShot(300, next);
      // Posted, not sent, so that this call returns before the window goes. TRUE tells
      // WM_ENDSESSION that the session really ends; WM_CLOSE takes no notice of it.
      PostMessageW(top_, end, TRUE, 0);
    };
    QTimer::singleShot(0, next);
    program.RunUntilClosed();
    // If the window closes early, done is still smaller than the number of steps and the answer is
    // false.
    return done == steps.size();
  }

  // Clicks until it leads there: pages that arrive or leave take no clicks.
  void go(const QString& button, const QString& there) {
    // Each round clicks only if the button is in sight, then gives the pages 300 ms. A click that
    // was lost on a moving page is thus made again in the next round.
    const auto isThere = [&] {
      if (shows(button)) click(button);
      QTest::qWait(300);
      return shows(there);
    };
    EXPECT_TRUE(QTest::qWaitFor(isThere, 30'000)) << qPrintable(there);
  }

  // Throws when there is none, because a reference cannot be null.
  QQuickWindow& window() override {
    for (QWindow* const each : QGuiApplication::allWindows()) {
      if (auto* const view = qobject_cast<QQuickWindow*>(each)) return *view;
    }
    throw std::runtime_error("The program has no window");
  }

  // Opens the system's window for choosing files, which stands above the program's.
  HWND askForPhoto() {
    HWND found = nullptr;
    const auto isThere = [&] {
      click("home.create_from_photo.open");  // In vain while the one before still closes.
      QTest::qWait(1000);
      // Each search goes on behind the window found last, so the loop visits all top-level windows
      // of this class until a visible one is owned by the program. It ends with null if there is
      // none, and the next round begins from the front.
      do {
        found = FindWindowExW(nullptr, found, L"#32770", nullptr);
      } while (found && !(GetWindow(found, GW_OWNER) == top_ && IsWindowVisible(found)));
      return found != nullptr;
    };
    return QTest::qWaitFor(isThere, 30'000) ? found : nullptr;
  }
  static void press(HWND dialog, int button) {
    // Posted, so that the step goes on without waiting for what the dialog does on the click.
    PostMessageW(GetDlgItem(dialog, button), BM_CLICK, 0, 0);
  }
  static void enter(HWND dialog, const QString& text) {
    const std::wstring wanted = text.toStdWString();
    // EnumChildWindows takes a plain function, so the lambda may capture nothing and the text
    // comes in through the LPARAM.
    const auto enterHere = [](HWND each, LPARAM wanted) -> BOOL {
      // A longer class name is cut to nine characters, which still differs from "Edit".
      wchar_t kind[10] = {};
      GetClassNameW(each, kind, 10);
      if (kind != std::wstring(L"Edit")) return TRUE;
      // SendMessageW returns only when the field has taken the text, so the string need not
      // outlive this function. FALSE then ends the search, and only the first field is filled.
      SendMessageW(each, WM_SETTEXT, 0, wanted);
      return FALSE;
    };
    EnumChildWindows(dialog, enterHere, LPARAM(wanted.c_str()));
  }

  // A file that is missing or cannot be opened reads as empty, so those who poll it simply try
  // again.
  static QByteArray read(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }

  HWND top_ = nullptr;
  QDir data_{qEnvironmentVariable("APPDATA") + "/vantrel"};
  // Built from data_, so it must be declared after it.
  const QString packets_ = data_.filePath("packets");
};

}  // namespace

// Goes through the file dialog twice, first cancelling and then choosing, which shows that a
// cancelled dialog does not stand in the way of the next. The name with an umlaut and a space
// checks that the path survives on its way.
TEST_F(WindowsTest, APhotoIsChosenOrNot) {
  const QTemporaryDir folder;
  const QString photo = folder.filePath(QStringLiteral("Bild ä.png"));
  QImage picture(40, 40, QImage::Format_RGB32);
  picture.fill(Qt::red);
  ASSERT_TRUE(picture.save(photo));
  // Leaving for the settings and coming back makes sure that the button is reached on a page that
  // has arrived.
  const auto cancel = [&] {
    go("main.tab.3", "settings.feedback");
    go("main.tab.0", "home.create_from_photo.open");
    press(askForPhoto(), IDCANCEL);
  };
  const auto choose = [&] {
    const HWND choice = askForPhoto();
    enter(choice, QDir::toNativeSeparators(photo));
    press(choice, IDOK);
  };
  const auto look = [&] { EXPECT_TRUE(find("photo_palette")); };
  EXPECT_TRUE(whileItRuns({cancel, choose, look})) << "the program lives";
}

TEST_F(WindowsTest, TheEndOfTheSessionGivesLightsBackWhatTheyShowed) {
  const QString scene = "scene_gallery.tile.default.3";
  const QByteArray sceneWhite = R"("000d","direction":"toLight")", white = R"("payload":"0fa0")";
  // Reads the whole log again on each try, for up to 30 seconds, until the packet appears in it.
  const auto lightGets = [this](const QByteArray& packet) {
    return QTest::qWaitFor([&] { return read(packets_).contains(packet); }, 30'000);
  };
  const auto tryScene = [&] {
    go("home.header.add", "home.add.light");
    go("home.add.light", "scan.done");
    // A failing ASSERT leaves only this lambda. whileItRuns still counts the step and ends the
    // program.
    ASSERT_TRUE(lightGets("0031")) << "added";
    go("scan.done", "home.scene_library.open");
    go("home.scene_library.open", scene);
    click(scene);
    ASSERT_TRUE(lightGets(sceneWhite)) << "to look at";
    // The white must not be in the log yet; otherwise finding it after the end would prove
    // nothing.
    EXPECT_FALSE(read(packets_).contains(white));
  };
  EXPECT_TRUE(whileItRuns({tryScene}, WM_ENDSESSION));
  // No waiting here: the program has ended, so whatever it had to give back must have been sent
  // before.
  EXPECT_TRUE(read(packets_).contains(white));
}

TEST_F(WindowsTest, TheEndOfTheSessionWaitsForWhoHasSomethingUnsaved) {
  // Sent, not posted, because the answer of the window is wanted: zero means that it objects to
  // the end of the session.
  const auto mayEnd = [this] { return SendMessageW(top_, WM_QUERYENDSESSION, 0, 0) != 0; };
  const auto write = [&] {
    go("main.tab.3", "settings.feedback");
    go("settings.feedback", "feedback.description");
    EXPECT_TRUE(mayEnd());
    click("feedback.description");
    QTest::keyClick(&window(), Qt::Key_A);
    EXPECT_FALSE(mayEnd());
    // With FALSE the message says that the session goes on after all, so the window must survive
    // it. The TRUE that whileItRuns posts afterwards does end the program, although the text is
    // still unsaved.
    SendMessageW(top_, WM_ENDSESSION, FALSE, 0);
    EXPECT_TRUE(IsWindow(top_)) << "whoever ended the session thought better of it";
  };
  EXPECT_TRUE(whileItRuns({write}, WM_ENDSESSION));
}

// As virus scanners do.
TEST_F(WindowsTest, AFileThatAnotherProgramHoldsDelaysTheStart) {
  const std::wstring file = data_.filePath("preferences.json").toStdWString();
  // The share mode of 0 keeps everybody else from opening the file until the handle is closed, a
  // second after the thread begins. A program that gave up at once would know nothing of the
  // consent and ask for it.
  const HANDLE held =
      CreateFileW(file.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr);
  ASSERT_NE(held, INVALID_HANDLE_VALUE);
  std::thread other([held] { Sleep(1000), CloseHandle(held); });
  EXPECT_TRUE(whileItRuns({[&] { EXPECT_TRUE(find("main.tab.0")) << "not asked for consent"; }}));
  // A thread that is destroyed before it is joined would terminate the process.
  other.join();
}

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  EndProcess(RUN_ALL_TESTS());  // As the program does.
}

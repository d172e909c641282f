// The whole program in a window of Windows: what happens only there.
#include <gtest/gtest.h>
#include <qt_windows.h>

#include <QApplication>
#include <QFileDialog>
#include <QLibrary>
#include <QLineEdit>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTimer>

#include "win32/engine_host_window.h"
#include "win32/text.h"
#include "window_user.h"

namespace {

// As it lies beside the tests.
std::filesystem::path programFile() {
  std::wstring test(MAX_PATH, L'\0');
  test.resize(GetModuleFileNameW(nullptr, test.data(), MAX_PATH));
  return std::filesystem::path(test).parent_path().parent_path() / "bin" / "vantrel.exe";
}

class WindowsTest : public testing::Test, public WindowUser {
 protected:
  WindowsTest() {
    data_.removeRecursively();
    data_.mkpath(".");
    QFile preferences(data_.filePath("preferences.json"));
    EXPECT_TRUE(preferences.open(QIODevice::WriteOnly));
    preferences.write(R"({"KQAccountMgr_agreedPolicy": true})");
    qputenv("QT_QPA_PLATFORM", "windows");  // The others draw for themselves alone.
    qputenv("VANTREL_LIGHTS", "simulated");
    qputenv("VANTREL_SIM_LOG", packets_.toUtf8());
  }

  // Does this while the program serves its window, and ends it by a message. False when it can't
  // start.
  bool whileItRuns(const std::function<void()>& act, UINT end = WM_CLOSE) {
    const Project project(programFile(), {});
    const auto engineApi = reinterpret_cast<decltype(&vantrel_engine_api)>(
        QLibrary(QString::fromStdWString(project.library.wstring())).resolve("vantrel_engine_api"));
    if (!engineApi) return false;
    EngineHostWindow program(*engineApi(), project);
    if (!program.OpenWindow(ToUtf16(kTitle), {0, 0, kWindowWidth, kWindowHeight})) return false;
    top_ = program.window();
    QTimer::singleShot(0, [&] {
      act();
      PostMessageW(top_, end, TRUE, 0);
    });
    program.RunUntilClosed();
    return true;
  }

  // Clicks until it leads there: pages that arrive or leave take no clicks.
  void go(const QString& button, const QString& there) {
    const auto isThere = [&] {
      if (shows(button)) click(button);
      QTest::qWait(300);
      return shows(there);
    };
    EXPECT_TRUE(QTest::qWaitFor(isThere, 30'000)) << qPrintable(there);
  }

  QQuickWindow& window() override {
    for (QWindow* const each : QGuiApplication::allWindows()) {
      if (auto* const view = qobject_cast<QQuickWindow*>(each)) return *view;
    }
    throw std::runtime_error("The program has no window");
  }

  // The system's window for choosing files, or Qt's in its place.
  QFileDialog* dialog() {
    QFileDialog* found = nullptr;
    const auto isThere = [&] {
      for (QWidget* const each : QApplication::topLevelWidgets()) {
        if (each->isVisible() && (found = qobject_cast<QFileDialog*>(each))) return true;
      }
      return false;
    };
    return QTest::qWaitFor(isThere, 10'000) ? found : nullptr;
  }

  static QByteArray read(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }

  HWND top_ = nullptr;
  QDir data_{qEnvironmentVariable("APPDATA") + "/vantrel"};
  const QString packets_ = data_.filePath("packets");
};

}  // namespace

TEST_F(WindowsTest, APhotoIsChosenOrNot) {
  const QTemporaryDir folder;
  const QString photo = folder.filePath(QStringLiteral("Bild ä.png"));
  QImage picture(40, 40, QImage::Format_RGB32);
  picture.fill(Qt::red);
  ASSERT_TRUE(picture.save(photo));
  EXPECT_TRUE(whileItRuns([&] {
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
    go("main.tab.3", "settings.feedback");
    go("main.tab.0", "home.create_from_photo.open");
    click("home.create_from_photo.open");
    QFileDialog* choice = dialog();
    ASSERT_TRUE(choice);
    choice->reject();
    QTest::qWait(500);
    ASSERT_TRUE(shows("home.create_from_photo.open")) << "the program lives";

    click("home.create_from_photo.open");
    ASSERT_TRUE(choice = dialog());
    choice->findChild<QLineEdit*>()->setText(photo);
    static_cast<QDialog*>(choice)->accept();
    EXPECT_TRUE(find("photo_palette"));
  }));
}

TEST_F(WindowsTest, TheEndOfTheSessionGivesLightsBackWhatTheyShowed) {
  const QString scene = "scene_gallery.tile.default.3";
  const QByteArray sceneWhite = R"("000d","direction":"toLight")", white = R"("payload":"0fa0")";
  const auto lightGets = [this](const QByteArray& packet) {
    return QTest::qWaitFor([&] { return read(packets_).contains(packet); }, 30'000);
  };
  const auto tryScene = [&] {
    go("home.header.add", "home.add.light");
    go("home.add.light", "scan.done");
    ASSERT_TRUE(lightGets("0031")) << "added";
    go("scan.done", "home.scene_library.open");
    go("home.scene_library.open", scene);
    click(scene);
    ASSERT_TRUE(lightGets(sceneWhite)) << "to look at";
    EXPECT_FALSE(read(packets_).contains(white));
  };
  EXPECT_TRUE(whileItRuns(tryScene, WM_ENDSESSION));
  EXPECT_TRUE(read(packets_).contains(white));
}

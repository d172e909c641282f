// The whole program in a window of Windows: what happens only there.
#include <gtest/gtest.h>
#include <qt_windows.h>

#include <QApplication>
#include <QFileDialog>
#include <QLibrary>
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
  }

  // Does this while the program serves its window. Answers whether the program still ran then.
  bool whileItRuns(const std::function<void()>& act) {
    const Project project(programFile(), {});
    const auto engineApi = reinterpret_cast<decltype(&vantrel_engine_api)>(
        QLibrary(QString::fromStdWString(project.library.wstring())).resolve("vantrel_engine_api"));
    if (!engineApi) return false;
    EngineHostWindow program(*engineApi(), project);
    if (!program.OpenWindow(ToUtf16(kTitle), {0, 0, kWindowWidth, kWindowHeight})) return false;
    top_ = program.window();
    bool ran = false;
    QTimer::singleShot(0, [&] {
      act();
      ran = IsWindow(top_);
      if (ran) PostMessageW(top_, WM_CLOSE, 0, 0);
    });
    program.RunUntilClosed();
    return ran;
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

  QByteArray lights() {
    QFile file(data_.filePath("simulated_lights"));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }

  HWND top_ = nullptr;

 private:
  QDir data_{qEnvironmentVariable("APPDATA") + "/vantrel"};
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
    click("home.create_from_photo.open");
    QFileDialog* choice = dialog();
    ASSERT_TRUE(choice);
    choice->reject();
    QTest::qWait(500);
    ASSERT_TRUE(shows("home.create_from_photo.open")) << "the program lives";

    click("home.create_from_photo.open");
    ASSERT_TRUE(choice = dialog());
    choice->selectFile(photo);
    choice->accept();
    EXPECT_TRUE(find("photo_palette"));
  }));
}

TEST_F(WindowsTest, TheEndOfTheSessionGivesLightsBackWhatTheyShowed) {
  QByteArray before;
  EXPECT_FALSE(whileItRuns([&] {
    click("home.header.add");
    click("home.add.light");
    click("scan.done");
    click("home.scene_library.open");
    before = lights();
    click("scene_gallery.tile.1.0");
    ASSERT_TRUE(QTest::qWaitFor([&] { return lights() != before; }, 10'000)) << "to look at";
    SendMessageW(top_, WM_QUERYENDSESSION, 0, 0);
    SendMessageW(top_, WM_ENDSESSION, TRUE, 0);
  }));
  EXPECT_EQ(lights(), before);
}

#include <gtest/gtest.h>

#include <QCursor>
#include <QDir>
#include <QGuiApplication>
#include <QScreen>
#include <QTemporaryDir>
#ifdef Q_OS_UNIX
#include <fcntl.h>
#include <sys/file.h>
#else
#include <qt_windows.h>
#endif

namespace {

#ifdef Q_OS_UNIX
// Two windows on one screen would take the keyboard from each other, so a test that runs beside
// others takes a screen for itself: the first free one of VANTREL_TEST_SCREENS (":1 :2 :3").
void takeScreen() {
  const QStringList screens =
      qEnvironmentVariable("VANTREL_TEST_SCREENS").split(' ', Qt::SkipEmptyParts);
  for (const QString& screen : screens) {
    const QString lock = QDir::tempPath() + "/vantrel-test-screen" + screen;
    // Stays open, and so locked, until the process ends.
    const int file = open(qPrintable(lock), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) {
      qputenv("DISPLAY", screen.toLocal8Bit());
      return;
    }
    if (file >= 0) close(file);
  }
}
#else
void takeScreen() {}
#endif

// The first window of a program makes the system's libraries leak a little.
bool windowOpened = false;

class WindowWatch : public QObject {
  bool eventFilter(QObject*, QEvent* event) override {
    windowOpened |= event->type() == QEvent::PlatformSurface;
    return false;
  }
};

}  // namespace

// Asked by the leak detector of `./test --sanitize`, before it looks.
extern "C" __attribute__((visibility("default"))) int __lsan_is_turned_off() {
  return windowOpened;
}

// D-Bus leaks a little with each connection that fails, as all do where there is no desktop.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions() {
  return "leak:libdbus-1";
}

// Every test program has an event loop and a home of its own, far from the user's.
static int runTests(int argc, char** argv) {
  const QTemporaryDir home;
  qputenv("HOME", home.path().toLocal8Bit());
  for (const char* folder : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) {
    qunsetenv(folder);
  }
  takeScreen();
  QGuiApplication application(argc, argv);
  QGuiApplication::setApplicationName(QStringLiteral("vantrel"));
  // Windows open in the other corner. An earlier test may have left the pointer over one.
  QCursor::setPos(QGuiApplication::primaryScreen()->geometry().bottomRight());
  WindowWatch watch;
  application.installEventFilter(&watch);
  return RUN_ALL_TESTS();
}

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  const int result = testing::GTEST_FLAG(list_tests) ? RUN_ALL_TESTS() : runTests(argc, argv);
#ifdef __MINGW32__
  // GCC's library for Windows may wait for ever for its own lock when it is unloaded.
  std::fflush(nullptr);
  TerminateProcess(GetCurrentProcess(), UINT(result));
#endif
  return result;
}

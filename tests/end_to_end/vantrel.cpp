/*
 * Runs the built program as a child process and watches it from outside. The constructor gives it
 * a home, lights and a bus through its environment; output() gathers what it prints, prints() and
 * exitCode() wait with soon(), and the picture functions at the end look at the whole screen,
 * whoever draws there.
 */
#include "vantrel.h"

#include <unistd.h>

#include <QCoreApplication>
#include <QGuiApplication>
#include <QScreen>
#include <QSet>
#include <QTest>

Vantrel::Vantrel(const QDir& home, const QString& lights, const QString& server) {
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("XDG_DATA_HOME", home.path());
  environment.insert("VANTREL_LIGHTS", lights);
  if (!server.isEmpty()) environment.insert("VANTREL_SERVER", server);
  environment.insert("VANTREL_SIM_LOG", home.filePath("packets"));
  // screen_ is declared before process_, so its bus already runs here and outlasts the program.
  environment.insert("DBUS_SESSION_BUS_ADDRESS", screen_.address());
  environment.insert("QT_LINUX_ACCESSIBILITY_ALWAYS_ON", "1");
  // Every window makes the system's libraries leak a little.
  environment.insert("ASAN_OPTIONS", "detect_leaks=0");
  process_.setProcessEnvironment(environment);
  process_.setProcessChannelMode(QProcess::MergedChannels);
  process_.start(QCoreApplication::applicationDirPath() + "/../bin/vantrel", QStringList());
}

Vantrel::~Vantrel() {
  process_.kill();
  process_.waitForFinished();
}

int Vantrel::exitCode() {
  // Not waitForFinished: this program's own windows go on drawing.
  if (!soon([this] { return process_.state() == QProcess::NotRunning; })) return -1;
  return process_.exitStatus() == QProcess::NormalExit ? process_.exitCode() : -1;
}

int Vantrel::end() {
  process_.terminate();
  return exitCode();
}

// readAll() empties the pipe, so the text is added up here, and prints() also finds what came
// earlier.
QString Vantrel::output() { return output_ += QString::fromUtf8(process_.readAll()); }

bool Vantrel::prints(const QString& text) {
  return soon([&] { return output().contains(text); });
}

double Vantrel::processorTime() const {
  QFile file(QString("/proc/%1/stat").arg(process_.processId()));
  if (!file.open(QIODevice::ReadOnly)) return 0;
  const QList<QByteArray> fields = file.readAll().split(' ');
  // Time in user mode and in the kernel, both in clock ticks: at 100 ticks a second, 150 and 50
  // make 2 seconds.
  return (fields.value(13).toDouble() + fields.value(14).toDouble()) / sysconf(_SC_CLK_TCK);
}

bool soon(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 60'000); }

QImage screenPicture() {
  return QGuiApplication::primaryScreen()->grabWindow(0).toImage().convertToFormat(
      QImage::Format_RGB32);
}

bool showsSomething(const QImage& picture) {
  QSet<QRgb> colors;
  for (int y = 0; y < picture.height(); y += 2) {
    for (int x = 0; x < picture.width(); x += 2) colors << picture.pixel(x, y);
  }
  return colors.size() > 30;
}

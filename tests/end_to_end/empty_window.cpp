// The least that a program with a window can do: what the start of vantrel is measured against.
#include <QGuiApplication>
#include <QQuickView>
#include <cstdio>

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  QQuickView window;
  window.resize(420, 780);
  QObject::connect(
      &window, &QQuickWindow::frameSwapped, &window, [] { std::puts("first_frame_rendered"); },
      Qt::SingleShotConnection);
  window.show();
  std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
  return QGuiApplication::exec();
}

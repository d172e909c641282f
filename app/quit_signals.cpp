#include "quit_signals.h"

#include <sys/eventfd.h>
#include <unistd.h>

#include <QCoreApplication>
#include <csignal>

namespace {

// A signal may come in the middle of anything, so it only writes here.
int signalled = -1;

int openEvent() { return signalled = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK); }

}  // namespace

QuitSignals::QuitSignals() : notifier_(openEvent(), QSocketNotifier::Read) {
  QObject::connect(&notifier_, &QSocketNotifier::activated, [this] {
    notifier_.setEnabled(false);
    QCoreApplication::exit();  // `quit` would ask the window.
  });
  for (const int signal : {SIGINT, SIGTERM}) {
    std::signal(signal, [](int signal) {
      const uint64_t one = 1;
      if (write(signalled, &one, sizeof(one)) < 0) _exit(128 + signal);
      std::signal(signal, SIG_DFL);  // Who asks twice does not want to wait.
    });
  }
}

#include "app_launch.h"

#include "log.h"

void AppLaunch::start() {
  if (startedAt_) return;
  startedAt_ = clock_.elapsed();
  appLog(QStringLiteral("[AppLaunch] 🚀 Launch started at ") +
         clock_.now().toString(Qt::ISODateWithMs));
}

qint64 AppLaunch::total() const {
  return startedAt_ ? (clock_.elapsed() - *startedAt_).count() : 0;
}

void AppLaunch::mark(const QString& label, const QString& detail) {
  start();
  const qint64 now = total();
  marks_ << Mark{label, now - lastMark_, now, detail};
  lastMark_ = now;
  QString line = QStringLiteral("[AppLaunch] ⏱️ [+%1ms, total %2ms] %3")
                     .arg(marks_.last().step)
                     .arg(now)
                     .arg(label);
  if (!detail.isEmpty()) line += QStringLiteral(" (%1)").arg(detail);
  appLog(line);
}

void AppLaunch::reportFirstFrame() {
  if (std::exchange(reported_, true)) return;
  mark(QStringLiteral("first_frame_rendered"), QStringLiteral("TTFF complete"));
  report();
}

void AppLaunch::report() const {
  const auto milliseconds = [](qint64 time) { return QStringLiteral("%1ms").arg(time); };
  QString text = QStringLiteral(
      "\n[AppLaunch] ==================== APP LAUNCH METRICS ====================\n");
  for (int i = 0; i < marks_.size(); ++i) {
    const Mark& mark = marks_[i];
    text += QStringLiteral("[AppLaunch] %1. %2 | step: %3 | total: %4")
                .arg(i + 1, 2, 10, QLatin1Char('0'))
                .arg(mark.label, -32)
                .arg(milliseconds(mark.step), 6)
                .arg(milliseconds(mark.total), 6);
    if (!mark.detail.isEmpty()) text += QStringLiteral(" -> ") + mark.detail;
    text += u'\n';
  }
  text += QStringLiteral("[AppLaunch] --------------------------------------------------------\n");
  text += QStringLiteral("[AppLaunch] 🏁 TIME TO FIRST FRAME (TTFF): %1ms\n").arg(total());
  text +=
      QStringLiteral("[AppLaunch] ==========================================================\n\n");
  appLog(text);
}

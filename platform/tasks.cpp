/*
 * Runs tasks that nobody awaits, and turns what they throw into text for the log.
 */
#include "tasks.h"

#include "log.h"

QString describe(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    return QString::fromUtf8(known.what());
  } catch (...) {
    return QStringLiteral("unknown error");
  }
}

void spawn(QCoro::Task<void> task, const char* tag) {
  // Captures nothing: the coroutine outlives this lambda, while parameters live on in its frame.
  // `tag` is a bare pointer and must last as long as the task.
  const auto run = [](QCoro::Task<void> task, const char* tag) -> QCoro::Task<void> {
    try {
      co_await std::move(task);
    } catch (...) {
      appLog(QString::fromUtf8(tag) + QStringLiteral(" unhandled error: ") +
             describe(std::current_exception()));
    }
  };
  run(std::move(task), tag);
}

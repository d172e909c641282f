/*
 * Runs a change and turns a std::exception from it into a log line, a toast and the answer false.
 */
#include "save_or_tell.h"

#include "log.h"
#include "notices.h"
#include "translate.h"

bool saveOrTell(Notices& notices, const char* who, const std::function<void()>& change) {
  try {
    change();
    return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("%1 %2").arg(QString::fromLatin1(who), QString::fromUtf8(error.what())));
    notices.toast(translate(QStringLiteral("changeNotSaved")));
    return false;
  }
}

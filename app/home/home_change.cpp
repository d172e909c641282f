#include "home_change.h"

#include "log.h"
#include "notices.h"
#include "translate.h"

bool saveOrTell(Notices& notices, const std::function<void()>& change) {
  try {
    change();
    return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[HomePage] ") + QString::fromUtf8(error.what()));
    notices.toast(translate(QStringLiteral("changeNotSaved")));
    return false;
  }
}

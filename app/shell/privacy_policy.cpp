/*
 * Reads the policy's HTML from the program's resources and pushes it to the web view page as text;
 * if the file can't be opened, the reason goes to the log, a warning is raised and no page opens.
 */
#include "privacy_policy.h"

#include <QFile>

#include "log.h"
#include "navigator.h"
#include "notices.h"
#include "translate.h"

void openPrivacyPolicy(Navigator& navigator, Notices& notices, const QString& title) {
  QFile file(QStringLiteral(":/qt/qml/Vantrel/shell/html/privacy_policy.html"));
  if (!file.open(QIODevice::ReadOnly)) {
    appLog(QStringLiteral("Failed to load privacy policy page: ") + file.errorString());
    notices.warn(translate(QStringLiteral("error")),
                 translate(QStringLiteral("privacyPolicyLoadError")));
    return;
  }
  navigator.push(
      QStringLiteral("/web-view"),
      {.value = {},
       .parameters = {{QStringLiteral("title"), title},
                      {QStringLiteral("htmlContent"), QString::fromUtf8(file.readAll())}}});
}

/*
 * Builds the texts of the consent dialog and settles its answer. Both texts can carry the same
 * link, with the translations escaped around it since they are shown as rich text. agree()
 * completes the answer only with the box ticked; disagree() completes it with false at once.
 */
#include "policy_consent_controller.h"

#include "privacy_policy.h"
#include "translate.h"

namespace {
QString link() {
  return QStringLiteral("<a href=\"policy\" style=\"color: white; font-weight: 500\">%1</a>")
      .arg(translate(QStringLiteral("policyDialogPrivacyLink")).toHtmlEscaped());
}
}  // namespace

QString PolicyConsentController::policyText() const {
  return translate(QStringLiteral("policyDialogContentPart1")).toHtmlEscaped() + link() +
         translate(QStringLiteral("policyDialogContentPart2")).toHtmlEscaped();
}

QString PolicyConsentController::agreementText() const {
  // A translation without the link's words stays plain.
  const QString words = translate(QStringLiteral("policyDialogPrivacyLink"));
  const QString line = translateWithArgs(QStringLiteral("policyDialogAgreementText"), {words});
  const qsizetype at = line.indexOf(words);
  if (at < 0) return line.toHtmlEscaped();
  return line.left(at).toHtmlEscaped() + link() + line.mid(at + words.size()).toHtmlEscaped();
}

void PolicyConsentController::agree() {
  if (accepted()) return;
  if (!agreed()) {
    emit shakeRequested();
    return;
  }
  // Stored first, so whoever waits for the answer already finds accepted() true.
  storeAccepted(true);
  answer_.complete(true);
}

void PolicyConsentController::disagree() { answer_.complete(false); }

void PolicyConsentController::openPolicy() {
  openPrivacyPolicy(navigator_, notices_, translate(QStringLiteral("policyDialogPrivacyLink")));
}

#include "moc_policy_consent_controller.cpp"

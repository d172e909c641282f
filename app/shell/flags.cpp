#include "flags.h"

#include "log.h"

namespace {
const QString consentKey = QStringLiteral("KQAccountMgr_agreedPolicy");
}  // namespace

void ConsentFlag::load() {
  agreed_ = preferences_.boolean(consentKey);
  appLog(QStringLiteral("FlagsUtils initialized, isAgreedPolicy: ") + QVariant(agreed_).toString());
}

void ConsentFlag::saveAgreed() {
  agreed_ = true;
  appLog(preferences_.set(consentKey, true)
             ? QStringLiteral("Saved isAgreedPolicy: true")
             : QStringLiteral("Failed to save isAgreedPolicy: the preferences cannot be written"));
}

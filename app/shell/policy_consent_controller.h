#pragma once

#include <QString>

#include <QtQml/qqml.h>

#include "container.h"
#include "notices.h"
#include "observable.h"
#include "tasks.h"

class Navigator;

// Asks for the consent to the privacy policy, once. The first answer counts.
class PolicyConsentController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(PolicyConsentController, bool, agreed, setAgreed, false)  // The box is ticked.
  OBSERVABLE(PolicyConsentController, bool, accepted, storeAccepted, false)
  // Rich text with links to the policy.
  Q_PROPERTY(QString policyText READ policyText CONSTANT)
  Q_PROPERTY(QString agreementText READ agreementText CONSTANT)

 public:
  PolicyConsentController(Navigator& navigator, Notices& notices)
      : navigator_(navigator), notices_(notices) {}

  QFuture<bool> answer() const { return answer_.future(); }

  QString policyText() const;
  QString agreementText() const;

  Q_INVOKABLE void toggleAgreed() { setAgreed(!agreed()); }
  Q_INVOKABLE void agree();
  Q_INVOKABLE void disagree();
  Q_INVOKABLE void openPolicy();

 signals:
  // The person wants to go on without a tick.
  void shakeRequested();

 private:
  Navigator& navigator_;
  Notices& notices_;
  Deferred<bool> answer_;
};

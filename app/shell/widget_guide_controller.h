#pragma once

#include <QtQml/qqml.h>

#include "clock.h"
#include "container.h"
#include "notices.h"
#include "observable.h"

// The guide to the controls on a phone's home screen: copies the name to look for.
class WidgetGuideController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString appName READ appName CONSTANT)
  // For a moment after the last copy.
  OBSERVABLE(WidgetGuideController, bool, copied, storeCopied, false)

 public:
  WidgetGuideController(Clock& clock, Notices& notices) : notices_(notices), copiedEnd_(clock) {}

  QString appName() const { return QStringLiteral("vantrel"); }
  Q_INVOKABLE void copyWidgetGuideText();

 protected:
  void onClose() override { notices_.hide(); }

 private:
  Notices& notices_;
  Timer copiedEnd_;
};

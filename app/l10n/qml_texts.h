#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QJSValue>
#include <QObject>
#include <QStringList>

// The texts, for QML: Texts.text("cancel")
class QmlTexts : public QObject {
  Q_OBJECT
  QML_NAMED_ELEMENT(Texts)
  QML_SINGLETON
  // For the window: LayoutMirroring.enabled: Texts.rightToLeft; LayoutMirroring.childrenInherit:
  // true
  Q_PROPERTY(bool rightToLeft READ isRightToLeft CONSTANT)

 public:
  Q_INVOKABLE QString text(const QString& key) const;
  // Texts.withParams("firmware_notice_single", {device: light.name})
  Q_INVOKABLE QString withParams(const QString& key, const QJSValue& params) const;
  // Texts.withArgs("lightsConnected", [count])
  Q_INVOKABLE QString withArgs(const QString& key, const QStringList& args) const;
  // What people call a colour.
  Q_INVOKABLE QString nameOf(const QColor& color) const;
  Q_INVOKABLE QString namesOf(const QList<QColor>& colors) const;

  // Texts.measure(12.5, 1) is "12,5" where people write so.
  Q_INVOKABLE QString measure(double value, int decimals) const;

  bool isRightToLeft() const;
};

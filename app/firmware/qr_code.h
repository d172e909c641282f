#pragma once

#include <QQuickPaintedItem>

// A text for other phones and programs to read: black squares on white, whatever the theme.
class QrCode : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString text MEMBER text_ NOTIFY textChanged)

 public:
  explicit QrCode(QQuickItem* parent = nullptr);
  void paint(QPainter* painter) override;

 signals:
  void textChanged();

 private:
  QString text_;
};

#pragma once

#include <QObject>

// The program of the system that serves Bluetooth, where there is one. When it ends, all links are
// gone, and Qt tells nobody.
class BluetoothService : public QObject {
  Q_OBJECT

 public:
  explicit BluetoothService(QObject* parent = nullptr);

 signals:
  void ended();
  void returned();
};

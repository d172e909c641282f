#pragma once

#include <QDBusConnection>
#include <QDBusVirtualObject>
#include <QMap>
#include <QProcess>
#include <QThread>
#include <functional>
#include <memory>

#include "clock.h"
#include "simulated_light.h"

// A message bus of our own in place of the system's. Must exist before anybody uses the bus.
class PrivateSystemBus {
 public:
  PrivateSystemBus();
  ~PrivateSystemBus();
  const QString& address() const { return address_; }

 private:
  QProcess daemon_;
  QString address_;
};

// The Bluetooth service of Linux, as far as Qt uses it, with one simulated light in range.
class BluezObjects : public QDBusVirtualObject {
  Q_OBJECT

 public:
  explicit BluezObjects(const QString& busAddress);
  ~BluezObjects() override;

  SimulatedLight& light() { return light_; }
  void setPowered(bool isOn);
  void setKeys(bool hasKeys);
  // As if the service was restarted.
  void restart();

  bool handleMessage(const QDBusMessage& message, const QDBusConnection& connection) override;
  QString introspect(const QString&) const override { return {}; }

 private:
  using Interfaces = QMap<QString, QVariantMap>;

  QVariantList answer(const QDBusMessage& call);
  void change(const QString& path, const char* interface, const QVariantMap& values);
  void add(const QString& path, const char* interface, const QVariantMap& values);
  void advertise();
  void connectLight();
  void endLink();
  void write(const QByteArray& bytes);

  SystemClock clock_;
  SimulatedLight light_;
  QMap<QString, Interfaces> objects_;
  Timer advertising_;
  QString busName_;
  QDBusConnection bus_;
};

// Answers from a thread of its own, because Qt waits for some of the answers.
class FakeBluez {
 public:
  explicit FakeBluez(const QString& busAddress);
  ~FakeBluez();

  // Lets something happen to the light, and waits until it has.
  void letLight(const std::function<void(SimulatedLight&)>& action);
  // Whether the light is a keyboard as well, whose service programs don't see.
  void setKeys(bool hasKeys);
  // The Bluetooth switch in the system's settings.
  void setPowered(bool isOn);
  void restart();

 private:
  QThread thread_;
  BluezObjects* objects_ = nullptr;
};

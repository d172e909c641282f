#pragma once

#include <QDBusConnection>
#include <QProcess>
#include <QRect>
#include <functional>
#include <optional>

// Finds what a program shows as a screen reader does, by its name, and clicks it as a hand does.
class ScreenReader {
 public:
  ScreenReader();
  ~ScreenReader();

  // Programs that shall be read get this as DBUS_SESSION_BUS_ADDRESS.
  const QString& address() const { return address_; }

  // Where on the screen a thing of this name is, if one can be seen.
  std::optional<QRect> find(const QString& name);
  // All that can be seen now, for the message of a test that fails.
  QStringList names();

  // Waits until it is there.
  bool sees(const QString& name);
  // Clicks it as soon as it is there; `x` goes from its left edge, 0, to its right one, 1.
  bool click(const QString& name, double x = 0.5);

 private:
  struct Thing {
    QString program;
    QString path;
  };

  // Calls `visit` with each visible thing until it answers true.
  bool search(const std::function<bool(const QString& name, const Thing& thing)>& visit);
  bool search(const Thing& from,
              const std::function<bool(const QString& name, const Thing& thing)>& visit);
  QList<Thing> programs();
  QVariantList ask(const Thing& thing, const char* interface, const char* method,
                   const QVariantList& arguments = {});

  QProcess daemon_;
  QString address_;
  std::optional<QDBusConnection> bus_;
};

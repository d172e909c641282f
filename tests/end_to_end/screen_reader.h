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

  // Where on the screen a thing is, if it can be seen. Its role tells apart what has one name, such
  // as a switch ("check box") and the words beside it ("label").
  std::optional<QRect> find(const QString& name, const QString& role = {});
  // Waits until it is there.
  bool sees(const QString& name, const QString& role = {});
  // Clicks its middle, as soon as it is there.
  bool click(const QString& name, const QString& role = {});
  // Holds it for a moment, and lets it go over the middle of another one.
  bool carry(const QString& name, const QString& target);

  // All that can be seen now: "Scene Library, push button".
  QStringList everything();

 private:
  // Where the middle of a thing is once it rests there.
  std::optional<QPoint> placeOf(const QString& name, const QString& role = {});

  struct Thing {
    QString program;
    QString path;
  };

  static const Thing kAllPrograms;

  // Calls `visit` with each visible thing in `from` until it answers true.
  bool search(const Thing& from, const std::function<bool(const Thing& thing)>& visit);
  QString nameOf(const Thing& thing);
  QString roleOf(const Thing& thing);
  QVariantList ask(const Thing& thing, const char* interface, const char* method,
                   const QVariantList& arguments = {});

  QProcess daemon_;
  QString address_;
  QDBusConnection bus_{QString()};
};

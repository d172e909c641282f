#pragma once

#include <private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>
#include <QAccessible>

// As long as it lives, the program believes that somebody listens to it with a screen reader.
class ReadingAloud {
 public:
  ReadingAloud() { set(true); }
  ~ReadingAloud() { set(false); }
  ReadingAloud(const ReadingAloud&) = delete;
  ReadingAloud& operator=(const ReadingAloud&) = delete;

 private:
  static void set(bool isOn) {
    QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(isOn);
  }
};

// What is read out at once, whatever has the focus.
class Announcements {
 public:
  Announcements() {
    said().clear();
    QAccessible::installUpdateHandler([](QAccessibleEvent* event) {
#if QT_VERSION >= QT_VERSION_CHECK(6, 8, 0)
      if (event->type() == QAccessible::Announcement) {
        said() << static_cast<QAccessibleAnnouncementEvent*>(event)->message();
      }
#endif
      const QAccessibleInterface* const shown = event->accessibleInterface();
      if (event->type() != QAccessible::ObjectShow || !shown) return;
      if (shown->role() == QAccessible::Notification) said() << shown->text(QAccessible::Name);
    });
  }
  ~Announcements() { QAccessible::installUpdateHandler(nullptr); }
  Announcements(const Announcements&) = delete;
  Announcements& operator=(const Announcements&) = delete;
  static QStringList& said() {
    static QStringList said;
    return said;
  }
};

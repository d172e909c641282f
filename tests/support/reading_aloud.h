#pragma once

#include <private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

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

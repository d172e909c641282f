#pragma once

#include <QObject>

// Short words to the person, from anywhere in the application. The window shows them.
class Notices : public QObject {
  Q_OBJECT

 public:
  using QObject::QObject;

  // One line at the bottom, for two seconds. A pale one stands out from a dark page.
  void toast(const QString& message, bool isPale = false);
  // Takes away what is shown.
  void hide() { emit hideRequested(); }
  // A title and a sentence, for three seconds unless they take longer to read.
  Q_INVOKABLE void notify(const QString& title, const QString& message, bool atBottom = false,
                          int milliseconds = 3000);
  // The same in red, for what the person came for and can't have.
  void warn(const QString& title, const QString& message);
  // Only for those who hear the program: what others see on the page.
  void say(const QString& words) { emit wordsRequested(words); }

 signals:
  void toastRequested(const QString& message, bool isPale);
  void hideRequested();
  void wordsRequested(const QString& words);
  void noticeRequested(const QString& title, const QString& message, bool atBottom,
                       int milliseconds, bool isWarning = false);
};

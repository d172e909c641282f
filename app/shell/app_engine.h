#pragma once

#include <QQuickWindow>
#include <memory>

// The application behind its window: everything between the program's start and its end.
class AppEngine {
 public:
  // `assets` is the folder with the files that belong to the application.
  AppEngine(const QString& assets, QSize size);
  ~AppEngine();

  // Shown by the application itself, as soon as there is something to see.
  QQuickWindow* window() const { return window_.get(); }

 private:
  std::unique_ptr<QQuickWindow> window_;
};

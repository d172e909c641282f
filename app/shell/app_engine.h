#pragma once

#include <QQmlComponent>
#include <QQuickView>
#include <memory>

#include "app_context.h"
#include "start_up.h"

// The application behind its window: everything between the program's start and its end.
class AppEngine {
 public:
  // A view in a `parent` has no frame, and the parent decides its size.
  AppEngine(QSize size, const Settings& settings, const MakeBlePlugin& makeBlePlugin,
            QWindow* parent = nullptr);
  ~AppEngine();

  // Shown by the application itself, as soon as there is something to see.
  QQuickView* window() const { return view_.get(); }

  // Asks first when something unsaved would be lost. For a parent, whose view is never closed.
  bool mayClose();
  QString questionOnClosing() const;

  // A parent that is minimised hides the view without telling it.
  void setParentMinimised(bool minimised) { context_.lifecycle.storeVisible(!minimised); }

  PluginChannels& plugins() { return context_.plugins; }
  void pickImagesWith(ImagePicker picker) { context_.pickImages = std::move(picker); }

 private:
  AppContext context_;
  std::unique_ptr<QQmlEngine> engine_;
  QQmlComponent rehearsal_;  // Read in a thread of the engine, while this one opens the window.
  std::unique_ptr<QQuickView> view_;
  StartUp startUp_;
};

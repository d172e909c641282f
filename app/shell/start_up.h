#pragma once

#include <QCoroTask>
#include <functional>
#include <vector>

class AppContext;
class QQuickView;

// Brings the application up so that people see something at once: the window comes before all that
// may take its time, such as a slow disk, and then the page in it. Any failure ends in a page that
// says so.
class StartUp {
 public:
  StartUp(AppContext& context, QQuickView& view) : context_(context), view_(view) {}

  void begin();

 private:
  QCoro::Task<void> run();
  void loadPagesAhead();
  void prepareFoundation();
  void loadManagers();
  // Shows the graphics driver what the pages are drawn with. It compiles its programs in the
  // window's own thread, while this one goes on.
  void rehearse();
  QCoro::Task<bool> ensureConsent();
  void showApplication();
  void afterFirstFrame();
  void showFailure(const std::exception_ptr& error);
  void showPages();
  // Once a person has seen the page, not only the window.
  void afterPageFrame(std::function<void()> action);

  AppContext& context_;
  QQuickView& view_;
  std::vector<std::function<void()>> waitForPage_;
};

#pragma once

#include <QCoroTask>
#include <functional>
#include <vector>

class AppContext;
class QQuickView;

// Brings the application up, in an order that shows the first picture as early as possible: first
// the window, then the page in it. Any failure ends in a page that says so.
class StartUp {
 public:
  StartUp(AppContext& context, QQuickView& view) : context_(context), view_(view) {}

  QCoro::Task<void> run();

 private:
  void loadPagesAhead();
  void prepareFoundation();
  void loadManagers();
  QCoro::Task<bool> ensureConsent();
  void showApplication();
  void afterFirstFrame();
  void showFailure(const std::exception_ptr& error);
  void showWindow();
  // Once a person has seen the page, not only the window.
  void afterPageFrame(std::function<void()> action);

  AppContext& context_;
  QQuickView& view_;
  std::vector<std::function<void()>> waitForPage_;
};

#pragma once

#include <QCoroTask>

class AppContext;
class QQuickView;

// Brings the application up, in an order that shows the first picture as early as possible. Any
// failure ends in a page that says so.
class StartUp {
 public:
  StartUp(AppContext& context, QQuickView& view) : context_(context), view_(view) {}

  QCoro::Task<void> run();

 private:
  void prepareFoundation();
  void loadManagers();
  QCoro::Task<bool> ensureConsent();
  void showApplication();
  void afterFirstFrame();
  void showFailure(const std::exception_ptr& error);
  void showWindow();

  AppContext& context_;
  QQuickView& view_;
};

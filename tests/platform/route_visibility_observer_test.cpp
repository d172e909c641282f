#include "route_visibility_observer.h"

#include <gtest/gtest.h>

namespace {

TEST(RouteVisibilityObserver, TellsAPageWhenItIsCoveredAndSeenAgain) {
  Container container;
  Navigator navigator(container);
  RouteVisibilityObserver observer(navigator);
  QStringList events;
  observer.registerRoute(
      "/home", {.onShow = [&] { events << "shown"; }, .onHide = [&] { events << "hidden"; }});
  navigator.push("/home");
  navigator.push("/scan");
  navigator.push("/contact-us");
  navigator.pop();
  EXPECT_EQ(events, QStringList({"shown", "hidden"})) << "still covered";
  navigator.pop();
  EXPECT_EQ(events, QStringList({"shown", "hidden", "shown"}));

  observer.unregisterRoute("/home");
  navigator.push("/scan");
  EXPECT_EQ(events.size(), 3);
}

}  // namespace

/*
 * Opens the editor of a card for the home screen and follows what it saves. Where the test
 * supplies no card, the editor only says that it is missing. The other test sets homeCards to two
 * functions of its own: load gives a card with four slots, and save puts the result into a local
 * variable, which stays empty until the editor accepts the card.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "app_in_window.h"

namespace {

QStringList typesOf(const QList<HomeCardAction>& actions) {
  QStringList types;
  for (const HomeCardAction& action : actions) types << action.type;
  return types;
}

}  // namespace

TEST(HomeCardEditor, HasNothingToEditOnADesktop) {
  const QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  app.context.navigator.open("/ohos-widget-editor");
  EXPECT_NE(app.find("homeCard.missing"), nullptr);
}

TEST(HomeCardEditor, SavesTheFilledSlotsInTheirOrder) {
  const QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  const auto light = BleDevice::create(1, "mock-lamp-1", "Lamp", app.context.lightServices);
  app.context.devices.addDevice(light);
  const SceneModel scene =
      app.context.scenes.createCustomScene({.name = "Sunset",
                                            .colors = QList<SceneColorPoint>(5, SceneColorPoint{}),
                                            .speed = 9,
                                            .sceneType = SceneType::Gradient});
  std::optional<HomeCardConfig> saved;
  app.context.homeCards = {.load = [&]() -> std::optional<HomeCardConfig> {
                             // Slots 0 and 2 are empty. Slot 3 is changed from turn_off to
                             // apply_scene further down, so the two filled ones are saved as
                             // turn_on and apply_scene.
                             return HomeCardConfig{
                                 .formId = "7",
                                 .actions = {{}, {.type = "turn_on"}, {}, {.type = "turn_off"}}};
                           },
                           .save = [&](HomeCardConfig card) -> QCoro::Task<void> {
                             saved = card;
                             co_return;
                           }};
  app.context.navigator.open("/ohos-widget-editor");
  app.click("homeCard.save");
  EXPECT_TRUE(QTest::qWaitFor([&] { return app.toast().startsWith("Error"); }, 10'000));
  EXPECT_FALSE(saved) << "without a light";

  const auto choose = [&](const char* row, const char* choice) {
    app.click(row);
    app.click(choice);
    // The sheets name their rows alike, choice.0 and so on, so the next click has to wait until
    // this sheet is gone, or it could hit the old one.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows(choice); }, 10'000)) << "The sheet closes";
  };
  choose("homeCard.light", "choice.0");
  choose("homeCard.slot.3", "choice.2");
  app.click("homeCard.save");
  ASSERT_TRUE(QTest::qWaitFor([&] { return saved.has_value(); }, 10'000));
  EXPECT_EQ(saved->deviceName, "Lamp");
  EXPECT_TRUE(saved->configured);
  EXPECT_EQ(typesOf(saved->actions), QStringList({"turn_on", "apply_scene"}));
  EXPECT_EQ(saved->actions.last().sceneId, scene.id);
  EXPECT_EQ(app.context.navigator.topName(), "/");
}

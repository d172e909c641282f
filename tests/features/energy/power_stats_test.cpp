/*
 * Tests the page that shows the consumption of a light, against a simulated lamp and a clock that
 * the tests move on. The comparison of weeks is fed straight into the light's energy data. The
 * other tests open the page in a container, let time pass and count by command which frames reach
 * the lamp. That count shows how often the page asks and that it stops when it is closed.
 */
#include <gtest/gtest.h>

#include "command_type.h"
#include "light_frame.h"
#include "lights_at_home.h"
#include "power_stats_controller.h"
#include "translation_store.h"

using namespace std::chrono_literals;

namespace {

// The page of a light that can measure what it uses.
class PowerStatsTest : public testing::Test {
 protected:
  PowerStatsTest() {
    initTranslations();
    translationStore().setLocale({"en", {}});
    // Starts the connecting and gives it 20 seconds, so each test begins with a light that is
    // within reach.
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(20s);
    // Counts only frames on their way to the lamp; bytes that do not open as a frame are left out.
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, &listener,
                     [this](bool toTheLight, const QByteArray& bytes) {
                       const auto frame = LightFrame::open(bytes);
                       if (toTheLight && frame) ++heard[CommandType(frame->command)];
                     });
  }
  ~PowerStatsTest() override { container.clear(); }

  // The page is taken out of the container again, so clearing the container closes it as leaving
  // it would.
  std::shared_ptr<PowerStatsController> open() {
    container.put(makeController<PowerStatsController>(light, home.services));
    return container.find<PowerStatsController>();
  }
  // The last seven days, then the seven before them. Today is none of them.
  QString compare(const QList<double>& now, const QList<double>& before) {
    // Newest day first: today, seven days, the seven before and fifteen unknown ones make thirty.
    // A negative value stands for a day without data. The 9 for today would show up in the average
    // if it were counted.
    light->energy().setDailyEnergyKwh(QList<double>{9} + now + before + QList<double>(15, -1));
    const PowerStatsController page(light, home.services);
    return page.average() + "; " + page.comparison();
  }

  LightsAtHome home;
  // The light is made from this lamp and the lamp belongs to home, so these three must keep their
  // order.
  SimulatedLight& lamp = home.plugin->light(0);
  const std::shared_ptr<BleDevice> light = home.know(lamp);
  QHash<CommandType, int> heard;
  QObject listener;
  Container container;
};

TEST_F(PowerStatsTest, ComparesTheLastWeekWithTheOneBefore) {
  const auto week = [](double kwh) { return QList<double>(7, kwh); };
  EXPECT_EQ(compare(week(1), week(0.5)), "1.00; ↑100% vs last week");
  EXPECT_EQ(compare(week(0.5), week(1)), "0.500; ↓50% vs last week");
  // 0.3 percent more is rounded to 0 but keeps its arrow; the words for equality come only with
  // equal weeks.
  EXPECT_EQ(compare(week(1.003), week(1)), "1.00; ↑0% vs last week");
  EXPECT_EQ(compare(week(1), week(1)), "1.00; same as last week");
  // With zero in the earlier week no percentage can be computed, so the comparison stays empty
  // while the average is shown.
  EXPECT_EQ(compare(week(1), week(0)), "1.00; ") << "nothing to compare with";
  EXPECT_EQ(compare({1, 1, 1, -1, 1, 1, 1}, week(1)), "--; ") << "a day is missing";
}

TEST_F(PowerStatsTest, ShowsWhatTheLightTellsAndFollowsItsPower) {
  const auto page = open();
  EXPECT_TRUE(page->isLoading());
  home.clock.advance(30s);
  EXPECT_FALSE(page->isLoading());
  // One question for each of the thirty days.
  EXPECT_EQ(heard[CommandType::ReadDailyEnergy], 30);
  EXPECT_TRUE(page->currentPower().endsWith(" W")) << page->currentPower().toStdString();
  EXPECT_NE(page->todayEnergy(), "--");

  heard.clear();
  home.clock.advance(20s);
  // Four questions in 20 seconds, one every five. The daily figures are not asked for again in
  // that time.
  EXPECT_EQ(heard[CommandType::ReadCurrentPower], 4);
  EXPECT_EQ(heard[CommandType::ReadDailyEnergy], 0);
  home.clock.advance(12h);
  EXPECT_EQ(heard[CommandType::ReadDailyEnergy], 30) << "each day moves on at midnight";
  EXPECT_EQ(page->selectedDay(), "May 5 Tue");

  container.clear();
  // A question may still be on its way when the page closes, so it gets a second to arrive before
  // the counting starts anew.
  home.clock.advance(1s);  // The last question arrives.
  heard.clear();
  home.clock.advance(1min);
  EXPECT_EQ(heard[CommandType::ReadCurrentPower], 0) << "the page has gone";
}

TEST_F(PowerStatsTest, ForgetsEverythingOnlyWhenTheLightDoes) {
  const auto page = open();
  home.clock.advance(30s);
  // A day other than the first is selected, so that a reset of the selection can be noticed.
  page->selectDay(3);
  const QString total = page->totalEnergy();
  int refusals = 0;
  QObject::connect(&home.services, &LightServices::changeRefused, [&] { ++refusals; });
  // The lamp is out of reach, so clearing must fail: one refusal is reported, and the selected day
  // and the total stay as they were.
  lamp.unplug();
  page->clear();
  home.clock.advance(1s);
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(page->selectedDayIndex(), 3);
  EXPECT_EQ(page->totalEnergy(), total);

  lamp.plugIn();
  // Time to find the lamp again before the second attempt.
  home.clock.advance(1min);
  page->clear();
  home.clock.advance(30s);
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(page->selectedDayIndex(), 0);
  // The refused attempt never reached the lamp, so only the second one is counted.
  EXPECT_EQ(heard[CommandType::ClearEnergyData], 1);
}

}  // namespace

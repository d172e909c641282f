/*
 * Turns the power and energy figures of one light into texts and chart heights. Fetches are
 * started by load() and by the poll; the change signals of energy_ are passed on as powerChanged,
 * figuresChanged and selectionChanged, upon which the page reads the getters again. These compute
 * afresh from energy_, axis_ and today_, so axis_ and today_ must be up to date before a signal
 * goes out. The loading flag keeps load() and forget() apart and holds back new polls.
 */
#include "power_stats_controller.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "locale_formats.h"
#include "log.h"
#include "translate.h"

using namespace std::chrono_literals;

// The order of the members in the class matters: energy_ refers to what light_ gives, and
// maxDailyEnergy() already reads energy_ to set up axis_.
PowerStatsController::PowerStatsController(std::shared_ptr<BleDevice> light,
                                           LightServices& services)
    : light_(std::move(light)),
      services_(services),
      energy_(light_->energy()),
      axis_(computeEnergyAxis(maxDailyEnergy())),
      today_(services.clock.now().date()),
      poll_(services.clock) {}

void PowerStatsController::onInit() {
  connect(&energy_, &EnergyStats::currentPowerWChanged, this, &PowerStatsController::powerChanged);
  connect(&energy_, &EnergyStats::todayEnergyKwhChanged, this,
          &PowerStatsController::figuresChanged);
  connect(&energy_, &EnergyStats::totalEnergyKwhChanged, this,
          &PowerStatsController::figuresChanged);
  connect(&energy_, &EnergyStats::dailyEnergyKwhChanged, this, [this] {
    // The scale comes first, because heights and tick labels are read from it as soon as
    // figuresChanged is emitted.
    axis_ = computeEnergyAxis(maxDailyEnergy());
    emit figuresChanged();
  });
  // The text of the selected day depends on the figures as well as on the index, so either change
  // has to announce it.
  connect(this, &PowerStatsController::figuresChanged, this,
          &PowerStatsController::selectionChanged);
  connect(this, &PowerStatsController::selectedDayIndexChanged, this,
          &PowerStatsController::selectionChanged);
  refresh();
  poll_.startRepeating(5s, [this] { tick(); });
}

// ---- Asking the light

void PowerStatsController::tick() {
  if (isLoading()) return;
  // Past midnight every figure belongs to another day.
  if (services_.clock.now().date() != today_) return refresh();
  // When an answer takes longer than five seconds, the next ticks skip their question instead of
  // piling up more.
  if (!pollInFlight_) spawn(askPower(), "[PowerStats]");
}

QCoro::Task<void> PowerStatsController::askPower() {
  const auto alive = keepAlive();
  pollInFlight_ = true;
  // Runs on an exception too; otherwise one failed question would end the polling for good.
  const auto done = qScopeGuard([this] { pollInFlight_ = false; });
  co_await light_->fetchCurrentPower();
}

void PowerStatsController::refresh() {
  if (!isLoading()) spawn(load(), "[PowerStats]");
}

QCoro::Task<void> PowerStatsController::load() {
  const auto alive = keepAlive();
  storeLoading(true);
  // Declared after alive and so destroyed before it: the controller still exists when the flag is
  // cleared.
  const auto done = qScopeGuard([this] { storeLoading(false); });
  // The date is taken before the wait. Asked just before midnight and answered just after, the
  // figures count for the old day, and the next tick sees the new date and loads again. After a
  // failure today_ stays as it was.
  const QDate today = services_.clock.now().date();
  co_await light_->fetchPowerStats();
  today_ = today;
  // Emitted even if no figure changed, since the day labels depend on today_.
  emit figuresChanged();
}

void PowerStatsController::clear() {
  if (!isLoading()) spawn(forget(), "[PowerStats]");
}

QCoro::Task<void> PowerStatsController::forget() {
  const auto alive = keepAlive();
  storeLoading(true);
  const Failure failure = co_await failureOf(light_->clearEnergyStats());
  // Cleared by hand and not by a guard, because refresh() below does nothing while the flag is
  // set.
  storeLoading(false);
  if (failure) {
    appLog(QStringLiteral("[PowerStats] clear failed: ") + failure.text());
    emit services_.changeRefused(light_->deviceId());
    co_return;
  }
  storeSelectedDay(0);
  if (!isClosed()) refresh();
}

// ---- Figures

double PowerStatsController::maxDailyEnergy() const {
  // Unknown days are passed over. With no known day the result is 0, for which computeEnergyAxis()
  // gives its default scale.
  double largest = 0;
  const QList<double> days = energy_.dailyEnergyKwh();
  for (const double day : days) {
    if (isKnownEnergy(day)) largest = std::max(largest, day);
  }
  return largest;
}

std::optional<double> PowerStatsController::averageFrom(int day) const {
  constexpr int week = 7;
  const QList<double> days = energy_.dailyEnergyKwh().mid(day, week);
  // A short list or a single unknown day gives no average at all, as counting the gap as 0 would
  // make it too low. averageFrom(8) covers days 8 to 14, so a comparison needs 15 entries.
  if (days.size() < week || !std::ranges::all_of(days, isKnownEnergy)) return std::nullopt;
  return std::accumulate(days.begin(), days.end(), 0.0) / week;
}

std::optional<double> PowerStatsController::weekOverWeekChange() const {
  const auto now = averageFrom(1);
  const auto before = averageFrom(8);
  // A week without any use cannot be divided by, so it gives no comparison.
  if (!now || !before || *before <= 0) return std::nullopt;
  // From 1.0 to 1.2 kWh is 20, from 1.2 to 0.9 is -25.
  return (*now - *before) / *before * 100;
}

QString PowerStatsController::currentPower() const {
  const double watts = energy_.currentPowerW();
  if (!isKnownEnergy(watts)) return QStringLiteral("--");
  return formatNumber(watts, 2) + u' ' + translate(QStringLiteral("watt"));
}

QString PowerStatsController::todayEnergy() const {
  const double today = energy_.todayEnergyKwh();
  // Without a figure for today the first entry of the daily list stands in; if that is absent, -1
  // shows as "--".
  return formatEnergyKwh(isKnownEnergy(today) ? today : energy_.dailyEnergyKwh().value(0, -1));
}

QString PowerStatsController::totalEnergy() const {
  const double total = energy_.totalEnergyKwh();
  const QString unit = isKnownEnergy(total) ? u' ' + translate(QStringLiteral("kwh")) : QString();
  return formatEnergyKwh(total) + unit;
}

QString PowerStatsController::comparison() const {
  const auto change = weekOverWeekChange();
  if (!change) return {};
  if (*change == 0) return translate(QStringLiteral("comparedToLastWeekSame"));
  // The sign is told by the choice of text, so the number goes in without it.
  return translateWithParams(
      *change < 0 ? QStringLiteral("weekOverWeekDecrease") : QStringLiteral("weekOverWeekIncrease"),
      {{"percent", formatNumber(std::abs(*change), 0)}});
}

// ---- One day

void PowerStatsController::selectDay(int daysAgo) {
  storeSelectedDay(std::clamp(daysAgo, 0, EnergyStats::days - 1));
}

QString PowerStatsController::selectedDay() const {
  // Counts from the day the light was asked, not from the clock, so that day and figure still
  // match just after midnight.
  const QDate day = today_.addDays(-selectedDayIndex());
  return namedDay(day) + u' ' + shortWeekday(day);
}

QString PowerStatsController::selectedEnergy() const {
  // A day beyond the end of the list becomes -1 and so reads as unknown.
  const double used = energy_.dailyEnergyKwh().value(selectedDayIndex(), -1);
  return translateWithParams(
      QStringLiteral("deviceEnergyValue"),
      {{"value", formatEnergyKwh(used)}, {"unit", translate(QStringLiteral("kwh"))}});
}

// ---- The chart

QStringList PowerStatsController::dayLabels() const {
  QStringList labels{translate(QStringLiteral("today"))};
  for (int day = 1; day < EnergyStats::days; ++day) labels << shortDay(today_.addDays(-day));
  return labels;
}

QList<double> PowerStatsController::dayHeights() const {
  QList<double> heights = energy_.dailyEnergyKwh();
  for (double& height : heights) {
    // If 1.5 kWh is the largest day, the step is 0.5 and the scale ends at 2, so its bar gets
    // 0.75. An unknown day has no height.
    height = isKnownEnergy(height) ? std::min(height / axis_.maximum, 1.0) : 0;
  }
  return heights;
}

QStringList PowerStatsController::tickLabels() const {
  QStringList labels;
  // The step sets the decimals for every tick: 0.5 gives each label one.
  for (const double tick : axis_.ticks) labels << formatNumber(tick, axisLabelDecimals(axis_.step));
  return labels;
}

QList<double> PowerStatsController::tickHeights() const {
  QList<double> heights = axis_.ticks;
  // Divided by the same maximum as the bars, so a tick and a bar of equal energy are equally high.
  for (double& height : heights) height /= axis_.maximum;
  return heights;
}

double PowerStatsController::averageHeight() const {
  const double height = sevenDayAverage().value_or(0) / axis_.maximum;
  // A bar is capped at the top, but an average beyond the scale gives 0, as does an unknown one.
  return height <= 1 ? height : 0;
}

QString PowerStatsController::averageLabel() const {
  // Without an average this is the text for zero, and averageHeight() is 0 as well, which tells
  // the page not to show it.
  return formatNumber(sevenDayAverage().value_or(0), axisLabelDecimals(axis_.step));
}

#include "moc_power_stats_controller.cpp"

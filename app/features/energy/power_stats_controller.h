#pragma once

#include <QtQml/qqmlregistration.h>

#include "ble_device.h"
#include "container.h"
#include "energy_axis.h"

// What one light draws now and has used, day by day. It asks the light once for everything, and
// every five seconds for its power of now.
class PowerStatsController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(PowerStatsController, bool, isLoading, storeLoading, false)
  OBSERVABLE(PowerStatsController, int, selectedDayIndex, storeSelectedDay, 0)  // Days ago.

  // Texts for people; "--" stands for what the light has not told.
  Q_PROPERTY(QString currentPower READ currentPower NOTIFY powerChanged)
  Q_PROPERTY(QString todayEnergy READ todayEnergy NOTIFY figuresChanged)
  Q_PROPERTY(QString totalEnergy READ totalEnergy NOTIFY figuresChanged)
  Q_PROPERTY(QString average READ average NOTIFY figuresChanged)
  // Against the week before; empty when nothing can be compared.
  Q_PROPERTY(QString comparison READ comparison NOTIFY figuresChanged)
  Q_PROPERTY(double weekOverWeekChange READ changeOrZero NOTIFY figuresChanged)
  Q_PROPERTY(QString selectedDay READ selectedDay NOTIFY selectionChanged)
  Q_PROPERTY(QString selectedEnergy READ selectedEnergy NOTIFY selectionChanged)

  // The chart. Lists of days begin with today; heights are shares of the scale.
  Q_PROPERTY(QStringList dayLabels READ dayLabels NOTIFY figuresChanged)
  Q_PROPERTY(QList<double> dayHeights READ dayHeights NOTIFY figuresChanged)
  Q_PROPERTY(QStringList tickLabels READ tickLabels NOTIFY figuresChanged)
  Q_PROPERTY(QList<double> tickHeights READ tickHeights NOTIFY figuresChanged)
  Q_PROPERTY(double averageHeight READ averageHeight NOTIFY figuresChanged)  // 0: not shown.
  Q_PROPERTY(QString averageLabel READ averageLabel NOTIFY figuresChanged)

 public:
  PowerStatsController(std::shared_ptr<BleDevice> light, LightServices& services);

  double maxDailyEnergy() const;
  // Of the last seven days before today, and how much more that is in percent than in the seven
  // before them.
  std::optional<double> sevenDayAverage() const { return averageFrom(1); }
  std::optional<double> weekOverWeekChange() const;

  QString currentPower() const;
  QString todayEnergy() const;
  QString totalEnergy() const;
  QString average() const { return formatEnergyKwh(sevenDayAverage().value_or(-1)); }
  QString comparison() const;
  QString selectedDay() const;
  QString selectedEnergy() const;

  QStringList dayLabels() const;
  QList<double> dayHeights() const;
  QStringList tickLabels() const;
  QList<double> tickHeights() const;
  double averageHeight() const;
  QString averageLabel() const;

  Q_INVOKABLE void selectDay(int daysAgo);
  Q_INVOKABLE void refresh();
  // The light forgets what it has used.
  Q_INVOKABLE void clear();

 signals:
  void powerChanged();
  void figuresChanged();
  void selectionChanged();

 protected:
  void onInit() override;
  void onClose() override { poll_.stop(); }

 private:
  double changeOrZero() const { return weekOverWeekChange().value_or(0); }
  std::optional<double> averageFrom(int day) const;
  QCoro::Task<void> load();
  QCoro::Task<void> forget();
  QCoro::Task<void> askPower();
  void tick();

  const std::shared_ptr<BleDevice> light_;
  LightServices& services_;
  EnergyStats& energy_;
  EnergyAxisScale axis_;
  QDate today_;  // When the light was asked.
  Timer poll_;
  bool pollInFlight_ = false;
};

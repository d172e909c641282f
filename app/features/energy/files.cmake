list(APPEND APP_CPP
  features/energy/energy_axis.cpp features/energy/energy_axis.h
  features/energy/power_stats_controller.cpp features/energy/power_stats_controller.h)

list(APPEND APP_QML
  features/energy/EnergyChart.qml
  features/energy/EnergyFigure.qml
  features/energy/PowerStatsPage.qml)

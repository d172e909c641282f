/*
 * Lists the lights of each area for the page, anew whenever the manager reports changed areas.
 */
#include "area_cards.h"

void AreaCards::onInit() {
  connect(&manager_, &AreaManager::areasChanged, this, [this] { refresh(); });
  refresh();
}

void AreaCards::refresh() {
  QVariantList areas;
  for (const AreaModel& area : manager_.areas())
    areas << QVariant::fromValue(areaOf_(area.id).get());
  storeAreas(areas);
}

#include "moc_area_cards.cpp"

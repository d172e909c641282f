#pragma once

#include "area_lights.h"

// The rooms on the home page. A card stays the same one while its room changes.
class AreaCards : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(AreaCards, QVariantList, areas, storeAreas)  // As AreaLights.

 public:
  using AreaOf = std::function<std::shared_ptr<AreaLights>(const QString& areaId)>;
  AreaCards(AreaManager& manager, AreaOf areaOf) : manager_(manager), areaOf_(std::move(areaOf)) {}

 protected:
  void onInit() override;

 private:
  void refresh();

  AreaManager& manager_;
  const AreaOf areaOf_;
};

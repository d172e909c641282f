#pragma once

#include "app_context.h"
#include "spatial_layout_repository.h"
#include "sync_values.h"

// What the files that define routes share.

// A page of this application by its file: "home/HomePage.qml".
QUrl pageUrl(const char* file);

// A page that has one controller.
template <typename Controller>
QVariantMap controllerOf(Container& container, const RouteArguments&) {
  return {{QStringLiteral("controller"), QVariant::fromValue(container.find<Controller>().get())}};
}

class AreaCards;
// The rooms, for the home page.
std::shared_ptr<AreaCards> makeAreaCards(AppContext& context);

// Where the lights stand in the room, and the page on which one moves them.
SpatialLayoutRepository spatialLayouts(AppContext& context);
QFuture<QVariant> openSpatialLayout(AppContext& context, const QStringList& deviceIds,
                                    SyncMode mode);

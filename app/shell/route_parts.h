#pragma once

#include "app_context.h"
#include "translate.h"

// What the files that define routes share.

// A page of this application by its file: "home/HomePage.qml".
QUrl pageUrl(const char* file);

// A page that has one controller.
template <typename Controller>
QVariantMap controllerOf(Container& container, const RouteArguments&) {
  return {{QStringLiteral("controller"), QVariant::fromValue(container.find<Controller>().get())}};
}

// A place that can be reached already, though nobody lives there yet. `title` is the key of a text.
Navigator::Route plainRoute(const char* name, const char* title,
                            Navigator::Transition transition = Navigator::Transition::Slide);

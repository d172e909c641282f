#pragma once

class AppContext;
class QQmlEngine;

// All pages that have a name, with the controllers that belong to them.
void defineRoutes(AppContext& context, QQmlEngine& engine);

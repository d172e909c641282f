#pragma once

class AppContext;
class QQmlEngine;

// All pages that have a name, with the controllers that belong to them. Each subject has its own
// file.
void defineRoutes(AppContext& context, QQmlEngine& engine);

void defineHomeRoutes(AppContext& context);      // The tabs, the lights, adding one.
void definePickerRoutes(AppContext& context);    // The colours of a light.
void defineSceneRoutes(AppContext& context);     // The library, the editor.
void defineSyncRoutes(AppContext& context);      // Music, games, films.
void defineRoomRoutes(AppContext& context);      // Rooms, and where the lights stand in them.
void defineFirmwareRoutes(AppContext& context);  // Updates, all lights, the settings of one.
void defineProgramRoutes(AppContext& context);   // Waking up, going to sleep.
void defineSettingsRoutes(AppContext& context, QQmlEngine& engine);  // The program itself.

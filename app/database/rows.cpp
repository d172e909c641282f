/*
 * Describes the database's seven tables, one Table object each, pairing column names with members
 * of the row structs. The list of pairs sets the column order, which toValues() and fromValues()
 * go by, so values from a query have to come in the same order. From the same pairs follow CREATE
 * TABLE, ADD COLUMN, the JSON keys and the text for tests. Each description is built at the first
 * call of its tableOf() and stays until the program ends, so the references and the pointers in
 * allTables() remain valid.
 */
#include "rows.h"

namespace db {

// A column marked byDefault takes its DEFAULT from a fresh Area: icon_key becomes "icon_key" TEXT
// NOT NULL DEFAULT 'sofa', and brightness, a double of 1, gets DEFAULT 1.0. Changing an initial
// value in the struct therefore changes the SQL too. SQLite adds a NOT NULL column to a table with
// rows only if it has such a default.
template <>
const Table<Area>& tableOf() {
  static const Table<Area> table("areas", {"id"},
                                 {{"id", &Area::id},
                                  {"name", &Area::name},
                                  {"icon_key", &Area::iconKey, byDefault},
                                  {"area_type", &Area::areaType, byDefault},
                                  {"sort_order", &Area::sortOrder, byDefault},
                                  {"active_rhythm_mode", &Area::activeRhythmMode, byDefault},
                                  {"brightness", &Area::brightness, byDefault},
                                  {"selected_palette_id", &Area::selectedPaletteId, byDefault},
                                  {"created_at", &Area::createdAt},
                                  {"updated_at", &Area::updatedAt}});
  return table;
}

// Only speed and auto_play have a default in the database. The 4000 of colorTemperature and the 1
// of brightness are set by C++ alone, so an INSERT that leaves these columns out fails on NOT
// NULL. The members that are std::optional become NULL columns.
template <>
const Table<Scene>& tableOf() {
  static const Table<Scene> table("scenes", {"id"},
                                  {{"id", &Scene::id},
                                   {"name", &Scene::name},
                                   {"scene_type", &Scene::sceneType},
                                   {"brightness", &Scene::brightness},
                                   {"sort_order", &Scene::sortOrder},
                                   {"icon_key", &Scene::iconKey},
                                   {"speed", &Scene::speed, byDefault},
                                   {"auto_play", &Scene::autoPlay, byDefault},
                                   {"preset_id", &Scene::presetId},
                                   {"color_temperature", &Scene::colorTemperature},
                                   {"active_device_ids", &Scene::activeDeviceIds},
                                   {"created_at", &Scene::createdAt},
                                   {"updated_at", &Scene::updatedAt}});
  return table;
}

// The key stands on the id column itself, as AUTOINCREMENT demands, and createSql() then leaves
// out its own PRIMARY KEY part. Though the member is optional, the column is NOT NULL: an empty id
// is bound as NULL, and SQLite replaces it with the next number. The last argument makes scene_id
// and position unique together, so two colours of one scene can't share a position.
template <>
const Table<SceneColor>& tableOf() {
  static const Table<SceneColor> table("scene_colors", {"id"},
                                       {{"id", &SceneColor::id, autoIncrement},
                                        {"scene_id", &SceneColor::sceneId, references("scenes")},
                                        {"position", &SceneColor::position},
                                        {"display_order", &SceneColor::displayOrder},
                                        {"cie_x", &SceneColor::cieX},
                                        {"cie_y", &SceneColor::cieY},
                                        {"rgb_value", &SceneColor::rgbValue},
                                        {"normalized_x", &SceneColor::normalizedX},
                                        {"normalized_y", &SceneColor::normalizedY}},
                                       {{"scene_id", "position"}});
  return table;
}

// A device without an area has NULL in area_id, which satisfies the reference to areas. Booleans
// are stored as 0 or 1 and get a CHECK for it, so supports2_byte_brightness ends in DEFAULT 0
// CHECK ("supports2_byte_brightness" IN (0, 1)).
template <>
const Table<Device>& tableOf() {
  static const Table<Device> table(
      "devices", {"id"},
      {{"id", &Device::id},
       {"name", &Device::name},
       {"device_icon", &Device::deviceIcon},
       {"area_id", &Device::areaId, references("areas")},
       {"sort_order", &Device::sortOrder},
       {"protocol_version", &Device::protocolVersion},
       {"device_microphone_availability", &Device::deviceMicrophoneAvailability, byDefault},
       {"phone_microphone_rhythm_availability", &Device::phoneMicrophoneRhythmAvailability,
        byDefault},
       {"color_point_count", &Device::colorPointCount, byDefault},
       {"device_type", &Device::deviceType},
       {"supports2_byte_brightness", &Device::supports2ByteBrightness, byDefault},
       {"power_stats_availability", &Device::powerStatsAvailability, byDefault},
       {"light_strip_length_availability", &Device::lightStripLengthAvailability, byDefault},
       {"rhythm_segment_count", &Device::rhythmSegmentCount, byDefault},
       {"created_at", &Device::createdAt},
       {"updated_at", &Device::updatedAt}});
  return table;
}

// The key is the pair: a device has at most one row for a slot_index. device_id carries no
// reference to devices, so the schema itself doesn't tie a schedule to an existing device.
template <>
const Table<ProgramSchedule>& tableOf() {
  static const Table<ProgramSchedule> table("program_schedules", {"device_id", "slot_index"},
                                            {{"device_id", &ProgramSchedule::deviceId},
                                             {"slot_index", &ProgramSchedule::slotIndex},
                                             {"timestamp", &ProgramSchedule::timestamp},
                                             {"wake_or_sleep", &ProgramSchedule::wakeOrSleep},
                                             {"fade_time", &ProgramSchedule::fadeTime},
                                             {"style", &ProgramSchedule::style},
                                             {"enabled", &ProgramSchedule::enabled},
                                             {"reserved", &ProgramSchedule::reserved, byDefault},
                                             {"updated_at", &ProgramSchedule::updatedAt}});
  return table;
}

// The three default_color columns and temperature may each be NULL independently of one another;
// no constraint demands that a colour be complete.
template <>
const Table<EffectPreset>& tableOf() {
  static const Table<EffectPreset> table(
      "effect_presets", {"id"},
      {{"id", &EffectPreset::id},
       {"section_key", &EffectPreset::sectionKey},
       {"section_title_key", &EffectPreset::sectionTitleKey},
       {"section_sort_order", &EffectPreset::sectionSortOrder},
       {"title_key", &EffectPreset::titleKey},
       {"subtitle_key", &EffectPreset::subtitleKey},
       {"effect_type_value", &EffectPreset::effectTypeValue},
       {"visual_kind", &EffectPreset::visualKind},
       {"accent_color_value", &EffectPreset::accentColorValue},
       {"default_brightness", &EffectPreset::defaultBrightness},
       {"default_speed", &EffectPreset::defaultSpeed},
       {"default_color_rgb_value", &EffectPreset::defaultColorRgbValue},
       {"default_color_x", &EffectPreset::defaultColorX},
       {"default_color_y", &EffectPreset::defaultColorY},
       {"temperature", &EffectPreset::temperature},
       {"is_custom_color_entry", &EffectPreset::isCustomColorEntry, byDefault},
       {"item_sort_order", &EffectPreset::itemSortOrder},
       {"created_at", &EffectPreset::createdAt},
       {"updated_at", &EffectPreset::updatedAt}});
  return table;
}

// One row for a device in a session. The default of channel_locations_json is the text [], an
// empty JSON array, and never NULL.
template <>
const Table<DesktopRhythmLayoutPlacement>& tableOf() {
  using Placement = DesktopRhythmLayoutPlacement;
  static const Table<Placement> table(
      "desktop_rhythm_layout_placements", {"session_id", "device_id"},
      {{"session_id", &Placement::sessionId},
       {"device_id", &Placement::deviceId},
       {"position_x", &Placement::positionX},
       {"position_y", &Placement::positionY},
       {"position_z", &Placement::positionZ},
       {"mounting_pose", &Placement::mountingPose},
       {"planar_heading", &Placement::planarHeading},
       {"is_cable_near", &Placement::isCableNear},
       {"channel_locations_json", &Placement::channelLocationsJson, byDefault},
       {"updated_at", &Placement::updatedAt}});
  return table;
}

// scene_colors must follow scenes, and devices must follow areas, because of their references. A
// new table has to be entered here as well as given a tableOf().
QList<const TableDefinition*> allTables() {
  return {&tableOf<Area>(),
          &tableOf<Scene>(),
          &tableOf<SceneColor>(),
          &tableOf<Device>(),
          &tableOf<ProgramSchedule>(),
          &tableOf<EffectPreset>(),
          &tableOf<DesktopRhythmLayoutPlacement>()};
}

}  // namespace db

/*
 * Converts scene groups between JSON and the program's types, with one writer and two readers. Our
 * own files are written by groupsToJson and read back by groupsFromJson under the same keys and in
 * the same order; parseRemoteSceneGroups reads the server's different layout, drops scenes without
 * colours and sorts the rest. Both readers first count scenes and colours, then go through Fields,
 * which throws std::invalid_argument on a wrong type. Nothing here keeps state, so a throw leaves
 * no half-read library behind.
 */
#include "scene_library_json.h"

#include <QJsonArray>
#include <stdexcept>

namespace {

// The values of an object. One that is null counts as absent.
class Fields {
 public:
  explicit Fields(const QJsonValue& value)
      : object_(require(value, QJsonValue::Object, "item").toObject()) {}

  // `absent` stands in for a missing or null value only: an empty text that is present stays
  // empty, and a number throws.
  QString text(const char* key, const QString& absent = {}) const {
    return read(key, QJsonValue::String).toString(absent);
  }
  bool truth(const char* key) const { return read(key, QJsonValue::Bool).toBool(); }
  // The optional keeps a stated 0 apart from no value, so that callers can choose their own
  // default.
  std::optional<double> number(const char* key) const {
    const QJsonValue value = read(key, QJsonValue::Double);
    return value.isDouble() ? std::optional(value.toDouble()) : std::nullopt;
  }
  // Whole ones; what lies behind the point is left out.
  std::optional<int> count(const char* key) const {
    // Clamped before the cast, since converting a double that doesn't fit into an int is
    // undefined: 1e12 becomes 1000000000, while 2.9 becomes 2 and -2.9 becomes -2.
    const auto number = this->number(key);
    return number ? std::optional(int(std::clamp(*number, -1e9, 1e9))) : std::nullopt;
  }
  // Unlike the readers above, this doesn't throw on another type but counts it as no list.
  std::optional<QJsonArray> list(const char* key) const {
    const QJsonValue value = object_[QLatin1String(key)];
    return value.isArray() ? std::optional(value.toArray()) : std::nullopt;
  }
  // Unchecked, for callers that test the type themselves and can go on without the value.
  QJsonValue value(const char* key) const { return object_[QLatin1String(key)]; }

 private:
  static QJsonValue require(const QJsonValue& value, QJsonValue::Type type, const char* name) {
    if (value.type() == type) return value;
    throw std::invalid_argument(std::string("Wrong type: ") + name);
  }
  QJsonValue read(const char* key, QJsonValue::Type type) const {
    const QJsonValue value = object_[QLatin1String(key)];
    // Null and absent both come back as a null value, for which toString() gives its default and
    // toBool() false.
    return value.isNull() || value.isUndefined() ? QJsonValue() : require(value, type, key);
  }

  QJsonObject object_;
};

template <typename T>
QJsonValue orNull(const std::optional<T>& value) {
  return value ? QJsonValue(*value) : QJsonValue();
}
// An empty text is written as null, and text() turns null into an empty text again, so the way
// there and back changes nothing.
QJsonValue orNull(const QString& text) { return text.isEmpty() ? QJsonValue() : QJsonValue(text); }

// ---- Our own files

QJsonValue toJson(const PickedColor& color) {
  // The colour value goes out as qint64 because QRgb is unsigned with 32 bits: opaque red,
  // 0xFFFF0000, is 4294901760 and wouldn't fit into an int.
  return QJsonObject{{QStringLiteral("x"), color.point.cieX},
                     {QStringLiteral("y"), color.point.cieY},
                     {QStringLiteral("rgb_value"), qint64(color.point.rgbValue)},
                     {QStringLiteral("normalized_x"), color.point.normalizedX},
                     {QStringLiteral("normalized_y"), color.point.normalizedY}};
}

PickedColor colorFromJson(const QJsonValue& json, const ColorPointFromXy& colorPointFromXy) {
  const Fields fields(json);
  const auto x = fields.number("x"), y = fields.number("y");
  if (!x || !y) throw std::invalid_argument("A colour without its place");
  const auto left = fields.value("normalized_x"), top = fields.value("normalized_y");
  const QJsonValue rgb = fields.value("rgb_value");
  // The three derived values are used only together. If one is missing or no number, all are
  // worked out anew from x and y, so stored and computed values don't mix.
  if (!left.isDouble() || !top.isDouble() || !rgb.isDouble()) return colorPointFromXy({*x, *y});
  return {{*x, *y, QRgb(rgb.toInteger()), left.toDouble(), top.toDouble()}, {}};
}

QJsonValue toJson(const LibraryScene& scene) {
  QJsonArray colors;
  for (const PickedColor& color : scene.colors) colors << toJson(color);
  QJsonValue playOrder;
  // No order is written as null and an empty one as [], so that sceneFromJson can tell the two
  // apart.
  if (scene.playOrder) {
    QJsonArray order;
    for (const int position : *scene.playOrder) order << position;
    playOrder = order;
  }
  // The keys must stay those that sceneFromJson asks for: a renamed one would read as absent and
  // take its default without a word. The temperature is what colorTemperature() answers now, and
  // it comes back as statedTemperature.
  return QJsonObject{{QStringLiteral("local_image_name"), orNull(scene.localImageName)},
                     {QStringLiteral("remote_image_thumb_url"), orNull(scene.remoteImageThumbUrl)},
                     {QStringLiteral("remote_image_large_url"), orNull(scene.remoteImageLargeUrl)},
                     {QStringLiteral("name"), scene.name},
                     {QStringLiteral("colors"), colors},
                     {QStringLiteral("brightness"), scene.brightness},
                     {QStringLiteral("color_temperature"), scene.colorTemperature()},
                     {QStringLiteral("preset_id"), orNull(scene.presetId)},
                     {QStringLiteral("category"), scene.category},
                     {QStringLiteral("scene_id"), orNull(scene.sceneId)},
                     {QStringLiteral("sort_order"), scene.sortOrder},
                     {QStringLiteral("author"), orNull(scene.author)},
                     {QStringLiteral("source_url"), orNull(scene.sourceUrl)},
                     {QStringLiteral("license"), orNull(scene.license)},
                     {QStringLiteral("speed"), orNull(scene.speed)},
                     {QStringLiteral("play_order"), playOrder},
                     {QStringLiteral("auto_play"), scene.autoPlay}};
}

LibraryScene sceneFromJson(const QJsonValue& json, const ColorPointFromXy& colorPointFromXy) {
  const Fields fields(json);
  LibraryScene scene{.localImageName = fields.text("local_image_name"),
                     .remoteImageThumbUrl = fields.text("remote_image_thumb_url"),
                     .remoteImageLargeUrl = fields.text("remote_image_large_url"),
                     .name = fields.text("name"),
                     .colors = {},
                     .brightness = fields.number("brightness").value_or(1),
                     .presetId = fields.count("preset_id"),
                     .category = fields.text("category", QStringLiteral("unknown")),
                     .sceneId = fields.text("scene_id"),
                     .sortOrder = fields.count("sort_order").value_or(0),
                     .author = fields.text("author"),
                     .sourceUrl = fields.text("source_url"),
                     .license = fields.text("license"),
                     .speed = fields.count("speed"),
                     .autoPlay = fields.truth("auto_play")};
  // Set only if the file has one; otherwise the scene keeps the default of its type.
  if (const auto kelvin = fields.count("color_temperature")) scene.statedTemperature = *kelvin;
  for (const QJsonValue& color : fields.list("colors").value_or(QJsonArray())) {
    scene.colors << colorFromJson(color, colorPointFromXy);
  }
  if (const auto order = fields.list("play_order")) {
    scene.playOrder.emplace();
    // An entry that is no whole number becomes 0 instead of being dropped, so those after it keep
    // their places.
    for (const QJsonValue& position : *order) scene.playOrder->append(position.toInt());
  }
  return scene;
}

// ---- The server's answer

int remoteSceneKelvin(const Fields& scene) {
  // The first key with a number wins: a scene with both color_temperature_mired and ct goes by the
  // former. All of them are read as mired, even plain color_temperature, which in our own files
  // goes unconverted into statedTemperature; 250 mired are 4000 K. A text under a key that is
  // reached throws.
  for (const char* key :
       {"color_temperature_mired", "color_temperature", "temperature_mired", "temperature", "ct"}) {
    if (const auto mired = scene.number(key)) return miredToKelvin(*mired);
  }
  return SceneKelvin();
}

QList<PickedColor> remoteColors(const QJsonArray& colors,
                                const ColorPointFromXy& colorPointFromXy) {
  QList<PickedColor> found;
  for (const QJsonValue& color : colors) {
    // Indexing something that is no array, or is too short, gives undefined, so a broken pair is
    // skipped and the scene keeps its other colours.
    if (!color[0].isDouble() || !color[1].isDouble()) continue;
    found << colorPointFromXy({color[0].toDouble(), color[1].toDouble()});
  }
  return found;
}

LibraryScene parseRemoteScene(const QJsonObject& json, const QString& category,
                              const ColorPointFromXy& colorPointFromXy) {
  const Fields fields(json);
  LibraryScene scene{
      .colors = remoteColors(fields.list("colors").value_or(QJsonArray()), colorPointFromXy)};
  // Leaves before the typed fields are read. The caller drops a scene without colours anyway, and
  // this way a wrong type elsewhere in it can't cost the whole library.
  if (scene.colors.isEmpty()) return scene;
  scene.remoteImageThumbUrl = fields.text("image_thumb");
  scene.remoteImageLargeUrl = fields.text("image_large");
  scene.name = fields.text("scene_name");
  // No brightness means full; one out of range is pulled in, so 1.5 becomes 1.
  scene.brightness = std::clamp(fields.number("brightness").value_or(1), 0.0, 1.0);
  scene.statedTemperature = remoteSceneKelvin(fields);
  scene.presetId = fields.count("preset_id");
  // The category is the group's id, handed in by the caller; the scene's own JSON isn't asked for
  // one.
  scene.category = category;
  scene.sceneId = fields.text("scene_id");
  scene.sortOrder = fields.count("sort_order").value_or(0);
  scene.speed = fields.count("speed");
  scene.autoPlay = fields.truth("auto_play");
  if (!fields.value("copyright").isObject()) return scene;
  const Fields copyright(fields.value("copyright"));
  scene.author = copyright.text("author");
  scene.sourceUrl = copyright.text("source_url");
  scene.license = copyright.text("license");
  return scene;
}

// More is no library but a broken server, and would take all memory.
void requireSensibleSize(const QJsonArray& groups) {
  constexpr qsizetype mostScenes = 5000, mostColors = 50'000;
  // Counted over all groups together, before any scene is built. toArray() is empty for every
  // other type, so odd entries add nothing here and are left to the readers. Exactly 5000 scenes
  // still pass.
  qsizetype scenes = 0, colors = 0;
  for (const QJsonValue& group : groups) {
    for (const QJsonValue& scene : group[QLatin1String("scenes")].toArray()) {
      ++scenes;
      colors += scene[QLatin1String("colors")].toArray().size();
    }
  }
  if (scenes > mostScenes || colors > mostColors) throw std::invalid_argument("Too many scenes");
}

template <typename T>
void sortByOrder(QList<T>& items) {
  // Stable, so that items with equal order stay as the server sent them; those without one have 0.
  // Orders 2, 0, 0 give the two zeros in their old sequence, then the 2.
  std::stable_sort(items.begin(), items.end(),
                   [](const T& one, const T& other) { return one.sortOrder < other.sortOrder; });
}

}  // namespace

QJsonArray groupsToJson(const QList<SceneGroup>& groups) {
  QJsonArray json;
  for (const SceneGroup& group : groups) {
    QJsonArray scenes;
    for (const LibraryScene& scene : group.scenes) scenes << toJson(scene);
    json << QJsonObject{{QStringLiteral("group_id"), group.groupId},
                        {QStringLiteral("group_name"), group.groupName},
                        {QStringLiteral("sort_order"), group.sortOrder},
                        {QStringLiteral("scenes"), scenes}};
  }
  return json;
}

QList<SceneGroup> groupsFromJson(const QJsonValue& json, const ColorPointFromXy& colorPointFromXy) {
  QList<SceneGroup> groups;
  // What is no array, undefined included, counts as an empty one and gives no groups, which
  // readCacheFile takes for no cache.
  requireSensibleSize(json.toArray());
  for (const QJsonValue& item : json.toArray()) {
    const Fields fields(item);
    SceneGroup group{.groupId = fields.text("group_id"),
                     .groupName = fields.text("group_name"),
                     .sortOrder = fields.count("sort_order").value_or(0),
                     .scenes = {}};
    for (const QJsonValue& scene : fields.list("scenes").value_or(QJsonArray())) {
      group.scenes << sceneFromJson(scene, colorPointFromXy);
    }
    groups << group;
  }
  return groups;
}

QList<SceneGroup> parseRemoteSceneGroups(const QJsonObject& payload,
                                         const ColorPointFromXy& colorPointFromXy) {
  QList<SceneGroup> groups;
  const QJsonArray items = payload[QLatin1String("groups")].toArray();
  requireSensibleSize(items);
  for (const QJsonValue& item : items) {
    // Comes before Fields, whose constructor throws on what is no object: such items have no
    // scenes either and are passed over here. It also guarantees the list that is dereferenced
    // below.
    if (!item[QLatin1String("scenes")].isArray()) continue;
    const Fields fields(item);
    SceneGroup group{.groupId = fields.text("group_id"),
                     .groupName = fields.text("group_name"),
                     .sortOrder = fields.count("sort_order").value_or(0),
                     .scenes = {}};
    // Scenes of a group without an id get "unknown" as their category, while groupId itself stays
    // empty.
    const QString category = fields.text("group_id", QStringLiteral("unknown"));
    for (const QJsonValue& value : *fields.list("scenes")) {
      if (!value.isObject()) continue;
      const LibraryScene scene = parseRemoteScene(value.toObject(), category, colorPointFromXy);
      if (!scene.colors.isEmpty()) group.scenes << scene;
    }
    if (group.scenes.isEmpty()) continue;
    sortByOrder(group.scenes);
    groups << group;
  }
  sortByOrder(groups);
  return groups;
}

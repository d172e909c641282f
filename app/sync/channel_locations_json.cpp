/*
 * Turns channel locations into JSON text and back. Writing fills text templates, with one json()
 * overload for each type and a template that joins the texts of a list. Reading parses with Qt and
 * walks the values: the functions that return an optional treat unusable input as absent, while
 * the require functions throw FormatError. That error passes up through the list being read to
 * readPart(), so one bad item costs its whole part but not the other parts.
 */
#include "channel_locations_json.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLocale>

#include "log.h"

namespace {

constexpr int kVersion = 2;

// ---- Writing. QJsonObject sorts its keys; ours have an order that people can read.

QString json(const QString& text) {
  // QJsonDocument writes an array or an object but no bare string, so the text goes in as a list
  // of one. For a"b the bytes are ["a\"b"], and cutting one byte from each end leaves the quoted
  // and escaped string.
  const QByteArray list = QJsonDocument(QJsonArray{text}).toJson(QJsonDocument::Compact);
  return QString::fromUtf8(list.mid(1, list.size() - 2));
}

// The shortest digits that read back as the same double: 0.1 is written as 0.1, not with seventeen
// digits.
QString json(double number) { return QString::number(number, 'g', QLocale::FloatingPointShortest); }

QString json(const Vector3D& place) {
  return QStringLiteral(R"({"x":%1,"y":%2,"z":%3})")
      .arg(json(place.x), json(place.y), json(place.z));
}

QString json(const PhysicalSegment& run) {
  return QStringLiteral(R"({"start":%1,"length":%2})").arg(run.start).arg(run.length);
}

QString json(const LogicalChannelMember& member) {
  // Both values go into one arg() call, which fills the markers in a single pass. With two chained
  // calls, a service id that contains %2 would have the index written into it.
  return QStringLiteral(R"({"serviceId":%1,"index":%2})")
      .arg(json(member.serviceId), QString::number(member.index));
}

// The list template below finds overloads for its items among those declared before it. These two
// are defined after it, so lists of them would not compile without the declarations.
QString json(const ChannelLocation& channel);
QString json(const LogicalChannel& channel);

template <typename Item>
QString json(const QList<Item>& items) {
  QStringList texts;
  for (const Item& item : items) texts << json(item);
  return u'[' + texts.join(u',') + u']';
}

QString json(const ServiceGeometry& geometry) {
  // A missing service id is written as null. geometryFrom() takes only a string, so null comes
  // back as no id.
  return QStringLiteral(R"({"serviceId":%1,"start":%2,"end":%3,"physicalSegments":%4})")
      .arg(geometry.serviceId ? json(*geometry.serviceId) : QStringLiteral("null"),
           json(geometry.start), json(geometry.end), json(geometry.physicalSegments));
}

QString json(const ChannelLocation& channel) {
  // The optional entry brings its own comma. With id 3 the text runs
  // "channelIndex":0,"logicalChannelId":3,"mixerPosition", and without an id %3 becomes empty and
  // no stray comma is left.
  const QString logical =
      channel.logicalChannelId
          ? QStringLiteral(R"("logicalChannelId":%1,)").arg(*channel.logicalChannelId)
          : QString();
  return QStringLiteral(R"({"channelId":%1,"channelIndex":%2,%3"mixerPosition":%4})")
      .arg(json(channel.channelId), QString::number(channel.channelIndex), logical,
           json(channel.mixerPosition));
}

QString json(const LogicalChannel& channel) {
  return QStringLiteral(R"({"channelId":%1,"mixerPosition":%2,"members":%3})")
      .arg(QString::number(channel.channelId), json(channel.mixerPosition), json(channel.members));
}

// ---- Reading

struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Indexing something that is no object gives an undefined value, so a missing place, a place of
// the wrong type and a place without z all end as none. The caller decides whether that is an
// error.
std::optional<Vector3D> vectorFrom(const QJsonValue& value) {
  const QJsonValue x = value[QStringLiteral("x")];
  const QJsonValue y = value[QStringLiteral("y")];
  const QJsonValue z = value[QStringLiteral("z")];
  if (!x.isDouble() || !y.isDouble() || !z.isDouble()) return std::nullopt;
  return Vector3D{x.toDouble(), y.toDouble(), z.toDouble()};
}

// A number without its fraction.
int requireInt(const QJsonValue& value, const char* error) {
  // Anything but a number becomes NaN. NaN fails every comparison, so the negated test below
  // throws for it as well as for numbers that don't fit; written as a plain "greater than", it
  // would let NaN through to the cast.
  const double number = value.toDouble(std::numeric_limits<double>::quiet_NaN());
  if (!(std::abs(number) <= std::numeric_limits<int>::max())) throw FormatError(error);
  // The cast is defined because of the range test above. It cuts towards zero: 2.9 gives 2 and
  // -2.9 gives -2.
  return int(number);
}

QString requireText(const QJsonValue& value, const char* error) {
  if (!value.isString()) throw FormatError(error);
  return value.toString();
}

Vector3D requireVector(const QJsonValue& value, const char* error) {
  const auto vector = vectorFrom(value);
  if (!vector) throw FormatError(error);
  return *vector;
}

// What is no list has no items.
template <typename Read>
auto listFrom(const QJsonValue& value, Read read) {
  // The item type is whatever the reader returns. When the reader throws, the items read so far
  // are lost with the list.
  QList<decltype(read(value))> items;
  for (const QJsonValue& item : value.toArray()) items << read(item);
  return items;
}

std::optional<ServiceGeometry> geometryFrom(const QJsonValue& value) {
  const auto start = vectorFrom(value[QStringLiteral("start")]);
  const auto end = vectorFrom(value[QStringLiteral("end")]);
  // Without both ends there is no geometry, and nothing is logged. A bad segment further down
  // throws instead and is logged by readPart().
  if (!start || !end) return std::nullopt;
  ServiceGeometry geometry{
      .serviceId = std::nullopt, .start = *start, .end = *end, .physicalSegments = {}};
  const QJsonValue serviceId = value[QStringLiteral("serviceId")];
  if (serviceId.isString()) geometry.serviceId = serviceId.toString();
  geometry.physicalSegments =
      listFrom(value[QStringLiteral("physicalSegments")], [](const QJsonValue& run) {
        constexpr auto error = "Invalid physical segment";
        return PhysicalSegment{requireInt(run[QStringLiteral("start")], error),
                               requireInt(run[QStringLiteral("length")], error)};
      });
  return geometry;
}

ChannelLocation channelFrom(const QJsonValue& value) {
  constexpr auto error = "Invalid channel location";
  ChannelLocation channel{
      .channelId = requireText(value[QStringLiteral("channelId")], error),
      .channelIndex = requireInt(value[QStringLiteral("channelIndex")], error),
      .mixerPosition = requireVector(value[QStringLiteral("mixerPosition")], error),
      .logicalChannelId = std::nullopt};
  const QJsonValue logical = value[QStringLiteral("logicalChannelId")];
  // Absent, null or text means no logical channel. A number that doesn't fit an int is an error
  // and costs the whole channel list.
  if (logical.isDouble()) channel.logicalChannelId = requireInt(logical, error);
  return channel;
}

LogicalChannel logicalChannelFrom(const QJsonValue& value) {
  constexpr auto error = "Invalid logical channel";
  return {.channelId = requireInt(value[QStringLiteral("channelId")], error),
          .mixerPosition = requireVector(value[QStringLiteral("mixerPosition")], error),
          .members = listFrom(value[QStringLiteral("members")], [](const QJsonValue& member) {
            constexpr auto error = "Invalid logical channel member";
            return LogicalChannelMember{requireText(member[QStringLiteral("serviceId")], error),
                                        requireInt(member[QStringLiteral("index")], error)};
          })};
}

template <typename Part>
void readPart(Part& part, const std::function<Part()>& read) {
  try {
    // The assignment happens only after read() has returned, so a reader that throws leaves the
    // part as it was, which is empty here. Other exceptions pass through.
    part = read();
  } catch (const FormatError& error) {
    appLog(QStringLiteral("[SpatialLayout] %1").arg(error.what()));
  }
}

}  // namespace

// The keys and the version written here must match what decodeChannelLocationsJson() asks for; a
// text of another version is read as empty.
QString encodeChannelLocationsJson(const ChannelLocations& locations) {
  return QStringLiteral(R"({"version":%1,"serviceGeometry":%2,"channels":%3,"logicalChannels":%4})")
      .arg(QString::number(kVersion),
           locations.serviceGeometry ? json(*locations.serviceGeometry) : QStringLiteral("null"),
           json(locations.channels), json(locations.logicalChannels));
}

ChannelLocations decodeChannelLocationsJson(const QString& text) {
  // Text that is no JSON, or whose top level is no object, gives an empty object. Its version then
  // reads as 0, and the check below returns empty locations.
  const QJsonObject json = QJsonDocument::fromJson(text.toUtf8()).object();
  ChannelLocations locations;
  if (json[QStringLiteral("version")].toInt() != kVersion) return locations;
  readPart<std::optional<ServiceGeometry>>(locations.serviceGeometry, [&] {
    return geometryFrom(json[QStringLiteral("serviceGeometry")]);
  });
  readPart<QList<ChannelLocation>>(
      locations.channels, [&] { return listFrom(json[QStringLiteral("channels")], channelFrom); });
  readPart<QList<LogicalChannel>>(locations.logicalChannels, [&] {
    return listFrom(json[QStringLiteral("logicalChannels")], logicalChannelFrom);
  });
  return locations;
}

#include "screen_reader.h"

#include <QDBusArgument>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QTest>

namespace {

constexpr char kAccessible[] = "org.a11y.atspi.Accessible";
constexpr char kComponent[] = "org.a11y.atspi.Component";
constexpr char kProperties[] = "org.freedesktop.DBus.Properties";
const QString kRoot = "/org/a11y/atspi/accessible/root";
// Of the bits that tell a thing's state.
constexpr uint kShowing = 1u << 25;

}  // namespace

ScreenReader::ScreenReader() {
  daemon_.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
  daemon_.waitForReadyRead();
  address_ = QString::fromUtf8(daemon_.readLine()).trimmed();
}

ScreenReader::~ScreenReader() {
  QDBusConnection::disconnectFromBus("screen reader");
  daemon_.terminate();
  daemon_.waitForFinished();
}

QVariantList ScreenReader::ask(const Thing& thing, const char* interface, const char* method,
                               const QVariantList& arguments) {
  QDBusMessage call = QDBusMessage::createMethodCall(thing.program, thing.path, interface, method);
  call.setArguments(arguments);
  return bus_->call(call, QDBus::Block, 2000).arguments();
}

// Screen readers and programs meet on a bus of their own, which the first of them starts.
QList<ScreenReader::Thing> ScreenReader::programs() {
  if (!bus_) {
    const QString name = "session of the screen reader";
    const QDBusMessage answer =
        QDBusConnection::connectToBus(address_, name)
            .call(QDBusMessage::createMethodCall("org.a11y.Bus", "/org/a11y/bus", "org.a11y.Bus",
                                                 "GetAddress"));
    QDBusConnection::disconnectFromBus(name);
    bus_ = QDBusConnection::connectToBus(answer.arguments().value(0).toString(), "screen reader");
  }
  QList<Thing> programs;
  const Thing bus = {"org.freedesktop.DBus", "/"};
  for (const QString& name :
       ask(bus, "org.freedesktop.DBus", "ListNames").value(0).toStringList()) {
    if (name.startsWith(':') && name != bus_->baseService()) programs << Thing{name, kRoot};
  }
  return programs;
}

bool ScreenReader::search(const std::function<bool(const QString&, const Thing&)>& visit) {
  for (const Thing& program : programs()) {
    if (search(program, visit)) return true;
  }
  return false;
}

bool ScreenReader::search(const Thing& from,
                          const std::function<bool(const QString&, const Thing&)>& visit) {
  const QVariantList children = ask(from, kAccessible, "GetChildren");
  if (children.isEmpty()) return false;
  QList<Thing> things;
  const auto list = children[0].value<QDBusArgument>();
  list.beginArray();
  while (!list.atEnd()) {
    QString program;
    QDBusObjectPath path;
    list.beginStructure();
    list >> program >> path;
    list.endStructure();
    things << Thing{program, path.path()};
  }
  list.endArray();

  for (const Thing& thing : things) {
    QList<uint> state;
    const QVariantList answer = ask(thing, kAccessible, "GetState");
    if (answer.isEmpty()) continue;
    answer[0].value<QDBusArgument>() >> state;
    if (!(state.value(0) & kShowing)) continue;
    const QVariantList name = ask(thing, kProperties, "Get", {kAccessible, "Name"});
    if (!name.isEmpty() && visit(name[0].value<QDBusVariant>().variant().toString(), thing)) {
      return true;
    }
    if (search(thing, visit)) return true;
  }
  return false;
}

std::optional<QRect> ScreenReader::find(const QString& name) {
  std::optional<QRect> found;
  search([&](const QString& each, const Thing& thing) {
    if (each != name) return false;
    const QVariantList answer = ask(thing, kComponent, "GetExtents", {0u});
    if (answer.isEmpty()) return false;
    int x = 0, y = 0, width = 0, height = 0;
    const auto extents = answer[0].value<QDBusArgument>();
    extents.beginStructure();
    extents >> x >> y >> width >> height;
    extents.endStructure();
    found = QRect(x, y, width, height);
    return true;
  });
  return found;
}

QStringList ScreenReader::names() {
  QStringList names;
  search([&](const QString& name, const Thing&) {
    if (!name.isEmpty()) names << name;
    return false;
  });
  return names;
}

bool ScreenReader::sees(const QString& name) {
  return QTest::qWaitFor([&] { return find(name).has_value(); }, 10'000);
}

bool ScreenReader::click(const QString& name, double x) {
  if (!sees(name)) return false;
  QTest::qWait(500);  // What has just appeared may still be moving.
  const std::optional<QRect> place = find(name);
  if (!place) return false;
  const int left = place->left() + int(x * place->width());
  return QProcess::execute("xdotool", {"mousemove", QString::number(left),
                                       QString::number(place->center().y()), "click", "1"}) == 0;
}

/*
 * Reads what programs show over the accessibility bus, and moves the mouse with xdotool. The
 * constructor starts a session bus, asks it for the accessibility bus and keeps that connection,
 * through which ask() sends its calls. search() walks the tree of things, find() turns a match
 * into a rectangle on the screen, and click() and carry() wait for such a rectangle before they
 * use the mouse. Nothing of the tree is kept, so each look starts again at the root.
 */
#include "screen_reader.h"

#include <QDBusArgument>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QTest>

namespace {

constexpr char kAccessible[] = "org.a11y.atspi.Accessible";
constexpr char kComponent[] = "org.a11y.atspi.Component";
constexpr char kProperties[] = "org.freedesktop.DBus.Properties";
// Of the bits that tell a thing's state.
constexpr uint kShowing = 1u << 25;

// The callers append further steps, since one run of xdotool takes many commands in a row.
QStringList moveTo(QPoint place) {
  return {"mousemove", QString::number(place.x()), QString::number(place.y())};
}

bool useMouse(const QStringList& steps) { return QProcess::execute("xdotool", steps) == 0; }

}  // namespace

const ScreenReader::Thing ScreenReader::kAllPrograms = {"org.a11y.atspi.Registry",
                                                        "/org/a11y/atspi/accessible/root"};

ScreenReader::ScreenReader() {
  // --nofork keeps the daemon a child of daemon_, so that the destructor can end it, and
  // --print-address writes the line that is read below.
  daemon_.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
  daemon_.waitForReadyRead();
  address_ = QString::fromUtf8(daemon_.readLine()).trimmed();
  // Screen readers and programs meet on a bus of their own, which the first of them starts.
  const QString session = "session of the screen reader";
  const QDBusMessage call =
      QDBusMessage::createMethodCall("org.a11y.Bus", "/org/a11y/bus", "org.a11y.Bus", "GetAddress");
  const QDBusMessage answer = QDBusConnection::connectToBus(address_, session).call(call);
  QDBusConnection::disconnectFromBus(session);
  bus_ = QDBusConnection::connectToBus(answer.arguments().value(0).toString(), "screen reader");
}

ScreenReader::~ScreenReader() {
  // QtDBus keeps a named connection for the whole process until it is given up by its name.
  QDBusConnection::disconnectFromBus("screen reader");
  daemon_.terminate();
  daemon_.waitForFinished();
}

QVariantList ScreenReader::ask(const Thing& thing, const char* interface, const char* method,
                               const QVariantList& arguments) {
  QDBusMessage call = QDBusMessage::createMethodCall(thing.program, thing.path, interface, method);
  call.setArguments(arguments);
  // An error and a timeout of 2 seconds both end as an empty list, so callers check for that or
  // use value(0).
  const QDBusMessage answer = bus_.call(call, QDBus::Block, 2000);
  // A thing may go while it is asked.
  return answer.type() == QDBusMessage::ReplyMessage ? answer.arguments() : QVariantList();
}

bool ScreenReader::search(const Thing& from, const std::function<bool(const Thing&)>& visit) {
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
    // The state comes as 32-bit words, and bit 25 is in the first. Without any word value(0) is 0,
    // and the thing counts as hidden.
    QList<uint> state;
    const QVariantList answer = ask(thing, kAccessible, "GetState");
    if (answer.isEmpty()) continue;
    answer[0].value<QDBusArgument>() >> state;
    // What is inside a hidden thing is skipped with it.
    if (!(state.value(0) & kShowing)) continue;
    if (visit(thing) || search(thing, visit)) return true;
  }
  return false;
}

QString ScreenReader::nameOf(const Thing& thing) {
  const QVariantList answer = ask(thing, kProperties, "Get", {kAccessible, "Name"});
  return answer.value(0).value<QDBusVariant>().variant().toString();
}

QString ScreenReader::roleOf(const Thing& thing) {
  return ask(thing, kAccessible, "GetRoleName").value(0).toString();
}

std::optional<QRect> ScreenReader::find(const QString& name, const QString& role) {
  std::optional<QRect> found;
  search(kAllPrograms, [&](const Thing& thing) {
    // Each question is a call over the bus, so the role is asked only where the name fits.
    if (nameOf(thing) != name || (!role.isEmpty() && roleOf(thing) != role)) return false;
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

bool ScreenReader::sees(const QString& name, const QString& role) {
  return QTest::qWaitFor([&] { return find(name, role).has_value(); }, 60'000);
}

std::optional<QPoint> ScreenReader::placeOf(const QString& name, const QString& role) {
  if (!sees(name, role)) return std::nullopt;
  QTest::qWait(500);  // What has just appeared may still be moving.
  const std::optional<QRect> place = find(name, role);
  return place ? std::optional(place->center()) : std::nullopt;
}

// True means that the mouse was used, not that the program has answered to it.
bool ScreenReader::click(const QString& name, const QString& role) {
  const std::optional<QPoint> place = placeOf(name, role);
  return place && useMouse(moveTo(*place) << "click"
                                          << "1");
}

bool ScreenReader::carry(const QString& name, const QString& target) {
  // Both places are taken before the button goes down, because placeOf() may wait for as long as a
  // minute.
  const std::optional<QPoint> from = placeOf(name);
  const std::optional<QPoint> to = placeOf(target);
  if (!from || !to) return false;
  QStringList way = moveTo(*from) << "mousedown"
                                  << "1"
                                  << "sleep"
                                  << "1.5";
  for (int step = 1; step <= 10; ++step) {
    // Goes there in ten equal parts: from x = 100 to x = 300, step 1 is at 120 and step 10 exactly
    // at 300.
    way << moveTo(*from + (*to - *from) * step / 10) << "sleep"
        << "0.05";
  }
  return useMouse(way << "mouseup"
                      << "1");
}

QStringList ScreenReader::everything() {
  QStringList things;
  search(kAllPrograms, [&](const Thing& thing) {
    const QString name = nameOf(thing);
    if (!name.isEmpty()) things << name + ", " + roleOf(thing);
    // False each time, so the walk goes on through everything that shows.
    return false;
  });
  return things;
}

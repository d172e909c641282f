/*
 * Copies three preferences of the system into `prefs`: less motion, strong contrast and the size
 * of letters. On Windows they are read before followSystemWishes returns, and all three again at
 * any message about changed settings. Elsewhere a watcher subscribes to the desktop portal's
 * signal, then asks for the present values, so the first ones arrive later through the event loop.
 * Both kinds of watcher are children of `prefs` and end with it.
 */
#include "system_wishes.h"

#ifdef Q_OS_WIN

#include <windows.h>

#include <QAbstractNativeEventFilter>
#include <QCoreApplication>

namespace {

// Each variable starts with the value that means no special wish, and keeps it when the system has
// no answer.
void readWishes(UiPrefs& prefs) {
  BOOL animates = TRUE;
  SystemParametersInfoW(SPI_GETCLIENTAREAANIMATION, 0, &animates, 0);
  prefs.setReducedMotion(!animates);

  // Windows tells from cbSize which form of the structure it gets, so it must be set before the
  // call.
  HIGHCONTRASTW contrast{.cbSize = sizeof(HIGHCONTRASTW)};
  SystemParametersInfoW(SPI_GETHIGHCONTRAST, contrast.cbSize, &contrast, 0);
  prefs.setHighContrast(contrast.dwFlags & HCF_HIGHCONTRASTON);

  DWORD percent = 100;
  DWORD size = sizeof(percent);
  RegGetValueW(HKEY_CURRENT_USER, L"Software\\Microsoft\\Accessibility", L"TextScaleFactor",
               RRF_RT_REG_DWORD, nullptr, &percent, &size);
  // The setter limits the factor: 150 percent becomes 1.5 here and is kept as 1.35.
  prefs.setTextScale(percent / 100.0);
}

// Windows tells every window that something has changed, not what.
class WishesWatch : public QObject, public QAbstractNativeEventFilter {
 public:
  explicit WishesWatch(UiPrefs& prefs) : QObject(&prefs), prefs_(prefs) {
    // Needs an existing application object. The filter's own destructor takes it out again.
    QCoreApplication::instance()->installNativeEventFilter(this);
  }
  bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
    if (static_cast<MSG*>(message)->message == WM_SETTINGCHANGE) readWishes(prefs_);
    // False lets the message go on to the windows that it was meant for.
    return false;
  }

 private:
  UiPrefs& prefs_;
};

}  // namespace

void followSystemWishes(UiPrefs& prefs) {
  readWishes(prefs);
  new WishesWatch(prefs);
}

#else

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusVariant>

namespace {

using Groups = QMap<QString, QVariantMap>;

const QString kService = QStringLiteral("org.freedesktop.portal.Desktop");
const QString kPath = QStringLiteral("/org/freedesktop/portal/desktop");
const QString kSettings = QStringLiteral("org.freedesktop.portal.Settings");

// Every desktop answers through its portal, some in words of their own.
class WishesWatch : public QObject {
  Q_OBJECT

 public:
  explicit WishesWatch(UiPrefs& prefs) : QObject(&prefs), prefs_(prefs) {
    QDBusConnection bus = QDBusConnection::sessionBus();
    // Subscribed before the question is sent, so a change that comes between question and answer
    // is not missed.
    bus.connect(kService, kPath, kSettings, QStringLiteral("SettingChanged"), this,
                SLOT(hear(QDBusMessage)));
    QDBusMessage question =
        QDBusMessage::createMethodCall(kService, kPath, kSettings, QStringLiteral("ReadAll"));
    question << QStringList{QStringLiteral("org.freedesktop.appearance"),
                            QStringLiteral("org.gnome.desktop.interface"),
                            QStringLiteral("org.gnome.desktop.a11y.interface")};
    auto* const answer = new QDBusPendingCallWatcher(bus.asyncCall(question), this);
    connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
      // Deleted later, because the watcher is still sending its signal here.
      answer->deleteLater();
      const QVariantList arguments = answer->reply().arguments();
      if (answer->isError() || arguments.isEmpty()) return;  // This desktop has no such settings.
      const Groups groups = qdbus_cast<Groups>(arguments[0]);
      for (const QVariantMap& group : groups) {
        // The names of the groups are dropped; keys alone tell the values apart from here on.
        for (auto wish = group.begin(); wish != group.end(); ++wish) keep(wish.key(), *wish);
      }
    });
  }

 private slots:
  void hear(const QDBusMessage& change) {  // Of a group, a key and its new value.
    const QVariantList arguments = change.arguments();
    // In a message that is too short, value() gives an empty key, which no lookup in keep() asks
    // for.
    keep(arguments.value(1).toString(), arguments.value(2).value<QDBusVariant>().variant());
  }

 private:
  void keep(const QString& key, const QVariant& value) {
    // All values are remembered, because two keys can ask for the same thing. If reduced-motion
    // goes back to 0 while enable-animations is false, motion must stay reduced, and the change
    // alone would not tell.
    wishes_[key] = value;
    const auto wish = [this](const char* key, const QVariant& otherwise) {
      return wishes_.value(QLatin1String(key), otherwise);
    };
    prefs_.setReducedMotion(wish("reduced-motion", 0).toInt() == 1 ||
                            !wish("enable-animations", true).toBool());
    prefs_.setHighContrast(wish("contrast", 0).toInt() == 1 ||
                           wish("high-contrast", false).toBool());
    prefs_.setTextScale(wish("text-scaling-factor", 1.0).toDouble());
  }

  UiPrefs& prefs_;
  QVariantMap wishes_;
};

}  // namespace

void followSystemWishes(UiPrefs& prefs) { new WishesWatch(prefs); }

#include "system_wishes.moc"

#endif

#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QCoroTask>
#include <QStringList>
#include <functional>
#include <optional>

// What a tap on a slot of a home-screen card does.
struct HomeCardAction {
  Q_GADGET
  QML_VALUE_TYPE(homeCardAction)
  Q_PROPERTY(QString title MEMBER title)
  Q_PROPERTY(QString type MEMBER type)
  Q_PROPERTY(QString image MEMBER image)
  Q_PROPERTY(bool isEmpty READ isEmpty)

 public:
  int sceneId = 0;
  QString title;
  QString type = QStringLiteral("empty");  // "turn_on", "turn_off", "apply_scene"
  QString image;                           // As "data:image/png;base64,…".
  QStringList colors;                      // As "#ffff0000".

  bool isEmpty() const { return type == QLatin1String("empty"); }
  bool operator==(const HomeCardAction&) const = default;
};

// A card that a phone's or tablet's home screen shows: one light, and a few actions.
struct HomeCardConfig {
  QString formId;
  QString deviceId;
  QString deviceName;
  bool powerOn = false;
  QString deviceImage;
  int sizeCode = 0;
  QList<HomeCardAction> actions;
  bool configured = false;

  int maxActionSlots() const { return sizeCode == 3 ? 8 : 4; }
};

// Where the platform keeps its cards. No desktop has any.
struct HomeCardStore {
  std::function<std::optional<HomeCardConfig>()> load = [] { return std::nullopt; };
  std::function<QCoro::Task<void>(HomeCardConfig)> save = [](HomeCardConfig) -> QCoro::Task<void> {
    co_return;
  };
};

// "#" and alpha, red, green and blue in two digits each.
QString colorToHexText(const QColor& color);

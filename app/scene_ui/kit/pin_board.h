#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QPointF>
#include <QRectF>
#include <optional>

#include "observable.h"
#include "steady_list_model.h"

// The diameters of pins.
enum class HuePinSize { ExtraSmall = 12, Small = 16, Medium = 48, Large = 54, ExtraLarge = 60 };

// In pixels, from middle to middle.
constexpr double kSharingDistance = 24;  // So near to each other, lights and colours share a pin.
constexpr double kMergeDistance = 30;    // So near to another pin, a dropped one joins it.

inline const QColor kUnlitPin(10, 13, 16);  // Its light is off.

// A pin as it is shown.
struct PinLook {
  Q_GADGET
  QML_VALUE_TYPE(pinLook)
  Q_PROPERTY(QString identifier MEMBER identifier)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QString lights MEMBER lights)
  Q_PROPERTY(QPointF place MEMBER place)
  Q_PROPERTY(QPointF from MEMBER from)
  Q_PROPERTY(QColor color MEMBER color)
  Q_PROPERTY(double diameter MEMBER diameter)
  Q_PROPERTY(double firstDiameter MEMBER firstDiameter)
  Q_PROPERTY(bool chosen MEMBER chosen)
  Q_PROPERTY(double rim MEMBER rim)
  Q_PROPERTY(bool shadowed MEMBER shadowed)
  Q_PROPERTY(double opacity MEMBER opacity)
  Q_PROPERTY(double z MEMBER z)
  Q_PROPERTY(int count MEMBER count)
  Q_PROPERTY(int iconNumber MEMBER iconNumber)
  Q_PROPERTY(QString label MEMBER label)

 public:
  QString key;         // What makes it the same pin, whatever else changes.
  QString identifier;  // For tests and tools.
  QString name;        // For the screen reader.
  QString lights;      // Their names, for who rests on it.
  QPointF place;
  QPointF from;  // It glides to its place from here; mostly it is there already. Set by the board.
  QColor color;
  double diameter = 16;
  double firstDiameter = 16;  // From which it grows or shrinks when it appears.
  bool chosen = false;        // A drop instead of a dot.
  double rim = 0;
  bool shadowed = true;  // Set by the board.
  double opacity = 1;
  double z = 0;
  int count = 1;  // Of the lights or colours that it stands for.
  int iconNumber = 0;
  QString label;                // In place of its count.
  std::optional<QPointF> home;  // Where its colour lies, when the pin is shown elsewhere.

  bool covers(QPointF point) const;
  double distanceTo(QPointF point) const;  // From the middle of its head.
  bool operator==(const PinLook&) const = default;
};

// The pins on a disc, and whoever carries one: with the pointer or with the arrow keys, one at a
// time. Each drag that began ends once, with a drop or without.
class PinBoard : public SteadyListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its picker")
  ADJUSTABLE(PinBoard, QRectF, disc, setDisc)
  OBSERVABLE(PinBoard, bool, opened, storeOpened, false)  // The members of one pin lie in a ring.
  OBSERVABLE(PinBoard, bool, carrying, storeCarrying, false)
  ADJUSTABLE(PinBoard, bool, interactive, setInteractive, true)
  // On whose pin the arrow keys have brought one. It passes them, and only Enter joins them.
  OBSERVABLE(PinBoard, QString, reached, storeReached)

 public:
  explicit PinBoard(QObject* parent = nullptr);

  // Of the pointer, in the coordinates of the disc. False where there is nothing to touch.
  Q_INVOKABLE bool press(QPointF at);
  Q_INVOKABLE void move(QPointF to);
  Q_INVOKABLE void release();
  Q_INVOKABLE void cancel();                   // The carried pin goes back, an open one closes.
  Q_INVOKABLE int rowAt(QPointF point) const;  // Of the pin that it would touch; -1 beside all.

  // Of the keyboard.
  Q_INVOKABLE bool carry(int row, QPointF step);
  Q_INVOKABLE void putDown();
  Q_INVOKABLE void activate(int row);

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "look"}}; }

 protected:
  // Shows these pins. Those that were there before keep their rows. Whoever is new, or has another
  // place, glides there from `origin`; without one it is there at once.
  void setPins(QList<PinLook> pins, std::optional<QPointF> origin = {});
  QPointF carriedTo() const { return carriedTo_; }  // The last place of the dragged pin.
  // For a drag that others ended.
  void letGo();
  bool isByPointer() const { return carrier_ == Carrier::Pointer; }
  // The dragged pin lies on that of these lights, or on none. False when it only passes them.
  bool mayJoin(const QString& lights);

  virtual void tapPin(const QString& key) = 0;
  virtual void tapBeside() {}
  virtual bool canDrag(const QString&) const { return true; }
  // False when nothing has begun.
  virtual bool beginDrag(const QString& key) = 0;
  virtual void moveDraggedPin(QPointF place) = 0;
  virtual void dropDraggedPin() = 0;
  virtual void cancelDrag() = 0;

 private:
  struct Grip {
    QString key;           // Empty beside all pins.
    QPointF from;          // Where the pointer went down.
    QPointF offset;        // From the pin's place.
    bool strayed = false;  // Too far for a tap.
  };
  enum class Carrier { Pointer, ArrowKeys, Enter };
  const PinLook* pinAt(QPointF point) const;
  QPointF onDisc(QPointF point) const;
  bool pickUp(const QString& key, Carrier carrier);

  QList<PinLook> pins_;
  std::optional<Grip> grip_;
  QPointF carriedTo_;
  QString carriedKey_;
  Carrier carrier_ = Carrier::Pointer;
};

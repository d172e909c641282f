/*
 * Holds the pins of a picker and turns pointer and keys into taps and drags. press() takes a grip,
 * move() picks the pin up once it has gone far enough, and release() makes a drop of a drag or a
 * tap of a grip that did not stray. The keys come through carry(), activate() and putDown(), but
 * share pickUp() and the carrying state with the pointer, so only one pin is in hand at a time.
 * What a tap or a drop means is up to the subclass.
 */
#include "pin_board.h"

#include <algorithm>
#include <cmath>

#include "pin_path.h"

namespace {

constexpr double kTouchRadius = 26;
constexpr double kDragThreshold = 3;

double length(QPointF way) { return std::hypot(way.x(), way.y()); }

QPointF headOf(const PinLook& pin) {
  // A chosen pin stands with its tip on its place. The tip lies one and a half radii below the
  // head, so a pin 48 wide has its head 36 above.
  return pin.place - QPointF(0, pin.chosen ? 0.75 * pin.diameter : 0);
}

}  // namespace

bool PinLook::covers(QPointF point) const {
  return buildPinPath(chosen ? 1 : 0, diameter / 2).contains(point - headOf(*this));
}

double PinLook::distanceTo(QPointF point) const { return length(point - headOf(*this)); }

PinBoard::PinBoard(QObject* parent) : SteadyListModel(parent) {
  connect(this, &PinBoard::interactiveChanged, this, [this] {
    if (!interactive()) cancel();
  });
}

// What the pointer is on comes before what it is only near.
const PinLook* PinBoard::pinAt(QPointF point) const {
  const PinLook* top = nullptr;
  const PinLook* nearest = nullptr;
  for (const PinLook& pin : pins_) {
    const double distance = pin.distanceTo(point);
    // A drop's tip is 0.75 diameters from its head, so this skips no pin that covers the point.
    if (distance > std::max(kTouchRadius, 0.75 * pin.diameter)) continue;
    // Among equals, the last one is seen.
    if (pin.covers(point) && (!top || pin.z >= top->z)) top = &pin;
    if (distance <= kTouchRadius && (!nearest || distance < nearest->distanceTo(point))) {
      nearest = &pin;
    }
  }
  return top ? top : nearest;
}

int PinBoard::rowAt(QPointF point) const {
  const PinLook* pin = pinAt(point);
  // pinAt() points into pins_ itself, so the difference is the row.
  return pin ? int(pin - pins_.data()) : -1;
}

bool PinBoard::press(QPointF at) {
  if (!interactive() || carrying()) return false;
  const PinLook* pin = pinAt(at);
  // Beside all pins there is something to touch only while one is open: a tap there can close it.
  if (!pin && !opened()) return false;
  grip_ = pin ? Grip{pin->key, at, at - pin->place} : Grip{{}, at, {}};
  return true;
}

void PinBoard::move(QPointF to) {
  if (!grip_) return;
  const double way = length(to - grip_->from);
  // Once strayed it stays so: coming back to the start makes no tap of it.
  grip_->strayed |= way > kTouchRadius;
  if (grip_->key.isEmpty()) return;
  // The key is copied, since letGo() may clear the grip while the drag begins.
  if (!carrying() && (way < kDragThreshold || !pickUp(QString(grip_->key), Carrier::Pointer)))
    return;
  carriedTo_ = onDisc(to - grip_->offset);
  moveDraggedPin(carriedTo_);
}

void PinBoard::release() {
  // The grip is taken out first, so that whatever the tap or drop sets off finds the board free.
  const auto grip = std::exchange(grip_, {});
  if (carrying()) {
    storeCarrying(false);
    dropDraggedPin();
  } else if (grip && !grip->strayed) {
    grip->key.isEmpty() ? tapBeside() : tapPin(grip->key);
  }
}

void PinBoard::cancel() {
  const bool wasCarrying = carrying();
  letGo();
  if (wasCarrying) {
    cancelDrag();
  } else if (opened()) {
    tapBeside();
  }
}

void PinBoard::letGo() {
  grip_.reset();
  storeCarrying(false);
}

bool PinBoard::carry(int row, QPointF step) {
  if (!interactive() || grip_ || row < 0 || row >= pins_.size()) return false;
  // A copy again, as the pins may be replaced while the drag begins.
  if (!carrying() && !pickUp(QString(pins_[row].key), Carrier::ArrowKeys)) return false;
  carriedTo_ = onDisc(carriedTo_ + step);
  moveDraggedPin(carriedTo_);
  return true;
}

void PinBoard::putDown() {
  if (!grip_ && carrying()) release();
}

void PinBoard::activate(int row) {
  if (!interactive() || carrying() || row < 0 || row >= pins_.size()) return;
  const QString key = pins_[row].key;
  // After the arrow keys have brought this pin onto another, Enter repeats the drag on the spot.
  // This time mayJoin() agrees, so the drop can join them. In other cases Enter is a plain tap.
  if (reached().isEmpty() || key != carriedKey_) return tapPin(key);
  if (!pickUp(key, Carrier::Enter)) return;
  moveDraggedPin(carriedTo_);
  putDown();
}

bool PinBoard::mayJoin(const QString& lights) {
  const bool passes = carrier_ == Carrier::ArrowKeys;
  storeReached(passes ? lights : QString());
  return !passes;
}

bool PinBoard::pickUp(const QString& key, Carrier carrier) {
  const auto pin = std::find_if(pins_.begin(), pins_.end(),
                                [&](const PinLook& candidate) { return candidate.key == key; });
  if (pin == pins_.end() || !canDrag(key)) return false;
  // The pointer is where the pin is shown; the keys go on from its colour.
  carriedTo_ = carrier == Carrier::Pointer ? pin->place : pin->home.value_or(pin->place);
  carriedKey_ = key;
  carrier_ = carrier;
  // Set before beginDrag(), so that a letGo() from within it is not overwritten afterwards.
  storeCarrying(true);
  if (!beginDrag(key)) letGo();
  return carrying();  // Whoever hears of the drag may end it at once.
}

QPointF PinBoard::onDisc(QPointF point) const {
  // A point beyond the rim is drawn back to it on the line to the centre: with a radius of 100,
  // one 150 to the right ends up 100 to the right.
  const QPointF way = point - disc().center();
  const double radius = disc().width() / 2;
  return radius > 0 && length(way) > radius ? disc().center() + way * (radius / length(way))
                                            : point;
}

int PinBoard::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(pins_.size());
}

QVariant PinBoard::data(const QModelIndex& index, int role) const {
  if (role != Qt::UserRole || !checkIndex(index, CheckIndexOption::IndexIsValid)) return {};
  return QVariant::fromValue(pins_[index.row()]);
}

void PinBoard::setPins(QList<PinLook> pins, std::optional<QPointF> origin) {
  // Starting from the old list keeps the rows of known pins; new ones are added at the end.
  QList<PinLook> shown = pins_;
  shown.removeIf([&](const PinLook& old) {
    return std::ranges::find(pins, old.key, &PinLook::key) == pins.end();
  });
  for (PinLook& pin : pins) {
    const auto known = std::ranges::find(shown, pin.key, &PinLook::key);
    const bool leaps = known == shown.end() || known->place != pin.place;
    pin.from = origin && leaps ? *origin : pin.place;
    if (known == shown.end()) {
      shown.append(pin);
    } else {  // While another light is chosen, two may have the same key: the last one counts.
      *known = pin;
    }
  }
  // Of several in one place one throws the shadow, or all together would make a dark blot.
  for (auto pin = shown.begin(); pin != shown.end(); ++pin) {
    // Looks only at the pins before this one, so the first in each place keeps its shadow.
    pin->shadowed = std::none_of(shown.begin(), pin, [&](const PinLook& below) {
      return below.place == pin->place && below.chosen == pin->chosen;
    });
  }
  bringInLine(pins_, shown, &PinLook::key);
}

#include "moc_pin_board.cpp"

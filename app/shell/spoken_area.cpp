/*
 * Gives screen readers a pane for each SpokenArea, named by its title. Qt asks makeAccessible()
 * for the interface, and AccessibleArea answers from the item's present state, keeping no copy of
 * its own. A silent area reports itself invisible, nameless and without children; tellReaders()
 * announces each change of that.
 */
#include "spoken_area.h"

#include <QAccessibleObject>
#include <QQuickWindow>

namespace {

// Stops at the first item with an interface, as that one answers for what is below it. A plain
// item around two buttons adds the two buttons.
void addSpoken(const QQuickItem& item, QList<QAccessibleInterface*>& found) {
  for (QQuickItem* const child : item.childItems()) {
    if (QAccessibleInterface* const spoken = QAccessible::queryAccessibleInterface(child)) {
      found << spoken;
    } else {
      addSpoken(*child, found);
    }
  }
}

class AccessibleArea : public QAccessibleObject {
 public:
  explicit AccessibleArea(SpokenArea& area) : QAccessibleObject(&area), area_(area) {}

  QAccessibleInterface* parent() const override {
    return QAccessible::queryAccessibleInterface(area_.window());
  }
  int childCount() const override { return int(children().size()); }
  // The list is gathered anew for each question. An index outside it gives null.
  QAccessibleInterface* child(int index) const override { return children().value(index); }
  int indexOfChild(const QAccessibleInterface* child) const override {
    return int(children().indexOf(child));
  }
  QAccessible::Role role() const override { return QAccessible::Pane; }
  QAccessible::State state() const override {
    QAccessible::State state;
    state.invisible = area_.silent() || !area_.isVisible();
    return state;
  }
  QString text(QAccessible::Text kind) const override {
    return kind == QAccessible::Name && !area_.silent() ? area_.title() : QString();
  }
  QRect rect() const override {
    const QRect inWindow = area_.mapRectToScene(area_.boundingRect()).toRect();
    // Readers want screen coordinates, hence the shift by the window's origin; without a window
    // there are none.
    return area_.window() ? inWindow.translated(area_.window()->mapToGlobal(QPoint())) : QRect();
  }

 private:
  QList<QAccessibleInterface*> children() const {
    QList<QAccessibleInterface*> found;
    if (!area_.silent()) addSpoken(area_, found);
    return found;
  }

  const SpokenArea& area_;
};

QAccessibleInterface* makeAccessible(const QString& className, QObject* object) {
  // Null for other classes lets Qt go on to its other factories.
  const bool isArea = className == QLatin1String(SpokenArea::staticMetaObject.className());
  return isArea ? new AccessibleArea(*static_cast<SpokenArea*>(object)) : nullptr;
}

}  // namespace

SpokenArea::SpokenArea(QQuickItem* parent) : QQuickItem(parent) {
  // A static initializer runs once, so a second area doesn't install the factory again.
  [[maybe_unused]] static const bool isKnown = [] {
    QAccessible::installFactory(makeAccessible);
    return true;
  }();
  connect(this, &SpokenArea::silentChanged, this, &SpokenArea::tellReaders);
}

void SpokenArea::tellReaders() {
  QAccessibleEvent news(this, silent() ? QAccessible::ObjectHide : QAccessible::ObjectShow);
  QAccessible::updateAccessibility(&news);
}

#include "moc_spoken_area.cpp"

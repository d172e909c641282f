pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The cards of the lights side by side.
SidewaysStrip {
  id: strip
  required property SceneDeviceScope scope

  signal opened(PairedLight light)
  signal updateRequested(PairedLight light)

  readonly property bool isLow: Window.height < Theme.lowestWindow  // Its cards have no pictures.
  readonly property real heightToSwitches: height - (isLow ? 15 : 19)  // Down to their lower edge.
  property LightPlace lastHeld: null
  readonly property bool isHeld: lastHeld?.held ?? false

  property bool wasReordered: false  // While it was hidden.

  // Tab goes from card to card as they came into the list, not as they stand.
  function putInOrder() {
    wasReordered = false
    forceLayout()
    for (let row = 0; row < count; ++row) {
      const place = itemAtIndex(row)
      if (!place) continue
      place.parent = null
      place.parent = contentItem
    }
  }

  contentX: placeOf(scope.scrollPosition)
  implicitHeight: isLow ? 112 : 168
  model: scope.lights
  transform: Translate { x: strip.scope.flight.x; y: strip.scope.flight.y }
  onSettled: scope.scrollPosition = scrolled
  onVisibleChanged: if (visible && wasReordered) putInOrder()

  Connections {
    function onRowsMoved() { strip.wasReordered = true }
    target: strip.scope.lights
  }
  delegate: LightPlace {
    away: {
      const start = index * (width + strip.spacing)
      return Math.max(start - strip.scrolled - strip.width, strip.scrolled - start - width - 2 * Theme.edge)
             / strip.width
    }
    onHeldChanged: if (held) strip.lastHeld = this
    onOpened: strip.opened(light)
    onUpdateRequested: strip.updateRequested(light)
  }
}

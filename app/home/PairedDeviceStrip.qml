pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The cards of the lights side by side.
SidewaysStrip {
  id: strip
  required property SceneDeviceScope scope

  signal opened(PairedLight light)
  signal updateRequested(PairedLight light)

  readonly property real heightToSwitches: height - 19  // Down to their lower edge.
  property LightPlace lastHeld: null
  readonly property bool isHeld: lastHeld?.held ?? false

  contentX: placeOf(scope.scrollPosition)
  implicitHeight: Window.height < Theme.lowestWindow ? 112 : 168  // Without the cards' pictures.
  model: scope.lights
  transform: Translate { x: strip.scope.flight.x; y: strip.scope.flight.y }
  onSettled: scope.scrollPosition = scrolled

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

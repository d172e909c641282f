pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The cards of the lights side by side.
ListView {
  id: strip
  required property SceneDeviceScope scope

  signal opened(PairedLight light)
  signal updateRequested(PairedLight light)

  readonly property real heightToSwitches: height - 19  // Down to their lower edge.
  readonly property bool fromRight: effectiveLayoutDirection === Qt.RightToLeft
  readonly property real scrolled: fromRight ? rightMargin - width - contentX : contentX + leftMargin
  property LightPlace lastHeld: null
  readonly property bool isHeld: lastHeld?.held ?? false

  Accessible.role: Accessible.List
  boundsBehavior: Flickable.StopAtBounds
  cacheBuffer: 8000  // The keyboard only finds places that exist.
  contentX: fromRight ? rightMargin - width - scope.scrollPosition
                      : scope.scrollPosition - leftMargin
  currentIndex: -1
  implicitHeight: Window.height < 500 ? 112 : 168  // The lowest windows have no room for pictures.
  leftMargin: Theme.edge
  model: scope.lights
  orientation: ListView.Horizontal
  rightMargin: Theme.edge
  spacing: Theme.gap
  transform: Translate { x: strip.scope.flight.x; y: strip.scope.flight.y }
  onMovementEnded: keepPlace()

  function keepPlace() {
    scope.scrollPosition = scrolled
  }

  SidewaysWheel {
    list: strip
    onSettled: strip.keepPlace()
  }
  FocusInSight { onSettled: strip.keepPlace() }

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

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The cards of the lights side by side.
ListView {
  id: strip
  required property SceneDeviceScope scope

  signal opened(PairedLight light)
  signal updateRequested(PairedLight light)

  readonly property bool fromRight: effectiveLayoutDirection === Qt.RightToLeft
  property PairedDeviceCard lastHeld: null
  readonly property bool isHeld: lastHeld?.held ?? false

  Accessible.role: Accessible.List
  boundsBehavior: Flickable.StopAtBounds
  cacheBuffer: 8000  // The keyboard only finds cards that exist. They are made while nothing else happens.
  contentX: fromRight ? rightMargin - width - scope.scrollPosition
                      : scope.scrollPosition - leftMargin
  currentIndex: -1
  highlightMoveDuration: Theme.scrollTime
  implicitHeight: 168
  leftMargin: Theme.edge
  model: scope.lights
  orientation: ListView.Horizontal
  rightMargin: Theme.edge
  spacing: Theme.gap
  transform: Translate { y: strip.scope.flight }
  onMovementEnded: keepPlace()

  function keepPlace() {
    scope.scrollPosition = fromRight ? rightMargin - width - contentX : contentX + leftMargin
  }

  SidewaysWheel {
    list: strip
    onSettled: strip.keepPlace()
  }

  delegate: FocusScope {
    id: place
    required property int index
    required property PairedLight light

    height: card.height
    width: card.width
    y: 4
    z: card.z
    onActiveFocusChanged: if (activeFocus) strip.currentIndex = index  // Brings it into sight.

    PairedDeviceCard {
      id: card
      brightness: place.light.brightness
      colors: place.light.colors
      iconNumber: place.light.iconNumber
      locked: place.light.synced
      objectName: "device.card." + place.light.deviceId
      on: place.light.on
      period: place.light.period
      ready: place.light.ready
      status: place.light.status
      style: place.light.moving ? GradientFace.Dynamics : GradientFace.Linear
      text: place.light.name
      onClicked: strip.opened(place.light)
      onDimmed: brightness => place.light.setBrightness(brightness)
      onHeldChanged: if (held) strip.lastHeld = card
      onToggled: place.light.togglePower()

      corner: Repeater {
        model: place.light.offeredFirmware > 0 ? 1 : 0

        FirmwareUpdateBadge {
          objectName: "firmware_update_badge_" + place.light.deviceId
          version: place.light.offeredFirmware
          visible: !card.showsBrightness
          onClicked: strip.updateRequested(place.light)
        }
      }
    }
  }
}

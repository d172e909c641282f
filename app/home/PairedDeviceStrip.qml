pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The cards of the lights side by side.
ListView {
  id: strip
  required property SceneDeviceScope scope

  signal opened(PairedLight light)

  readonly property bool fromRight: effectiveLayoutDirection === Qt.RightToLeft

  Accessible.role: Accessible.List
  boundsBehavior: Flickable.StopAtBounds
  contentX: fromRight ? rightMargin - width - scope.scrollPosition
                      : scope.scrollPosition - leftMargin
  implicitHeight: 168
  leftMargin: Theme.edge
  model: scope.lights
  orientation: ListView.Horizontal
  rightMargin: Theme.edge
  spacing: Theme.gap
  onMovementEnded: scope.scrollPosition = fromRight ? rightMargin - width - contentX
                                                    : contentX + leftMargin

  delegate: PairedDeviceCard {
    id: card
    required property PairedLight light

    brightness: light.brightness
    colors: light.colors
    iconNumber: light.iconNumber
    locked: light.synced
    objectName: "device.card." + light.deviceId
    on: light.on
    period: light.period
    ready: light.ready
    status: light.status
    style: light.moving ? GradientFace.Dynamics : GradientFace.Linear
    text: light.name
    y: 4
    onClicked: strip.opened(light)
    onDimmed: brightness => light.setBrightness(brightness)
    onToggled: light.togglePower()
  }
}

import QtQuick
import Vantrel

// Marks a place on a disc for a light, or for several. A chosen one is a drop whose tip is the place;
// the others are dots upon it. The item itself is the round head.
Item {
  id: pin
  property point place
  property color color: "white"
  property real diameter: 48
  property real firstDiameter: diameter  // From which it grows or shrinks when it appears.
  property bool chosen: true
  property real rim: 0
  property alias shadowed: shape.shadowed
  property string label
  property int iconNumber: 0

  property bool settled: false
  property real shownDiameter: settled ? diameter : firstDiameter
  property real shownDrop: chosen ? 1 : 0
  property real shownRim: rim
  // Painting is dear: a pin that grows is painted once, in its last size.
  readonly property real paintedDiameter: shownDiameter > 1.2 * diameter ? shownDiameter : diameter
  readonly property real foot: Math.max(height, place.y - y)  // A drop reaches down to its place.
  readonly property color ink: shape.isLight ? Qt.rgba(0, 0, 0, 221 / 255) : "white"

  Component.onCompleted: settled = true
  height: shownDiameter
  width: shownDiameter
  x: place.x - width / 2
  y: place.y - height / 2 - 0.75 * shownDiameter * Math.min(shownDrop, 1)

  Behavior on shownDiameter { PinAnimation {} }
  Behavior on shownDrop { PinAnimation {} }
  Behavior on shownRim { PinAnimation {} }

  component PinAnimation: NumberAnimation { duration: Theme.pinTime; easing.type: Easing.OutBack }

  PinShape {
    id: shape
    anchors.centerIn: parent
    color: pin.color
    diameter: pin.paintedDiameter
    drop: pin.shownDrop
    rim: pin.shownRim
    scale: pin.shownDiameter / pin.paintedDiameter
  }
  DeviceIcon {
    anchors.centerIn: parent
    color: pin.ink
    number: pin.iconNumber
    scale: pin.shownDiameter / 48
    size: 32
    visible: !pin.label && pin.iconNumber > 0 && pin.shownDiameter > 32
  }
  AppText {
    anchors.centerIn: parent
    color: pin.ink
    font.weight: Font.Medium
    maxScale: 1
    scale: pin.shownDiameter / 48
    size: 20
    text: pin.label
    visible: pin.shownDiameter > 32
  }
}

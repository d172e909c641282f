pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// Turns to one of several values: dragged, by the mouse's own wheel, with a click on a value in sight,
// or by keyboard.
//   PickerWheel { text: "Size"; labels: ["Small", "Large"] }
T.Tumbler {
  id: wheel
  required property string text  // What is chosen.
  required property var labels  // Its values, as words.
  property int letterSize: 18
  readonly property real rowHeight: height / visibleItemCount
  property real turned: 0  // By the mouse's wheel, since the last whole step.

  function turn(steps: int) {
    const index = currentIndex + steps
    currentIndex = wrap ? (index + count) % count : Math.max(0, Math.min(count - 1, index))
  }

  Accessible.name: text + ": " + (labels[currentIndex] ?? "")
  Accessible.role: Accessible.SpinBox
  Keys.onDownPressed: turn(1)
  Keys.onUpPressed: turn(-1)
  implicitHeight: 220
  model: labels.length
  visibleItemCount: 5
  wrap: false

  background: Rectangle {
    anchors.centerIn: parent
    color: Theme.white(0.08)
    height: wheel.rowHeight
    radius: Theme.cardRadius
    width: parent.width

    FocusRing { control: wheel }
  }
  contentItem: ListView {
    clip: true
    delegate: wheel.delegate
    highlightMoveDuration: Theme.scrollTime
    highlightRangeMode: ListView.StrictlyEnforceRange
    model: wheel.model
    preferredHighlightBegin: (height - wheel.rowHeight) / 2
    preferredHighlightEnd: (height + wheel.rowHeight) / 2
    snapMode: ListView.SnapToItem
  }
  delegate: AppText {
    id: value
    required property int index

    font.weight: index === wheel.currentIndex ? Font.DemiBold : Font.Normal
    height: wheel.rowHeight
    horizontalAlignment: Text.AlignHCenter
    opacity: 1 - Math.min(0.8, Math.abs(T.Tumbler.displacement) / 3)
    size: wheel.letterSize
    text: wheel.labels[index]
    verticalAlignment: Text.AlignVCenter
    width: wheel.width

    TapHandler { onTapped: wheel.currentIndex = value.index }
  }
  WheelHandler {
    onWheel: event => {
      wheel.turned -= event.angleDelta.y / 120
      const steps = Math.trunc(wheel.turned)
      wheel.turned -= steps
      if (steps) wheel.turn(steps)
    }
  }
}

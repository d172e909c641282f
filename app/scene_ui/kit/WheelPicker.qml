pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// A wheel that turns to one of a few `texts`: dragged, by the mouse's own wheel, with a click on one in
// sight, or by keyboard. Its `name` says what is chosen.
T.Tumbler {
  id: wheel
  property string name
  property list<string> texts
  property int rowHeight: 44
  property int letterSize: 18
  property int inset: Theme.edge  // Of the field with the chosen one.
  property real turned: 0  // By the mouse's wheel, since the last whole step.

  function step(places: int) {
    const place = currentIndex + places
    currentIndex = wrap ? (place + count) % count : Math.max(0, Math.min(count - 1, place))
  }

  Accessible.name: name + ": " + (texts[currentIndex] ?? "")
  Accessible.onDecreaseAction: step(-1)
  Accessible.onIncreaseAction: step(1)
  // A SpinBox would tell numbers, whatever the texts are. Before Qt 6.8 it is a filler nevertheless.
  Accessible.role: Accessible.ComboBox
  Keys.onDownPressed: step(1)
  Keys.onUpPressed: step(-1)
  implicitHeight: visibleItemCount * rowHeight
  model: texts
  visibleItemCount: 5
  wrap: false

  background: Rectangle {
    anchors.centerIn: parent
    color: Theme.white(0.08)
    height: wheel.rowHeight
    radius: Theme.cardRadius
    width: parent.width - 2 * wheel.inset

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
  WheelHandler {
    acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
    parent: wheel.contentItem  // Or a list would take the turns for itself.
    target: null
    onWheel: event => {
      wheel.turned -= event.angleDelta.y / 120
      const places = Math.trunc(wheel.turned)
      wheel.turned -= places
      if (places) wheel.step(places)
    }
  }
  delegate: AppText {
    id: value
    required property int index
    required property string modelData

    font.weight: index === wheel.currentIndex ? Font.DemiBold : Font.Normal
    height: wheel.rowHeight
    horizontalAlignment: Text.AlignHCenter
    opacity: 1 - Math.min(0.75, Math.abs(T.Tumbler.displacement) / 3)
    size: wheel.letterSize
    text: modelData
    verticalAlignment: Text.AlignVCenter
    width: wheel.width

    TapHandler {
      onPressedChanged: if (pressed) wheel.forceActiveFocus(Qt.MouseFocusReason)  // Also for a drag.
      onTapped: wheel.currentIndex = value.index
    }
  }
}

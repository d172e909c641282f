pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// A wheel that turns to one of a few `texts`. Its `name` says what is chosen.
T.Tumbler {
  id: wheel
  property string name
  property list<string> texts
  property int rowHeight: 44

  function step(places: int) {
    currentIndex = Math.max(0, Math.min(count - 1, currentIndex + places))
  }

  Accessible.name: name + ": " + (texts[currentIndex] ?? "")
  Accessible.onDecreaseAction: step(-1)
  Accessible.onIncreaseAction: step(1)
  Accessible.role: Accessible.SpinBox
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
    width: parent.width - 2 * Theme.edge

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
    required property string modelData

    height: wheel.rowHeight
    horizontalAlignment: Text.AlignHCenter
    opacity: 1 - Math.min(0.75, Math.abs(T.Tumbler.displacement) / 3)
    size: 18
    text: modelData
    verticalAlignment: Text.AlignVCenter
    width: wheel.width
  }
  WheelHandler {
    onWheel: event => wheel.step(event.angleDelta.y > 0 ? -1 : 1)
  }
}

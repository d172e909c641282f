import QtQuick
import QtQuick.Templates as T
import Vantrel

// A thin track from side to side, for one value. Whoever moves it only asks: it goes on showing `level`,
// which its owner sets.
T.Slider {
  id: slider
  property string text
  property real level
  property real keyStep: 0.01  // Of the arrow keys and of screen readers; a drag is finer.
  readonly property real leap: keyStep * Math.max(1, Math.round((to - from) / 10 / keyStep))  // Of the page keys.
  property color ink: Theme.text
  property color trackColor: Qt.alpha(ink, 0.2)
  property color knobColor: ink
  property int knobSize: 20
  property bool showsLevel: true  // Or the empty track alone.
  property bool glides: false  // To a level that nobody drags.

  // For screen readers.
  readonly property real minimumValue: from
  readonly property real maximumValue: to

  // Where the drag began, or the steps of the keyboard.
  property real start: level

  // What is seen: 0 to 1.
  property real place: position

  signal asked(real level)

  function within(wanted: real): real {
    return Math.max(from, Math.min(to, wanted))
  }
  function step(direction: int) {
    askByKey(level + direction * keyStep)
  }
  function askByKey(wanted: real) {
    if (!rest.running) start = level
    rest.restart()
    asked(within(wanted))
  }
  function ask() {
    asked(value)
    value = Qt.binding(() => slider.level)
  }

  Accessible.name: text
  Accessible.onDecreaseAction: step(-1)
  Accessible.onIncreaseAction: step(1)
  Keys.onDownPressed: step(-1)
  Keys.onLeftPressed: step(mirrored ? 1 : -1)
  Keys.onPressed: event => {
    const wanted = {[Qt.Key_Home]: from, [Qt.Key_End]: to,
                    [Qt.Key_PageDown]: level - leap, [Qt.Key_PageUp]: level + leap}[event.key]
    event.accepted = wanted !== undefined
    if (event.accepted) askByKey(wanted)
  }
  Keys.onRightPressed: step(mirrored ? -1 : 1)
  Keys.onUpPressed: step(1)
  implicitHeight: 28
  implicitWidth: 200
  opacity: enabled ? 1 : 0.4
  value: level
  onMoved: ask()
  onPressedChanged: {
    rest.stop()
    start = pressed ? level : Qt.binding(() => slider.level)
  }
  // A screen reader sets it without a word.
  onValueChanged: if (!pressed && value !== within(level)) ask()

  Timer {  // Steps that follow each other are one gesture, as a drag is.
    id: rest
    interval: 3000
    onTriggered: slider.start = Qt.binding(() => slider.level)
  }
  Behavior on ink {
    ColorAnimation { duration: Theme.fadeTime }
  }
  Behavior on place {
    enabled: slider.glides && !slider.pressed
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.outCurve }
  }

  background: Rectangle {
    color: slider.trackColor
    height: 4
    radius: 2
    width: slider.width
    y: (slider.height - height) / 2

    Rectangle {
      color: slider.ink
      height: parent.height
      radius: 2
      visible: slider.showsLevel
      width: slider.place * slider.width
      x: slider.mirrored ? parent.width - width : 0
    }
    FocusRing {
      anchors.margins: -10
      control: slider
      cornerRadius: 12
    }
  }
  handle: Rectangle {
    color: slider.knobColor
    height: slider.knobSize
    radius: height / 2
    scale: slider.pressed ? 1.15 : 1
    visible: slider.showsLevel
    width: height
    x: (slider.mirrored ? 1 - slider.place : slider.place) * (slider.width - width)
    y: (slider.height - height) / 2

    Behavior on scale {
      NumberAnimation { duration: Theme.pressTime }
    }
  }
}

import QtQuick
import Vantrel

// An upright track for the brightness of a light: a drag counts from where it begins, a tap jumps.
// `moved` comes with every change by hand; `brightness` is the owner's.
Item {
  id: slider
  property real brightness: 1
  property string text: "brightness"

  // For screen readers, which set `value` without a word.
  property real value: brightness
  readonly property real minimumValue: 0
  readonly property real maximumValue: 1
  readonly property real stepSize: 0.01

  property real start: brightness  // Where the drag began, or the steps of the keyboard.

  signal moved(real brightness)

  readonly property real shown: drag.active ? drag.value : brightness
  readonly property real fill: drag.toPosition(shown) * height

  function step(direction: real) {
    const size = brightness > 0.01 ? 0.01 : 0.001  // The first percent is for the night.
    if (!rest.running) start = brightness
    rest.restart()
    moved(Math.max(drag.minimum, Math.min(1, brightness + direction * size)))
  }

  Accessible.description: drag.label(brightness)
  Accessible.name: text
  Accessible.role: Accessible.Slider
  Accessible.onDecreaseAction: step(-1)
  Accessible.onIncreaseAction: step(1)
  Keys.onPressed: event => {
    const steps = {[Qt.Key_Down]: -1, [Qt.Key_Left]: Theme.rightToLeft ? 1 : -1, [Qt.Key_PageDown]: -10,
                   [Qt.Key_Up]: 1, [Qt.Key_Right]: Theme.rightToLeft ? -1 : 1, [Qt.Key_PageUp]: 10,
                   [Qt.Key_Home]: -1000, [Qt.Key_End]: 1000}[event.key]
    event.accepted = steps !== undefined
    if (event.accepted) step(steps)
  }
  activeFocusOnTab: true
  implicitHeight: 180
  implicitWidth: 56
  onValueChanged: {
    if (value === brightness) return
    moved(value)
    value = Qt.binding(() => slider.brightness)
  }

  Timer {  // Steps that follow each other are one gesture, as a drag is.
    id: rest
    interval: 3000
    onTriggered: slider.start = Qt.binding(() => slider.brightness)
  }
  BrightnessDrag {
    id: drag
    trackLength: slider.height
    onMoved: brightness => slider.moved(brightness)
  }
  DragHandler {
    target: null
    xAxis.enabled: false
    onActiveChanged: {
      rest.stop()
      slider.start = active ? slider.brightness : Qt.binding(() => slider.brightness)
      active ? drag.start(centroid.scenePressPosition.y, slider.brightness) : drag.end()
    }
    onCentroidChanged: if (active) drag.update(centroid.scenePosition.y)
  }
  TapHandler {
    onTapped: point => {
      const brightness = drag.fromPosition(1 - point.position.y / slider.height)
      if (Math.abs(brightness - slider.brightness) > 1e-9) slider.moved(brightness)
    }
  }
  WheelHandler {
    acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
    onWheel: event => {
      const place = drag.toPosition(slider.brightness) + event.angleDelta.y / 2400
      slider.moved(drag.fromPosition(place))
    }
  }

  SoftRect {
    anchors.fill: parent
    blur: 16
    colors: [Qt.rgba(0, 0, 0, 0.3)]
    drop: 6
    radius: width / 2
  }
  SoftRect {
    anchors.fill: parent
    colors: ["#2B2F38"]
    radius: width / 2
  }
  SoftRect {
    anchors.bottom: parent.bottom
    colors: ["#FFFFFF"]
    height: slider.fill
    hidden: slider.height - height
    radius: width / 2
    width: parent.width
  }
  SoftRect {
    anchors.fill: parent
    colors: [Theme.white(0.14)]
    line: 1
    radius: width / 2
  }
  Marks {
    anchors.fill: parent
    ink: Theme.text
    number: drag.label(slider.shown)
  }
  Item {  // What the bar reaches is dark upon it, be it half a number.
    anchors.bottom: parent.bottom
    clip: true
    height: slider.fill
    width: parent.width

    Marks {
      anchors.bottom: parent.bottom
      height: slider.height
      ink: "#1E2127"
      number: slider.fill > 0.8 * slider.height ? drag.label(slider.shown) : ""  // Else out of sight.
      width: slider.width
    }
  }
  FocusRing {
    control: slider
    cornerRadius: slider.width / 2
  }

  component Marks: Item {
    id: marks
    required property color ink
    required property string number

    AppText {
      Accessible.ignored: true  // The slider tells its value.
      color: marks.ink
      font.letterSpacing: -0.2
      font.weight: Font.Bold
      fontSizeMode: Text.HorizontalFit
      horizontalAlignment: Text.AlignHCenter
      size: 12
      text: marks.number
      width: parent.width - 8
      x: 4
      y: 12
    }
    Icon {
      anchors.bottom: parent.bottom
      anchors.bottomMargin: 12
      anchors.horizontalCenter: parent.horizontalCenter
      color: marks.ink
      picture: "sun"
    }
  }
}

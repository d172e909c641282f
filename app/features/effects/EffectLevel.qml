import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// A value of an effect: what it is, how much, and a track to change it. What is put into it stands
// below the track.
ColumnLayout {
  id: level
  required property string title
  required property string shown
  property alias from: slider.from
  property alias to: slider.to
  property real value
  property real keyStep: 1
  property color accent: "#E4B45C"

  readonly property int inset: 11  // From the track's end to where the thumb can stand.

  signal moved(real value)

  function step(direction: int) {
    moved(Math.max(from, Math.min(to, value + direction * keyStep)))
  }

  spacing: 4

  RowLayout {
    spacing: 12

    AppText {
      Accessible.ignored: true
      Layout.fillWidth: true
      size: 16
      text: level.title
    }
    AppText {
      Accessible.ignored: true
      color: Theme.text70
      objectName: level.objectName + ".value"
      size: 15
      text: level.shown
    }
  }
  T.Slider {
    id: slider
    Accessible.description: level.shown
    Accessible.name: level.title
    Keys.onDownPressed: level.step(-1)
    Keys.onLeftPressed: level.step(mirrored ? 1 : -1)
    Keys.onRightPressed: level.step(mirrored ? -1 : 1)
    Keys.onUpPressed: level.step(1)
    Layout.fillWidth: true
    implicitHeight: 36
    objectName: level.objectName + ".slider"
    snapMode: T.Slider.SnapAlways
    stepSize: 1
    value: level.value
    onMoved: {
      const wanted = value
      value = Qt.binding(() => level.value)
      level.moved(wanted)
    }

    background: Rectangle {
      color: Theme.white(0.2)
      height: 4
      radius: 2
      width: slider.width
      y: (slider.height - height) / 2

      Rectangle {
        color: level.accent
        height: parent.height
        radius: 2
        width: slider.position * slider.width
        x: slider.mirrored ? parent.width - width : 0
      }
      FocusRing {
        anchors.margins: -12
        control: slider
        cornerRadius: 12
      }
    }
    handle: Rectangle {
      color: level.accent
      height: 22
      radius: 11
      scale: slider.pressed ? 1.15 : 1
      width: 22
      x: slider.visualPosition * (slider.width - width)
      y: (slider.height - height) / 2

      Behavior on scale {
        NumberAnimation { duration: Theme.pressTime }
      }
    }
  }
}

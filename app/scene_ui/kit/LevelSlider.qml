import QtQuick
import QtQuick.Templates as T
import Vantrel

// A thin white track from side to side, for one value. It shows what its owner holds.
T.Slider {
  id: slider
  property string text

  Accessible.name: text
  implicitHeight: 28
  implicitWidth: 200
  opacity: enabled ? 1 : 0.4

  background: Rectangle {
    color: Theme.white(0.18)
    height: 4
    radius: 2
    width: slider.width
    y: (slider.height - height) / 2

    Rectangle {
      color: Theme.text
      height: parent.height
      radius: 2
      width: slider.position * slider.width
      x: slider.mirrored ? parent.width - width : 0
    }
    FocusRing {
      anchors.margins: -10
      control: slider
      cornerRadius: 12
    }
  }
  handle: Rectangle {
    color: Theme.text
    height: 20
    radius: 10
    scale: slider.pressed ? 1.15 : 1
    width: 20
    x: slider.visualPosition * (slider.width - width)
    y: (slider.height - height) / 2

    Behavior on scale {
      NumberAnimation { duration: Theme.pressTime }
    }
  }
}

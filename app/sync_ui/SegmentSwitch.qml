pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// A few words of which one is chosen.
Item {
  id: control
  required property list<string> texts
  required property int current
  property color accent: Theme.text
  property string name  // For tests and tools.

  signal chosen(int index)

  implicitHeight: 40
  implicitWidth: 240

  Rectangle {
    anchors.fill: parent
    color: Theme.white(0.08)
    radius: height / 2
  }
  Rectangle {
    readonly property int place: Theme.rightToLeft ? control.texts.length - 1 - control.current
                                                   : control.current

    color: control.accent
    height: parent.height - 6
    radius: height / 2
    visible: control.current >= 0
    width: parent.width / control.texts.length - 6
    x: place * parent.width / control.texts.length + 3
    y: 3

    Behavior on x {
      NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.outCurve }
    }
  }
  Row {
    anchors.fill: parent

    Repeater {
      model: control.texts

      Choice {
        id: segment
        required property int index
        required property string modelData

        chosen: index === control.current
        height: control.height
        objectName: control.name + "." + index
        text: modelData
        width: control.width / control.texts.length
        onClicked: control.chosen(index)

        background: Item {
          FocusRing {
            anchors.margins: 0
            control: segment
            cornerRadius: segment.height / 2 - 3
          }
        }
        contentItem: AppText {
          color: segment.chosen ? Theme.page : segment.hovered ? Theme.text : Theme.text70
          font.weight: segment.chosen ? Font.Bold : Font.Medium
          horizontalAlignment: Text.AlignHCenter
          leftPadding: 8
          maxScale: 1.2
          rightPadding: 8
          size: 13
          text: segment.text
          verticalAlignment: Text.AlignVCenter

          Behavior on color {
            ColorAnimation { duration: Theme.stateTime }
          }
        }
      }
    }
  }
}

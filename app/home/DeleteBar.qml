import QtQuick
import Vantrel

// Deletes what is chosen while the home page is edited. It floats in from below.
PlainButton {
  id: bar
  property bool shown: false

  anchors.bottom: parent.bottom
  anchors.bottomMargin: shown ? 8 : -height
  anchors.left: parent.left
  anchors.leftMargin: Theme.edge
  anchors.right: parent.right
  anchors.rightMargin: Theme.edge
  enabled: shown
  height: 60
  objectName: "home.edit.delete"
  opacity: shown ? 1 : 0
  text: Texts.text("delete")
  visible: opacity > 0

  Behavior on anchors.bottomMargin {
    NumberAnimation {
      duration: Theme.moving(220)
      easing.bezierCurve: bar.shown ? Theme.outCurve : Theme.inCurve
    }
  }
  Behavior on opacity {
    NumberAnimation { duration: Theme.moving(220) }
  }

  background: Item {
    SoftRect {
      anchors.fill: parent
      blur: 18
      colors: [Qt.rgba(0, 0, 0, 0.45)]
      drop: 6
      radius: Theme.rowRadius
    }
    Rectangle {
      anchors.fill: parent
      color: bar.down ? Qt.lighter(Theme.card, 1.4) : bar.hovered ? Qt.lighter(Theme.card, 1.2)
                                                                  : Theme.card
      radius: Theme.rowRadius

      Behavior on color {
        ColorAnimation { duration: Theme.fadeTime }
      }
    }
    FocusRing {
      control: bar
      cornerRadius: Theme.rowRadius
    }
  }
  // qmllint disable unqualified
  contentItem: Later {
    wanted: bar.visible

    Item {
      Row {
        anchors.centerIn: parent
        spacing: 8

        Icon {
          anchors.verticalCenter: parent.verticalCenter
          color: "#F44336"
          picture: "bin"
          size: 24
        }
        AppText {
          anchors.verticalCenter: parent.verticalCenter
          size: 16
          text: bar.text
        }
      }
    }
  }
}

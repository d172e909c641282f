import QtQuick
import Vantrel

// Tells that there is new firmware, and leads to it. Can be waved away.
Item {
  id: banner
  property string message

  signal opened
  signal dismissed

  clip: true
  height: message ? panel.height + 16 : 0
  objectName: "firmware_update_notice"
  opacity: message ? 1 : 0
  visible: height > 0

  Behavior on height {
    NumberAnimation { duration: Theme.pageTime; easing.bezierCurve: Theme.outCurve }
  }
  Behavior on opacity {
    NumberAnimation { duration: Theme.pageTime }
  }

  // qmllint disable unqualified
  Later {
    id: panel
    wanted: banner.message
    width: parent.width - 2 * x
    x: Theme.edge
    y: 8

    PlainButton {
      id: button
      Accessible.description: label.text
      Accessible.name: title.text
      height: row.implicitHeight + 24
      objectName: "firmware_notice_open"
      onClicked: banner.opened()

      background: Rectangle {
        border.color: Theme.faintLine
        color: button.down ? Qt.lighter(Theme.card, 1.3)
                           : button.hovered ? Qt.lighter(Theme.card, 1.15) : Theme.card
        radius: Theme.bannerRadius

        Behavior on color {
          ColorAnimation { duration: Theme.fadeTime }
        }
        FocusRing { control: button }
      }

      Item {
        id: row
        anchors.fill: parent
        anchors.margins: 12
        implicitHeight: Math.max(sign.height, words.height)

        Rectangle {
          id: sign
          anchors.left: parent.left
          anchors.verticalCenter: parent.verticalCenter
          color: Qt.alpha(Theme.orange, 0.16)
          height: 42
          radius: 21
          width: 42

          Icon {
            anchors.centerIn: parent
            color: Theme.orange
            picture: "device_management/firmware-update"
            size: 24
          }
        }
        Column {
          id: words
          anchors.left: sign.right
          anchors.margins: 12
          anchors.right: ends.left
          anchors.verticalCenter: parent.verticalCenter
          spacing: 2

          AppText {
            id: title
            font.weight: Font.Bold
            text: Texts.text("firmware_notice_title")
            width: parent.width
          }
          AppText {
            id: label
            property string told  // Stays while the banner closes.

            color: Theme.text70
            maximumLineCount: 5
            size: 12
            text: told + " " + Texts.text("firmware_notice_link")
            width: parent.width
            wrapMode: Text.Wrap

            Binding on told {
              restoreMode: Binding.RestoreNone
              value: banner.message
              when: banner.message
            }
          }
        }
        Row {
          id: ends
          anchors.right: parent.right
          anchors.verticalCenter: parent.verticalCenter
          spacing: 12

          Icon {
            anchors.verticalCenter: parent.verticalCenter
            color: Theme.grey
            mirror: button.mirrored
            picture: "forward"
            size: 16
          }
          RoundButton {
            objectName: "firmware_notice_close"
            picture: "close"
            text: Texts.text("firmware_notice_dismiss")
            onClicked: banner.dismissed()
          }
        }
      }
    }
  }
}

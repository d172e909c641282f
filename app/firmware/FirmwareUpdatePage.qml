import QtQuick
import QtQuick.Layouts
import Vantrel

// Brings new firmware to one light. Once the light knows of it, nobody can leave before the end.
Page {
  id: page
  required property FirmwareUpdateScreen controller

  readonly property string questionOnClosing: Texts.text("firmware_close_question")

  hasUnsavedWork: !controller.canLeave
  holdsBack: controller.updating
  showsBack: controller.canLeave
  title: controller.title

  onLeaveRequested: if (controller.leave()) Navigator.pop()

  Connections {
    function onCloseRequested() { page.backRequested() }
    target: page.controller
  }
  Announcer {  // Not each second that is counted.
    text: page.controller.failed ? page.controller.status + ". " + page.controller.message
                                 : page.controller.status.split(" (")[0]
  }
  Announcer {
    readonly property int percent: 10 * Math.floor(10 * page.controller.progress)

    text: page.controller.updating && percent > 0 ? percent + "%" : ""
  }
  Scroller {
    anchors.fill: parent

    Column {
      id: column
      spacing: Theme.gap
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      PlainCard {
        width: parent.width

        RowLayout {
          spacing: Theme.edge
          width: parent.width

          DeviceIcon {
            number: page.controller.iconNumber
            size: 40
          }
          ColumnLayout {
            Layout.fillWidth: true
            spacing: 4

            AppText {
              Layout.fillWidth: true
              font.weight: Font.DemiBold
              size: 16
              text: page.controller.lightName
              wrapMode: Text.Wrap
            }
            AppText {
              Accessible.name: text
              Accessible.role: Accessible.StaticText
              Layout.fillWidth: true
              color: Theme.text70
              elide: Text.ElideNone
              objectName: "firmware_update_status"
              text: page.controller.status
              wrapMode: Text.Wrap
            }
            AppText {
              Layout.fillWidth: true
              color: Theme.grey
              size: 13
              text: page.controller.newVersion
              visible: text
            }
          }
          Icon {
            color: page.controller.failed ? Theme.orange : Theme.blue
            picture: page.controller.failed ? "warning" : "done"
            size: 24
            visible: page.controller.failed || page.controller.succeeded
          }
        }
      }
      PlainCard {
        objectName: "firmware_update_message"
        width: parent.width

        AppText {
          color: Theme.text90
          elide: Text.ElideNone
          text: page.controller.message
          width: parent.width
          wrapMode: Text.Wrap
        }
      }
      ProgressLine {
        done: page.controller.progress
        objectName: "firmware_update_progress"
        visible: page.controller.updating
        width: parent.width
      }
      Column {
        spacing: 8
        visible: page.controller.releaseNotes
        width: parent.width

        AppText {
          Accessible.name: text
          Accessible.role: Accessible.Heading
          color: Theme.text70
          size: 13
          text: Texts.text("firmware_release_notes")
          topPadding: 8
        }
        PlainCard {
          width: parent.width

          AppText {
            elide: Text.ElideNone
            text: page.controller.releaseNotes
            textFormat: Text.PlainText
            width: parent.width
            wrapMode: Text.Wrap
          }
        }
      }
      Item {
        implicitHeight: action.height + 8
        objectName: "firmware.update.action"
        width: parent.width

        PillButton {
          id: action
          accent: Theme.blue
          enabled: page.controller.canAct
          height: 48
          objectName: page.controller.actionName
          text: page.controller.actionText
          width: parent.width
          y: 8
          onClicked: page.controller.act()
        }
      }
    }
  }
}

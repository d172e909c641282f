import QtQuick
import QtQuick.Layouts
import Vantrel

// One light in a list of settings: how it is, and whether newer firmware waits for it.
PlainButton {
  id: row
  required property PairedLight light

  Accessible.description: status.text + (news.visible ? ", " + Texts.text("updateAvailable") : "")
  enabled: !light.takesFirmware
  horizontalPadding: Theme.edge
  implicitHeight: Math.max(64, implicitContentHeight + topPadding + bottomPadding)
  implicitWidth: parent ? parent.width : 0
  objectName: light.deviceId
  text: light.name
  verticalPadding: 10

  background: RowGround { row: row }
  contentItem: RowLayout {
    spacing: 12

    DeviceIcon {
      number: row.light.iconNumber
      size: 32
    }
    ColumnLayout {
      Layout.fillWidth: true
      spacing: 2

      AppText {
        Layout.fillWidth: true
        maximumLineCount: 2
        text: row.text
        wrapMode: Text.Wrap
      }
      Flow {
        Layout.fillWidth: true

        AppText {
          id: status
          color: Theme.grey
          size: 12
          text: row.light.takesFirmware ? Texts.text("device_management_updating")
                                        : row.light.presence
        }
        AppText {
          id: news
          color: Theme.editBlue
          size: 12
          text: " · " + Texts.text("updateAvailable")
          visible: row.light.offeredFirmware > 0 && !row.light.takesFirmware
        }
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.grey
        size: 12
        text: Texts.text("device_management_info_pending")
        visible: !row.light.known
        wrapMode: Text.Wrap
      }
    }
    Icon {
      color: Theme.grey
      mirror: row.mirrored
      picture: "forward"
      size: 16
    }
  }
}

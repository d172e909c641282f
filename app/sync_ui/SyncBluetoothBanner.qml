import QtQuick
import QtQuick.Layouts
import Vantrel

// Why no light can follow: the computer has no Bluetooth, or it is off.
Rectangle {
  id: banner
  property bool isOff: false

  signal settingsRequested

  readonly property color accent: isOff ? Theme.amber : Theme.red
  readonly property string subject: isOff ? "desktop_bt_off" : "desktop_bt_no_hardware"

  Layout.fillWidth: true
  border.color: Qt.alpha(accent, 0.5)
  color: Qt.tint(Theme.page, Qt.alpha(accent, 0.16))
  implicitHeight: row.implicitHeight + 28
  radius: Theme.rowRadius

  RowLayout {
    id: row
    spacing: 12
    width: parent.width - 32
    x: 16
    y: 14

    Icon {
      color: banner.accent
      picture: banner.isOff ? "bluetooth" : "bluetoothOff"
      size: 24
    }
    ColumnLayout {
      spacing: 4

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.fillWidth: true
        color: banner.accent
        font.weight: Font.DemiBold
        text: Texts.text(banner.subject + "_title")
        wrapMode: Text.Wrap
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.text70
        size: 13
        text: Texts.text(banner.subject + "_desc")
        wrapMode: Text.Wrap
      }
    }
    TextButton {
      color: banner.accent
      objectName: "sync.bluetooth"
      text: Texts.text("desktop_bt_turn_on")
      visible: banner.isOff
      onClicked: banner.settingsRequested()
    }
  }
}

import QtQuick
import QtQuick.Layouts
import Vantrel

// Lights behind a bridge get their firmware from there. None can be connected yet.
SettingGroup {
  title: Texts.text("bridge_update_title")

  RowLayout {
    height: implicitHeight + 2 * Theme.edge
    spacing: 12
    width: parent.width - 2 * x
    x: Theme.edge

    Icon {
      picture: "hub"
      size: 24
    }
    ColumnLayout {
      spacing: 4

      AppText {
        Layout.fillWidth: true
        text: Texts.text("bridge_update_not_connected")
        wrapMode: Text.Wrap
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.grey
        size: 12
        text: Texts.text("bridge_update_connect_hint")
        wrapMode: Text.Wrap
      }
    }
  }
}

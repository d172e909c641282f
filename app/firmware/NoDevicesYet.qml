pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// What somebody sees who has no light yet, with what to do before the search.
Scroller {
  id: view

  signal addRequested

  Column {
    id: column
    spacing: Theme.edge
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    y: Theme.edge

    Item { height: 24; width: 1 }
    Rectangle {
      anchors.horizontalCenter: parent.horizontalCenter
      color: Qt.alpha(Theme.blue, 0.16)
      height: 120
      radius: 60
      width: 120

      Icon {
        anchors.centerIn: parent
        color: Theme.editBlue
        picture: "device_management/lamp-column"
        size: 64
      }
    }
    AppText {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      size: 18
      text: Texts.text("device_management_empty_title")
      width: parent.width
      wrapMode: Text.Wrap
    }
    AppText {
      color: Theme.text70
      horizontalAlignment: Text.AlignHCenter
      text: Texts.text("device_management_empty_body")
      width: parent.width
      wrapMode: Text.Wrap
    }
    Item { height: 8; width: 1 }
    SettingGroup {
      title: Texts.text("device_management_before_start")

      Repeater {
        model: [
          ["power", "device_management_tip_power"],
          ["device_management/phone-nearby", "device_management_tip_distance"],
          ["device_management/scanning", "device_management_tip_scan"]
        ]
        delegate: DividedRow {
          id: place
          required property var modelData

          RowLayout {
            height: Math.max(56, implicitHeight + 20)
            spacing: 12
            width: parent.width - 2 * x
            x: Theme.edge

            Icon {
              color: Theme.editBlue
              picture: place.modelData[0]
              size: 24
            }
            AppText {
              Layout.fillWidth: true
              elide: Text.ElideNone
              text: Texts.text(place.modelData[1])
              wrapMode: Text.Wrap
            }
          }
        }
      }
    }
    PillButton {
      accent: Theme.blue
      implicitHeight: 48
      objectName: "device_management_first_light"
      text: Texts.text("addLight")
      width: parent.width
      onClicked: view.addRequested()
    }
  }
}

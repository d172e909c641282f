pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// All lights, their firmware, and the way to the settings of each.
Page {
  id: page
  required property DeviceManagementController controller
  required property SceneDeviceScope scope

  title: Texts.text("device_management_title")

  actions: RoundButton {
    accent: Theme.blue
    objectName: "device_management_add"
    picture: "add"
    text: Texts.text("addLight")
    onClicked: page.controller.addLight()
  }

  PulledScroller {
    anchors.fill: parent
    visible: lights.count > 0
    onPulled: page.controller.check()

    Column {
      id: column
      spacing: 20
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      PlainCard {
        objectName: "device_management_firmware_row"
        visible: page.controller.updateNames
        width: parent.width

        GridLayout {
          columnSpacing: 12
          columns: parent.width < 340 || UiPrefs.textScale > 22 / 17 ? 1 : 2
          rowSpacing: 12
          width: parent.width

          RowLayout {
            spacing: 12

            Icon {
              color: Theme.editBlue
              picture: "device_management/firmware-update"
              size: 28
            }
            ColumnLayout {
              spacing: 4

              AppText {
                Layout.fillWidth: true
                font.weight: Font.DemiBold
                text: Texts.text("device_management_available_firmware")
                wrapMode: Text.Wrap
              }
              AppText {
                Layout.fillWidth: true
                color: Theme.text70
                maximumLineCount: 4
                size: 12
                text: page.controller.updateNames
                wrapMode: Text.Wrap
              }
            }
          }
          PillButton {
            Layout.alignment: Qt.AlignRight
            accent: Theme.blue
            enabled: page.controller.canUpdate
            objectName: "device_management_update"
            text: Texts.text("update")
            onClicked: page.controller.updateFirst()
          }
        }
      }
      SettingGroup {
        title: Texts.text("device_management_devices")

        Repeater {
          id: lights
          model: page.scope.lights
          delegate: DividedRow {
            id: place
            required property PairedLight light

            DeviceListRow {
              light: place.light
              width: parent.width
              onClicked: page.controller.openSettings(place.light)
            }
          }
        }
      }
      PillButton {
        busy: page.controller.checking
        enabled: !page.controller.checking
        implicitHeight: 48
        objectName: "device_management_check"
        picture: "device_management/check-update"
        text: Texts.text(page.controller.checking ? "Checking for updates..." : "check_for_updates")
        width: parent.width
        onClicked: page.controller.check()
      }
      AppText {
        id: failure
        color: Theme.grey
        horizontalAlignment: Text.AlignHCenter
        text: Texts.text("device_management_check_failed")
        visible: page.controller.checkFailed
        width: parent.width
        wrapMode: Text.Wrap
      }
      Announcer { text: failure.visible ? failure.text : "" }
    }
  }
  NoDevicesYet {
    anchors.fill: parent
    visible: lights.count === 0
    onAddRequested: page.controller.addLight()
  }
}

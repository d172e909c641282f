pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// Which lights have newer firmware waiting, and a way to ask for it.
Page {
  id: page
  required property FirmwareCenterController controller
  required property SceneDeviceScope scope

  title: Texts.text("firmware_update")

  Scroller {
    anchors.fill: parent
    objectName: "firmware_update_center"

    Column {
      id: column
      spacing: 24
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      SettingGroup {
        title: Texts.text("firmware_ble_lights")

        AppText {
          color: Theme.grey
          horizontalAlignment: Text.AlignHCenter
          padding: Theme.edge
          text: Texts.text("firmware_no_ble_lights")
          visible: lights.count === 0
          width: parent.width
          wrapMode: Text.Wrap
        }
        Repeater {
          id: lights
          model: page.scope.lights
          delegate: DividedRow {
            id: place
            required property PairedLight light

            SettingRow {
              enabled: leadsOn && !place.light.takesFirmware
              leadsOn: place.light.offeredFirmware > 0
              note: place.light.takesFirmware ? Texts.text("firmware_update_updating")
                    : place.light.halfUpdated ? Texts.text("firmware_update_unfinished")
                    : leadsOn ? Texts.withParams("firmware_target_version",
                                                 { version: place.light.offeredFirmware })
                              : Texts.text("firmware_no_update_available")
              objectName: "firmware_center_device_" + place.light.deviceId
              opacity: 1  // It still tells how the light is.
              picture: "bulb"
              text: place.light.name
              onClicked: page.controller.openUpdate(place.light)
            }
          }
        }
      }
      PillButton {
        accent: Theme.blue
        enabled: !page.controller.checking
        implicitHeight: 48
        objectName: "firmware_center_check"
        text: Texts.text(page.controller.checking ? "Checking for updates..." : "check_for_updates")
        width: parent.width
        onClicked: page.controller.check()
      }
      BridgeUpdateSection {}
    }
  }
}

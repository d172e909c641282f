pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// What a light does when its power comes back.
DonePage {
  id: page
  required property DevicePowSettingController controller

  doneName: "power_on_done"
  hasChanges: controller.hasChanges
  title: Texts.text("power")
  onDone: controller.saveSettings()

  Connections {
    function onSaved() { page.backRequested() }
    target: page.controller
  }
  SettingGroup {
    title: Texts.text("Tip: Choose what action the light should perform when powered on through a "
                      + "traditional light switch or after a power outage.")
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    y: Theme.edge

    Repeater {
      model: [
        [LightEnums.PowerOnOption.DefaultOption, "sun", "defaultLight", "warmWhiteMaxBrightness"],
        [LightEnums.PowerOnOption.LastUsed, "replay", "lastTimeOpened", "lastUsedSettings"],
        [LightEnums.PowerOnOption.PowerRecovery, "bolt", "powerOutageWakeUp", "powerRecoveryOption",
         "powerRecoveryRule"]
      ]
      delegate: DividedRow {
        id: place
        required property var modelData

        ChoiceRow {
          chosen: page.controller.option === place.modelData[0]
          note: place.modelData.slice(3).map(each => Texts.text(each)).join("\n")
          objectName: "power_on_" + place.modelData[0]
          picture: place.modelData[1]
          text: Texts.text(place.modelData[2])
          onClicked: page.controller.choose(place.modelData[0])
        }
      }
    }
  }
}

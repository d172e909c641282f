import QtQuick
import Vantrel

// Which kind of switch is on the wall.
DonePage {
  id: page
  required property DeviceSettingsController controller
  property int selected: controller.switchType  // The light's, until it is changed here.

  doneName: "switch_type_done"
  hasChanges: selected !== controller.switchType
  title: Texts.text("switchType")
  onDone: controller.saveSwitchType(selected)

  Connections {
    function onSaved() { page.backRequested() }
    target: page.controller
  }
  SettingGroup {
    title: Texts.text("switchTypeTip")
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    y: Theme.edge

    ChoiceRow {
      chosen: page.selected === LightEnums.SwitchType.PushButton
      note: Texts.text("pushButtonDescription")
      objectName: "switch_type_push"
      text: Texts.text("pushButton")
      onClicked: page.selected = LightEnums.SwitchType.PushButton
    }
    Divider {}
    ChoiceRow {
      chosen: page.selected === LightEnums.SwitchType.RockerSwitch
      note: Texts.text("rockerSwitchDescription")
      objectName: "switch_type_rocker"
      text: Texts.text("rockerSwitch")
      onClicked: page.selected = LightEnums.SwitchType.RockerSwitch
    }
  }
}

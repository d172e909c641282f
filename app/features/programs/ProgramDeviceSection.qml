pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The programs of one light, two in a row, under its name.
Column {
  id: section
  required property PairedLight light
  required property ProgramsController controller
  readonly property ProgramList programs: controller.programsOf(light)

  spacing: 10
  visible: programs.count > 0

  Row {
    Accessible.name: name.text + (status.visible ? ", " + status.text : "")
    Accessible.role: Accessible.Heading
    spacing: 8
    width: parent.width

    AppText {
      id: name
      color: Theme.grey
      font.capitalization: Font.AllUppercase
      font.weight: Font.DemiBold
      size: 12
      text: section.light.name
      width: Math.min(implicitWidth, parent.width - status.implicitWidth - parent.spacing)
    }
    AppText {
      id: status
      color: Theme.red
      font.weight: Font.DemiBold
      size: 12
      text: section.light.presence
      visible: !section.light.ready
    }
  }
  Grid {
    columnSpacing: 10
    columns: 2
    rowSpacing: 10
    width: parent.width

    Repeater {
      model: section.programs
      delegate: ProgramCard {
        required property int slot

        lightName: section.light.name
        objectName: "program." + section.light.name + "." + slot
        ready: section.light.ready
        width: (section.width - 10) / 2
        onOpened: section.controller.openProgramEditor(section.light, slot)
        onSwitched: active => section.controller.setProgramEnabled(section.light, slot, active)
      }
    }
  }
}

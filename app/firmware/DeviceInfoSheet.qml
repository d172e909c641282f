pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// What a light is, and which versions it runs.
Sheet {
  id: sheet
  required property DeviceSettingsController controller

  first: closeRow
  title: Texts.text("modelAndHardware")

  Rectangle {
    border.color: Theme.faintLine
    color: Theme.card
    height: rows.height
    radius: Theme.cardRadius
    width: parent.width - 2 * x
    x: Theme.edge

    Column {
      id: rows
      width: parent.width

      FactRow { label: Texts.text("modelNumber"); value: sheet.controller.modelNumber }
      Divider {}
      FactRow { label: Texts.text("hardwareVersion"); value: sheet.controller.hardwareVersion }
      Divider {}
      FactRow { label: Texts.text("boostVersion"); value: sheet.controller.bootVersion }
      Divider {}
      FactRow { label: Texts.text("softwareVersion"); value: sheet.controller.softwareVersion }
      Divider {}
      FactRow { label: Texts.text("firmwareType"); value: sheet.controller.firmwareType }
    }
  }
  Item { height: 16; width: 1 }
  Divider {}
  SheetRow {
    id: closeRow
    objectName: "device_info_close"
    text: Texts.text("close")
    onClicked: sheet.close()
  }
}

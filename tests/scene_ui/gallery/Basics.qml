import QtQuick
import Vantrel

Page {
  id: page
  title: "Settings"
  focus: true
  LayoutMirroring.childrenInherit: true
  LayoutMirroring.enabled: Theme.rightToLeft
  actions: RoundButton { picture: "add"; text: "Add light" }

  Flickable {
    anchors.fill: parent
    contentHeight: column.height

    Column {
      id: column
      spacing: 12
      width: parent.width

      SettingRow { picture: "more"; text: "Device management"; value: "3 lights" }
      SettingRow { text: "Check for updates"; value: "v1.2.0"; marked: true; note: "A new version is ready." }
      SettingRow { text: "Einstellungen für die Wiederherstellung nach einem Stromausfall"; value: "Zuletzt verwendet"; note: "Gilt für alle Leuchten dieses Raums, die gerade verbunden sind." }
      SettingRow { text: "Follow music"; leadsOn: false; Toggle { checked: true } }
      SettingRow { text: "Off"; leadsOn: false; enabled: false; Toggle {} }
      Row {
        spacing: 12
        x: 16
        PillButton { text: "Done" }
        PillButton { text: "Save"; accent: Theme.blue }
        PillButton { text: "Save"; accent: Theme.blue; busy: true }
        PillButton { picture: "more" }
        PillButton { text: "Off"; enabled: false }
      }
      Row {
        spacing: 12
        x: 16
        RoundButton { picture: "back"; text: "Back"; focus: true }
        RoundButton { picture: "add"; text: "Add"; accent: Theme.blue }
        RoundButton { picture: "close"; text: "Close"; enabled: false }
      }
      SheetRow { text: "Copy"; pill: true; onClicked: sheet.open() }
      SheetRow { text: "Delete"; pill: true; color: Theme.red; onClicked: confirm.open() }
    }
  }
  ConfirmSheet {
    id: confirm
    message: "Are you sure you want to restore this device to factory settings? The device will disconnect and lose all associated settings."
    note: "Scan for the device and add it again after switching firmware."
    actionLabel: "Restore Factory Settings"
    onConfirmed: toast.show("Restored")
  }
  Toast { id: toast }
  Timer { interval: 1; running: true; onTriggered: confirm.open() }
  Component.onCompleted: { toast.show("Copied to the clipboard", 2000, "done") }
}

import QtQuick
import Vantrel

// Each sheet over a page; `shown` opens one at once.
Page {
  id: page
  property string shown: ""

  showsBack: false
  title: Texts.text("settings")
  onShownChanged: opener.start()

  Timer {
    id: opener
    interval: 1
    onTriggered: ({rename: rename, confirm: confirm, credit: credit, actions: actions})[page.shown].open()
  }
  Column {
    spacing: 12
    width: parent.width

    SheetRow { pill: true; text: Texts.text("modifierDeviceName"); onClicked: rename.open() }
    SheetRow { pill: true; text: Texts.text("restoreFactorySettings"); onClicked: confirm.open() }
    SheetRow { pill: true; text: "Credits"; onClicked: credit.open() }
    SheetRow { pill: true; text: "Actions"; onClicked: actions.open() }
  }

  RenameSheet {
    id: rename
    currentName: Texts.text("light")
    leading: DeviceIcon { color: Theme.grey; number: 4; size: 28 }
    onSave: name => name === "x" ? fail("Could not be saved") : finish(name)
  }
  ConfirmSheet {
    id: confirm
    actionLabel: Texts.text("restoreFactorySettings")
    message: Texts.text("confirmFactoryReset")
    note: Texts.text("firmware_switch_pair_again")
  }
  ImageCreditSheet {
    id: credit
    author: "Anna Beispiel"
    license: "CC BY-SA 4.0"
    source: "https://pictures.example/northern-lights/over-the-mountains-in-winter"
    title: "Northern lights"
  }
  Sheet {
    id: actions
    title: "Northern lights"

    SheetRow { pill: true; text: Texts.text("copy") }
    Item { height: 12; width: 1 }
    SheetRow { color: Theme.red; pill: true; text: Texts.text("deleteScene") }
  }
}

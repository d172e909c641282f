import QtQuick
import Vantrel

// Each sheet and each short word over a page; `shown` opens one at once.
Page {
  id: page
  property string shown

  function show(name: string) {
    ({rename, failed, scene, confirm, plain, credit, actions, long: endless})[name]?.open()
    if (name === "failed") failed.fail(samples.note)
    if (name === "toast") toast.show(samples.note, 600000)
    if (name === "notice") toast.notify(samples.setting, samples.note)
    if (name === "toastOverSheet") {
      actions.open()
      toast.show(samples.note, 600000)
    }
  }

  showsBack: false
  title: Texts.text("settings")
  onShownChanged: Qt.callLater(show, shown)

  Samples { id: samples }
  Column {
    spacing: 8
    width: parent.width

    Repeater {
      model: ["rename", "failed", "scene", "confirm", "plain", "credit", "actions", "long", "toast",
              "notice", "toastOverSheet"]
      SheetRow {
        required property string modelData
        text: modelData
        onClicked: page.show(modelData)
      }
    }
  }

  RenameSheet {
    id: rename
    objectName: "rename"
    currentName: samples.name
    leading: DeviceIcon { color: Theme.grey; number: 4; size: 28 }
    onSave: name => finish(name)
  }
  RenameSheet {
    id: failed
    objectName: "failed"
    currentName: samples.longName
    leading: DeviceIcon { color: Theme.grey; number: 4; size: 28 }
  }
  RenameSheet {
    id: scene
    objectName: "scene"
    hint: samples.scene
  }
  ConfirmSheet {
    id: confirm
    objectName: "confirm"
    actionLabel: Texts.text("restoreFactorySettings")
    message: Texts.text("confirmFactoryReset")
    note: Texts.text("firmware_switch_pair_again")
  }
  ConfirmSheet {
    id: plain
    objectName: "plain"
    actionLabel: Texts.text("discard")
    message: Texts.text("discardChanges")
  }
  ImageCreditSheet {
    id: credit
    objectName: "credit"
    author: "Anna Beispiel"
    license: "CC BY-SA 4.0"
    pictureName: samples.scene
    source: "https://pictures.example/northern-lights/over-the-mountains-in-winter"
  }
  Sheet {
    id: actions
    objectName: "actions"
    title: samples.scene

    SheetRow { text: Texts.text("copy") }
    Divider {}
    SheetRow { color: Theme.red; text: Texts.text("deleteScene") }
  }
  Sheet {  // Longer than the window: scrolls.
    id: endless
    objectName: "endless"
    title: samples.setting

    Repeater {
      model: 20
      SettingRow { required property int index; text: samples.longName; value: index }
    }
  }
  Toast { id: toast }
}

import QtQuick
import Vantrel

// Keeps what the wheel shows as a scene.
PillButton {
  id: button
  required property ColorPickerController picker

  objectName: "scene.save.open"
  text: Texts.text("save")
  visible: picker.pageMode === PickerEnums.PickerPage.StandardPage
           || picker.pageMode === PickerEnums.PickerPage.SpecialPage
  onClicked: sheet.open()

  PickerSaveSheet {
    id: sheet
    editedScene: button.picker.editedSceneName
    onFinished: choice => {
      if (choice === "update") button.picker.savePickerScene()
      if (choice !== "new") return
      naming.currentName = button.picker.defaultSceneName()
      naming.open()
    }
  }
  RenameSheet {
    id: naming
    heading: Texts.text("saveSceneAs")
    hint: Texts.text("inputSceneName")
    mayStay: true
    onSave: name => {
      if (button.picker.savePickerSceneAs(name)) finish(name)
      else fail(Texts.text("sceneSaveFailed"))
    }
  }
}

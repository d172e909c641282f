import QtQuick
import Vantrel

// Keeps what the wheel shows as a scene.
PillButton {
  id: button
  required property ColorPickerController picker
  property string offeredName

  objectName: "scene.save.open"
  text: Texts.text("save")
  visible: picker.pageMode === PickerEnums.PickerPage.StandardPage
           || picker.pageMode === PickerEnums.PickerPage.SpecialPage
  onClicked: sheet.open()

  // The sheets are made later, and know the button by its id all the same.
  // qmllint disable unqualified
  LaterSheet {
    id: sheet

    PickerSaveSheet {
      editedScene: button.picker.editedSceneName
      onFinished: choice => {
        if (choice === "update") button.picker.savePickerScene()
        if (choice !== "new") return
        button.offeredName = button.picker.defaultSceneName()
        naming.open()
      }
    }
  }
  LaterSheet {
    id: naming

    RenameSheet {
      currentName: button.offeredName
      heading: Texts.text("saveSceneAs")
      hint: Texts.text("inputSceneName")
      mayStay: true
      onSave: name => {
        if (button.picker.savePickerSceneAs(name)) finish(name)
        else fail(Texts.text("sceneSaveFailed"))
      }
    }
  }
}

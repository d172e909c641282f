import QtQuick
import Vantrel

// Where the colours go: finishes with "update" for the scene that is there, or with "new".
Sheet {
  id: sheet
  property string editedScene

  first: another
  spokenName: Texts.text("save")
  surface: Theme.saveSheet

  SheetRow {
    objectName: "scene.save.update"
    text: Texts.withParams("modifySceneAction", {name: sheet.editedScene})
    visible: sheet.editedScene !== ""
    onClicked: sheet.finish("update")
  }
  Divider {
    visible: sheet.editedScene !== ""
  }
  SheetRow {
    id: another
    objectName: "scene.save.new"
    text: Texts.text("saveAsNewSceneAction")
    onClicked: sheet.finish("new")
  }
}

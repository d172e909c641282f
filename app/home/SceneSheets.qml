import QtQuick
import Vantrel

// What can be done with one of the user's scenes, beside playing it.
Item {
  id: sheets
  property HomeSceneController controller
  property sceneTile tile

  function ask(controller: HomeSceneController, tile: sceneTile) {
    sheets.controller = controller
    sheets.tile = tile
    more.open()
  }

  Sheet {
    id: more
    first: copy
    spokenName: Texts.text("copy") + " / " + Texts.text("delete")
    spokenText: sheets.tile.name
    // The next sheet comes while this one goes: in between, the page would flash.
    onAboutToHide: {
      if (result === "copy") copyName.open()
      if (result === "delete") deletion.open()
    }

    SheetRow {
      id: copy
      objectName: "scene.copy"
      text: Texts.text("copy")
      onClicked: more.finish("copy")
    }
    Divider {}
    SheetRow {
      color: Theme.red
      objectName: "scene.delete"
      text: Texts.text("delete")
      onClicked: more.finish("delete")
    }
  }
  ConfirmSheet {
    id: deletion
    actionLabel: Texts.text("deleteScene")
    message: Texts.text("scene_delete_confirm_body")
    title: sheets.tile.name
    onConfirmed: sheets.controller.deleteScene(sheets.tile.id)
  }
  RenameSheet {
    id: copyName
    currentName: sheets.tile.name
    heading: Texts.text("saveSceneAs")
    hint: Texts.text("inputSceneName")
    mayStay: true
    onSave: name => {
      finish(name)
      sheets.controller.copyScene(sheets.tile.id, name)
    }
  }
}

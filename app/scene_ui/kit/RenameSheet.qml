import QtQuick
import Vantrel

// A new name for a light or a scene. `save` asks the page to keep it; the page answers with
// finish(name), or with fail(): then the sheet says so and stays open, and nothing typed is lost.
Sheet {
  id: sheet
  property string currentName
  property string hint: Texts.text("modifierDeviceName")
  property string heading: hint
  property string saveText: Texts.text("save")
  property bool mayStay: false  // The name that is there already will do.
  readonly property int maxLength: 32
  property alias leading: field.leading  // A picture before the name.
  property bool busy: false
  property string problem

  signal save(string name)

  readonly property string name: field.text.trim()
  readonly property bool isTooLong: name.length > maxLength
  readonly property bool canSave: !busy && name !== "" && (mayStay || name !== currentName)
                                  && !isTooLong

  function fail(message = Texts.text("name_not_saved")) {
    busy = false
    problem = message
  }
  function trySave() {
    if (busy) return
    if (!canSave) return announcer.say(state.text || counter.text)
    problem = ""
    busy = true
    save(name)
  }

  first: field
  spokenName: heading
  surface: Theme.renameSheet
  onAboutToShow: {
    busy = false
    problem = ""
    field.text = currentName
    field.selectAll()
  }

  Announcer {
    id: announcer
    text: sheet.problem || (sheet.isTooLong ? counter.text : "")
  }
  Item {
    height: Math.max(cancel.height, headline.height)
    width: parent.width

    TextButton {
      id: cancel
      anchors.left: parent.left
      anchors.leftMargin: 4
      objectName: "rename.cancel"
      text: Texts.text("cancel")
      onClicked: sheet.close()
    }
    WholeWords {
      id: headline
      anchors.centerIn: parent
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      maximumLineCount: 3
      size: 17
      text: sheet.heading
      width: parent.width - 2 * Math.max(cancel.width, saveButton.width) - 16
    }
    TextButton {
      id: saveButton
      anchors.right: parent.right
      anchors.rightMargin: 4
      color: Theme.blue
      enabled: sheet.canSave
      objectName: "rename.save"
      text: sheet.saveText
      onClicked: sheet.trySave()
    }
  }
  Item { height: 12; width: 1 }
  TextBox {
    id: field
    objectName: "rename.field"
    placeholderText: sheet.hint
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    onAccepted: sheet.trySave()
    onTextEdited: sheet.problem = ""
  }
  Item {
    height: Math.max(state.height, counter.height) + 8
    width: parent.width - 2 * Theme.edge - 8
    x: Theme.edge + 4

    AppText {
      id: state
      anchors.left: parent.left
      color: sheet.problem ? "#FF5252" : Theme.grey
      objectName: "rename.state"
      size: 12
      text: sheet.problem ? sheet.problem
            : sheet.name === sheet.currentName && !sheet.mayStay ? Texts.text("name_edit_unchanged")
            : sheet.name ? "" : Texts.text("name_edit_empty")
      width: parent.width - counter.width - 12
      wrapMode: Text.Wrap
      y: 8
    }
    AppText {
      id: counter
      anchors.right: parent.right
      color: field.length > sheet.maxLength ? "#FF5252" : Theme.grey
      size: 12
      text: field.length + "/" + sheet.maxLength
      y: 8
    }
  }
}

import QtQuick
import Vantrel

// Asks before a step that cannot be taken back. `confirmed` comes after the sheet has gone, and
// only when the person chose the action.
Sheet {
  id: sheet
  property string message
  property string note
  property string actionLabel

  signal confirmed

  first: cancel
  spokenName: title || message
  spokenText: (title ? message + " " : "") + note
  surface: Theme.confirmSheet
  onFinished: result => { if (result === true) confirmed() }

  answers: [
    Divider {},
    SheetRow {
      objectName: "confirm.action"
      color: Theme.red
      text: sheet.actionLabel
      onClicked: sheet.finish(true)
    },
    Divider {},
    SheetRow {
      id: cancel
      objectName: "confirm.cancel"
      text: Texts.text("cancel")
      onClicked: sheet.close()
    }
  ]

  AppText {
    horizontalAlignment: Text.AlignHCenter
    size: 16
    text: sheet.message
    width: parent.width - 2 * Theme.edge
    wrapMode: Text.Wrap
    x: Theme.edge
  }
  AppText {
    objectName: "confirm.note"
    color: Theme.text70
    horizontalAlignment: Text.AlignHCenter
    text: sheet.note
    topPadding: 8
    visible: text
    width: parent.width - 2 * Theme.edge
    wrapMode: Text.Wrap
    x: Theme.edge
  }
  Item { height: 16; width: 1 }
}

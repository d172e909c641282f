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

  // Both answers stay in sight. What does not fit above them scrolls, also with the arrow keys.
  Scroller {
    id: question
    clip: interactive
    contentHeight: words.height
    height: Math.min(words.height, Math.max(80, sheet.room - answers.height))
    width: parent.width

    Rectangle {  // Tells that there is more.
      color: Theme.white(0.4)
      height: question.visibleArea.heightRatio * question.height
      parent: question
      radius: 2
      visible: question.interactive
      width: 4
      x: parent.width - 8
      y: question.visibleArea.yPosition * question.height
    }
    Column {
      id: words
      width: parent.width - 2 * x
      x: Theme.edge

      AppText {
        horizontalAlignment: Text.AlignHCenter
        size: 16
        text: sheet.message
        width: parent.width
        wrapMode: Text.Wrap
      }
      AppText {
        color: Theme.text70
        horizontalAlignment: Text.AlignHCenter
        text: sheet.note
        topPadding: 8
        visible: text
        width: parent.width
        wrapMode: Text.Wrap
      }
    }
  }
  Column {
    id: answers
    function scroll(way: real) {
      const last = question.contentHeight - question.height
      question.contentY = Math.min(last, Math.max(0, question.contentY + way))
    }

    Keys.onDownPressed: scroll(40)
    Keys.onUpPressed: scroll(-40)
    topPadding: 16
    width: parent.width

    Divider {}
    SheetRow {
      objectName: "confirm.action"
      color: Theme.red
      text: sheet.actionLabel
      onClicked: sheet.finish(true)
    }
    Divider {}
    SheetRow {
      id: cancel
      objectName: "confirm.cancel"
      text: Texts.text("cancel")
      onClicked: sheet.close()
    }
  }
}

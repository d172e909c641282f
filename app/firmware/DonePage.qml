import Vantrel

// A page on which nothing counts before "Done". Whoever leaves without it is asked.
Page {
  id: page
  property bool hasChanges: false
  property string doneName  // Of its button.

  signal done

  hasUnsavedWork: hasChanges
  holdsBack: hasChanges
  onLeaveRequested: discard.open()

  // The button appears with the first change, before all that was read out: so it says what it is for.
  actions: TextButton {
    id: button
    color: Theme.editBlue
    objectName: page.doneName
    text: Texts.text("done")
    visible: page.hasChanges
    onClicked: page.done()

    Announcer { text: button.visible ? Texts.withParams("notSavedYet", {button: button.text}) : "" }
  }

  DiscardSheet {
    id: discard
    onConfirmed: Navigator.pop()
  }
}

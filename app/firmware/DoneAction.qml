import Vantrel

// Keeps the changes of a page. It appears with the first of them, before all that was read out: so it
// says what it is for.
TextButton {
  id: button
  color: Theme.editBlue
  text: Texts.text("done")

  Announcer { text: button.visible ? Texts.withParams("notSavedYet", {button: button.text}) : "" }
}

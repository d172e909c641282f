import QtQuick
import Vantrel

// Asks who leaves a page with something unsaved on it.
ConfirmSheet {
  id: sheet
  actionLabel: Texts.text("discard")
  message: Texts.text("discardChanges")

  readonly property Connections whenClosing: Connections {  // The window asks the same then.
    function onClosing() { sheet.close() }
    target: sheet.parent?.Window.window ?? null
  }
}

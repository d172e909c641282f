import QtQuick
import Vantrel

// Gives a scene its name, its light and its lights. Leaving with something unsaved is asked about.
FocusScope {
  id: page
  required property SceneCreationController controller  // Null: there is nothing to edit.
  readonly property string title: Texts.text(controller?.isEdit ? "editScene" : "createScene")
  readonly property bool holdsBack: controller && (controller.isBusy || controller.hasUnsavedChanges)

  signal backRequested
  signal leaveRequested

  // Whoever closes the window is asked, too. Whoever insists is not held back.
  function mayClose(): bool {
    if (!controller?.hasUnsavedChanges || controller.isBusy || discard.visible) return true
    discard.open()
    return false
  }

  Keys.onBackPressed: backRequested()
  Keys.onEscapePressed: backRequested()
  focus: true
  onLeaveRequested: if (!controller.isBusy) discard.open()

  Rectangle {
    anchors.fill: parent
    color: Theme.page
  }
  Loader {
    active: page.controller
    anchors.fill: parent
    focus: true

    // Made by the loader, and knows the page by its id all the same.
    // qmllint disable unqualified
    sourceComponent: SceneEditor {
      controller: page.controller
      focus: true
      onCloseRequested: page.backRequested()
    }
    // qmllint enable unqualified
  }
  ConfirmSheet {
    id: discard
    actionLabel: Texts.text("discard")
    message: Texts.text("discardChanges")
    onConfirmed: page.controller.confirmDiscard()
  }
}

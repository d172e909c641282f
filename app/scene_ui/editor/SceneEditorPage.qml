import QtQuick
import Vantrel

// Gives a scene its name, its light and its lights. Leaving with something unsaved is asked about.
FocusScope {
  id: page
  required property SceneCreationController controller  // Null: there is nothing to edit.
  readonly property string title: Texts.text(controller?.isEdit ? "editScene" : "createScene")
  readonly property bool hasUnsavedWork: controller && (controller.hasUnsavedChanges || !controller.isEdit)
  readonly property bool holdsBack: controller && (controller.isBusy || controller.hasUnsavedChanges)
  readonly property bool takesWhatIsPicked: controller !== null  // On the wheel above it, when that closes.

  signal backRequested
  signal leaveRequested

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
  DiscardSheet {
    id: discard
    onConfirmed: page.controller.confirmDiscard()
  }
}

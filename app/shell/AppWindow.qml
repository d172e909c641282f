import QtQuick
import Vantrel

// All that the window shows: the pages, one above the other, and a short word on top.
Rectangle {
  id: app

  property Item unsaved: null  // The page that would lose something.
  readonly property string question: unsaved?.questionOnClosing ?? Texts.text("discardChanges")

  // Also what lies below another page is not lost unasked.
  function mayClose(): bool {
    for (let i = 0; i < pages.count; ++i) {
      const page = pages.itemAt(i)?.content
      const isCovered = i < pages.count - 1
      if (!page?.hasUnsavedWork && !(isCovered && page?.takesWhatIsPicked)) continue
      unsaved = page
      discard.open()
      return false
    }
    const isTyping = Window.activeFocusItem?.canUndo ?? false  // Such as a name.
    unsaved = null
    if (isTyping) discard.open()
    return !isTyping
  }

  color: Theme.page

  LayoutMirroring.childrenInherit: true
  LayoutMirroring.enabled: Texts.rightToLeft

  Announcer { id: announcer }
  DragsInLayers {}
  PressingKeys {}
  SecondClick {}
  WheelBrake {}
  Connections {
    function onClosing(close) { close.accepted = app.mayClose() }
    target: app.Window.window
  }
  Repeater {
    id: pages
    model: Navigator
    delegate: RouteView {
      anchors.fill: parent
    }
  }
  // qmllint disable unqualified
  LaterSheet {
    id: discard

    ConfirmSheet {
      readonly property bool isNeeded: app.unsaved?.hasUnsavedWork ?? false

      actionLabel: Texts.text(app.unsaved?.questionOnClosing ? "close" : "discard")
      message: app.question
      onConfirmed: Qt.quit()
      onIsNeededChanged: if (!isNeeded) close()  // An update has ended.
    }
  }
  // qmllint enable unqualified
  LaterSheet {
    readonly property bool wanted: BluetoothGate.isClosed
    onWantedChanged: if (wanted) open()

    BluetoothOverlay {}
  }
  Later {
    id: words
    readonly property Toast toast: item as Toast

    anchors.fill: parent

    Toast {
      lift: 64  // The tabs, or a button that may be needed again.
    }
  }
  Connections {
    function onHideRequested() { words.toast?.hide() }
    function onToastRequested(message, isPale) {
      words.wanted = true
      words.toast.show(message)
      words.toast.pale = isPale
    }
    function onWordsRequested(words) { announcer.say(words) }
    function onNoticeRequested(title, message, atBottom, milliseconds, isWarning) {
      words.wanted = true
      words.toast.notify(title, message, atBottom, milliseconds)
      words.toast.warning = isWarning
    }
    target: Notices
  }
}

import QtQuick
import Vantrel

// A short word above everything, gone by itself. One for a window, as its last child:
//   toast.show("Copied")              at the bottom, 2 seconds
//   toast.notify("Tip", "Text")       with a title, at the top, 3 seconds
// A new word takes the place of the one before. Long ones stay until they are read.
Item {
  id: toast
  property bool atTop: false
  property real lift: 0  // What must stay in sight at the foot of the window.
  property bool pale: false  // Until the next word.
  property bool warning: false  // The same.

  function show(message: string, time = 2000) {
    display("", message, time, false)
  }
  function notify(title: string, message: string, atBottom = false, time = 3000) {
    display(title, message, time, !atBottom)
  }
  function hide() {
    timer.stop()
    panel.shown = false
  }
  function display(title, message, time, atTop) {
    toast.atTop = atTop
    toast.pale = false
    toast.warning = false
    heading.text = title
    words.text = message
    announcer.say(panel.Accessible.name)
    panel.shown = true
    const letters = Math.min(160, title.length + message.length)
    timer.interval = time + 60 * Math.max(0, letters - 40)
    timer.restart()
  }

  anchors.fill: parent

  Announcer { id: announcer }
  Timer {
    id: timer
    onTriggered: panel.shown = false
  }
  Item {  // Without a height: what lies over an open sheet keeps the mouse's wheel from it.
    LayoutMirroring.childrenInherit: true
    LayoutMirroring.enabled: Theme.rightToLeft
    parent: toast.Window.contentItem ?? toast
    width: toast.width
    z: 2000000  // Above open sheets, too.

    Rectangle {
      id: panel
      property bool shown: false

      Accessible.name: heading.text ? heading.text + ": " + words.text : words.text
      Accessible.role: Accessible.AlertMessage
      anchors.horizontalCenter: parent.horizontalCenter
      border.color: Theme.line
      color: toast.warning ? "#F44336" : toast.pale ? Theme.text : Theme.toast
      height: content.height + 24
      objectName: "toast"
      opacity: shown ? 1 : 0
      radius: Math.min(height / 2, Theme.bannerRadius)
      visible: opacity > 0
      width: content.width + 40
      y: toast.atTop ? Theme.edge + (shown ? 0 : -16)
                     : toast.height - height - 24 - toast.lift + (shown ? 0 : 16)

      Behavior on opacity {
        NumberAnimation { duration: Theme.stateTime }
      }
      Behavior on y {
        enabled: panel.visible
        NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.outCurve }
      }

      MouseArea {  // A click closes it, and reaches nothing that it covers.
        anchors.fill: parent
        enabled: panel.shown
        onClicked: toast.hide()
      }
      Column {
        id: content
        readonly property real room: Math.min(toast.width - 2 * Theme.edge, 480) - 40

        anchors.centerIn: parent
        spacing: 2
        width: Math.min(Math.max(heading.implicitWidth, words.implicitWidth), room)

        AppText {
          id: heading
          font.weight: Font.DemiBold
          visible: text
          width: parent.width
          wrapMode: Text.Wrap
        }
        AppText {
          id: words
          color: toast.pale ? Theme.page : Theme.text
          maximumLineCount: 10
          size: heading.visible ? 13 : 15
          width: parent.width
          wrapMode: Text.Wrap
        }
      }
    }
  }
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// Slides in from below over the page and takes the keyboard until it is done:
//   Sheet { id: sheet; title: "…"; AppText { … } }     sheet.open()
// Escape and a tap beside it close it without a result. `finished` comes once it is out of sight,
// so that the next sheet can open from there.
T.Popup {
  id: sheet
  property string title
  // For those who hear it: what it is, where it has no title, and what it asks.
  property string spokenName: title
  property string spokenText
  property var result
  property color surface: Theme.renameSheet
  property real maxWidth: Theme.contentWidth
  property Item first  // Has the keyboard whenever the sheet opens, not what was used the last time.
  default property alias content: column.data
  property alias answers: foot.data  // Below it, and in sight however long that is.

  signal finished(var result)

  readonly property int endSpace: 24
  // Of its height; it may still grow while it comes in.
  property real hiddenShare: 0

  function finish(value) {
    result = value
    close()
  }

  focus: true
  height: Math.min(implicitContentHeight + topPadding + bottomPadding,
                   parent ? parent.height * 0.9 : implicitContentHeight)
  modal: true
  padding: 0
  parent: T.Overlay.overlay
  width: parent ? Math.min(parent.width, maxWidth) : maxWidth
  x: parent ? (parent.width - width) / 2 : 0
  y: parent ? parent.height - height * (1 - hiddenShare) : 0

  onAboutToShow: {
    result = undefined
    if (first) first.focus = true
  }
  onClosed: finished(result)

  SpokenPopup {
    description: sheet.spokenText
    name: sheet.spokenName
    popup: sheet
  }
  T.Overlay.modal: Rectangle {
    color: Qt.rgba(0, 0, 0, 0.5)

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
  }
  background: Item {
    clip: true

    Rectangle {  // Reaches below the window, so that only the upper corners are round.
      border.color: Theme.faintLine
      color: sheet.surface
      height: parent.height + radius
      radius: Theme.sheetRadius
      width: parent.width
    }
  }
  contentItem: Item {
    implicitHeight: scroller.contentHeight + foot.height

    LayoutMirroring.childrenInherit: true
    LayoutMirroring.enabled: Theme.rightToLeft

    Scroller {
      id: scroller
      clip: interactive
      contentHeight: column.y + column.height + (foot.children.length > 0 ? 0 : sheet.endSpace)
      height: parent.height - foot.height
      width: parent.width

      Item {
        id: head
        height: sheet.title ? bar.height + heading.height + 24 : bar.height + 8
        width: parent.width

        Rectangle {
          id: bar
          anchors.horizontalCenter: parent.horizontalCenter
          color: Theme.white(0.2)
          height: 4
          radius: 2
          width: 36
          y: 8
        }
        AppText {
          id: heading
          Accessible.role: Accessible.Heading
          Accessible.name: text
          anchors.top: bar.bottom
          anchors.topMargin: 12
          font.weight: Font.DemiBold
          horizontalAlignment: Text.AlignHCenter
          maximumLineCount: 2
          size: 18
          text: sheet.title
          visible: text
          width: parent.width - 2 * Theme.edge
          wrapMode: Text.Wrap
          x: Theme.edge
        }
      }
      Column {
        id: column
        anchors.top: head.bottom
        anchors.topMargin: 8
        width: scroller.width
      }
    }
    Column {
      id: foot
      anchors.bottom: parent.bottom
      bottomPadding: children.length > 0 ? sheet.endSpace : 0
      width: parent.width

      Keys.onDownPressed: scroller.scrollBy(60)
      Keys.onUpPressed: scroller.scrollBy(-60)
    }
  }

  enter: Transition {
    NumberAnimation {
      duration: Theme.pageTime
      easing.bezierCurve: Theme.outCurve
      from: 1
      property: "hiddenShare"
      to: 0
    }
  }
  exit: Transition {
    NumberAnimation {
      duration: Theme.stateTime
      easing.bezierCurve: Theme.inCurve
      property: "hiddenShare"
      to: 1
    }
  }
}

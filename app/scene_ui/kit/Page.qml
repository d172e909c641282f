import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// A page of the window: a bar with the way back, the title and up to a few actions; below it the
// content, never wider than is pleasant to read. What is put into the page is laid out by itself:
//   Page { title: Texts.text("settings"); ListView { anchors.fill: parent } }
T.Page {
  id: page
  property bool showsBack: true
  property bool showsBar: true
  property real maxWidth: Theme.contentWidth
  property alias actions: actionRow.data
  default property alias content: body.data

  // A page with something unsaved, or a job under way, sets this. It is then asked to leave, and closes
  // itself when the person has agreed: Navigator.pop().
  property bool holdsBack: false
  // The window asks before it closes and takes this along.
  property bool hasUnsavedWork: false

  signal backRequested
  signal leaveRequested

  Accessible.name: title
  Accessible.role: Accessible.Pane  // Before Qt 6.8 it is a page tab nevertheless.
  Keys.onEscapePressed: if (showsBack) backRequested()
  Keys.onBackPressed: if (showsBack) backRequested()

  // Screen readers and the Tab key go through a page as it was put together: the title first.
  Component.onCompleted: {
    contentItem.parent = null
    contentItem.parent = page
  }

  focus: true
  contentHeight: body.childrenRect.height
  contentWidth: body.childrenRect.width
  implicitHeight: 780
  implicitWidth: 420

  background: Rectangle { color: Theme.page }
  header: Item {
    implicitHeight: Math.max(56, heading.implicitHeight + 16)
    visible: page.showsBar

    RowLayout {
      anchors.fill: parent
      // As wide as the content below.
      anchors.leftMargin: Theme.edge + Math.max(0, (parent.width - page.maxWidth) / 2)
      anchors.rightMargin: anchors.leftMargin
      spacing: 8

      RoundButton {
        Layout.alignment: Qt.AlignVCenter
        objectName: "page.back"
        picture: "back"
        pointsAlong: true
        text: Texts.text("back")
        visible: page.showsBack
        onClicked: page.backRequested()
      }
      WholeWords {
        id: heading
        Accessible.role: Accessible.Heading
        Accessible.name: text
        Layout.fillWidth: true
        font.weight: Font.DemiBold
        size: 18
        text: page.title
      }
      Row {
        id: actionRow
        Layout.alignment: Qt.AlignVCenter
        spacing: 8
      }
    }
  }
  contentItem: Item {
    Item {  // What scrolls stays below the title; what glows may reach a little into the bar.
      readonly property int reach: page.showsBar ? 8 : 0

      anchors.fill: parent
      anchors.topMargin: -reach
      clip: page.showsBar

      Item {
        id: body
        anchors.bottom: parent.bottom
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.top: parent.top
        anchors.topMargin: parent.reach
        width: Math.min(parent.width, page.maxWidth)
      }
    }
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The screens and windows that lights can follow. Closes with the place of the chosen one.
FocusScope {
  id: sheet
  required property list<syncSource> sources
  readonly property int maxWidth: 600
  readonly property string title: heading.text

  Keys.onEscapePressed: Navigator.pop()
  focus: true
  implicitHeight: Math.min(560, 88 + Math.max(1.5, sources.length) * 64)

  Rectangle {
    anchors.fill: parent
    color: "#1B1D2A"
  }
  AppText {
    id: heading
    Accessible.name: text
    Accessible.role: Accessible.Heading
    font.weight: Font.DemiBold
    size: 18
    text: Texts.withParams("screenToCapture", {count: sheet.sources.length})
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    y: 20
  }
  Divider {
    id: line
    y: 60
  }
  AppText {
    anchors.bottom: parent.bottom
    anchors.top: line.bottom
    color: Theme.text70
    horizontalAlignment: Text.AlignHCenter
    text: Texts.text("noScreenToCapture")
    verticalAlignment: Text.AlignVCenter
    visible: sheet.sources.length === 0
    width: parent.width - 64
    wrapMode: Text.Wrap
    x: 32
  }
  ListView {
    anchors.bottom: parent.bottom
    anchors.bottomMargin: 12
    anchors.top: line.bottom
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    model: sheet.sources
    width: parent.width

    FocusInSight {}
    delegate: SettingRow {
      id: row
      required property int index
      required property syncSource modelData

      focusPolicy: Qt.StrongFocus
      leadsOn: false
      note: modelData.program
      objectName: "sync.source." + index
      text: modelData.title
      width: ListView.view.width
      onClicked: Navigator.pop(index)

      leading: Icon {
        color: row.modelData.isScreen ? "#38D9F0" : Theme.text70
        picture: row.modelData.isScreen ? "monitor" : "window"
        size: 22
      }
      Divider {
        anchors.bottom: parent.bottom
        parent: row
        visible: row.index < sheet.sources.length - 1
      }
    }
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// Lights, screens or windows to choose from: one at a tap, or several and then "Done".
FocusScope {
  id: sheet
  required property string title
  required property list<syncOption> options
  required property string emptyText
  property int most: 1
  required property var chosen

  Keys.onEscapePressed: Navigator.pop()
  implicitHeight: Math.min(560, 132 + Math.max(1, options.length) * 60)

  Rectangle {
    anchors.fill: parent
    color: Theme.renameSheet
  }
  AppText {
    id: heading
    Accessible.name: text
    Accessible.role: Accessible.Heading
    font.weight: Font.DemiBold
    size: 18
    text: sheet.title
    width: parent.width - 130
    x: Theme.edge
    y: 22
  }
  PillButton {
    anchors.right: parent.right
    anchors.rightMargin: Theme.edge
    objectName: "sync.options.done"
    text: Texts.text("done")
    visible: sheet.most > 1
    y: 14
    onClicked: Navigator.pop(sheet.chosen)
  }
  AppText {
    anchors.centerIn: parent
    color: Theme.text70
    horizontalAlignment: Text.AlignHCenter
    text: sheet.emptyText
    visible: sheet.options.length === 0
    width: parent.width - 64
    wrapMode: Text.Wrap
  }
  ListView {
    anchors.bottom: parent.bottom
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: heading.bottom
    anchors.topMargin: 20
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    model: sheet.options

    delegate: SettingRow {
      id: row
      required property syncOption modelData
      readonly property bool isChosen: sheet.chosen.includes(modelData.id)

      Accessible.checked: isChosen
      leadsOn: false
      note: modelData.note
      objectName: "sync.option." + modelData.id
      text: modelData.name
      width: ListView.view.width
      onClicked: {
        if (sheet.most === 1) return Navigator.pop([modelData.id])
        const others = sheet.chosen.filter(id => id !== modelData.id)
        sheet.chosen = isChosen ? others : others.concat(modelData.id).slice(-sheet.most)
      }

      Icon {
        color: Theme.green
        opacity: row.isChosen ? 1 : 0
        picture: "done"
      }
    }
  }
}

import QtQuick
import QtQuick.Layouts
import Vantrel

// Tells of a newer program and leads to its download.
Item {
  id: dialog
  required property UpdateDialogController controller
  readonly property string title: heading.text

  signal backRequested

  Keys.onDownPressed: notesArea.scrollBy(60)
  Keys.onUpPressed: notesArea.scrollBy(-60)

  Connections {
    function onDone() { dialog.backRequested() }
    target: dialog.controller
  }
  Rectangle {
    anchors.fill: parent
    color: Qt.rgba(0, 0, 0, 0.5)

    TapHandler { onTapped: dialog.backRequested() }
  }
  Rectangle {
    anchors.centerIn: parent
    border.color: Theme.faintLine
    color: Theme.renameSheet
    height: Math.min(parent.height - 2 * Theme.edge, card.height + 40)
    radius: Theme.sheetRadius
    width: Math.min(420, parent.width - 2 * Theme.edge)

    TapHandler { gesturePolicy: TapHandler.WithinBounds }
    Scroller {
      anchors.fill: parent
      anchors.margins: 20
      clip: interactive
      endSpace: 0

      ColumnLayout {
        id: card
        spacing: 8
        width: parent.width

        RowLayout {
          Layout.fillWidth: true
          spacing: 12

          // A layout would leave the version where the title ended before it had its width.
          Column {
            Layout.fillWidth: true
            spacing: 4

            AppText {
              id: heading
              Accessible.name: text
              Accessible.role: Accessible.Heading
              font.weight: Font.DemiBold
              size: 18
              text: Texts.text("update_dialog_title")
              width: parent.width
              wrapMode: Text.Wrap
            }
            AppText {
              color: Theme.grey
              objectName: "update.version"
              size: 13
              text: dialog.controller.version
              width: parent.width
            }
          }
          RoundButton {
            Layout.alignment: Qt.AlignTop
            objectName: "update.close"
            picture: "close"
            text: Texts.text("close")
            onClicked: dialog.backRequested()
          }
        }
        AppText {
          Layout.topMargin: 8
          font.weight: Font.DemiBold
          text: Texts.text("release_notes")
        }
        Scroller {
          id: notesArea
          Layout.fillWidth: true
          Layout.preferredHeight: Math.min(240, notes.height)
          clip: true
          endSpace: 0

          AppText {
            id: notes
            color: Theme.text70
            elide: Text.ElideNone
            horizontalAlignment: undefined  // As their own letters run: they come from the server.
            objectName: "update.notes"
            text: dialog.controller.notes
            width: parent.width
            wrapMode: Text.Wrap
          }
        }
        PillButton {
          Layout.fillWidth: true
          Layout.topMargin: 12
          accent: Theme.blue
          enabled: !dialog.controller.busy
          focus: true
          implicitHeight: 46
          objectName: "update.now"
          text: Texts.text("update_now")
          onClicked: dialog.controller.startDownload()
        }
      }
    }
  }
}

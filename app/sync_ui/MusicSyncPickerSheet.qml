pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// Chooses the lights that follow music and the screen.
FocusScope {
  id: sheet
  required property MusicSyncDevicePicker controller
  readonly property int maxWidth: 600
  readonly property string title: heading.text
  readonly property real mostHeight: 0.78 * (Window.height || 780)

  Keys.onEscapePressed: Navigator.pop()
  focus: true
  implicitHeight: column.height

  Rectangle {
    anchors.fill: parent
    color: Theme.saveSheet
  }
  Column {
    id: column
    spacing: 16
    topPadding: 16
    width: parent.width

    RowLayout {
      spacing: 12
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      WholeWords {
        id: heading
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.fillWidth: true
        font.weight: Font.DemiBold
        size: 18
        text: Texts.text("rhythmSelectDevicesTitle")
      }
      AppText {
        Accessible.name: text
        color: sheet.controller.count < sheet.controller.most ? "#38D9F0" : Theme.amber
        font.weight: Font.Bold
        objectName: "sync.picker.count"
        text: sheet.controller.count + "/" + sheet.controller.most
      }
      RoundButton {
        objectName: "sync.picker.close"
        picture: "close"
        text: Texts.text("close")
        onClicked: Navigator.pop()
      }
    }
    TextButton {
      anchors.horizontalCenter: parent.horizontalCenter
      color: Theme.white(0.5)
      height: 108
      objectName: "sync.picker.add"
      text: Texts.text("rhythmAddDevicePrompt")
      visible: sheet.controller.lights.length === 0
      width: Math.min(implicitWidth, parent.width - 2 * Theme.edge)
      onClicked: {
        Navigator.pop()
        Navigator.open("/scan")
      }
    }
    Scroller {
      clip: interactive
      contentHeight: tiles.height
      height: Math.min(contentHeight, Math.max(sheet.mostHeight - 260, 112))  // A row at least.
      visible: sheet.controller.lights.length > 0
      width: parent.width

      Flow {
        id: tiles
        readonly property int room: parent.width - 2 * Theme.edge
        readonly property int tileWidth: room >= 280 ? Math.min((room - 16) / 3, 104) : 104
        readonly property int mostColumns: Math.max(1, Math.floor((room + 8) / (tileWidth + 8)))
        readonly property int columns: Math.min(mostColumns, sheet.controller.lights.length)

        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 8
        width: columns * (tileWidth + 8) - 8

        Repeater {
          model: sheet.controller.lights

          Item {  // Rows stand further apart than columns.
            id: place
            required property SyncPickerLight modelData

            height: 112
            width: tiles.tileWidth

            SelectTile {
              enabled: place.modelData.capable
              iconNumber: place.modelData.iconNumber
              kind: place.modelData.kind
              objectName: "sync.picker." + place.modelData.deviceId
              picture: place.modelData.picture
              ready: place.modelData.ready
              reason: place.modelData.capable ? "" : Texts.text("rhythm_capability_unsupported")
              selected: place.modelData.selected
              text: place.modelData.name
              width: parent.width
              onClicked: sheet.controller.toggle(place.modelData)
            }
          }
        }
      }
    }
    SettingRow {
      enabled: sheet.controller.canEditLayout
      objectName: "sync.picker.layout"
      picture: "room"
      text: Texts.text("rhythm_spatial_layout")
      width: parent.width
      onClicked: Navigator.pop(sheet.controller.result(true))
    }
    PillButton {
      accent: "#20C997"
      enabled: sheet.controller.canSave
      implicitHeight: 48
      objectName: "sync.picker.save"
      text: Texts.text("rhythm_save_selection")
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      onClicked: Navigator.pop(sheet.controller.result(false))
    }
    Item { height: 1; width: 1 }
  }
}

import QtQuick
import Vantrel

// Makes a palette: a tap on the wheel adds a colour, a drag changes it.
FocusScope {
  id: sheet
  required property RhythmPaletteEditor controller
  readonly property int maxWidth: 600
  readonly property string title: Texts.text("own_palette")

  Keys.onEscapePressed: Navigator.pop()
  focus: true
  implicitHeight: column.height

  Rectangle {
    anchors.fill: parent
    color: Theme.saveSheet
  }
  Column {
    id: column
    bottomPadding: 20
    width: parent.width

    PlainButton {
      id: handle
      height: 28
      objectName: "palette.close"
      text: Texts.text("close")
      width: parent.width
      onClicked: Navigator.pop()

      background: Item {
        Rectangle {
          anchors.centerIn: parent
          color: Theme.white(handle.hovered ? 0.4 : 0.2)
          height: 4
          radius: 2
          width: 36
        }
        FocusRing { control: handle }
      }
    }
    Item {
      height: 48
      width: parent.width

      SoftRect {
        anchors.fill: parent
        colors: sheet.controller.colors.length > 0 ? sheet.controller.colors : [Theme.white(0.06)]
        direction: SoftRect.Along
      }
      AppText {
        anchors.centerIn: parent
        color: Theme.text54
        horizontalAlignment: Text.AlignHCenter
        size: 13
        text: Texts.text("rhythmPaletteEditorHint")
        visible: sheet.controller.colors.length === 0
        width: parent.width - 2 * Theme.edge
        wrapMode: Text.Wrap
      }
    }
    Item {
      height: Math.min(356, sheet.Window.height * 0.9 - 142)  // All else has its place in a low window.
      width: parent.width

      PickerArea {
        id: area
        board: sheet.controller
        height: parent.height + 14
        width: parent.width
        y: -24

        MouseArea {
          id: wheel
          function add(x: real, y: real) {
            sheet.controller.addColor(Qt.point(area.disc.x + x, area.disc.y + y))
            announcer.say(Texts.namesOf(sheet.controller.colors))
          }

          Accessible.name: Texts.text("rhythmPaletteEditorHint")
          Accessible.onPressAction: add(width / 2, height / 2)
          Accessible.role: Accessible.Button
          Keys.onReturnPressed: add(width / 2, height / 2)
          Keys.onSpacePressed: add(width / 2, height / 2)
          activeFocusOnTab: true
          height: area.disc.height
          objectName: "palette.wheel"
          width: area.disc.width
          x: area.disc.x
          y: area.disc.y
          onClicked: mouse => add(mouse.x, mouse.y)

          Announcer { id: announcer }
          FocusRing {
            control: wheel
            cornerRadius: width / 2
          }
        }
      }
    }
    Row {
      anchors.horizontalCenter: parent.horizontalCenter
      spacing: 12

      PillButton {
        accent: Theme.red
        implicitHeight: 46
        objectName: "palette.delete"
        text: Texts.text("rhythmDelete")
        visible: sheet.controller.canDelete
        onClicked: Navigator.pop(sheet.controller.deleted())
      }
      PillButton {
        accent: enabled ? "#1F9D45" : Theme.white(0.2)
        enabled: sheet.controller.colors.length > 0
        implicitHeight: 46
        implicitWidth: Math.max(140, implicitContentWidth + 32)
        objectName: "palette.save"
        text: Texts.text("rhythmSave")
        onClicked: Navigator.pop(sheet.controller.saved())
      }
    }
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// How the selected strip is put up, so that each of its parts shines in the right colour.
Sheet {
  id: sheet
  required property LayoutDeviceListState controller
  readonly property SpatialLayoutController layout: controller.layout
  readonly property selectedPlacement light: layout.selected
  readonly property real mostHeight: parent ? 0.9 * parent.height : 700

  first: done
  maxWidth: 560
  spokenName: Texts.text("spatial_orientation_title")
  spokenText: question.text
  surface: Theme.saveSheet
  onOpened: layout.markOriented(light.deviceId)

  Connections {
    // The light was removed while one looked at it.
    function onSelectedChanged() { if (sheet.light.deviceId === "") sheet.close() }
    target: sheet.layout
  }

  Item {
    height: 52
    width: parent.width

    RoundButton {
      id: close
      anchors.left: parent.left
      anchors.leftMargin: 12
      objectName: "orientation.close"
      picture: "close"
      text: Texts.text("close")
      onClicked: sheet.close()
    }
    WholeWords {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      anchors.left: close.right
      anchors.leftMargin: 8
      anchors.right: done.left
      anchors.rightMargin: 8
      anchors.verticalCenter: close.verticalCenter
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      lineHeight: 0.9
      maxScale: 1.2
      size: 18
      text: Texts.text("spatial_orientation_title")
    }
    TextButton {
      id: done
      anchors.right: parent.right
      anchors.rightMargin: 8
      anchors.verticalCenter: close.verticalCenter
      color: Theme.editBlue
      objectName: "orientation.done"
      text: Texts.text("done")
      onClicked: sheet.close()
    }
  }
  Divider {}
  Item { height: 16; width: 1 }
  Rectangle {
    border.color: Theme.faintLine
    color: Theme.page
    height: canvas.height + 16
    radius: Theme.rowRadius
    width: parent.width - 2 * Theme.edge
    x: Theme.edge

    RoomCanvas {
      id: canvas
      anchors.centerIn: parent
      layout: sheet.layout
      onlyDeviceId: sheet.light.deviceId
      // Larger letters take some of its room, so that all choices can be seen.
      width: Math.min(parent.width - 16, (sheet.mostHeight - question.height - choices.height - 138) * aspect)
    }
  }
  AppText {
    id: question
    bottomPadding: 14
    horizontalAlignment: Text.AlignHCenter
    text: Texts.withParams(sheet.layout.isMusic ? "spatial_orientation_subtitle_music"
                                                : "spatial_orientation_subtitle_screen",
                           {name: sheet.light.name})
    topPadding: 16
    width: parent.width - 2 * Theme.edge
    wrapMode: Text.Wrap
    x: Theme.edge
  }
  Grid {
    id: choices
    columnSpacing: 12
    columns: 2
    rowSpacing: 12
    visible: sheet.controller.options.length > 0
    width: parent.width - 2 * Theme.edge
    x: Theme.edge

    Repeater {
      model: 6  // An upright strip has nothing to choose in the last two.

      OrientationTile {
        required property int index

        objectName: "orientation.option." + index
        option: sheet.controller.options[index]
        width: (parent.width - 12) / 2
        onClicked: sheet.controller.chooseOption(index)
      }
    }
  }
}

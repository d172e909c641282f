import QtQuick
import Vantrel

// One way to put up a light, with its picture. Without an option it is an empty place.
Choice {
  id: tile
  property var option

  Accessible.ignored: !enabled
  chosen: option !== undefined && option.isSelected
  enabled: option !== undefined
  implicitHeight: 72
  opacity: enabled ? 1 : 0.5
  text: option ? option.text : ""

  background: Rectangle {
    border.color: tile.chosen ? Theme.syncBlue : Theme.line
    border.width: tile.chosen ? 2 : 1
    color: tile.chosen ? Qt.alpha(Theme.syncBlue, tile.down ? 0.36 : 0.22)
                           : Theme.white(tile.down ? 0.12 : tile.hovered ? 0.08 : 0.04)
    radius: Theme.cardRadius

    Behavior on border.color {
      ColorAnimation { duration: Theme.moving(180) }
    }
    Behavior on color {
      ColorAnimation { duration: Theme.moving(180) }
    }
    FocusRing { control: tile }
  }
  contentItem: Item {
    Column {
      anchors.centerIn: parent
      // Shrinks rather than spills over.
      scale: Math.min(1, (tile.height - 8) / implicitHeight)
      spacing: 4
      width: parent.width - 16

      MountingIcon {
        anchors.horizontalCenter: parent.horizontalCenter
        option: tile.option ? tile.option.picture : MountingIcon.LyingFlat
        visible: tile.enabled
      }
      AppText {
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 4
        maxScale: 1.2
        size: 12
        text: tile.text
        width: parent.width
        wrapMode: Text.Wrap
      }
    }
  }
}

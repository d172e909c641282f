import QtQuick
import Vantrel

// A tile that leads to new scenes.
PlainButton {
  id: tile
  implicitHeight: 116
  implicitWidth: 104

  background: Rectangle {
    border.color: Theme.white(UiPrefs.highContrast ? 0.25 : 0.1)
    color: Theme.white(tile.down ? 0.16 : tile.hovered ? 0.14 : 0.1)
    radius: Theme.cardRadius

    Behavior on color {
      ColorAnimation { duration: Theme.fadeTime }
    }
    FocusRing { control: tile }
  }
}

import QtQuick
import Vantrel

// A light to choose for music or the screen. One that cannot take part says why.
PlainButton {
  id: tile
  property int iconNumber: 0
  property int kind: LightEnums.DeviceCategory.Bulb
  property string picture  // In place of both.
  property list<color> colors
  property bool selected: false
  property bool ready: true
  property string reason

  readonly property var face: !enabled ? ["#1A1D2B", "#121420"]
                              : !selected ? ["#47FF2D55", "#1FFF2D55"]
                              : colors.length === 0 ? [Theme.syncBlue, "#0055D4"]
                              : colors.length === 1 ? [colors[0], colors[0]] : colors
  readonly property bool showsReason: !enabled && reason !== ""

  Accessible.name: showsReason ? text + ", " + reason : text
  checkable: true  // Others can be chosen beside it.
  chosen: selected
  implicitHeight: 108
  implicitWidth: 104

  background: Item {
    SoftRect {
      anchors.fill: parent
      blur: 12
      colors: [Qt.alpha(tile.face[Math.floor(tile.face.length / 2)], 0.45)]
      drop: 3
      opacity: tile.enabled && tile.selected ? 1 : 0
      radius: 16

      Behavior on opacity {
        NumberAnimation { duration: Theme.stateTime }
      }
    }
    SoftRect {
      anchors.fill: parent
      colors: tile.face
      direction: SoftRect.Diagonal
      radius: 16
    }
    SoftRect {
      anchors.fill: parent
      colors: [Qt.rgba(0, 0, 0, 0.08), Qt.rgba(0, 0, 0, 0.48)]
      radius: 16
    }
    SoftRect {
      anchors.fill: parent
      colors: [!tile.enabled ? Theme.white(0.08) : tile.selected ? Theme.text
                                                                 : Qt.alpha(Theme.syncPink, 0.45)]
      line: !tile.enabled ? 1 : tile.selected ? 2.5 : 1.2
      radius: 16
    }
    Sheen {
      control: tile
      radius: 16
    }
    FocusRing {
      control: tile
      cornerRadius: 16
    }
  }
  contentItem: Item {
    Column {
      anchors.centerIn: parent
      // Shrinks rather than spills over.
      scale: Math.min(1, (tile.height - 20) / implicitHeight)
      width: parent.width - 16

      DeviceIcon {
        id: icon
        anchors.horizontalCenter: parent.horizontalCenter
        color: Theme.white(!tile.enabled ? 0.54 : tile.selected || tile.ready ? 1 : 0.6)
        kind: tile.kind
        number: tile.iconNumber
        size: 33
        visible: !tile.picture
      }
      Icon {
        anchors.horizontalCenter: parent.horizontalCenter
        color: icon.color
        picture: tile.picture
        size: 33
        visible: picture
      }
      Item { height: 8; width: 1 }
      CardName {
        color: tile.enabled ? Theme.text : Theme.text70
        font.weight: tile.selected ? Font.Bold : Font.DemiBold
        name: tile.text
        width: parent.width
      }
      AppText {
        color: Theme.text70
        fontSizeMode: Text.HorizontalFit
        horizontalAlignment: Text.AlignHCenter
        minimumPixelSize: 8
        size: 10
        text: tile.reason
        topPadding: 2
        visible: tile.showsReason
        width: parent.width
      }
    }
  }
}

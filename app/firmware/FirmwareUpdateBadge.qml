import QtQuick
import Vantrel

// On the card of a light for which there is newer firmware.
PlainButton {
  id: badge
  required property int version

  Accessible.name: Texts.withParams("firmware_target_version", { version: version })
  horizontalPadding: 6
  implicitHeight: 22
  implicitWidth: implicitContentWidth + leftPadding + rightPadding
  scale: down ? 0.95 : 1

  background: Item {
    SoftRect {
      anchors.fill: parent
      blur: 4
      colors: [Qt.rgba(0, 0, 0, 0.4)]
      drop: 2
      radius: 10
    }
    SoftRect {
      anchors.fill: parent
      blur: 6
      colors: [Qt.alpha(Theme.orange, 0.25)]
      drop: 1
      radius: 10
    }
    SoftRect {
      anchors.fill: parent
      colors: [Qt.rgba(42 / 255, 34 / 255, 22 / 255, 0.95), Qt.rgba(27 / 255, 23 / 255, 16 / 255, 0.95)]
      direction: SoftRect.Diagonal
      radius: 10
    }
    SoftRect {
      anchors.fill: parent
      colors: [Qt.alpha(Theme.orange, 0.65)]
      line: 1
      radius: 10
    }
    FocusRing { control: badge }
  }
  contentItem: Row {
    spacing: 3

    Icon {
      anchors.verticalCenter: parent.verticalCenter
      color: Theme.orange
      picture: "device_management/firmware-update"
      size: 14
    }
    AppText {
      anchors.verticalCenter: parent.verticalCenter
      color: Theme.orange
      font.letterSpacing: 0.3
      font.weight: Font.Bold
      size: 11
      text: "v" + badge.version
    }
  }
}

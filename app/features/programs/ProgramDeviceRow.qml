import QtQuick
import QtQuick.Layouts
import Vantrel

// A light that a new program may go to. One that cannot take it shakes instead.
PlainButton {
  id: row
  required property PairedLight light
  required property bool memoryFull

  readonly property bool dimmed: memoryFull || !light.ready

  signal selected

  Accessible.description: status.text
  horizontalPadding: 12
  implicitHeight: implicitContentHeight + topPadding + bottomPadding
  text: light.name
  verticalPadding: 11
  onClicked: {
    if (!dimmed) return selected()
    shake.restart()
    announcer.say(status.text)
  }

  transform: Translate { x: shake.offset }

  Announcer { id: announcer }
  Shake {
    id: shake
    duration: Theme.moving(320)
    places: [0, -8, 8, -6, 0]
  }

  background: Rectangle {
    color: Theme.white(row.down ? 0.1 : row.hovered ? 0.05 : 0)
    radius: Theme.rowRadius

    FocusRing {
      anchors.margins: 2
      control: row
    }
  }
  contentItem: RowLayout {
    spacing: 10

    Item {
      implicitHeight: 42
      implicitWidth: 42

      DeviceIcon {
        anchors.centerIn: parent
        color: Theme.white(row.dimmed ? 0.7 : 0.92)
        number: row.light.iconNumber
        size: 32
      }
    }
    ColumnLayout {
      Layout.fillWidth: true
      spacing: 3

      AppText {
        Layout.fillWidth: true
        color: row.dimmed ? Theme.text90 : Theme.text
        font.weight: Font.DemiBold
        text: row.text
      }
      AppText {
        id: status
        Layout.fillWidth: true
        color: row.memoryFull ? Theme.amber : row.light.ready ? Theme.faint(0.58) : "#E16363"
        font.weight: Font.DemiBold
        size: 12
        text: row.memoryFull ? Texts.text("programMemoryFull") : row.light.presence
      }
    }
    Icon {
      color: Theme.white(row.dimmed ? 0.22 : 0.4)
      mirror: row.mirrored
      picture: "forward"
      size: 16
    }
  }
}

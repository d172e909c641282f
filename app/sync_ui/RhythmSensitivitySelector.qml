pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// How strongly lights answer to the sound: 1 to 4.
ColumnLayout {
  id: selector
  property int level: 0

  signal selected(int level)

  readonly property list<string> names: [
    Texts.text("rhythmSensitivityWeak"), Texts.text("rhythmSensitivityNormal"),
    Texts.text("rhythmSensitivityHigh"), Texts.text("rhythmSensitivityHighest")
  ]
  // Of a name, when all stand side by side.
  readonly property real room: width / 4 - 22
  readonly property real longest: Math.max(metrics.advanceWidth(names[0]), metrics.advanceWidth(names[1]),
                                           metrics.advanceWidth(names[2]), metrics.advanceWidth(names[3]))
  readonly property bool fits: room > 24 && longest <= room

  spacing: 8

  FontMetrics {
    id: metrics
    font.pixelSize: Math.round(12 * Math.min(UiPrefs.textScale, 1.35))
    font.weight: Font.Bold
  }
  AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    Layout.fillWidth: true
    font.weight: Font.DemiBold
    text: Texts.text("rhythmSensitivity")
  }
  GridLayout {
    Layout.fillWidth: true
    columnSpacing: 8
    columns: selector.width < 150 ? 1 : selector.fits ? 4 : 2
    rowSpacing: 8

    Repeater {
      model: selector.names

      Choice {
        id: chip
        required property int index
        required property string modelData

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        chosen: selector.level === index + 1
        implicitHeight: 66
        objectName: "sync.sensitivity." + (index + 1)
        text: modelData
        onClicked: selector.selected(index + 1)

        background: Rectangle {
          border.color: chip.chosen ? Theme.text : Theme.line
          border.width: chip.chosen ? 1.2 : 1
          color: chip.chosen ? Theme.white(0.28) : Qt.rgba(0, 0, 0, chip.down ? 0.1 : chip.hovered ? 0.2 : 0.32)
          radius: Theme.cardRadius

          Behavior on color {
            ColorAnimation { duration: Theme.moving(180) }
          }
          FocusRing { control: chip }
        }
        contentItem: Column {
          topPadding: 6

          SensitivityWave {
            active: chip.chosen
            anchors.horizontalCenter: parent.horizontalCenter
            level: chip.index + 1
          }
          AppText {
            color: chip.chosen ? Theme.text : Theme.faint(0.6)
            font.weight: chip.chosen ? Font.Bold : Font.Normal
            horizontalAlignment: Text.AlignHCenter
            size: 12
            text: chip.text
            width: parent.width
          }
        }
      }
    }
  }
}

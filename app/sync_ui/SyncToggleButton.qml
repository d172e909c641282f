import QtQuick
import Vantrel

// Starts the sync, and stops it. Floats over the lower edge of its page.
PlainButton {
  id: button
  property bool active: false
  property bool busy: false

  readonly property bool hearsOneKey: true
  readonly property int margin: parent.width >= 220 ? 16 : 8
  readonly property int room: Math.min(360, parent.width - 2 * margin)
  readonly property color accent: active ? "#E5383B" : "#1F9D45"

  anchors.bottom: parent.bottom
  anchors.bottomMargin: 20
  anchors.horizontalCenter: parent.horizontalCenter
  horizontalPadding: room >= 200 ? 22 : 12
  implicitHeight: Math.max(46, implicitContentHeight + 24)
  verticalPadding: 12
  width: Math.min(room, Math.max(160, implicitContentWidth + 2 * horizontalPadding))

  Behavior on width { NumberAnimation { duration: Theme.stateTime } }
  onDoubleClicked: {}  // The second click is none of its own.

  background: Item {
    SoftRect {
      anchors.fill: parent
      blur: 10
      colors: [Qt.alpha(button.accent, 0.35)]
      drop: 3
      radius: height / 2
      visible: button.enabled
    }
    Rectangle {
      anchors.fill: parent
      border.color: button.enabled ? "transparent" : Theme.line
      color: !button.enabled ? "#232A3E" : button.down ? Qt.darker(button.accent, 1.2)
                                         : button.hovered ? Qt.lighter(button.accent, 1.1)
                                                          : button.accent
      radius: height / 2

      Behavior on color {
        ColorAnimation { duration: Theme.stateTime }
      }
    }
    FocusRing { control: button; cornerRadius: height / 2 }
  }
  contentItem: Item {
    implicitHeight: label.implicitHeight
    implicitWidth: metrics.advanceWidth(button.text) + 2

    FontMetrics {
      id: metrics
      font: label.font
    }
    AppText {
      id: label
      color: button.enabled ? Theme.text : Theme.white(0.35)
      font.weight: Font.Bold
      horizontalAlignment: Text.AlignHCenter
      maximumLineCount: 2
      opacity: button.busy ? 0 : 1
      size: 16
      text: button.text
      width: parent.width
      wrapMode: Text.Wrap
    }
    Spinner {
      anchors.centerIn: parent
      visible: button.busy
    }
  }
}

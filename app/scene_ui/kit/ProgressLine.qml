import QtQuick
import QtQuick.Templates as T
import Vantrel

// How far something is, from 0 to 1, with the share in figures. A negative value says that it goes
// on, and that nobody knows how long.
T.ProgressBar {
  id: line
  property real done: 0  // `value` itself never falls below 0.

  Accessible.name: indeterminate ? "" : share.text
  implicitHeight: track.height + (share.visible ? share.height + 8 : 0)
  indeterminate: done < 0
  value: done

  background: Item {
    AppText {
      id: share
      anchors.right: parent.right
      color: Theme.text70
      size: 13
      text: Math.round(line.position * 100) + "%"
      visible: !line.indeterminate
    }
  }
  contentItem: Item {
    Rectangle {
      id: track
      anchors.bottom: parent.bottom
      clip: true
      color: Theme.white(0.12)
      height: 6
      radius: 3
      width: parent.width

      Rectangle {
        id: bar
        property real start

        color: Theme.blue
        height: parent.height
        radius: 3
        width: parent.width * (line.indeterminate ? 0.3 : line.position)
        x: (line.mirrored ? parent.width - width - start : start)

        Behavior on width {
          enabled: !line.indeterminate
          NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.outCurve }
        }
        NumberAnimation on start {
          duration: 1400
          from: -0.3 * track.width
          loops: Animation.Infinite
          running: line.indeterminate && line.visible && !UiPrefs.reducedMotion
          to: track.width
          onStopped: bar.start = 0
        }
      }
    }
  }
}

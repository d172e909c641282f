import QtQuick
import Vantrel

// A card that is led by something else breathes a soft light; `refuse()` shakes it when it is tapped.
// The card goes into it and fills it.
Item {
  id: frame
  property bool locked: false
  default property alias content: stack.data

  function refuse() {
    shake.restart()
  }

  Item {
    id: stack
    anchors.fill: parent
    transform: Translate {
      // Four swings that die away.
      x: Math.sin(shake.progress * Math.PI * 8) * 6 * (1 - shake.progress)
    }
  }
  NumberAnimation {
    id: shake
    property real progress: 1

    duration: Theme.moving(360)
    from: 0
    property: "progress"
    target: shake
    to: 1
  }
  // qmllint disable unqualified
  Later {
    anchors.fill: parent
    parent: stack
    wanted: frame.locked
    z: 1

    SoftRect {
      id: glow
      property real spread: 0.7

      anchors.fill: parent
      colors: [Theme.white(0.95), Theme.white(0.4), Theme.white(0)]
      direction: SoftRect.Around
      opacity: 0
      radius: Theme.cardRadius
      reach: 0.85 * spread
      visible: frame.locked && opacity > 0.001

      ParallelAnimation {
        loops: Animation.Infinite
        running: frame.locked && frame.visible && !UiPrefs.reducedMotion
        onStopped: glow.opacity = 0

        NumberAnimation {
          duration: 2200
          easing.bezierCurve: Theme.outCurve
          from: 0.7
          property: "spread"
          target: glow
          to: 1.45
        }
        SequentialAnimation {
          NumberAnimation {
            duration: 770
            easing.bezierCurve: [0.55, 0.085, 0.68, 0.53, 1, 1]
            from: 0
            property: "opacity"
            target: glow
            to: 0.42
          }
          NumberAnimation {
            duration: 1430
            easing.bezierCurve: [0.25, 0.46, 0.45, 0.94, 1, 1]
            property: "opacity"
            target: glow
            to: 0
          }
        }
      }
    }
  }
}

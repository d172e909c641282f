import QtQuick
import Vantrel

// Tiles that can be moved do not keep still. Each has its own `phase`, 0 to 499 milliseconds, so
// that they do not march in step.
//   transform: Translate { x: jiggle.offset }     Jiggle { id: jiggle; active: editing && !selected }
// It lies in the tile, to rest while that cannot be seen.
Item {
  id: jiggle
  property bool active: false
  property int phase: Math.floor(Math.random() * 500)
  property real offset: 0

  readonly property bool moves: active && visible && !UiPrefs.reducedMotion
  onMovesChanged: if (!moves) offset = 0

  SequentialAnimation {
    running: jiggle.moves

    PauseAnimation { duration: jiggle.phase }
    SequentialAnimation {
      loops: Animation.Infinite

      NumberAnimation {
        duration: 100
        easing.bezierCurve: Theme.inOutCurve
        from: -1.5
        property: "offset"
        target: jiggle
        to: 1.5
      }
      NumberAnimation {
        duration: 100
        easing.bezierCurve: Theme.inOutCurve
        property: "offset"
        target: jiggle
        to: -1.5
      }
    }
  }
}

import QtQuick
import Vantrel

// Says no: moves from side to side once.
//   transform: Translate { x: shake.offset }     Shake { id: shake }     shake.start()
NumberAnimation {
  id: shake
  property var places: [0, -8, 8, -6, 6, 0]  // Pixels; each step takes as long as it is wide.
  property real progress: 0

  readonly property real offset: {
    let way = progress * (2 * places.length - 4)
    for (let i = 1; i < places.length; ++i) {
      const length = i === 1 || i === places.length - 1 ? 1 : 2
      if (way <= length) return places[i - 1] + (places[i] - places[i - 1]) * way / length
      way -= length
    }
    return 0
  }

  duration: Theme.moving(360)
  easing.bezierCurve: [0, 0, 0.58, 1, 1, 1]
  from: 0
  property: "progress"
  target: shake
  to: 1
}

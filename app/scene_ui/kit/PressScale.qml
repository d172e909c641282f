import QtQuick
import Vantrel

// A short swell when something is chosen.  scale: press.value     press.start()
SequentialAnimation {
  id: press
  property real value: 1
  property real peak: 1.08
  property int time: Theme.pressTime

  NumberAnimation {
    duration: press.time
    easing.bezierCurve: Theme.inOutCurve
    from: 1
    property: "value"
    target: press
    to: press.peak
  }
  NumberAnimation {
    duration: press.time
    easing.bezierCurve: Theme.inOutCurve
    property: "value"
    target: press
    to: 1
  }
}

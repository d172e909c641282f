import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// A value of an effect: what it is, how much, and a track to change it. What is put into it stands
// below the track.
ColumnLayout {
  id: level
  required property string title
  required property string shown
  property alias from: slider.from
  property alias to: slider.to
  property alias value: slider.level
  property alias keyStep: slider.keyStep
  property alias accent: slider.ink

  readonly property int inset: 11  // From the track's end to where the thumb can stand.

  signal moved(real value)

  spacing: 4

  RowLayout {
    spacing: 12

    AppText {
      Accessible.ignored: true
      Layout.fillWidth: true
      size: 16
      text: level.title
    }
    AppText {
      Accessible.ignored: true
      color: Theme.text70
      objectName: level.objectName + ".value"
      size: 15
      text: level.shown
    }
  }
  LevelSlider {
    id: slider
    Accessible.description: level.shown
    Layout.fillWidth: true
    implicitHeight: 36
    ink: "#E4B45C"
    keyStep: 1
    knobSize: 2 * level.inset
    objectName: level.objectName + ".slider"
    snapMode: T.Slider.SnapAlways
    stepSize: 1
    text: level.title
    trackColor: Theme.white(0.2)
    onAsked: value => level.moved(value)
  }
}

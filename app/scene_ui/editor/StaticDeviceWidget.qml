import QtQuick
import Vantrel

// A light in the list of a scene that is being made. Its switch says whether it takes part; then it
// shines in the scene's colours here.
LockFrame {
  id: frame
  required property PairedLight light
  property bool included: false
  property list<color> sceneColors

  signal clicked
  signal switchChanged(bool included)

  implicitHeight: 160
  implicitWidth: 102.333
  locked: light.synced

  DeviceCard {
    anchors.fill: parent
    answers: frame.light.ready || frame.locked
    brightness: frame.light.brightness
    colors: frame.included && frame.sceneColors.length > 0 ? frame.sceneColors : frame.light.colors
    focus: true
    iconNumber: frame.light.iconNumber
    objectName: "scene.edit.light." + frame.light.deviceId
    on: frame.included
    plain: frame.locked ? Theme.syncedCard : "transparent"
    status: frame.locked ? Texts.text("hardware_rhythm_active")
            : !frame.light.ready ? frame.light.presence
            : frame.included ? "" : Texts.text("off")
    text: frame.light.name
    onClicked: frame.locked ? frame.refuse() : frame.clicked()
    onSwitched: on => frame.switchChanged(on)
  }
}

import QtQuick
import Vantrel

// How bright a scene is; its lights follow the slider.
GlassPanel {
  id: card
  required property SceneCreationController controller
  readonly property real brightness: controller.brightnessPercent / 100

  implicitHeight: 92

  BrightnessDrag {
    id: scale
    minimum: 0.0001
  }
  AppText {
    id: title
    anchors.left: parent.left
    anchors.leftMargin: Theme.edge
    anchors.right: percent.left
    font.weight: Font.DemiBold
    text: Texts.text("sceneBrightness")
    y: 16
  }
  AppText {
    id: percent
    anchors.right: parent.right
    anchors.rightMargin: Theme.edge
    color: Theme.text70
    text: scale.label(card.brightness)
    y: 16
  }
  LevelSlider {
    Accessible.description: percent.text
    level: scale.toPosition(card.brightness)
    objectName: "scene.edit.brightness.slider"
    stepSize: 0.01
    text: title.text
    width: parent.width - 2 * x
    x: Theme.edge
    y: 50
    onAsked: place => card.controller.setBrightnessPercent(100 * scale.fromPosition(place))
  }
}

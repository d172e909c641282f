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
    from: 0.0001
    keyStep: level > 0.01 ? 0.01 : 0.0005  // The first percent has more room on the track than others.
    level: card.brightness
    objectName: "scene.edit.brightness.slider"
    place: scale.toPosition(level)
    stepSize: 0.01
    text: title.text
    width: parent.width - 2 * x
    x: Theme.edge
    y: 50
    // A hand chooses a place, but keys and screen readers a value.
    onAsked: asked => {
      card.controller.setBrightnessPercent(100 * (pressed ? scale.fromPosition(asked) : asked))
    }
  }
}

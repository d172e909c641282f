import QtQuick
import Vantrel

// How a scene moves through its colours.
SettingGroup {
  id: group
  required property SceneCreationController controller

  card.color: Theme.white(0.1)

  SettingRow {
    objectName: "scene.edit.speed"
    text: Texts.text("Playback speed")
    value: speed.texts[group.controller.speed - 1]
    onClicked: speed.open()
  }
  Divider {}
  SettingRow {
    id: autoPlay
    leadsOn: false
    note: Texts.text("Default dynamic settings")
    text: Texts.text("Auto play")
    onClicked: group.controller.setAutoPlay(!group.controller.autoPlay)

    Toggle {
      on: group.controller.autoPlay
      objectName: "scene.edit.auto_play"
      text: autoPlay.text
      onAsked: on => group.controller.setAutoPlay(on)
    }
  }
  PlaybackSpeedSheet {
    id: speed
    controller: group.controller
  }
}

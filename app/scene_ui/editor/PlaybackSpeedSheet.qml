import QtQuick
import Vantrel

// How fast a scene moves through its colours. Every step counts at once; Escape takes them back.
Sheet {
  id: sheet
  required property SceneCreationController controller

  readonly property var words: [
    "Very Slow", "Very Slow", "Slow", "Slow", "Medium", "Medium", "Medium", "Fast", "Fast",
    "Very Fast", "Very Fast", "Extreme"
  ]
  // "9 - Fast"
  readonly property list<string> texts: words.map((word, place) => place + 1 + " - " + Texts.text(word))

  property int speedBefore

  first: wheel
  surface: Theme.confirmSheet
  title: Texts.text("Select playback speed")
  onAboutToShow: {
    speedBefore = controller.speed
    wheel.currentIndex = speedBefore - 1
  }

  Divider {}
  WheelPicker {
    id: wheel
    Keys.onEscapePressed: {
      sheet.controller.setSpeed(sheet.speedBefore)
      sheet.close()
    }
    Keys.onReturnPressed: sheet.close()
    name: Texts.text("Playback speed")
    objectName: "scene.edit.speed.wheel"
    rowHeight: 50
    texts: sheet.texts
    width: parent.width
    onCurrentIndexChanged: if (sheet.opened) sheet.controller.setSpeed(currentIndex + 1)
  }
}

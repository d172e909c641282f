import QtQuick
import QtQuick.Layouts
import Vantrel

// A number of seconds, one more or one less at a time.
PlainCard {
  id: stepper
  required property string label
  required property int seconds
  readonly property int longest: 255  // What a light can keep.
  readonly property string value: Texts.text("duration") + " " + seconds + " s"

  signal changed(int seconds)

  function change(step: int) {
    changed(seconds + step)
    announcer.say(value)
  }

  Announcer { id: announcer }
  RowLayout {
    spacing: 12
    width: parent.width

    AppText {
      Layout.fillWidth: true
      text: stepper.value
    }
    RoundButton {
      Accessible.description: stepper.value
      Accessible.name: stepper.label + ", " + text
      enabled: stepper.seconds > 0
      objectName: stepper.objectName + ".minus"
      picture: "minus"
      text: Texts.text("one_less")
      onClicked: stepper.change(-1)
    }
    RoundButton {
      Accessible.description: stepper.value
      Accessible.name: stepper.label + ", " + text
      enabled: stepper.seconds < stepper.longest
      objectName: stepper.objectName + ".plus"
      picture: "add"
      text: Texts.text("one_more")
      onClicked: stepper.change(1)
    }
  }
}

import QtQuick
import Vantrel

// How long a light takes to come up, and to go out.
DonePage {
  id: page
  required property DeviceSettingsController controller
  // The light's, until they are changed here.
  property int onSeconds: controller.turnOnFadeTime
  property int offSeconds: controller.turnOffFadeTime

  doneName: "fade_time_done"
  hasChanges: onSeconds !== controller.turnOnFadeTime || offSeconds !== controller.turnOffFadeTime
  title: Texts.text("lightFadeTime")
  onDone: controller.saveFadeTimes(onSeconds, offSeconds)

  Connections {
    function onSaved() { page.backRequested() }
    target: page.controller
  }
  Column {
    spacing: Theme.gap
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    y: Theme.edge

    AppText {
      text: Texts.text("lightOnFadeTime")
      width: parent.width
    }
    SecondsStepper {
      label: Texts.text("lightOnFadeTime")
      objectName: "fade_time_on"
      seconds: page.onSeconds
      width: parent.width
      onChanged: seconds => page.onSeconds = seconds
    }
    AppText {
      text: Texts.text("lightOffFadeTime")
      topPadding: Theme.gap
      width: parent.width
    }
    SecondsStepper {
      label: Texts.text("lightOffFadeTime")
      objectName: "fade_time_off"
      seconds: page.offSeconds
      width: parent.width
      onChanged: seconds => page.offSeconds = seconds
    }
  }
}

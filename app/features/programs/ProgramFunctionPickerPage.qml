pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The first step to a new program: what shall the light do?
Page {
  id: page
  required property ProgramsController controller

  title: Texts.text("programChooseFunction")

  Scroller {
    anchors.fill: parent

    Column {
      spacing: Theme.gap
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      Repeater {
        model: [TimerEnums.WakeOrSleep.Wake, TimerEnums.WakeOrSleep.Sleep]
        delegate: PlainButton {
          id: card
          required property int index
          required property int modelData
          readonly property bool wakes: modelData === TimerEnums.WakeOrSleep.Wake

          Accessible.description: subtitle.text
          focus: index === 0
          implicitHeight: implicitContentHeight
          objectName: wakes ? "program.function.wake" : "program.function.sleep"
          scale: down ? 0.98 : 1
          text: Texts.text(wakes ? "programWakeUp" : "programGoToSleep")
          width: parent ? parent.width : 0
          onClicked: page.controller.openDevicePicker(modelData)

          Behavior on scale {
            NumberAnimation { duration: Theme.pressTime }
          }
          Sheen {
            control: card
            radius: Theme.rowRadius
            z: 1  // The picture is no background.
          }
          background: Item {
            FocusRing {
              control: card
              cornerRadius: Theme.rowRadius
            }
          }
          contentItem: ProgramPicture {
            wakes: card.wakes

            AppText {
              font.weight: Font.Bold
              size: 20
              text: card.text
              width: parent.width
            }
            AppText {
              id: subtitle
              color: Theme.text90
              size: 13
              text: Texts.text(card.wakes ? "programWakeUpSubtitle" : "programGoToSleepSubtitle")
              width: parent.width
              wrapMode: Text.Wrap
            }
          }
        }
      }
    }
  }
}

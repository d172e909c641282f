pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The second step to a new program: which light?
Page {
  id: page
  required property ProgramsController controller
  required property int type

  Accessible.name: prompt.text

  NoLights {
    anchors.verticalCenter: parent.verticalCenter
    buttonName: "program.add"
    visible: lights.count === 0
    width: parent.width
  }
  Scroller {
    anchors.fill: parent
    visible: lights.count > 0

    Column {
      id: column
      spacing: 20
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      AppText {
        id: prompt
        Accessible.name: text
        Accessible.role: Accessible.Heading
        font.weight: Font.Bold
        size: 22
        text: Texts.text(page.type === TimerEnums.WakeOrSleep.Sleep ? "programChooseDeviceForSleepPrompt"
                                                                    : "programChooseDevicePrompt")
        width: parent.width
        wrapMode: Text.Wrap
      }
      SettingGroup {
        card.radius: Theme.rowRadius

        Repeater {
          id: lights
          model: page.controller.wakingLights
          delegate: DividedRow {
            id: place
            required property PairedLight light

            ProgramDeviceRow {
              focus: place.index === 0
              light: place.light
              memoryFull: page.controller.programsOf(place.light).count > 8
              objectName: "program.light." + place.index
              width: parent.width
              onSelected: page.controller.openNewProgram(page.type, place.light)
            }
          }
        }
      }
    }
  }
}

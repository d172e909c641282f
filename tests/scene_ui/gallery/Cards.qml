import QtQuick
import Vantrel

Rectangle {
  color: Theme.page

  Grid {
    anchors.centerIn: parent
    columns: 3
    spacing: 12

    DeviceCard { text: "Living room"; on: true; colors: ["#FFB866"]; iconNumber: 1 }
    DeviceCard { text: "Desk strip"; on: true; colors: ["#FF2D55", "#5E5CE6"]; iconNumber: 2; brightness: 0.6 }
    DeviceCard { text: "Ceiling"; status: "off"; iconNumber: 3 }
    DeviceCard { text: "Table lamp"; on: true; colors: ["#FFF4D6"]; iconNumber: 4; status: "Dynamic effect" }
    DeviceCard { text: "Column by the window on the left"; on: true; colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF", "#30D158"]; style: GradientFace.Dynamics; iconNumber: 5; status: "Dynamic effect" }
    DeviceCard { text: "Plug"; status: "Offline"; interactive: false; iconNumber: 6 }
    DeviceCard { text: "Selected"; on: true; selected: true; colors: ["#30D158", "#0B6CFF"]; iconNumber: 7; focus: true }
    DeviceCard { text: "Glowing"; on: true; selected: true; glowsWhenSelected: true; colors: ["#FF9F0A", "#FF2D55", "#BF5AF2"]; iconNumber: 8 }
    DeviceCard { text: "Edit"; plain: Theme.editCard; iconNumber: 77; kind: Enums.DeviceCategory.LightStrip; selected: true; selectedColor: Theme.editBlue; selectedWidth: 2; showsSwitch: false }
  }
}

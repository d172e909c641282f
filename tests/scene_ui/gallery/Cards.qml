import QtQuick
import Vantrel

Flow {
  id: page
  padding: 16
  spacing: 12

  Samples { id: samples }
  DeviceCard { colors: ["#FFB866"]; iconNumber: 1; on: true; text: samples.name }
  DeviceCard {
    colors: ["#FF2D55", "#5E5CE6"]
    iconNumber: 2
    on: true
    status: Texts.text("dynamic_effect_playing")
    text: samples.longName
  }
  DeviceCard { iconNumber: 3; status: Texts.text("off"); text: samples.longName }
  DeviceCard { colors: ["#FFF4D6"]; iconNumber: 4; on: true; status: Texts.text("dynamic_effect_playing"); text: samples.longName }
  DeviceCard { brightness: 0.02; colors: samples.sunset; iconNumber: 5; on: true; text: samples.name }
  DeviceCard {
    iconNumber: 6
    interactive: false
    status: Texts.text("light_state_offline")
    text: "Schreibtischlampe"
  }
  DeviceCard {
    colors: samples.sea
    iconNumber: 7
    on: true
    selected: true
    text: samples.name
  }
  DeviceCard {
    colors: samples.sunset
    glowsWhenSelected: true
    iconNumber: 8
    on: true
    selected: true
    text: samples.name
  }
  DeviceCard {
    kind: LightEnums.DeviceCategory.LightStrip
    plain: Theme.editCard
    selected: true
    selectedColor: Theme.editBlue
    selectedWidth: 2
    showsSwitch: false
    text: samples.longName
  }
  PairedDeviceCard {
    colors: samples.sunset
    iconNumber: 1
    on: true
    style: GradientFace.Dynamics
    text: samples.name
    corner: Rectangle { color: Theme.red; height: 12; radius: 6; width: 12 }
  }
  PairedDeviceCard {
    colors: samples.sunset
    iconNumber: 2
    locked: true
    on: true
    status: Texts.text("rhythm_synced_status")
    text: samples.longName
  }
  PairedDeviceCard {
    brightness: 0.5
    colors: samples.sea
    iconNumber: 5
    on: true
    showsBrightness: true
    text: samples.name
  }
}

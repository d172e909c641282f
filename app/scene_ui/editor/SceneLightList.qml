pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// Which lights take part in a scene.
GlassPanel {
  id: panel
  required property SceneCreationController controller

  implicitHeight: list.height + 24

  NoLights {
    anchors.centerIn: parent
    buttonName: "scene.edit.add_light"
    visible: !list.visible
    width: parent.width
  }
  SidewaysStrip {
    id: list
    clip: true
    height: 168
    leftMargin: 12
    model: panel.controller.lights
    visible: count > 0
    width: parent.width
    y: 12

    delegate: FocusScope {
      id: place
      required property PairedLight light
      readonly property var checked: panel.controller.checkedDeviceIds

      height: card.height
      width: card.width
      y: 4

      StaticDeviceWidget {
        id: card
        focus: true
        included: place.checked.includes(place.light.deviceId)
        light: place.light
        sceneColors: panel.controller.colors
        onClicked: panel.controller.openColorPicker(place.light)
        onSwitchChanged: included => {
          panel.controller.toggleDeviceChecked(place.light.deviceId, included)
        }
      }
    }
  }
}

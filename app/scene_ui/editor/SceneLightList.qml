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
  ListView {
    id: list
    Accessible.role: Accessible.List
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 8000  // The keyboard only finds cards that exist.
    clip: true
    currentIndex: -1
    height: 168
    leftMargin: 12
    model: panel.controller.lights
    orientation: ListView.Horizontal
    rightMargin: 12
    spacing: Theme.gap
    visible: count > 0
    width: parent.width
    y: 12

    SidewaysWheel { list: list }
    FocusInSight {}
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

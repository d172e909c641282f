pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The lights while the home page is edited: they can be chosen, and carried to another place.
ReorderableTileGrid {
  id: grid
  required property EditableDeviceGridController controller

  lines: 1
  margin: 4
  tileWidth: 102.333
  onReordered: (from, to) => controller.handleReorder(from, to)

  lift: 1.04

  delegate: GridTile {
    id: place
    required property PairedLight light

    ghost: 0
    order: grid.order
    onPicked: copy.sourceItem = card

    EditableDeviceCard {
      id: card
      anchors.fill: parent
      light: place.light
      objectName: "home.edit.light." + place.light.deviceId
      selected: grid.controller.selectedDeviceIds.length > 0
                && grid.controller.isSelected(place.light.deviceId)
      still: place.isCarried || !place.isInSight
      onClicked: grid.controller.toggleDeviceSelection(place.light.deviceId)
    }
  }
  carried: Item {
    anchors.fill: parent

    SoftRect {
      anchors.fill: parent
      blur: 18
      colors: [Qt.rgba(0, 0, 0, 0.45)]
      drop: 8
      outset: 2
      radius: Theme.cardRadius
    }
    ShaderEffectSource {
      id: copy
      anchors.fill: parent
    }
  }
}

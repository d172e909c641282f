pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The lights while the home page is edited: they can be chosen, and carried to another place.
ReorderableTileGrid {
  id: grid
  required property EditableDeviceGridController controller

  lines: 1
  margin: 4
  tileHeight: 160
  tileWidth: 102.333
  onReordered: (from, to) => controller.handleReorder(from, to)

  delegate: GridTile {
    id: place
    required property PairedLight light
    readonly property bool chosen: grid.controller.selectedDeviceIds.includes(light.deviceId)

    ghost: 0
    inSight: grid.isInSight(box)
    lift: 1.04
    order: grid.order

    card: EditableDeviceCard {
      light: place.light
      objectName: "home.edit.light." + place.light.deviceId
      selected: place.chosen
      still: !place.inSight
      onClicked: grid.controller.toggleDeviceSelection(place.light.deviceId)
    }
    carried: EditableDeviceCard {
      light: place.light
      selected: place.chosen
      still: true

      SoftRect {
        anchors.fill: parent
        blur: 18
        colors: [Qt.rgba(0, 0, 0, 0.45)]
        drop: 8
        outset: 2
        radius: Theme.cardRadius
        z: -2
      }
    }
  }
}

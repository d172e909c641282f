import QtQuick
import QtQuick.Templates as T
import Vantrel

// The delegate of a ReorderableTileGrid. Its `card` is a button; held for a moment, it can be carried
// to another place, and `carried` is what the pointer has then.
Item {
  id: tile
  required property int index
  required property TileOrder order
  required property Component carried
  property alias card: content.sourceComponent
  property bool inSight: true  // Out of sight its card is made when nothing else is to do.
  property real ghost: 0.2  // How much of the card stays in its place,
  property real lift: 1.05  // and how much larger it is in the air.

  readonly property bool isCarried: order.carriedRow === index
  readonly property rect box: {
    order.version
    return order.boxOf(index)
  }
  property point grip  // Where the pointer has it.
  property point drift  // How far from its place it is drawn.

  function follow() {
    drift = Qt.point(order.pointer.x - grip.x - x, order.pointer.y - grip.y - y)
  }

  height: box.height
  width: box.width
  x: box.x
  y: box.y
  z: isCarried || landing.running ? 1 : 0
  onIsCarriedChanged: isCarried ? landing.stop() : landing.start()
  onXChanged: if (isCarried) follow()
  onYChanged: if (isCarried) follow()

  Behavior on width {
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }
  Behavior on x {
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }
  Behavior on y {
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }
  PropertyAnimation {
    id: landing
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "drift"
    target: tile
    to: Qt.point(0, 0)
  }

  Loader {
    id: content
    anchors.fill: parent
    asynchronous: !tile.inSight
    opacity: tile.isCarried ? tile.ghost : 1
    transform: Mirror { item: content }

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
  }
  Loader {
    id: copy
    active: tile.z === 1
    scale: tile.isCarried ? tile.lift : 1
    sourceComponent: tile.carried
    transform: Mirror { item: copy }
    x: tile.drift.x
    y: tile.drift.y

    Behavior on scale {
      NumberAnimation { duration: Theme.stateTime }
    }
  }

  Connections {
    function onPressAndHold() {
      const pointer = tile.parent.mapFromItem(null, hand.point.scenePosition)
      tile.grip = Qt.point(Math.min(pointer.x - tile.x, tile.order.tileWidth), pointer.y - tile.y)
      tile.order.hand = hand.point.scenePosition
      tile.order.lift(tile.index, pointer)
    }
    target: content.item as T.AbstractButton
  }
  Connections {
    function onPointerChanged() { tile.follow() }
    enabled: tile.isCarried
    target: tile.order
  }
  // In the card itself: nobody else hears of a press that a button has taken.
  PointHandler {
    id: hand
    parent: content.item as T.AbstractButton ?? tile
    onGrabChanged: transition => {
      if (!tile.isCarried) return
      if (transition === PointerDevice.UngrabPassive) tile.order.drop()
      if (transition === PointerDevice.CancelGrabPassive) tile.order.putBack()
    }
    onPointChanged: if (tile.isCarried) tile.order.hand = point.scenePosition
  }
}

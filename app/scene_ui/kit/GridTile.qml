import QtQuick
import QtQuick.Templates as T
import Vantrel

// The delegate of a ReorderableTileGrid. The button in it, which may come later, fills it, and can be
// held for a moment and then carried to another place. `picked` comes when that begins. An arrow key
// takes the keyboard to the next tile, and with Ctrl also this one.
Item {
  id: tile
  required property int index
  required property TileOrder order
  property real ghost: 0.2  // How much can be seen in its place meanwhile.
  default property alias content: holder.data

  readonly property T.AbstractButton button:
    ((holder.children[0] as Loader)?.item ?? holder.children[0]) as T.AbstractButton
  readonly property bool isCarried: order.carriedRow === index
  // Whatever a binding reads in vain is not there once it is compiled.
  readonly property rect box: order.version >= 0 ? order.boxOf(index) : Qt.rect(0, 0, 0, 0)
  // Where it is now, not where it glides to.
  readonly property bool isInSight: x - Theme.edge < order.sightEnd
                                    && x + width + Theme.edge > order.sightStart
  // It would be seen after scrolling once. `box` may have no value yet when this is first asked.
  readonly property bool isNear: {
    const place = order.version >= 0 ? order.boxOf(index).x : 0
    const once = order.sightEnd - order.sightStart
    return place < order.sightEnd + once && place + order.tileWidth > order.sightStart - once
  }

  signal picked

  Keys.onPressed: event => {
    const columns = (event.key === Qt.Key_Right) - (event.key === Qt.Key_Left)
    const lines = (event.key === Qt.Key_Down) - (event.key === Qt.Key_Up)
    event.accepted = columns !== 0 || lines !== 0
    if (!event.accepted) return
    order.step(index, Theme.rightToLeft ? -columns : columns, lines, event.modifiers & Qt.ControlModifier)
  }
  // Nobody else hears of a press that a button has taken.
  onButtonChanged: if (button) ear.parent = button
  height: box.height
  opacity: isInSight ? 1 : 0  // Is not even prepared for drawing then, but the keyboard finds it.
  width: box.width
  x: box.x
  y: box.y

  Behavior on width {
    enabled: !tile.order.lifting
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }
  Behavior on x {
    enabled: !tile.order.lifting
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }
  Behavior on y {
    enabled: !tile.order.lifting
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }

  Item {
    id: holder
    anchors.fill: parent
    transform: Mirror { item: holder }

    states: State {
      name: "carried"
      when: tile.isCarried
      PropertyChanges { holder.opacity: tile.ghost }
    }
    transitions: [
      Transition {
        to: "carried"
        NumberAnimation { duration: Theme.stateTime; property: "opacity" }
      },
      Transition {
        from: "carried"
        SequentialAnimation {
          PauseAnimation { duration: Theme.fadeTime }  // What was carried is on its way.
          NumberAnimation { duration: Theme.fadeTime; property: "opacity" }
        }
      }
    ]
  }
  Connections {
    function onPressAndHold() {
      tile.picked()
      tile.order.hand = hand.point.scenePosition
      tile.order.lift(tile.index, tile.parent.mapFromItem(null, hand.point.scenePosition))
    }
    target: tile.button
  }
  Item {  // With a handler of its own, a button would be pressed by the right mouse button, too.
    id: ear
    anchors.fill: parent

    PointHandler {
      id: hand
      onGrabChanged: transition => {
        if (!tile.isCarried) return
        if (transition === PointerDevice.UngrabPassive) tile.order.drop()
        if (transition === PointerDevice.CancelGrabPassive) tile.order.putBack()
      }
      onPointChanged: if (tile.isCarried && active) tile.order.hand = point.scenePosition
    }
  }
}

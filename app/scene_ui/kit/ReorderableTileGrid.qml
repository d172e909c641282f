pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// Tiles that scroll sideways. One that is held for a moment can be carried to another place:
//   ReorderableTileGrid {
//     id: grid
//     model: scenes
//     delegate: GridTile {
//       order: grid.order
//       SceneCard {}
//     }
//     carried: SceneDragTile {}  // What the pointer has.
//     onReordered: (from, to) => …
//     AddTile {}  // Comes behind all others.
//   }
Item {
  id: grid
  property alias model: order.model
  property alias delegate: tiles.delegate
  property alias contentX: view.contentX
  property alias lines: order.lines  // Above each other.
  property alias tileHeight: order.tileHeight
  property alias tileWidth: order.tileWidth
  property real margin: 8  // Above and below them.
  property alias wideRow: order.wideRow  // -1: none is wider than the others.
  default property list<Item> last
  property Item carried
  property real lift: 1.05  // How much larger that is than in its place.
  readonly property alias order: order
  readonly property bool isCarrying: order.carriedRow >= 0

  signal reordered(int from, int to)

  function heightOf(lines: int): real {
    return lines * (order.tileHeight + order.gap) - order.gap + 2 * margin
  }
  // Brings a tile to the middle, as far as there are tiles on both sides.
  function reveal(row: int) {
    const box = order.boxOf(row)
    scrollTo(Theme.edge + box.x + (box.width - view.width) / 2, Theme.widthTime, Theme.tileCurve)
  }
  function scrollToEnd() {
    scrollTo(view.contentWidth, Theme.moving(280), Theme.outCurve)
  }
  function scrollTo(place: real, time: int, curve: var) {
    // `contentWidth` follows later when the tiles have just found other places.
    slide.to = Math.max(0, Math.min(place, order.width + 2 * Theme.edge - view.width))
    slide.duration = time
    slide.easing.bezierCurve = curve
    slide.restart()
  }
  // With the pointer, and with the tiles that pass below it.
  function carry() {
    const place = mapFromItem(null, order.hand)
    order.carryTo(content.mapFromItem(null, order.hand), contains(place))
  }

  implicitHeight: heightOf(order.lines)
  z: isCarrying ? 1 : 0

  TileOrder {
    id: order
    lastCount: grid.last.length
    sightEnd: sightStart + view.width
    sightStart: view.contentX - content.x
    onHandChanged: grid.carry()
    onCarriedRowChanged: {
      if (carriedRow < 0) return landing.start()
      landing.stop()
      flight.opacity = 1
    }
    onHeldAtChanged: {
      flight.x = heldAt.x
      flight.y = heldAt.y
    }
    onPassed: to => (tiles.itemAt(to) as GridTile)?.button?.forceActiveFocus(Qt.TabFocusReason)
    onReordered: (from, to) => {
      grid.reordered(from, to)
      if ((tiles.itemAt(to) as GridTile)?.button?.visualFocus) grid.reveal(to)
      announcer.say((to + 1) + " / " + tiles.count)
    }
  }
  Announcer { id: announcer }
  Shortcut {
    enabled: grid.isCarrying
    sequence: "Escape"
    onActivated: order.putBack()
  }
  Flickable {
    id: view
    anchors.fill: parent
    boundsBehavior: Flickable.StopAtBounds
    contentWidth: order.width + 2 * Theme.edge
    interactive: contentWidth > width && !grid.isCarrying
    onContentXChanged: if (grid.isCarrying) grid.carry()
    onMovementStarted: slide.stop()
    transform: Mirror { item: view }  // But for the tiles themselves.

    Item {
      id: content
      x: Theme.edge
      y: grid.margin

      Rectangle {  // The last ones begin a new column. Where one before it is free, that is seen.
        readonly property rect box: order.version >= 0 ? order.boxOf(tiles.count) : Qt.rect(0, 0, 0, 0)

        border.color: Theme.faintLine
        color: "transparent"
        height: box.height
        radius: Theme.cardRadius
        visible: grid.last.length > 0 && tiles.count % order.lines > 0
        width: box.width
        x: box.x
        y: box.y

        Behavior on x {
          enabled: !order.lifting
          NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
        }
      }
      Repeater {
        id: tiles
        model: order.model
        onItemRemoved: (row, tile) => {  // The keyboard stays in its place.
          let inside = grid.Window.activeFocusItem
          while (inside && inside !== tile) inside = inside.parent
          const heir = (tiles.itemAt(row) ?? tiles.itemAt(row - 1)) as GridTile
          if (inside && heir) (heir.button ?? heir).forceActiveFocus(Qt.TabFocusReason)
        }
      }
      Item {
        id: flight
        height: order.tileHeight
        opacity: 0
        scale: grid.isCarrying ? grid.lift : 1
        transform: Mirror { item: flight }
        visible: opacity > 0
        width: order.tileWidth
        z: 1

        Behavior on scale {
          NumberAnimation { duration: Theme.stateTime }
        }
        Binding {
          property: "parent"
          target: grid.carried
          value: flight
        }
      }
      Repeater {
        model: grid.last.length

        Item {
          id: place
          required property int index
          readonly property rect box: grid.order.version >= 0 ? grid.order.boxOfLast(index)
                                                              : Qt.rect(0, 0, 0, 0)

          height: box.height
          width: box.width
          x: box.x
          y: box.y
          Component.onCompleted: grid.last[index].parent = place
          transform: Mirror { item: place }

          Behavior on x {
            enabled: !grid.order.lifting
            NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
          }
        }
      }
    }
    SidewaysWheel { list: view }
    FocusInSight {}
  }
  ParallelAnimation {
    id: landing

    SequentialAnimation {  // Not before the tile in its place can be seen.
      PauseAnimation { duration: Theme.stateTime }
      NumberAnimation {
        duration: Theme.fadeTime
        property: "opacity"
        target: flight
        to: 0
      }
    }
    NumberAnimation {
      duration: Theme.stateTime
      easing.bezierCurve: Theme.outCurve
      property: "x"
      target: flight
      to: order.home.x
    }
    NumberAnimation {
      duration: Theme.stateTime
      easing.bezierCurve: Theme.outCurve
      property: "y"
      target: flight
      to: order.home.y
    }
  }
  NumberAnimation {
    id: slide
    property: "contentX"
    target: view
  }
  // A tile near an edge makes the others pass by.
  FrameAnimation {
    readonly property real place: view.mapFromItem(null, order.hand).x
    readonly property real beyond: Math.min(0, place - 32) + Math.max(0, place + 32 - view.width)

    running: grid.isCarrying && beyond !== 0
    onTriggered: {
      const wanted = view.contentX + Math.max(-20, Math.min(20, beyond)) * 20 * frameTime
      view.contentX = Math.max(0, Math.min(wanted, view.contentWidth - view.width))
    }
  }
}

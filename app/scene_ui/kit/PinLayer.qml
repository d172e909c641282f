pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The pins over a disc. They are tapped and carried with the pointer; with the keyboard, the arrow
// keys carry the pin that has the focus, Home, End and the page keys by a larger step. Escape brings
// it back, and closes an open one.
Item {
  id: pins
  required property PinBoard board
  readonly property string hint: board.reached
                                 ? Texts.withParams("join_by_keyboard", {name: board.reached})
                                 : markers.stuck
                                 ? Texts.withParams("choose_by_keyboard", {name: markers.stuck?.look.lights})
                                 : ""

  Component.onDestruction: board.cancel()
  onVisibleChanged: {
    markers.moved = null  // What has the other page's pin been given since?
    // Who chose a light by its pin goes on with it, also where another disc shows it.
    if (visible && Window.activeFocusItem instanceof PinMarker) Qt.callLater(markers.goOnWithChosen)
  }

  Announcer { text: pins.board.carrying ? "" : markers.moved?.look.name ?? "" }
  Announcer { text: pins.hint }
  Shortcut {
    enabled: pins.visible && (pins.board.carrying || pins.board.opened)
    sequence: "Escape"
    onActivated: pins.board.cancel()
  }
  MouseArea {
    id: pointer
    function placeOf(mouse: MouseEvent): point {
      return Qt.point(mouse.x, mouse.y)
    }

    anchors.fill: parent
    cursorShape: pins.board.carrying ? Qt.ClosedHandCursor
                                     : row >= 0 || pins.board.opened ? Qt.PointingHandCursor : Qt.ArrowCursor
    hoverEnabled: true
    preventStealing: true
    onCanceled: pins.board.cancel()
    onPositionChanged: mouse => {
      if (pressed) pins.board.move(placeOf(mouse))
      else row = pins.board.rowAt(placeOf(mouse))
    }
    onPressed: mouse => {
      row = -1
      markers.moved = null
      mouse.accepted = pins.board.press(placeOf(mouse))
    }
    onReleased: mouse => {
      const hasMoved = pins.board.carrying
      pins.board.release()
      row = pins.board.rowAt(placeOf(mouse))
      if (hasMoved) markers.moved = markers.itemAt(row) as PinMarker
    }

    property int row: -1  // Of the pin on which it rests.
  }
  Tip {
    readonly property PinMarker pin: markers.itemAt(pointer.row) as PinMarker

    objectName: "pins.tip"
    parent: pin ?? pins
    text: pin?.look.lights ?? ""
    visible: text && pointer.containsMouse && !pins.board.carrying
    y: pin ? pin.foot + 6 : 0
  }
  Tip {
    readonly property PinMarker pin: markers.stuck ?? markers.moved

    objectName: "pins.hint"
    parent: pin ?? pins
    text: pins.hint
    visible: text && (pin?.activeFocus ?? false)
    y: (pin?.foot ?? 0) + 6
  }
  Rectangle {
    readonly property rect disc: pins.board.disc

    border.color: Theme.white(0.7)
    border.width: 1
    color: Qt.rgba(0.5, 0.5, 0.5, 0.35)
    height: width
    opacity: pins.board.opened ? 1 : 0
    radius: width / 2
    width: disc.width / 2
    x: disc.x + disc.width / 4
    y: disc.y + disc.height / 4

    Behavior on opacity { NumberAnimation { duration: Theme.fadeTime } }
  }
  Repeater {
    id: markers
    property PinMarker moved  // The last one.
    property PinMarker stuck  // Of a light that has to be chosen first, while the keyboard is there.
    // A pin that merged with another leaves the keyboard to the one that both became.
    property bool hadFocus: false

    function goOnWithChosen() {
      for (let row = 0; row < count; ++row) {
        const pin = itemAt(row) as PinMarker
        if (pin.chosen) return pin.forceActiveFocus(Qt.TabFocusReason)
      }
    }

    model: pins.board
    onItemAdded: (index, item) => {
      if (hadFocus) item.forceActiveFocus(Qt.TabFocusReason)
      hadFocus = false
    }
    onItemRemoved: (index, item) => { if (item.activeFocus) hadFocus = true }

    PinMarker {
      id: pin
      required property int index
      required property pinLook look

      Accessible.description: Texts.text("move_by_arrows")
      Accessible.name: look.name
      Accessible.role: Accessible.Button
      Accessible.onPressAction: pins.board.activate(index)
      Keys.onPressed: event => {
        const step = event.modifiers & Qt.ShiftModifier ? 1 : 4
        const leap = 40
        const way = {[Qt.Key_Left]: [-step, 0], [Qt.Key_Right]: [step, 0],
                     [Qt.Key_Up]: [0, -step], [Qt.Key_Down]: [0, step],
                     [Qt.Key_Home]: [-leap, 0], [Qt.Key_End]: [leap, 0],
                     [Qt.Key_PageUp]: [0, -leap], [Qt.Key_PageDown]: [0, leap]}[event.key]
        event.accepted = true
        if (way) {
          if (!event.isAutoRepeat) markers.stuck = null  // So that the hint is said again.
          if (pins.board.carry(index, Qt.point(way[0], way[1]))) markers.moved = pin
          else if (!look.chosen) markers.stuck = pin
        } else if (event.key === Qt.Key_Space || event.key === Qt.Key_Return) pins.board.activate(index)
        else event.accepted = false
      }
      Keys.onReleased: event => { if (!event.isAutoRepeat) pins.board.putDown() }
      activeFocusOnTab: pins.board.interactive
      chosen: look.chosen
      color: look.color
      diameter: look.diameter
      firstDiameter: look.firstDiameter
      iconNumber: look.iconNumber
      label: look.label ? look.label : look.count > 1 ? look.count : ""
      objectName: look.identifier
      opacity: look.opacity
      place: Qt.point(look.place.x + glide.share * glide.way.x, look.place.y + glide.share * glide.way.y)
      rim: look.rim
      shadowed: look.shadowed
      z: look.z
      onActiveFocusChanged: {
        if (activeFocus) return
        pins.board.putDown()
        markers.stuck = null
      }

      function start() {
        const way = Qt.point(look.from.x - look.place.x, look.from.y - look.place.y)
        if (way.x === 0 && way.y === 0) return
        glide.way = way
        glide.restart()
      }
      Component.onCompleted: start()
      onLookChanged: start()

      NumberAnimation {
        id: glide
        property real share: 0
        property point way

        duration: Theme.scrollTime
        easing.bezierCurve: Theme.outCurve
        from: 1
        property: "share"
        target: glide
        to: 0
      }
      FocusRing {
        control: pin
        cornerRadius: pin.width / 2

        Rectangle {  // Shows it on white places, too.
          anchors.fill: parent
          anchors.margins: -1
          border.color: Qt.rgba(0, 0, 0, 0.5)
          color: "transparent"
          radius: parent.radius + 1
        }
      }
    }
  }
}

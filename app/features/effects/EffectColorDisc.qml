import QtQuick
import Vantrel

// A disc of all colours with one thumb, which follows the pointer and the keys, as pins do.
Item {
  id: view
  required property point place  // Each of its numbers -1 to 1.
  required property color color

  signal touched(point place)

  property bool byPointer: false
  readonly property int side: Math.max(0, Math.min(width, height - 92))

  function step(right: real, down: real) {
    touched(Qt.point(place.x + right, place.y + down))
  }

  Accessible.description: Texts.nameOf(color)
  Accessible.name: Texts.text("color")
  Accessible.role: Accessible.Indicator
  Keys.onPressed: event => {
    const size = event.modifiers & Qt.ShiftModifier ? 0.01 : 0.05
    const leap = 0.25
    const way = {[Qt.Key_Left]: [-size, 0], [Qt.Key_Right]: [size, 0],
                 [Qt.Key_Up]: [0, -size], [Qt.Key_Down]: [0, size],
                 [Qt.Key_Home]: [-leap, 0], [Qt.Key_End]: [leap, 0],
                 [Qt.Key_PageUp]: [0, -leap], [Qt.Key_PageDown]: [0, leap]}[event.key]
    event.accepted = !!way
    byPointer = false
    if (way) step(way[0], way[1])
  }
  activeFocusOnTab: true

  SoftRect {
    anchors.fill: disc
    blur: 56
    colors: [Qt.alpha(view.color, 0.3)]
    outset: 20
    radius: width / 2
  }
  SoftRect {
    anchors.fill: disc
    blur: 28
    colors: [Qt.rgba(0, 0, 0, 0.3)]
    drop: 14
    radius: width / 2
  }
  PickerDisc {
    id: disc
    height: view.side
    width: view.side
    x: Math.round((view.width - width) / 2)
    y: 72
  }
  MouseArea {
    function touch(mouse: MouseEvent) {
      const half = Math.max(1, view.side / 2)
      view.byPointer = true
      view.touched(Qt.point((mouse.x - disc.x) / half - 1, (mouse.y - disc.y) / half - 1))
    }

    anchors.fill: parent
    cursorShape: pressed ? Qt.ClosedHandCursor : Qt.PointingHandCursor
    preventStealing: true
    onPositionChanged: mouse => touch(mouse)
    onPressed: mouse => touch(mouse)
  }
  PinMarker {
    id: thumb
    color: view.color
    place: Qt.point(disc.x + (view.place.x + 1) / 2 * disc.width,
                    disc.y + (view.place.y + 1) / 2 * disc.height)

    Icon {
      anchors.centerIn: parent
      color: thumb.ink
      picture: "color_scene"
      size: 30
    }
    FocusRing {
      control: view
      cornerRadius: thumb.width / 2
      visible: view.activeFocus && !view.byPointer
    }
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The picture of a room with its lights in it, to be moved with the pointer or the arrow keys.
Item {
  id: canvas
  required property SpatialLayoutController layout
  property LayoutDeviceListState highlights
  property string onlyDeviceId  // Alone, where there is one; it can't be exchanged for another then.
  property bool vertical: false

  readonly property real aspect: 1.3729977116704806
  readonly property bool hasLight: layout.selected.deviceId !== ""

  Accessible.description: layout.selected.place
  Accessible.focusable: true
  Accessible.name: hasLight ? layout.selected.name : layout.title
  Accessible.role: Accessible.Graphic
  Keys.onPressed: event => {
    const way = {[Qt.Key_Left]: [-1, 0], [Qt.Key_Right]: [1, 0],
                 [Qt.Key_Up]: [0, 1], [Qt.Key_Down]: [0, -1]}[event.key]
    event.accepted = way !== undefined
    if (way) layout.step(way[0], way[1], vertical)
  }
  activeFocusOnTab: true
  implicitHeight: width / aspect

  Connections {
    // Each pull shakes its head to the end.
    function onLockedPulled() { if (!wobble.running) wobble.start() }
    target: canvas.layout
  }
  Repeater {
    model: [false, true]

    Image {
      required property bool modelData

      anchors.fill: parent
      opacity: modelData === canvas.vertical ? 1 : 0
      // Lines at twice the size stay sharp on every screen, and while the window grows.
      source: Qt.resolvedUrl("images/" + canvas.layout.picture(modelData) + ".svg")
      sourceSize.height: 874
      sourceSize.width: 1200
      visible: opacity > 0

      Behavior on opacity {
        NumberAnimation { duration: Theme.stateTime }
      }
    }
  }
  SpatialLayoutPainter {
    id: lights
    anchors.fill: parent
    heightView: canvas.vertical
    highlights: canvas.highlights
    onlyDeviceId: canvas.onlyDeviceId
    selectedDeviceId: canvas.layout.selectedDeviceId
    session: canvas.layout.session

    SequentialAnimation {
      id: wobble

      NumberAnimation {
        property: "wobbleTime"
        duration: Theme.moving(260)
        easing.bezierCurve: [0, 0, 0.58, 1, 1, 1]
        from: 0
        target: lights
        to: 1
      }
    }
    property real wobbleTime: 1
    shakeOffset: Math.sin(6 * Math.PI * wobbleTime) * (1 - wobbleTime) * 8
  }
  MouseArea {
    function size(): size { return Qt.size(width, height) }

    anchors.fill: parent
    cursorShape: canvas.layout.dragging ? canvas.layout.selected.isLocked ? Qt.ForbiddenCursor
                                                                          : Qt.ClosedHandCursor
                                        : Qt.ArrowCursor
    objectName: "room.canvas"
    preventStealing: true
    onCanceled: canvas.layout.cancel()
    onPositionChanged: mouse => canvas.layout.drag(Qt.point(mouse.x, mouse.y), size(), canvas.vertical)
    onPressed: mouse => canvas.layout.press(Qt.point(mouse.x, mouse.y), canvas.onlyDeviceId === "")
    onReleased: canvas.layout.release(size())
  }
  FocusRing { control: canvas }
}

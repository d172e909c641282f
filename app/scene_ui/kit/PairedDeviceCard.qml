import QtQuick
import Vantrel

// The card of a paired light on the home page: a drag up or down dims it. While the light follows
// music the card is locked and shakes when it is tapped.
LockFrame {
  id: frame
  property alias text: card.text
  property alias status: card.status
  property alias brightness: card.brightness
  property alias colors: card.colors
  property alias style: card.style
  property alias period: card.period
  property alias iconNumber: card.iconNumber
  property alias kind: card.kind
  property alias corner: card.corner
  property string program  // For who hears the card.
  property bool on: false
  property bool ready: true  // It can be switched and dimmed.
  property bool halfUpdated: false  // All that it can do is to take the rest.

  signal clicked
  signal toggled(bool on)
  signal dimmed(real brightness)

  readonly property bool adjustable: ready && !locked
  // A drag up or down may follow: the page below must not take it for scrolling.
  readonly property bool held: adjustable && (card.held || hand.active)
  readonly property real shownBrightness: drag.active ? drag.value : brightness
  property bool showsBrightness: false

  function endDrag() {
    // A short flick has been sent already; nothing more is meant by it.
    if (showsBrightness && drag.active) frame.dimmed(drag.value)
    cancelDrag()
  }
  function cancelDrag() {
    drag.end()
    pulse.stop()
    appear.stop()
    showsBrightness = false
  }

  implicitHeight: 160
  implicitWidth: 102.333
  scale: pulse.running ? 0.96 : 1
  z: showsBrightness ? 1 : 0
  onAdjustableChanged: if (!adjustable) cancelDrag()

  Behavior on scale {
    NumberAnimation { duration: Theme.moving(120); easing.bezierCurve: Theme.outCurve }
  }

  DeviceCard {
    id: card
    Accessible.description: {
      const look = on ? [drag.label(frame.brightness), Texts.namesOf(frame.colors)] : []
      return [status, frame.program, ...look].filter(words => words).join(", ")
    }
    anchors.fill: parent
    answers: frame.ready || frame.locked || frame.halfUpdated
    contentItem.opacity: 1 - overlay.opacity  // White letters would be lost on the white fill.
    focus: true
    interactive: frame.adjustable
    objectName: frame.objectName + ".card"
    on: frame.on && frame.adjustable
    plain: frame.locked ? Theme.syncedCard : "transparent"
    showsSwitch: !frame.halfUpdated && !frame.showsBrightness
    shrinks: false
    statusColor: frame.halfUpdated ? Theme.orange : on ? ink : Theme.faint(0.38)
    onClicked: frame.locked ? frame.refuse() : frame.clicked()
    onSwitched: on => frame.toggled(on)
  }

  BrightnessDrag {
    id: drag
    trackLength: 220
    onMoved: brightness => frame.dimmed(brightness)
  }
  Timer {
    id: pulse
    interval: 110
  }
  Timer {
    id: appear
    interval: 240
    onTriggered: frame.showsBrightness = true
  }
  DragHandler {
    id: hand
    enabled: frame.adjustable
    target: null
    xAxis.enabled: false
    onActiveChanged: {
      if (!active) return frame.endDrag()
      drag.start(centroid.scenePosition.y, frame.brightness)
      pulse.restart()
      appear.restart()
    }
    onCentroidChanged: if (active) drag.update(centroid.scenePosition.y)
  }

  // qmllint disable unqualified
  Later {
    id: overlay
    anchors.fill: parent
    opacity: frame.showsBrightness ? 1 : 0
    visible: opacity > 0
    wanted: frame.showsBrightness

    Behavior on opacity {
      NumberAnimation { duration: Theme.fadeTime }
    }

    Item {
      SoftRect {
        anchors.fill: parent
        colors: [Qt.rgba(0, 0, 0, 0.26)]
        radius: Theme.cardRadius
      }
      SoftRect {
        anchors.bottom: parent.bottom
        colors: [Theme.white(0.67)]
        height: drag.toPosition(frame.shownBrightness) * parent.height
        hidden: parent.height - height
        radius: Theme.cardRadius
        width: parent.width

        Rectangle {
          color: Theme.white(0.95)
          height: 1.2
          width: parent.width
          visible: parent.height > Theme.cardRadius && parent.height < overlay.height - Theme.cardRadius
        }
      }
      SoftRect {
        anchors.horizontalCenter: parent.horizontalCenter
        colors: [Qt.rgba(0.1, 0.11, 0.13, 0.94)]  // It may stand on a heading.
        height: label.height + 12
        radius: 16
        width: label.width + 24
        y: -28 - height / 2

        AppText {
          id: label
          anchors.centerIn: parent
          font.weight: Font.Bold
          size: 16
          text: drag.label(frame.shownBrightness)
        }
      }
    }
  }
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// The brightness of all lights that are being coloured: a slider that grows out of its button. What
// lies behind is dimmed, but for the card of the light.
T.Popup {
  id: popup
  required property ColorPickerController picker
  required property Item button
  property Item card  // Of the light that is coloured.

  readonly property point foot: opened || visible && parent && button
                                ? button.mapToItem(parent, Theme.rightToLeft ? button.width - width : 0,
                                                   button.height)
                                : Qt.point(0, 0)

  focus: true
  implicitHeight: implicitContentHeight
  implicitWidth: implicitContentWidth
  modal: true
  padding: 0
  parent: T.Overlay.overlay
  x: foot.x
  y: Math.max(8, foot.y - height)

  SpokenPopup {
    name: Texts.text("brightness")
    popup: popup
  }
  T.Overlay.modal: Item {
    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
    // qmllint disable unqualified
    SpotlightScrim {
      anchors.fill: parent
      target: popup.card ? popup.card.mapToItem(parent, 0, 0, popup.card.width, popup.card.height)
                         : Qt.rect(0, 0, 0, 0)
    }
    // qmllint enable unqualified
  }
  enter: Transition {
    NumberAnimation { duration: Theme.stateTime; from: 0; property: "opacity"; to: 1 }
    NumberAnimation { duration: Theme.scrollTime; easing.bezierCurve: Theme.outCurve; from: 0.4; property: "growth"; to: 1 }
  }
  exit: Transition {
    NumberAnimation { duration: Theme.stateTime; property: "opacity"; to: 0 }
    NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.inCurve; property: "growth"; to: 0.4 }
  }
  property real growth: 1

  contentItem: BrightnessSlider {
    Keys.onReturnPressed: popup.close()
    brightness: popup.picker.brightness
    focus: true
    objectName: "color_picker.brightness.slider"
    scale: popup.growth
    text: Texts.text("brightness")
    transformOrigin: Item.Bottom
    onMoved: brightness => popup.picker.setBrightness(brightness, start)
  }
}

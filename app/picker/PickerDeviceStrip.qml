pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The lights under the picker: a tap colours another one, and the switch still switches.
SidewaysStrip {
  id: strip
  required property ColorPickerController picker
  required property SceneDeviceScope scope
  property SceneCreationController editor
  property real inset: 0  // Of the first and the last card, in a wide window.
  property Item activeCard

  // Where the middle of a card comes to the middle of the strip, as far as there are cards.
  function bringIntoView(card: int, animated: bool) {
    const cardWidth = 102.333, step = cardWidth + spacing
    const range = count * step - spacing + 2 * leftMargin - width
    if (card < 0 || range <= 0) return
    const left = leftMargin + card * step
    if (animated && left >= scrolled + 16 && left + cardWidth <= scrolled + width - 16) return
    const place = Math.min(range, Math.max(0, left + cardWidth / 2 - width / 2))
    if (Math.abs(place - scrolled) < 1) return
    slide.to = placeOf(place)
    slide.duration = animated ? Theme.scrollTime : 0
    slide.restart()
  }

  // At first it stands as the strip does from which its cards came.
  contentX: placeOf(scope.scrollPosition)
  implicitHeight: Window.height < Theme.lowestWindow ? 112 : 168  // As on the home page.
  leftMargin: Theme.edge + inset
  model: scope.lights

  NumberAnimation {
    id: slide
    easing.bezierCurve: Theme.outCurve
    property: "contentX"
    target: strip
  }

  delegate: FocusScope {
    id: place
    required property int index
    required property PairedLight light
    readonly property var lighting: strip.picker.lightingIds
    readonly property var selected: strip.picker.selectedIds
    readonly property bool isActive: strip.picker.activeId === light.deviceId
    // A light that is being coloured counts as on before it tells so.
    readonly property bool isOn: takesPart || lighting.includes(light.deviceId)
    // While a scene is made, the cards tell which lights it has.
    readonly property bool takesPart: strip.editor ? light.ready && included.includes(light.deviceId)
                                                   : light.on
    readonly property var included: strip.editor ? strip.editor.checkedDeviceIds : []

    height: card.height
    width: card.width
    y: 4
    onIsActiveChanged: {
      if (!isActive) return
      strip.activeCard = card
      strip.bringIntoView(index, true)
    }

    DeviceCard {
      id: card
      Accessible.role: Accessible.RadioButton
      autoExclusive: true
      brightness: place.light.brightness
      checkable: true
      chosen: selected
      colors: place.light.colors
      focus: true
      glowsWhenSelected: true
      height: strip.height - 8
      iconNumber: place.light.iconNumber
      interactive: place.light.ready
      objectName: "color_picker.device.card." + place.light.deviceId
      on: place.isOn
      selected: place.isActive || place.selected.includes(place.light.deviceId)
      status: place.isOn ? "" : place.light.status
      text: place.light.name
      onClicked: strip.picker.chooseLight(place.light.deviceId)
      onSwitched: place.light.togglePower()
    }
  }
}

import QtQuick
import Vantrel

// A light in the strip of the home page. Its card is made shortly before it can be seen; until then
// the keyboard and screen readers find its place.
FocusScope {
  id: place
  required property int index
  required property PairedLight light
  property real away: Infinity  // From being seen, in lengths of the strip.

  readonly property PairedDeviceCard card: holder.item as PairedDeviceCard
  readonly property bool held: card?.held ?? false

  signal opened
  signal updateRequested

  Accessible.ignored: card !== null
  Accessible.name: light.name
  Accessible.onPressAction: opened()
  Accessible.role: Accessible.Button
  activeFocusOnTab: card === null
  height: ListView.view.height - 8
  width: 102.333
  y: 4
  z: card?.z ?? 0

  Announcer { text: place.light.program ? place.light.name + ": " + place.light.program : "" }
  // qmllint disable unqualified
  Later {
    id: holder
    anchors.fill: parent
    asynchronous: place.away > 0 && !place.activeFocus
    wanted: place.away < 1 || place.activeFocus
    onLoaded: if (place.activeFocus) forceActiveFocus(Qt.TabFocusReason)

    PairedDeviceCard {
      id: card
      brightness: place.light.brightness
      colors: place.light.colors
      halfUpdated: place.light.halfUpdated
      iconNumber: place.light.iconNumber
      locked: place.light.synced
      objectName: "device.card." + place.light.deviceId
      on: place.light.on
      period: place.light.period
      program: place.light.program
      ready: place.light.ready
      status: halfUpdated ? Texts.text("firmware_update_unfinished") : place.light.status
      style: place.light.moving ? GradientFace.Dynamics : GradientFace.Linear
      text: place.light.name
      onClicked: halfUpdated ? place.updateRequested() : place.opened()
      onDimmed: brightness => place.light.setBrightness(brightness)
      onToggled: place.light.togglePower()

      corner: Repeater {
        model: place.light.offeredFirmware > 0 ? 1 : 0

        FirmwareUpdateBadge {
          objectName: "firmware_update_badge_" + place.light.deviceId
          version: place.light.offeredFirmware
          visible: !card.showsBrightness
          onClicked: place.updateRequested()
        }
      }
    }
  }
}

import QtQuick
import Vantrel

// Light that lives: candles and fires.
Flickable {
  id: page
  required property ColorPickerController picker
  readonly property bool hasRoom: height > 330  // For headings: the cards have names, too.

  boundsBehavior: Flickable.StopAtBounds
  clip: true
  contentHeight: column.height + (hasRoom ? 16 : 0)

  FocusInSight {}
  Column {
    id: column
    spacing: page.hasRoom ? 20 : 8
    width: page.width
    y: page.hasRoom ? Math.max(8, (page.height - height) / 3) : Math.max(0, (page.height - height) / 2)

    EffectPresetSection {
      addText: Texts.text("effect_add_candle")
      hasHeading: page.hasRoom
      objectName: "candle"
      presets: page.picker.candles
      selectedId: page.picker.effectId
      title: Texts.text("effect_row_candle")
      width: parent.width
      onAddRequested: page.picker.addCustomEffect(LightEnums.EffectType.Candle)
      onChosen: presetId => page.picker.selectEffect(presetId)
      onEditRequested: presetId => page.picker.editEffect(presetId)
    }
    EffectPresetSection {
      addText: Texts.text("effect_add_fireplace")
      hasHeading: page.hasRoom
      objectName: "fireplace"
      presets: page.picker.fireplaces
      selectedId: page.picker.effectId
      title: Texts.text("effect_row_fireplace")
      width: parent.width
      onAddRequested: page.picker.addCustomEffect(LightEnums.EffectType.Fireplace)
      onChosen: presetId => page.picker.selectEffect(presetId)
      onEditRequested: presetId => page.picker.editEffect(presetId)
    }
  }
}

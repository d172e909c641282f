import QtQuick
import Vantrel

// Light that lives: candles and fires.
Flickable {
  id: page
  required property ColorPickerController picker

  boundsBehavior: Flickable.StopAtBounds
  clip: true
  contentHeight: column.height + 16

  FocusInSight {}
  Column {
    id: column
    spacing: 20
    width: page.width
    y: Math.max(8, (page.height - height) / 3)

    EffectPresetSection {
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

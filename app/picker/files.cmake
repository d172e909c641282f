list(APPEND APP_CPP
  picker/color_picker_controller.cpp picker/color_picker_controller.h
  picker/effect_card.h
  picker/effect_selection.cpp picker/effect_selection.h
  picker/picker_scenes.cpp
  picker/temperature_picker_controller.cpp picker/temperature_picker_controller.h
  picker/temperature_pin_model.cpp picker/temperature_pin_model.h)

list(APPEND APP_QML
  picker/BrightnessPopup.qml
  picker/ColorPickerPage.qml
  picker/ColorWheelView.qml
  picker/EffectPicture.qml
  picker/EffectPresetCard.qml
  picker/EffectPresetSection.qml
  picker/PickerArea.qml
  picker/PickerDeviceStrip.qml
  picker/PickerEffectsRow.qml
  picker/PickerModeRow.qml
  picker/PickerSaveButton.qml
  picker/PickerSaveSheet.qml
  picker/PointStyleSheet.qml
  picker/TemperaturePanel.qml)

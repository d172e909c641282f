list(APPEND APP_CPP
  picker/temperature_picker_controller.cpp picker/temperature_picker_controller.h
  picker/temperature_pin_model.cpp picker/temperature_pin_model.h)

list(APPEND APP_QML
  picker/ColorPickerPage.qml
  picker/ColorWheelView.qml
  picker/PickerArea.qml
  picker/TemperaturePanel.qml)

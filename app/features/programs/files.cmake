list(APPEND APP_CPP
  features/programs/program_cache_repository.cpp features/programs/program_cache_repository.h
  features/programs/program_editor_controller.cpp features/programs/program_editor_controller.h
  features/programs/program_list.cpp features/programs/program_list.h
  features/programs/program_slots.cpp features/programs/program_slots.h
  features/programs/programs_controller.cpp features/programs/programs_controller.h)

list(APPEND APP_QML
  features/programs/ProgramCard.qml
  features/programs/ProgramDevicePickerPage.qml
  features/programs/ProgramDeviceRow.qml
  features/programs/ProgramDeviceSection.qml
  features/programs/ProgramDurationSheet.qml
  features/programs/ProgramEditorPage.qml
  features/programs/ProgramFunctionPickerPage.qml
  features/programs/ProgramPicture.qml
  features/programs/ProgramStyleSheet.qml
  features/programs/ProgramTimeSheet.qml
  features/programs/ProgramWheelSheet.qml
  features/programs/ProgramsPage.qml
  features/programs/TimeWheel.qml)

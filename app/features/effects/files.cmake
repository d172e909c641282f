list(APPEND APP_CPP
  features/effects/effect_editor_controller.cpp features/effects/effect_editor_controller.h
  features/effects/effect_speed_grade.cpp features/effects/effect_speed_grade.h)

list(APPEND APP_QML
  features/effects/EffectColorDisc.qml
  features/effects/EffectColorSheet.qml
  features/effects/EffectEditorPage.qml
  features/effects/EffectLevel.qml)

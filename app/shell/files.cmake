list(APPEND APP_CPP
  shell/app_context.cpp shell/app_context.h
  shell/app_engine.cpp shell/app_engine.h
  shell/app_launch.cpp shell/app_launch.h
  shell/app_lifecycle.h
  shell/app_package_info.cpp shell/app_package_info.h
  shell/app_update_check.cpp shell/app_update_check.h
  shell/app_update_controller.cpp shell/app_update_controller.h
  shell/contact_us_controller.cpp shell/contact_us_controller.h
  shell/debug_log.cpp shell/debug_log.h
  shell/drags_in_layers.cpp shell/drags_in_layers.h
  shell/flags.cpp shell/flags.h
  shell/feedback_controller.cpp shell/feedback_controller.h
  shell/feedback_service.cpp shell/feedback_service.h
  shell/home_card.h
  shell/home_card_editor_controller.cpp shell/home_card_editor_controller.h
  shell/html_text.cpp shell/html_text.h
  shell/pressing_keys.cpp shell/pressing_keys.h
  shell/log_archive.cpp shell/log_archive.h
  shell/object_store_signer.cpp shell/object_store_signer.h
  shell/policy_consent_controller.cpp shell/policy_consent_controller.h
  shell/privacy_policy.cpp shell/privacy_policy.h
  shell/firmware_routes.cpp
  shell/home_routes.cpp
  shell/picker_routes.cpp
  shell/program_routes.cpp
  shell/room_routes.cpp
  shell/route_parts.h
  shell/routes.cpp shell/routes.h
  shell/scene_routes.cpp
  shell/second_click.cpp shell/second_click.h
  shell/services_in_qml.h
  shell/settings_routes.cpp
  shell/settings_controller.cpp shell/settings_controller.h
  shell/spoken_area.cpp shell/spoken_area.h
  shell/start_up.cpp shell/start_up.h
  shell/storage.cpp shell/storage.h
  shell/sync_routes.cpp
  shell/update_dialog_controller.cpp shell/update_dialog_controller.h
  shell/web_content_controller.cpp shell/web_content_controller.h
  shell/wheel_brake.cpp shell/wheel_brake.h
  shell/widget_guide_controller.cpp shell/widget_guide_controller.h
  shell/window_filter.cpp shell/window_filter.h)

list(APPEND APP_QML
  shell/AppWindow.qml
  shell/ContactUsPage.qml
  shell/FeedbackPage.qml
  shell/HomeCardEditorPage.qml
  shell/PlainPage.qml
  shell/PolicyConsentDialog.qml
  shell/PolicyText.qml
  shell/Rehearsal.qml
  shell/RouteView.qml
  shell/SettingsPage.qml
  shell/StartFailurePage.qml
  shell/SystemWebView.qml
  shell/UpdateDialog.qml
  shell/WebContentPage.qml
  shell/WidgetGuideCopyButton.qml
  shell/WidgetGuidePage.qml)

set_source_files_properties(shell/app_package_info.cpp PROPERTIES COMPILE_DEFINITIONS
  "VANTREL_VERSION=\"${PROJECT_VERSION_MAJOR}.${PROJECT_VERSION_MINOR}.${PROJECT_VERSION_PATCH}\";VANTREL_BUILD_NUMBER=${PROJECT_VERSION_TWEAK}")

list(APPEND APP_RESOURCES shell/html/privacy_policy.html)

list(APPEND APP_CPP
  shell/app_context.cpp shell/app_context.h
  shell/app_engine.cpp shell/app_engine.h
  shell/app_launch.cpp shell/app_launch.h
  shell/app_lifecycle.h
  shell/contact_us_controller.cpp shell/contact_us_controller.h
  shell/debug_log.cpp shell/debug_log.h
  shell/flags.cpp shell/flags.h
  shell/html_text.cpp shell/html_text.h
  shell/policy_consent_controller.cpp shell/policy_consent_controller.h
  shell/privacy_policy.cpp shell/privacy_policy.h
  shell/firmware_routes.cpp
  shell/home_routes.cpp
  shell/picker_routes.cpp
  shell/program_routes.cpp
  shell/route_parts.h
  shell/routes.cpp shell/routes.h
  shell/scene_routes.cpp
  shell/services_in_qml.h
  shell/settings_routes.cpp
  shell/start_up.cpp shell/start_up.h
  shell/storage.cpp shell/storage.h
  shell/sync_routes.cpp
  shell/web_content_controller.cpp shell/web_content_controller.h)

list(APPEND APP_QML
  shell/AppWindow.qml
  shell/ContactUsPage.qml
  shell/PlainPage.qml
  shell/PolicyConsentDialog.qml
  shell/PolicyText.qml
  shell/RouteView.qml
  shell/StartFailurePage.qml
  shell/SystemWebView.qml
  shell/WebContentPage.qml)

list(APPEND APP_RESOURCES shell/html/privacy_policy.html)

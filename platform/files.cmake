target_sources(platform PRIVATE
  after_frame.cpp
  ble_plugin.h
  bluetooth_service.cpp bluetooth_service.h
  bluez_device.cpp bluez_device.h
  clock.cpp clock.h
  container.cpp container.h
  enum_names.h
  http_client.cpp http_client.h
  image_picker.h
  log.cpp log.h
  navigator.cpp navigator.h
  observable.h
  notices.cpp notices.h
  plugin_channels.cpp plugin_channels.h
  preferences.cpp preferences.h
  qml_ownership.cpp qml_ownership.h
  qt_ble_link.cpp qt_ble_link.h
  qt_ble_plugin.cpp qt_ble_plugin.h
  route_visibility_observer.cpp route_visibility_observer.h
  server_environment.cpp server_environment.h
  steady_list_model.h
  stream.h
  system_settings.cpp system_settings.h
  system_wishes.cpp system_wishes.h
  tasks.cpp tasks.h
  turns.cpp turns.h
  ui_prefs.h
  wake_lock.cpp wake_lock.h
  whole_file.cpp whole_file.h)

list(APPEND APP_CPP
  protocol/ble_device.cpp protocol/ble_device.h
  protocol/ble_device_controls.cpp
  protocol/ble_device_scenes.cpp
  protocol/ble_device_settings.cpp
  protocol/ble_device_timers.cpp
  protocol/ble_packet.cpp protocol/ble_packet.h
  protocol/bluetooth_errors.h
  protocol/command_requests.cpp protocol/command_requests.h
  protocol/command_type.h
  protocol/device_color_writer.cpp protocol/device_color_writer.h
  protocol/device_row.cpp protocol/device_row.h
  protocol/device_microphone.cpp protocol/device_microphone.h
  protocol/energy_reader.cpp protocol/energy_reader.h
  protocol/light_abilities.cpp protocol/light_abilities.h
  protocol/light_look.cpp protocol/light_look.h
  protocol/light_replies.cpp protocol/light_replies.h
  protocol/light_reply_handler.cpp protocol/light_reply_handler.h
  protocol/light_services.cpp protocol/light_services.h
  protocol/light_session.cpp protocol/light_session.h
  protocol/light_session_init.cpp
  protocol/light_write_steps.cpp protocol/light_write_steps.h
  protocol/lighting_enums.h
  protocol/link_enums.h
  protocol/mock_light.cpp protocol/mock_light.h
  protocol/rhythm_group_enums.h
  protocol/rhythm_group_record.cpp protocol/rhythm_group_record.h
  protocol/rhythm_group_status.cpp protocol/rhythm_group_status.h
  protocol/segment_writer.cpp protocol/segment_writer.h
  protocol/throttled_writer.h)

list(APPEND APP_CPP
  protocol/ble_packet.cpp protocol/ble_packet.h)

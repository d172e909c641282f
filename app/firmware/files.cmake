list(APPEND APP_CPP
  firmware/device_management_controller.cpp firmware/device_management_controller.h
  firmware/device_pow_setting_controller.cpp firmware/device_pow_setting_controller.h
  firmware/device_settings_controller.cpp firmware/device_settings_controller.h
  firmware/dfu_package.cpp firmware/dfu_package.h
  firmware/dfu_transfer.cpp firmware/dfu_transfer.h
  firmware/firmware_center_controller.cpp firmware/firmware_center_controller.h
  firmware/firmware_failures.cpp firmware/firmware_failures.h
  firmware/firmware_flow_provider.cpp firmware/firmware_flow_provider.h
  firmware/firmware_flow_registry.cpp firmware/firmware_flow_registry.h
  firmware/firmware_lists.cpp firmware/firmware_lists.h
  firmware/firmware_notice_controller.cpp firmware/firmware_notice_controller.h
  firmware/firmware_offers.cpp firmware/firmware_offers.h
  firmware/firmware_packages.cpp firmware/firmware_packages.h
  firmware/firmware_repository.cpp firmware/firmware_repository.h
  firmware/firmware_switch.cpp firmware/firmware_switch.h
  firmware/firmware_update_controller.cpp firmware/firmware_update_controller.h
  firmware/firmware_update_screen.cpp firmware/firmware_update_screen.h
  firmware/firmware_updater.cpp firmware/firmware_updater.h
  firmware/protocol_select_controller.cpp firmware/protocol_select_controller.h
  firmware/qr_code.cpp firmware/qr_code.h
  firmware/unfinished_updates.cpp firmware/unfinished_updates.h
  firmware/windows_dfu_service.cpp firmware/windows_dfu_service.h)

list(APPEND APP_QML
  firmware/BridgeUpdateSection.qml
  firmware/ChoiceRow.qml
  firmware/DeviceInfoSheet.qml
  firmware/DeviceListRow.qml
  firmware/DeviceManagementPage.qml
  firmware/DeviceSettingsPage.qml
  firmware/DonePage.qml
  firmware/FactRow.qml
  firmware/FadeTimePage.qml
  firmware/FirmwareCenterPage.qml
  firmware/FirmwareNoticeBanner.qml
  firmware/FirmwareUpdateBadge.qml
  firmware/FirmwareUpdatePage.qml
  firmware/NoDevicesYet.qml
  firmware/PowerOnPage.qml
  firmware/ProtocolCard.qml
  firmware/ProtocolSelectPage.qml
  firmware/SecondsStepper.qml
  firmware/StripLengthSheet.qml
  firmware/SwitchTypePage.qml)

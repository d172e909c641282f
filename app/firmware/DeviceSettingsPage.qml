pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// Everything that can be changed on one light. While it is out of reach, only its entry here.
Page {
  id: page
  required property DeviceSettingsController controller

  implicitHeight: 780 * 0.85
  showsBar: false
  title: controller.name

  background: Rectangle { color: Theme.renameSheet }

  Rectangle {
    anchors.horizontalCenter: parent.horizontalCenter
    color: Theme.white(0.2)
    height: 4
    radius: 2
    width: 36
    y: 8
  }
  Scroller {
    anchors.fill: parent
    anchors.topMargin: 20  // What scrolls ends below the sheet's round corners.
    clip: true
    objectName: "device_setting"

    Column {
      id: column
      spacing: 20
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: 20

      RowLayout {
        spacing: 12
        width: parent.width

        Rectangle {
          color: Theme.white(0.08)
          implicitHeight: 56
          implicitWidth: 56
          radius: 28

          DeviceIcon {
            anchors.centerIn: parent
            number: page.controller.iconNumber
            size: 36
          }
        }
        ColumnLayout {
          spacing: 2

          AppText {
            Accessible.name: text
            Accessible.role: Accessible.Heading
            Layout.fillWidth: true
            font.weight: Font.DemiBold
            maximumLineCount: 2
            size: 18
            text: page.controller.name
            wrapMode: Text.Wrap
          }
          AppText {
            color: Theme.green
            size: 12
            text: Texts.text("device_management_connected")
            visible: page.controller.operable
          }
        }
        RoundButton {
          enabled: page.controller.editable
          focus: true
          objectName: "device_setting_rename"
          picture: "edit"
          text: Texts.text("modifierDeviceName")
          onClicked: renameSheet.open()
        }
      }
      AppText {
        color: Theme.text70
        elide: Text.ElideNone
        text: Texts.text(page.controller.updating ? "device_management_updating"
                                                  : "device_management_offline_hint")
        visible: !page.controller.operable
        width: parent.width
        wrapMode: Text.Wrap
      }

      SettingGroup {
        title: Texts.text("function")
        visible: page.controller.operable

        SettingRow {
          objectName: "device_setting_fade"
          text: Texts.text("lightFadeTime")
          onClicked: page.controller.openPage("/device-time-adjust")
        }
        Divider {}
        SettingRow {
          objectName: "device_setting_power"
          text: Texts.text("power")
          onClicked: page.controller.openPage("/device-pow-setting")
        }
        Divider { visible: switchType.visible }
        SettingRow {
          id: switchType
          objectName: "device_setting_switch_type"
          text: Texts.text("switchType")
          visible: page.controller.hasSwitchType
          onClicked: page.controller.openPage("/device-switch-type")
        }
        Divider { visible: stripLength.visible }
        SettingRow {
          id: stripLength
          readonly property bool known: page.controller.stripLength > 0

          enabled: known
          leadsOn: known
          objectName: "device_setting_strip_length"
          text: Texts.text("lightStripLength")
          value: known ? lengthSheet.label(page.controller.stripLength) : ""
          visible: page.controller.hasStripLength
          onClicked: lengthSheet.open()

          Spinner { visible: stripLength.visible && !stripLength.known }
        }
        Divider { visible: powerStats.visible }
        SettingRow {
          id: powerStats
          objectName: "device_setting_energy"
          text: Texts.text("powerStats")
          visible: page.controller.hasPowerStats
          onClicked: page.controller.openPage("/power-stats")
        }
      }
      SettingGroup {
        title: Texts.text("information")
        visible: page.controller.operable

        SettingRow {
          objectName: "device_setting_information"
          text: Texts.text("modelAndHardware")
          onClicked: infoSheet.open()
        }
      }
      SettingGroup {
        title: Texts.text(page.controller.speaksMatter ? "deviceCode" : "zigbeeSnCode")
        visible: page.controller.operable

        FactRow {
          label: Texts.text(page.controller.speaksMatter ? "matterPairingCode" : "zigbeeSnCode")
          value: page.controller.speaksMatter ? page.controller.matterPairingCode
                                              : page.controller.zigbeeSerialNumber
        }
        Divider { visible: page.controller.speaksMatter }
        FactRow {
          label: Texts.text("matterQrCode")
          visible: page.controller.speaksMatter

          QrCode {
            Accessible.name: Texts.text("matterQrCode")
            Accessible.role: Accessible.Graphic
            height: 140
            objectName: "device_setting_qr"
            text: page.controller.matterQrCode
            width: 140
          }
        }
      }
      SettingGroup {
        title: Texts.text("laboratory")
        visible: page.controller.operable && page.controller.canSwitchFirmware

        SettingRow {
          objectName: "device_setting_protocol"
          text: Texts.text("selectDeviceProtocol")
          value: Texts.text(page.controller.speaksMatter ? "protocolThreadMatterTitle"
                                                         : "protocolZigbeeTitle")
          onClicked: page.controller.openPage("/device-protocol")
        }
        Repeater {
          model: page.controller.switchLabels
          delegate: Column {
            id: option
            required property int index
            required property string modelData

            width: parent ? parent.width : 0

            Divider {}
            SettingRow {
              objectName: "device_setting_switch_" + option.index
              text: option.modelData
              onClicked: {
                switchSheet.option = option.index
                switchSheet.open()
              }
            }
          }
        }
      }
      SettingGroup {
        title: Texts.text("reset")
        visible: page.controller.operable

        SettingRow {
          focusPolicy: Qt.StrongFocus
          leadsOn: false
          objectName: "device_setting_reset"
          text: Texts.text("reset")
          onClicked: resetSheet.open()

          Icon {
            color: Theme.grey
            picture: "circle"
          }
        }
      }
      TextButton {
        anchors.horizontalCenter: parent.horizontalCenter
        color: Theme.red
        enabled: page.controller.editable
        objectName: "device_setting_delete_button"
        text: Texts.text("device_management_remove")
        onClicked: {
          page.controller.askForPrograms()
          removeSheet.open()
        }
      }
    }
  }

  RenameSheet {
    id: renameSheet
    currentName: page.controller.name
    onSave: name => page.controller.rename(name) ? finish(name) : fail()
  }
  DeviceInfoSheet {
    id: infoSheet
    controller: page.controller
  }
  StripLengthSheet {
    id: lengthSheet
    length: page.controller.stripLength
    onChosen: length => page.controller.saveStripLength(length)
  }
  ConfirmSheet {
    id: switchSheet
    property int option: 0

    actionLabel: page.controller.switchLabels[option] ?? ""
    message: page.controller.switchQuestion(option)
    note: Texts.text("firmware_switch_pair_again")
    onConfirmed: page.controller.switchFirmware(option)
  }
  ConfirmSheet {
    id: resetSheet
    actionLabel: Texts.text("restoreFactorySettings")
    message: Texts.text("confirmFactoryReset")
    onConfirmed: page.controller.factoryReset()
  }
  ConfirmSheet {
    id: removeSheet
    actionLabel: Texts.text("device_management_remove")
    message: Texts.withParams("device_management_remove_body", { name: page.controller.name })
    note: page.controller.noteOnRemoval
    onConfirmed: page.controller.remove()
  }
}

import QtQuick
import Vantrel

// Chooses the radio that a light speaks.
Page {
  id: page
  required property ProtocolSelectController controller

  title: Texts.text("selectDeviceProtocol")

  footer: Column {
    bottomPadding: Theme.edge
    spacing: 8
    topPadding: 8

    AppText {
      color: Theme.grey
      horizontalAlignment: Text.AlignHCenter
      size: 13
      text: Texts.text("protocolAlreadyCurrent")
      visible: page.controller.isCurrentSelected
      width: parent.width
    }
    PillButton {
      accent: Theme.blue
      busy: page.controller.busy
      enabled: !busy && !page.controller.isCurrentSelected
      implicitHeight: 48
      objectName: "protocol_next"
      text: Texts.text("protocolSwitchNext")
      width: Math.min(parent.width, page.maxWidth) - 2 * Theme.edge
      x: (parent.width - width) / 2
      onClicked: confirmSheet.open()
    }
  }

  Scroller {
    anchors.fill: parent

    Column {
      id: column
      spacing: Theme.gap
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        elide: Text.ElideNone
        font.weight: Font.DemiBold
        size: 18
        text: Texts.text("selectDeviceProtocol")
        width: parent.width
        wrapMode: Text.Wrap
      }
      AppText {
        color: Theme.text70
        elide: Text.ElideNone
        text: Texts.text("selectDeviceProtocolSubtitle")
        width: parent.width
        wrapMode: Text.Wrap
      }
      ProtocolCard {
        chosen: !page.controller.selectsMatter
        current: page.controller.isZigbeeCurrent
        description: Texts.text("protocolZigbeeDesc")
        objectName: "protocol_zigbee"
        picture: "device_management/zigbee"
        text: Texts.text("protocolZigbeeTitle")
        width: parent.width
        word: "Zigbee"
        onClicked: page.controller.select(false)
      }
      ProtocolCard {
        chosen: page.controller.selectsMatter
        current: page.controller.isMatterCurrent
        description: Texts.text("protocolThreadMatterDesc")
        objectName: "protocol_thread"
        picture: "device_management/thread"
        text: Texts.text("protocolThreadMatterTitle")
        width: parent.width
        word: "THREAD"
        onClicked: page.controller.select(true)
      }
    }
  }
  ConfirmSheet {
    id: confirmSheet
    actionLabel: Texts.text(page.controller.selectsMatter ? "forceSwitchToMatterFirmware"
                                                          : "forceSwitchToZigbeeFirmware")
    message: Texts.text(page.controller.selectsMatter ? "confirmSwitchToMatter"
                                                      : "confirmSwitchToZigbee")
    note: Texts.text("protocolSwitchConfirmDesc") + "\n\n" + Texts.text("firmware_switch_pair_again")
    onConfirmed: page.controller.switchProtocol()
  }
}

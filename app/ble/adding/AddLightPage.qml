import QtQuick
import Vantrel

// Adds the lights around the computer, one after the other.
Page {
  id: page
  required property AddLightController controller
  readonly property bool isReady: controller.readiness === BleEnums.BleReadiness.Available
  readonly property bool isForbidden: controller.readiness === BleEnums.BleReadiness.Unauthorized

  title: Texts.text("addLight")

  footer: BleReadinessBanner {
    readiness: page.controller.readiness
    visible: !page.isReady && !page.controller.asksForPermission
    onSettingsRequested: page.controller.openBluetoothSettings()
  }

  ScanContent {
    anchors.fill: parent
    controller: page.controller
    visible: page.isReady && !page.controller.asksForPermission
    onDone: page.backRequested()
  }
  Explanation {
    anchors.centerIn: parent
    picture: "bluetoothOff"
    text: page.isForbidden ? Texts.text("bluetoothPermissionDenied")
                           : Texts.text("bluetoothTurnOnToScan")
    tint: page.isForbidden ? Theme.red : Theme.orange
    title: page.isForbidden ? Texts.text("blePermissionRequired")
                            : Texts.text("bluetoothMustBeTurnedOn")
    visible: !page.isReady && !page.controller.asksForPermission
    width: parent.width - 56

    PillButton {
      accent: Theme.blue
      anchors.horizontalCenter: parent.horizontalCenter
      objectName: "scan.settings"
      picture: "settings"
      text: Texts.text("goToSettings")
      onClicked: page.controller.openBluetoothSettings()
    }
  }
  // Some systems want to be asked before a program may use Bluetooth.
  Explanation {
    anchors.centerIn: parent
    picture: "bluetooth"
    text: Texts.text("permissionExplanationBluetooth")
    tint: Theme.amber
    title: Texts.text("permissionExplanationTitle")
    visible: page.controller.asksForPermission
    width: parent.width - 56

    PillButton {
      accent: Theme.amber
      foreground: Theme.ink
      implicitHeight: 48
      objectName: "permission.next"
      text: Texts.text("protocolSwitchNext")
      width: parent.width
      onClicked: page.controller.requestPermission()
    }
  }
}

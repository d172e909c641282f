import QtQuick
import QtQuick.Layouts
import Vantrel

// Names what keeps the computer from finding lights. A tap explains it and leads to the settings;
// what it has opened goes by itself once the trouble is over.
PlainButton {
  id: banner
  property int readiness: BleEnums.BleReadiness.Available
  readonly property bool isForbidden: readiness === BleEnums.BleReadiness.Unauthorized
  // Some systems find nothing over Bluetooth while they may not tell where they are.
  readonly property bool isWithoutPlace: readiness === BleEnums.BleReadiness.LocationServiceDisabled

  signal settingsRequested

  implicitHeight: visible ? Math.max(52, label.implicitHeight + 24) : 0
  text: isForbidden ? Texts.text("blePermissionRequired")
        : isWithoutPlace ? Texts.text("locationServiceOff") : Texts.text("bluetoothMustBeTurnedOn")
  visible: readiness !== BleEnums.BleReadiness.Available
  onClicked: isWithoutPlace ? settingsRequested() : sheet.open()
  onReadinessChanged: sheet.close()

  background: Rectangle {
    color: Qt.lighter(banner.isForbidden ? "#7A4B00" : banner.isWithoutPlace ? "#8A3512" : "#F0123A78",
                      banner.down ? 1.3 : banner.hovered ? 1.15 : 1)

    FocusRing {
      anchors.margins: 3
      control: banner
      cornerRadius: Theme.fieldRadius
    }
  }
  contentItem: RowLayout {
    spacing: 12

    Icon {
      Layout.leftMargin: Theme.edge
      picture: banner.isForbidden || banner.isWithoutPlace ? "warning" : "bluetoothOff"
    }
    AppText {
      id: label
      Layout.fillWidth: true
      font.weight: Font.DemiBold
      text: banner.text
      wrapMode: Text.Wrap
    }
    Icon {
      Layout.rightMargin: Theme.edge
      mirror: banner.mirrored
      picture: "forward"
      size: 16
    }
  }

  Sheet {
    id: sheet
    spokenName: banner.text
    surface: Theme.confirmSheet

    Explanation {
      picture: banner.isForbidden ? "bluetooth" : "bluetoothOff"
      text: banner.isForbidden ? Texts.text("permissionExplanationBluetooth")
                               : Texts.text("bluetoothTurnOnToScan")
      tint: banner.isForbidden ? Theme.amber : Theme.blue
      title: banner.text
      topPadding: 8
      width: parent.width - 2 * x
      x: 24

      PillButton {
        accent: banner.isForbidden ? Theme.amber : Theme.blue
        focus: true
        foreground: banner.isForbidden ? Theme.ink : Theme.text
        implicitHeight: 48
        objectName: "readiness.settings"
        text: Texts.text("goToSettings")
        width: parent.width
        onClicked: banner.settingsRequested()
      }
    }
  }
}

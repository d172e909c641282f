import QtQuick
import QtQuick.Templates as T
import Vantrel

// Covers the window, with all that stands in it, while no light can be reached.
T.Popup {
  id: overlay
  closePolicy: T.Popup.NoAutoClose
  focus: true
  height: parent?.height ?? 0
  modal: true
  parent: T.Overlay.overlay
  visible: BluetoothGate.isClosed
  width: parent?.width ?? 0
  z: 1000

  // Most computers tell within a moment that all is well: then there is nothing to see.
  enter: Transition {
    SequentialAnimation {
      PropertyAction { property: "opacity"; value: 0 }
      PauseAnimation { duration: 150 }
      NumberAnimation { duration: Theme.stateTime; property: "opacity"; to: 1 }
    }
  }
  exit: Transition {
    NumberAnimation { duration: Theme.stateTime; property: "opacity"; to: 0 }
  }
  SpokenPopup {
    description: BluetoothGate.description
    name: BluetoothGate.title
    popup: overlay
  }
  background: Rectangle { color: Theme.page }
  contentItem: Scroller {
    contentHeight: Math.max(height, card.height + 2 * Theme.edge)

    LayoutMirroring.childrenInherit: true
    LayoutMirroring.enabled: Theme.rightToLeft

    Rectangle {
      id: card
      anchors.centerIn: parent
      border.color: Theme.faintLine
      color: Theme.card
      height: explanation.height + 56
      radius: Theme.sheetRadius
      visible: BluetoothGate.title
      width: Math.min(parent.width - 2 * Theme.edge, 420)

      Explanation {
        id: explanation
        picture: "bluetoothOff"
        text: BluetoothGate.description
        tint: Theme.blue
        title: BluetoothGate.title
        width: parent.width - 2 * x
        x: 24
        y: 32

        AppText {
          Accessible.name: text
          Accessible.role: Accessible.AlertMessage
          color: Theme.amber
          horizontalAlignment: Text.AlignHCenter
          size: 13
          text: BluetoothGate.settingsProblem
          visible: text
          width: parent.width
          wrapMode: Text.Wrap

          Announcer { text: BluetoothGate.settingsProblem }
        }
        PillButton {
          accent: Theme.blue
          focus: visible
          implicitHeight: 48
          objectName: BluetoothGate.canTurnOn ? "bluetooth.turn_on" : "bluetooth.settings"
          text: BluetoothGate.canTurnOn ? Texts.text("desktop_bt_turn_on")
                                        : Texts.text("desktop_permission_manual_settings")
          visible: BluetoothGate.canTurnOn || BluetoothGate.canOpenSettings
          width: parent.width
          onClicked: BluetoothGate.openSettings()
        }
        PillButton {
          busy: BluetoothGate.isRefreshing
          enabled: !busy
          implicitHeight: 48
          objectName: "bluetooth.refresh"
          picture: "refresh"
          text: Texts.text("desktop_permission_refresh_status")
          visible: !BluetoothGate.canTurnOn
          width: parent.width
          onClicked: BluetoothGate.refresh()
        }
        TextButton {
          anchors.horizontalCenter: parent.horizontalCenter
          color: Theme.grey
          objectName: "bluetooth.continue"
          text: Texts.text("desktop_bt_continue_without_ble")
          onClicked: BluetoothGate.continueWithout()
        }
      }
    }
  }
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// The system lets the program capture only after a new start. There is no way round it.
T.Popup {
  id: dialog
  signal relaunchRequested

  closePolicy: T.Popup.NoAutoClose
  focus: true
  implicitHeight: implicitContentHeight + 2 * padding
  implicitWidth: Math.min(420, parent.width - 2 * Theme.edge)
  modal: true
  padding: 20
  parent: T.Overlay.overlay
  x: (parent.width - width) / 2
  y: (parent.height - height) / 2

  SpokenPopup {
    description: explanation.text
    name: heading.text
    popup: dialog
  }
  T.Overlay.modal: Rectangle { color: Qt.rgba(0, 0, 0, 0.5) }
  background: Rectangle {
    border.color: Theme.faintLine
    color: Theme.renameSheet
    radius: Theme.sheetRadius
  }
  contentItem: Column {
    spacing: 16

    Row {
      spacing: 8

      Icon {
        color: Theme.orange
        picture: "refresh"
        size: 24
      }
      AppText {
        id: heading
        Accessible.name: text
        Accessible.role: Accessible.Heading
        font.weight: Font.DemiBold
        size: 18
        text: "需要重新启动应用"
      }
    }
    AppText {
      id: explanation
      Accessible.name: text
      color: Theme.text70
      text: "检测到系统【屏幕与系统音频录制】权限已被授予！\n\n根据 macOS TCC 安全机制，应用需要重新启动以使声卡与屏幕采集在当前进程中生效。"
      width: parent.width
      wrapMode: Text.Wrap
    }
    PillButton {
      accent: "#3F51B5"
      focus: true
      objectName: "relaunch"
      picture: "replay"
      text: "一键重新启动应用"
      width: parent.width
      onClicked: dialog.relaunchRequested()
    }
  }
}

import QtQuick
import Vantrel

// Tells that music leads some lights, and lets go of them.
Item {
  id: banner
  property bool shown: false

  signal stopRequested

  clip: true
  height: shown ? panel.height + 16 : 0
  objectName: shown ? "rhythm_sync_banner_active" : "rhythm_sync_banner_empty"
  opacity: shown ? 1 : 0
  visible: height > 0

  Behavior on height {
    NumberAnimation {
      duration: Theme.pageTime
      easing.bezierCurve: banner.shown ? Theme.outCurve : Theme.inCurve
    }
  }
  Behavior on opacity {
    NumberAnimation { duration: Theme.pageTime }
  }

  // qmllint disable unqualified
  Later {
    id: panel
    wanted: banner.shown
    width: parent.width - 2 * x
    x: Theme.edge
    y: 8

    SoftRect {
      colors: ["#222938", "#161A24"]
      direction: SoftRect.Diagonal
      height: row.implicitHeight + 24
      radius: Theme.bannerRadius

      SoftRect {
        anchors.fill: parent
        colors: [Theme.white(0.14)]
        line: 1
        radius: Theme.bannerRadius
      }
      Item {
        id: row
        anchors.fill: parent
        anchors.margins: 12
        implicitHeight: Math.max(sign.height, words.height)

        Rectangle {
          id: sign
          anchors.left: parent.left
          anchors.verticalCenter: parent.verticalCenter
          color: Theme.white(0.08)
          height: 42
          radius: 21
          width: 42

          Icon {
            anchors.centerIn: parent
            picture: "sync"
            size: 24
          }
        }
        Column {
          id: words
          anchors.left: sign.right
          anchors.margins: 12
          anchors.right: stop.left
          anchors.verticalCenter: parent.verticalCenter
          spacing: 2

          AppText {
            font.letterSpacing: 0.2
            font.weight: Font.Bold
            text: Texts.text("rhythm_banner_title")
            width: parent.width
          }
          AppText {
            color: Theme.white(0.65)
            maximumLineCount: 2
            size: 12
            text: Texts.text("rhythm_banner_subtitle")
            width: parent.width
            wrapMode: Text.Wrap
          }
        }
        PillButton {
          id: stop
          anchors.right: parent.right
          anchors.verticalCenter: parent.verticalCenter
          objectName: "home.rhythm.stop"
          text: Texts.text("rhythm_banner_stop")
          onClicked: banner.stopRequested()
        }
      }
    }
  }
}

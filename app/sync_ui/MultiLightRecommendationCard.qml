import QtQuick
import QtQuick.Layouts
import Vantrel

// Many lights that dance at a time want more than Bluetooth. Nothing for up to three.
Rectangle {
  id: card
  property int lightCount: 0

  border.color: Qt.alpha(Theme.amber, 0.4)
  color: Qt.alpha(Theme.amber, 0.1)
  implicitHeight: column.implicitHeight + 24
  radius: Theme.rowRadius
  visible: lightCount > 3

  ColumnLayout {
    id: column
    spacing: 6
    width: parent.width - 28
    x: 14
    y: 12

    // A layout would leave the lines below where the title ended before it had its width.
    Row {
      spacing: 8

      Icon {
        id: bulb
        color: Theme.amber
        picture: "bulb"
      }
      AppText {
        anchors.verticalCenter: parent.verticalCenter
        color: Theme.amber
        font.weight: Font.Bold
        size: 13
        text: Texts.withParams("rhythm_multi_light_recommend_title", {count: card.lightCount})
        width: column.width - bulb.width - parent.spacing
        wrapMode: Text.Wrap
      }
    }
    AppText {
      Layout.fillWidth: true
      color: Theme.text70
      size: 12
      text: Texts.text("rhythm_multi_light_recommend_desc")
      wrapMode: Text.Wrap
    }
    TextButton {  // Who writes to us gets advice.
      id: more
      Layout.fillWidth: true
      Layout.leftMargin: -8
      Layout.rightMargin: -8
      horizontalPadding: 8
      objectName: "rhythm.more_lights"
      text: Texts.text("rhythm_multi_light_recommend_learn_more")
      onClicked: Navigator.open("/contact-us")

      contentItem: RowLayout {
        spacing: 8

        AppText {
          Layout.fillWidth: true
          color: Theme.amber
          font.weight: Font.DemiBold
          size: 13
          text: more.text
          wrapMode: Text.Wrap
        }
        Icon {
          color: Theme.amber
          mirror: more.mirrored
          picture: "forward"
          size: 14
        }
      }
    }
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// Who made a picture, where it comes from and under which licence.
Sheet {
  id: sheet
  property string pictureName
  property string author
  property string source
  property string license

  first: closeButton
  spokenName: pictureName
  surface: Theme.saveSheet

  Item {
    height: Math.max(closeButton.height, heading.height)
    width: parent.width - 2 * Theme.edge
    x: Theme.edge

    RoundButton {
      id: closeButton
      anchors.left: parent.left
      anchors.verticalCenter: parent.verticalCenter
      height: 32
      objectName: "credit.close"
      picture: "close"
      text: Texts.text("close")
      width: 32
      onClicked: sheet.close()
    }
    AppText {
      id: heading
      Accessible.role: Accessible.Heading
      anchors.left: closeButton.right
      anchors.leftMargin: 16
      anchors.right: parent.right
      anchors.verticalCenter: parent.verticalCenter
      font.weight: Font.DemiBold
      maximumLineCount: 2
      size: 20
      text: sheet.pictureName
      wrapMode: Text.Wrap
    }
  }
  Item { height: 12; width: 1 }
  Divider {}
  Item { height: 14; width: 1 }
  Repeater {
    model: [
      {label: "Author", value: sheet.author},
      {label: "Retrieved from", value: sheet.source, link: true},
      {label: "License", value: sheet.license}
    ]
    Column {
      id: credit
      required property var modelData

      bottomPadding: 14
      spacing: 2
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      AppText {
        color: Theme.text54
        size: 12
        text: credit.modelData.label
        width: parent.width
      }
      AppText {
        color: credit.modelData.link ? "#448AFF" : Theme.text
        font.underline: credit.modelData.link ?? false
        size: 14
        text: credit.modelData.value
        width: parent.width
        wrapMode: Text.WrapAtWordBoundaryOrAnywhere
      }
    }
  }
}

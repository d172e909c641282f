import QtQuick
import Vantrel

// A sentence with a link in it, which the keyboard reaches too.
AppText {
  id: words

  Accessible.name: text.replace(/<[^>]*>/g, "").replace(/&quot;/g, '"')
  Accessible.onPressAction: linkActivated("policy")
  Accessible.role: hasLink ? Accessible.Link : Accessible.StaticText
  activeFocusOnTab: hasLink
  elide: Text.ElideNone
  textFormat: Text.RichText
  wrapMode: Text.Wrap

  readonly property bool hasLink: text.includes("<a ")

  Keys.onReturnPressed: linkActivated("policy")
  Keys.onSpacePressed: linkActivated("policy")

  HoverHandler {
    cursorShape: words.hoveredLink ? Qt.PointingHandCursor : Qt.ArrowCursor
  }
  Rectangle {
    anchors.fill: parent
    anchors.margins: -4
    border.color: Theme.editBlue
    border.width: 2
    color: "transparent"
    radius: Theme.fieldRadius
    visible: words.activeFocus
  }
}

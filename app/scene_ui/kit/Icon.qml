import QtQuick
import QtQuick.Controls.impl
import Vantrel

// A line picture of the kit in any colour and size: Icon { picture: "add" } shows images/add.svg.
IconImage {
  property string picture
  property real size: 20

  color: Theme.text
  height: size
  source: picture ? Qt.resolvedUrl("images/" + picture + ".svg") : ""
  sourceSize.height: size
  sourceSize.width: size
  width: size
}

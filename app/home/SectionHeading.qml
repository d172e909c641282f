import QtQuick
import Vantrel

// Names a part of the home page.
AppText {
  signal tapped

  Accessible.name: text
  Accessible.role: Accessible.Heading
  font.weight: Font.DemiBold
  height: 48
  size: 16
  verticalAlignment: Text.AlignVCenter
  width: parent ? parent.width - 2 * Theme.edge : 0
  x: Theme.edge

  TapHandler { onTapped: parent.tapped() }
}

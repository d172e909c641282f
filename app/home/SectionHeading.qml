import QtQuick
import Vantrel

// Names a part of the home page, and stands nearer to it than to what is above.
AppText {
  signal tapped

  Accessible.name: text
  Accessible.role: Accessible.Heading
  bottomPadding: Math.max(0, height - 40)
  font.weight: Font.DemiBold
  height: 48
  size: 16
  verticalAlignment: Text.AlignBottom
  width: parent ? parent.width - 2 * Theme.edge : 0
  x: Theme.edge

  TapHandler { onTapped: parent.tapped() }
}

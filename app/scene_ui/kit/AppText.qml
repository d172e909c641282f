import QtQuick
import QtQuick.Templates as T
import Vantrel

// All letters of the program. `size` is 11, 12, 13, 15, 16 or 18, before the person's own scale.
// Screen readers read them out, but for those of a control, which says its text itself.
Text {
  property real size: 15
  property real maxScale: 1.35
  property bool ofControl: false

  Accessible.ignored: ofControl || !text
  Accessible.name: text
  Accessible.role: Accessible.StaticText
  Component.onCompleted: {
    let around = parent
    while (around && !(around instanceof T.Control)) around = around.parent
    ofControl = around !== null && !(around instanceof T.Pane)
  }

  color: Theme.text
  elide: Text.ElideRight
  font.pixelSize: Math.round(size * Math.min(UiPrefs.textScale, maxScale))
  // The side where people begin to read, whatever the letters are.
  horizontalAlignment: Text.AlignLeft
  minimumPixelSize: 9  // Where `fontSizeMode` lets a text shrink until it fits.
  // Names come from people and servers: "<b>" is a name like any other.
  textFormat: Text.PlainText
}

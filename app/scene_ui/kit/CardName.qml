import QtQuick
import Vantrel

// A name on a small card: up to two lines, in smaller letters when a single word is wider than it.
AppText {
  id: name
  readonly property string longestWord:
    text.split(/\s+/).reduce((longest, word) => word.length > longest.length ? word : longest, "")
  readonly property int usualSize: Math.round(size * Math.min(UiPrefs.textScale, maxScale))

  font.pixelSize: Math.max(9, Math.floor(usualSize * Math.min(1, width / Math.max(1, word.advanceWidth))))
  horizontalAlignment: Text.AlignHCenter
  lineHeight: 0.92
  maximumLineCount: 2
  size: 12
  wrapMode: Text.Wrap

  TextMetrics {
    id: word
    font.family: name.font.family
    font.pixelSize: name.usualSize
    font.weight: name.font.weight
    text: name.longestWord
  }
}

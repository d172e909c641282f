import QtQuick
import Vantrel

// Up to two lines, in smaller letters when a single word is wider than they are.
AppText {
  id: words
  readonly property string longest:
    text.split(/\s+/).reduce((longest, word) => word.length > longest.length ? word : longest, "")
  readonly property int usualSize: Math.round(size * Math.min(UiPrefs.textScale, maxScale))

  font.pixelSize: Math.max(9, Math.floor(usualSize * Math.min(1, width / Math.max(1, word.advanceWidth))))
  maximumLineCount: 2
  wrapMode: Text.Wrap

  TextMetrics {
    id: word
    font.family: words.font.family
    font.pixelSize: words.usualSize
    font.weight: words.font.weight
    text: words.longest
  }
}

import QtQuick

// A name on a small card.
WholeWords {
  property string name
  // A vowel with what follows it, and where the next syllable begins.
  readonly property var syllable:
    /([aeiouyäöü][^aeiouyäöü]*?)(sch|ch|[b-df-hj-np-tv-xzß])(?=[aeiouyäöü])/gi

  horizontalAlignment: Text.AlignHCenter
  lineHeight: 0.92
  size: 12
  // Words that are too long even in the smallest letters get a hyphen where they break.
  text: name.replace(/\S{17,}/g, word => word.replace(syllable, "$1\u00AD$2"))
}

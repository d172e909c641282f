import QtQuick

// A name on a small card.
WholeWords {
  horizontalAlignment: Text.AlignHCenter
  lineHeight: 0.92
  size: 12
}

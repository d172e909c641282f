import QtQuick
import Vantrel

// Shows an item as in a mirror where people read from the right to the left. Twice is as before, so
// that what lies in it can be read:  transform: Mirror { item: list }
Scale {
  required property Item item

  origin.x: item.width / 2
  xScale: Theme.rightToLeft ? -1 : 1
}

import QtQuick
import Vantrel

// The thin line between two rows.
Rectangle {
  color: Theme.line
  height: 1
  width: parent ? parent.width - 2 * Theme.edge : 0
  x: Theme.edge
}

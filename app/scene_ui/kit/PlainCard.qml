import QtQuick
import Vantrel

// A quiet card as high as what is put into it.
Rectangle {
  default property alias content: inner.data

  border.color: Theme.faintLine
  color: Theme.card
  implicitHeight: inner.childrenRect.height + 2 * Theme.edge
  radius: Theme.cardRadius

  Item {
    id: inner
    anchors.fill: parent
    anchors.margins: Theme.edge
  }
}

import QtQuick
import Vantrel

// A quiet card as high as what is put into it.
Rectangle {
  id: card
  default property alias content: inner.data
  property real padding: Theme.edge

  border.color: Theme.faintLine
  color: Theme.card
  implicitHeight: inner.childrenRect.height + 2 * padding
  radius: Theme.cardRadius

  Item {
    id: inner
    anchors.fill: parent
    anchors.margins: card.padding
  }
}

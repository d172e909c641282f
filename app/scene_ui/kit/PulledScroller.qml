import QtQuick
import Vantrel

// A page that somebody pulls down to have it asked anew. `pulled` comes when that was far enough.
Scroller {
  id: list

  signal pulled

  boundsBehavior: Flickable.DragAndOvershootBounds
  flickableDirection: Flickable.VerticalFlick  // Also when all of it is in sight.
  interactive: true
  onDragEnded: if (contentY < -64) pulled()

  Spinner {
    anchors.horizontalCenter: parent.horizontalCenter
    opacity: Math.min(1, -list.contentY / 64)
    visible: list.contentY < -8
    y: -40
  }
}

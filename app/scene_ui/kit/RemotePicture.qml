import QtQuick
import Vantrel

// A picture from a server, or one of our own: `source` wins over `address`. It fades in over
// what lies below, which stays when it never comes. A failed load is tried twice more.
Item {
  id: picture
  property string address
  property url source
  property real radius: Theme.cardRadius

  property int attempt: 0
  readonly property bool loaded: image.status === Image.Ready
  readonly property bool covers: shown.opacity === 1  // All that lies below.

  onAddressChanged: {
    retry.stop()
    attempt = 0
  }

  Image {
    id: image
    asynchronous: true
    autoTransform: true  // Phones turn their photos only by a note in them.
    // Waits for the size, or the picture would be fetched twice.
    source: picture.width <= 0 ? ""
            : picture.source != "" ? picture.source
            : RemotePictures.source(picture.address, picture.attempt)
    sourceSize.width: Math.min(4096, Math.max(1, Math.round(picture.width * Screen.devicePixelRatio)))
    visible: false
    onStatusChanged: {
      if (status === Image.Error && picture.source == "" && picture.attempt < 2) retry.start()
    }
  }
  Timer {
    id: retry
    interval: (picture.attempt + 1) * 300
    onTriggered: ++picture.attempt
  }
  // qmllint disable unqualified
  Later {
    id: shown
    anchors.fill: parent
    opacity: wanted ? 1 : 0
    visible: opacity > 0
    wanted: picture.loaded

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: [0, 0, 0.58, 1, 1, 1] }
    }

    RoundPicture {
      radius: picture.radius
      source: image
    }
  }
}

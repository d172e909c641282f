import QtQuick
import Vantrel

// A scene of the library as a small disc: its colours, and over them its picture.
Item {
  id: thumbnail
  required property var scene  // A ScenePreview.

  height: 42
  width: 42

  SoftRect {
    anchors.fill: parent
    blur: 4
    colors: [Qt.rgba(0, 0, 0, 0.475)]
    drop: 2
    radius: 21
  }
  SoftRect {
    anchors.fill: parent
    blur: 1
    colors: [Qt.rgba(0, 0, 0, 0.275)]
    drop: 0.5
    radius: 21
  }
  SoftRect {
    anchors.fill: parent
    anchors.margins: picture.loaded ? 1 : 0  // Or it would shine through the picture's soft edge.
    colors: thumbnail.scene.colors.length ? thumbnail.scene.colors : ["#9E9E9E", "#607D8B"]
    direction: SoftRect.Along
    radius: 21
  }
  RemotePicture {
    id: picture
    address: thumbnail.scene.address
    anchors.fill: parent
    radius: 21
    source: thumbnail.scene.picture
  }
}

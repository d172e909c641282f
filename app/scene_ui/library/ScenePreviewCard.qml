pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// A scene to look at, to keep or to use once.
Item {
  id: card
  required property SceneLibraryView controller
  required property libraryTile tile
  property bool current: false
  readonly property bool busy: controller.isSaving
  readonly property bool compact: height < 340
  readonly property bool hasCredits: tile.author && tile.source && tile.license

  signal creditsRequested

  // A tap beside the card closes the preview, one on it does not.
  TapHandler {
    enabled: card.current  // One on its neighbour turns to that.
    gesturePolicy: TapHandler.WithinBounds
  }

  SoftRect {
    anchors.fill: parent
    blur: 30
    colors: [Qt.rgba(0, 0, 0, 0.5)]
    drop: 10
    radius: Theme.sheetRadius
  }
  Rectangle {
    anchors.fill: parent
    color: Theme.saveSheet
    radius: Theme.sheetRadius
  }
  GradientFace {
    anchors.bottom: band.top
    anchors.bottomMargin: -Theme.sheetRadius
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top
    colors: card.tile.face
    radius: Theme.sheetRadius
    shaded: false
  }
  RemotePicture {
    address: card.tile.address
    anchors.bottom: band.top
    anchors.bottomMargin: -Theme.sheetRadius
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top
    radius: Theme.sheetRadius
    source: card.tile.picture
  }
  SoftRect {
    anchors.bottom: band.top
    anchors.bottomMargin: -Theme.sheetRadius
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top
    colors: ["#26000000", "#00000000", "#33000000", "#B3000000"]
    radius: Theme.sheetRadius
  }
  RoundButton {
    accent: Qt.rgba(0, 0, 0, 0.4)
    anchors.left: parent.left
    anchors.margins: 12
    anchors.top: parent.top
    enabled: !card.busy
    objectName: card.current ? "scene_gallery.preview.copyright" : ""
    picture: "info"
    text: Texts.text("sceneInfo")
    visible: card.current && card.hasCredits
    onClicked: card.creditsRequested()
  }
  RoundButton {
    accent: Qt.rgba(0, 0, 0, 0.4)
    anchors.margins: 12
    anchors.right: parent.right
    anchors.top: parent.top
    enabled: card.current && !card.busy
    objectName: card.current ? "scene_gallery.preview.close" : ""
    picture: "close"
    text: Texts.text("close")
    onClicked: card.controller.cancel()
  }
  AppText {
    anchors.bottom: band.top
    anchors.bottomMargin: 14
    font.weight: Font.Bold
    maxScale: 1.3
    maximumLineCount: 2
    size: 28
    style: Text.Raised
    styleColor: "#80000000"
    text: card.tile.name
    width: parent.width - 40
    wrapMode: Text.Wrap
    x: 20
  }

  Rectangle {
    id: band
    anchors.bottom: parent.bottom
    color: Theme.saveSheet
    height: strip.height + buttons.height + (card.compact ? 32 : 52)
    radius: Theme.sheetRadius
    width: parent.width

    Rectangle {  // Only its lower corners are round.
      color: parent.color
      height: Theme.sheetRadius
      width: parent.width
    }
    Item {
      id: strip
      height: card.compact ? 28 : 36
      width: parent.width - 40
      x: 20
      y: card.compact ? 8 : 14

      Repeater {
        model: card.tile.colors

        Rectangle {
          required property color modelData
          required property int index
          readonly property real fromStart: index * height * 0.72

          border.color: Theme.white(0.25)
          border.width: 1
          color: modelData
          height: strip.height
          radius: height / 2
          width: height
          visible: index < 5
          x: Theme.rightToLeft ? strip.width - width - fromStart : fromStart
          z: -index
        }
      }
      RoundButton {
        anchors.right: parent.right
        enabled: card.current && !card.busy
        height: strip.height
        objectName: card.current ? "scene_gallery.preview.shuffle" : ""
        picture: "refresh"
        text: Texts.text("shuffleColors")
        visible: card.tile.colors.length > 1
        width: height
        onClicked: card.controller.shuffle()
      }
    }
    Column {
      id: buttons
      anchors.horizontalCenter: parent.horizontalCenter
      anchors.top: strip.bottom
      anchors.topMargin: card.compact ? 8 : 16
      spacing: 8

      PillButton {
        id: keep
        busy: card.current && card.busy
        enabled: card.current && !card.busy
        implicitHeight: card.compact ? 38 : 44
        objectName: card.current ? "scene_gallery.preview.save" : ""
        text: Texts.text("saveToMyScenes")
        width: Math.max(keep.implicitWidth, once.implicitWidth, 160)
        onClicked: card.controller.save()
      }
      PillButton {
        id: once
        accent: "#3C3F47"
        enabled: card.current && !card.busy
        implicitHeight: card.compact ? 38 : 44
        objectName: card.current ? "scene_gallery.preview.set_once" : ""
        text: Texts.text("applySceneOnce")
        width: keep.width
        onClicked: card.controller.applyOnce()
      }
    }
  }
}

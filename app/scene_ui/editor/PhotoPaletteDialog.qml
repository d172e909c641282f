pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// A photo and the colours that were found in it. Popped with `true` when the person goes on.
Item {
  id: dialog
  required property url photo
  required property list<color> colors
  required property color white  // That of the photo.
  property Item ground: null  // The page below.
  readonly property bool hasWhite: colors.length === 5
  readonly property string title: Texts.text("createFromPhoto")

  signal backRequested

  Keys.onEscapePressed: backRequested()
  Keys.onBackPressed: backRequested()

  Rectangle {  // Where the page below is transparent, it would shine through unblurred.
    anchors.fill: parent
    color: Theme.page
    visible: glass.blurs
  }
  GlassPanel {
    id: glass
    anchors.fill: parent
    behind: dialog.ground
    blur: 14
    fill: Qt.rgba(0, 0, 0, 0.18)
    line: "transparent"
    radius: 0
    raised: false
    solid: Qt.rgba(0, 0, 0, 0.6)

    TapHandler { onTapped: dialog.backRequested() }
  }
  SoftRect {
    anchors.fill: panel
    blur: 30
    colors: [Qt.rgba(0, 0, 0, 0.5)]
    drop: 10
    radius: 20
  }
  Rectangle {
    id: panel
    anchors.centerIn: parent
    color: Theme.saveSheet
    height: content.height
    objectName: "photo_palette"
    radius: 20
    width: 300

    TapHandler { gesturePolicy: TapHandler.WithinBounds }
    Column {
      id: content
      width: parent.width

      Item {
        clip: true  // Its lower corners are square.
        height: 150
        width: parent.width

        RemotePicture {
          Accessible.ignored: true
          height: parent.height + radius
          radius: panel.radius
          source: dialog.photo
          width: parent.width
        }
      }
      Item {
        height: 80
        width: parent.width

        Row {
          anchors.centerIn: parent
          spacing: 20

          Item {
            height: 40
            width: 40 + (dialog.colors.length - 1) * 32

            Repeater {
              model: dialog.colors

              PaletteDisc {
                required property color modelData
                required property int index

                color: modelData
                objectName: "photo_palette.color." + index
                x: index * 32
                z: -index
              }
            }
          }
          PaletteDisc {
            color: dialog.white
            objectName: "photo_palette.white"
            visible: dialog.hasWhite
          }
        }
      }
      Rectangle {
        color: Theme.line
        height: 1
        width: parent.width
      }
      Item {
        height: 70
        width: parent.width

        PillButton {
          Accessible.description: Texts.namesOf(dialog.colors)
          anchors.centerIn: parent
          focus: true
          objectName: "photo_palette.done"
          opacity: down ? 0.4 : 1
          text: Texts.text("done")
          onClicked: Navigator.pop(true)
        }
      }
    }
    RoundButton {
      accent: Qt.rgba(0, 0, 0, 0.4)
      anchors.margins: 10
      anchors.right: parent.right
      anchors.top: parent.top
      height: 32
      objectName: "photo_palette.close"
      picture: "close"
      text: Texts.text("close")
      width: 32
      onClicked: dialog.backRequested()
    }
  }

  component PaletteDisc: Item {
    property alias color: face.color

    Accessible.name: Texts.nameOf(color)
    Accessible.role: Accessible.Graphic
    height: 40
    width: 40

    SoftRect {
      anchors.fill: parent
      blur: 8
      colors: [Qt.rgba(0, 0, 0, 0.35)]
      drop: 2
      radius: 20
    }
    Rectangle {
      id: face
      anchors.fill: parent
      radius: 20
    }
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The user's scenes, two above each other, and the way to new ones.
Item {
  id: section
  required property HomeSceneController controller
  property alias previews: entry.previews  // Some scenes of the library.
  readonly property bool isEmpty: controller.count === 0

  signal libraryRequested

  implicitHeight: controller.count > 1 ? 228 : 116
  width: parent ? parent.width : implicitWidth

  Flickable {
    id: view
    anchors.fill: parent
    boundsBehavior: Flickable.StopAtBounds
    contentWidth: content.width + 2 * Theme.edge
    interactive: contentWidth > width

    Row {
      id: content
      spacing: Theme.gap
      x: Theme.edge

      // Each row moves on by itself when one of its cards grows wide.
      Column {
        spacing: Theme.gap
        visible: !section.isEmpty

        Repeater {
          model: 2

          Row {
            id: line
            required property int index

            spacing: Theme.gap

            Repeater {
              model: section.controller.scenes

              SceneCard {
                required property int index

                visible: index % 2 === line.index
                onClicked: section.controller.toggle(tile.id)
                onMoreRequested: {
                  more.sceneId = tile.id
                  more.title = tile.name
                  more.open()
                }
              }
            }
          }
        }
      }
      SceneLibraryEntry {
        id: entry
        onClicked: section.libraryRequested()
      }
      Column {
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6
        visible: section.isEmpty
        width: 216

        AppText {
          font.weight: Font.Bold
          text: Texts.text("emptySceneLibraryTitle")
          width: parent.width
          wrapMode: Text.Wrap
        }
        AppText {
          color: Theme.text70
          lineHeight: 1.35
          size: 12
          text: Texts.text("emptySceneLibraryDescription")
          width: parent.width
          wrapMode: Text.Wrap
        }
      }
    }
  }
  Sheet {
    id: more
    property int sceneId: 0

    onFinished: result => {
      if (result === "edit") Navigator.open("/finish-create-scene", null, {scene: sceneId})
      if (result === "copy") section.controller.copyScene(sceneId)
      if (result === "delete") section.controller.deleteScene(sceneId)
    }

    SheetRow {
      objectName: "scene.edit"
      text: Texts.text("edit")
      onClicked: more.finish("edit")
    }
    Divider {}
    SheetRow {
      objectName: "scene.copy"
      text: Texts.text("copy")
      onClicked: more.finish("copy")
    }
    Divider {}
    SheetRow {
      color: Theme.red
      objectName: "scene.delete"
      text: Texts.text("delete")
      onClicked: more.finish("delete")
    }
  }
}

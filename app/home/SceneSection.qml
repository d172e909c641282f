pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The user's scenes, two above each other, and the ways to new ones.
Item {
  id: section
  required property HomeSceneController controller
  property bool editing: false
  property bool hasLights: true  // To try new scenes on.
  property alias lines: grid.lines  // Of tiles.
  property alias previews: library.previews  // Some scenes of the library.
  readonly property alias isCarrying: grid.isCarrying

  signal libraryRequested
  signal photoRequested

  function heightOf(lines: int): real { return grid.heightOf(lines) }

  implicitHeight: grid.implicitHeight
  width: parent ? parent.width : implicitWidth
  z: grid.z  // What is carried passes over all else.

  ReorderableTileGrid {
    id: grid
    Accessible.role: Accessible.List
    anchors.fill: parent
    model: section.controller.scenes
    wideRow: section.controller.currentRow
    onReordered: (from, to) => section.controller.reorder(from, to)
    onLinesChanged: if (wideRow >= 0) reveal(wideRow)
    onWideRowChanged: if (wideRow >= 0) reveal(wideRow)

    delegate: ScenePlace {
      editing: section.editing
      order: grid.order
      selected: section.controller.selectedSceneIds.length > 0
                && section.controller.isSelected(tile.id)
      wide: index === section.controller.currentRow && !grid.isCarrying
      onPicked: copy.tile = tile
      onChosen: {
        if (editing) return section.controller.toggleSelection(tile.id)
        section.controller.toggle(tile.id)
        grid.reveal(index)
      }
      onEditRequested: Navigator.open("/finish-create-scene", null, {scene: tile.id})
      onMoreRequested: sheets.ask(tile)
    }
    carried: SceneDragTile {
      id: copy
      property sceneTile tile

      colors: tile.colors
      fill: Qt.alpha(Theme.editCard, 0.94)  // The tile that it was hovers below it.
      picture: tile.picture
      raised: true
      text: tile.name
    }

    SceneLibraryEntry {
      id: library
      answers: section.hasLights
      enabled: answers && !section.editing
      onClicked: section.libraryRequested()
    }
    CreateFromPhotoTile {
      enabled: !section.editing
      onClicked: section.photoRequested()
    }
  }
  Repeater {
    model: section.controller.count === 0 ? 1 : 0

    Column {  // Beside the ways to a scene.
      readonly property real start: Theme.edge + (section.lines > 1 ? 1 : 2) * (104 + Theme.gap)

      height: 116
      spacing: 6
      topPadding: (height - implicitHeight) / 2
      width: Math.min(240, section.width - start - Theme.edge)
      x: Theme.rightToLeft ? section.width - width - start : start
      y: 8

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.StaticText
        font.weight: Font.Bold
        text: Texts.text("emptySceneLibraryTitle")
        width: parent.width
        wrapMode: Text.Wrap
      }
      AppText {
        Accessible.name: text
        Accessible.role: Accessible.StaticText
        color: Theme.text70
        lineHeight: 1.35
        size: 12
        text: Texts.text("emptySceneLibraryDescription")
        width: parent.width
        wrapMode: Text.Wrap
      }
    }
  }

  Timer {  // A moment of rest: the new scene has its place already.
    id: newScene
    interval: 80
    onTriggered: {
      grid.scrollToEnd()
      section.controller.clearPendingScrollRequest(section.controller.pendingScrollRequest)
    }
  }
  Connections {
    function onPendingScrollRequestChanged() {
      if (section.controller.pendingScrollRequest > 0) newScene.restart()
    }
    target: section.controller
  }

  Loader {
    id: sheets
    readonly property var content: item

    function ask(tile: sceneTile) {
      source = Qt.resolvedUrl("SceneSheets.qml")
      content.ask(section.controller, tile)
    }
  }
}

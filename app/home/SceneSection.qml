import QtQuick
import Vantrel

// The way to the scenes.
Row {
  id: section
  property alias previews: entry.previews  // Some scenes of the library.
  signal libraryRequested

  height: 116
  spacing: Theme.gap
  width: parent ? parent.width - 2 * x : implicitWidth
  x: Theme.edge

  SceneLibraryEntry {
    id: entry
    onClicked: section.libraryRequested()
  }
  Column {
    anchors.verticalCenter: parent.verticalCenter
    spacing: 6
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

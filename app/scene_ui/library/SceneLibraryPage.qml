pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The library of ready-made scenes. A tap shows one on the lights, and on top of the page.
Page {
  id: page
  required property SceneLibraryView controller

  holdsBack: controller.current >= 0
  maxWidth: Theme.wideContentWidth
  title: Texts.text("sceneLibrary")
  onLeaveRequested: controller.cancel()

  // The title stands on a band, which a panel with round corners covers a little.
  background: Rectangle {
    color: Theme.header

    Rectangle {
      color: Theme.page
      height: parent.height
      radius: Theme.sheetRadius
      width: parent.width
      y: corners.overlap + page.header.height
    }
  }

  ListView {
    id: groups
    anchors.fill: parent
    bottomMargin: 24
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 2000
    clip: true
    keyNavigationEnabled: false  // Its rows are no stops, only what is in them.
    model: page.controller.sections
    spacing: 8  // Below the gap that each row of tiles ends in.
    topMargin: 12

    FocusInSight {}
    ScrollHandle { view: groups }
    delegate: Column {
      id: section
      required property librarySection modelData
      readonly property int rows: modelData.tiles.length === 1 ? 1 : 2

      spacing: 10
      width: ListView.view.width

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        font.weight: Font.DemiBold
        size: 16
        text: section.modelData.title
        visible: text
        width: parent.width - 2 * x
        x: Theme.edge
      }
      GridView {
        id: grid
        property real laidOutWidth: -1
        property real scrolled  // From where people begin to read who do so from the right.

        boundsBehavior: Flickable.StopAtBounds
        cacheBuffer: 600
        cellHeight: 98
        cellWidth: 152
        flow: GridView.FlowTopToBottom
        height: section.rows * cellHeight
        leftMargin: Theme.edge
        model: section.modelData.tiles
        rightMargin: 4
        width: parent.width
        onContentXChanged: if (width === laidOutWidth) scrolled = rightMargin - width - contentX
        // Where people read from the right, it forgets its margin then, and how far it has gone.
        onWidthChanged: {
          const range = Math.max(0, contentWidth + leftMargin + rightMargin - width)
          if (Theme.rightToLeft) contentX = rightMargin - width - Math.min(scrolled, range)
          laidOutWidth = width
        }

        SidewaysWheel { list: grid }
        FocusInSight {}
        delegate: LibrarySceneCard {
          required property libraryTile modelData

          address: modelData.address
          colors: modelData.face
          objectName: modelData.identifier
          picture: modelData.picture
          text: modelData.name
          onClicked: page.controller.preview(modelData.place)
        }
      }
    }
  }
  Rectangle {  // What scrolls is cut off where the panel is.
    id: corners
    readonly property int overlap: -8

    border.color: Theme.header
    border.width: Theme.sheetRadius
    color: "transparent"
    height: page.height + 2 * border.width
    radius: 2 * border.width
    width: page.width + 2 * border.width
    x: (parent.width - width) / 2
    y: overlap - border.width
  }
  ScenePreviewDialog {
    controller: page.controller
  }
}

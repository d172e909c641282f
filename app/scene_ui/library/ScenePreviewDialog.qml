pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// Scenes to turn through, one card each. The lights show the one in the middle.
T.Popup {
  id: dialog
  required property SceneLibraryView controller
  readonly property string scene: controller.tiles[controller.current]?.name ?? ""

  closePolicy: T.Popup.NoAutoClose
  focus: true
  height: parent ? parent.height : 0
  modal: true
  padding: 0
  parent: T.Overlay.overlay
  visible: controller.current >= 0
  width: parent ? parent.width : 0
  onAboutToShow: {
    pager.currentIndex = controller.current
    pager.forceLayout()  // The first time it has no cards yet, and could not go to one.
    pager.positionViewAtIndex(controller.current, ListView.SnapPosition)
  }
  onClosed: controller.showGroups()

  SpokenPopup {
    name: Texts.text("sceneLibrary")
    popup: dialog
  }
  T.Overlay.modal: Rectangle {
    color: Qt.rgba(0, 0, 0, 0.72)

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
  }
  enter: Transition {
    NumberAnimation { duration: Theme.moving(220); easing.bezierCurve: Theme.outCurve; from: 0; property: "opacity"; to: 1 }
    NumberAnimation { duration: Theme.moving(220); easing.bezierCurve: Theme.outCurve; from: 0.96; property: "scale"; to: 1 }
  }
  exit: Transition {
    NumberAnimation { duration: Theme.moving(220); easing.bezierCurve: Theme.inCurve; property: "opacity"; to: 0 }
    NumberAnimation { duration: Theme.moving(220); easing.bezierCurve: Theme.inCurve; property: "scale"; to: 0.96 }
  }
  ImageCreditSheet {
    id: credits

    function show(tile: libraryTile) {
      author = tile.author
      license = tile.license
      pictureName = tile.name
      source = tile.source
      open()
    }
  }
  contentItem: FocusScope {
    Accessible.name: dialog.scene
    Accessible.role: Accessible.Pane
    LayoutMirroring.childrenInherit: true
    LayoutMirroring.enabled: Theme.rightToLeft
    Keys.onEscapePressed: dialog.controller.cancel()
    Keys.onLeftPressed: pager.turn(Theme.rightToLeft ? 1 : -1)
    Keys.onRightPressed: pager.turn(Theme.rightToLeft ? -1 : 1)
    focus: true
    objectName: "scene_gallery.preview.dialog"

    Announcer {  // Its colours as well: others see them, and what a shuffle makes of them.
      text: {
        const tile = dialog.controller.tiles[dialog.controller.current]
        return tile ? tile.name + ": " + Texts.namesOf(tile.colors) : ""
      }
    }
    TapHandler { onTapped: dialog.controller.cancel() }

    ListView {
      id: pager
      readonly property real cardWidth: Math.min(0.88 * width, 400)
      readonly property real room: Math.max(240, height >= 360 ? height - 32 : height - 12)
      readonly property real cardHeight: Math.min(room, Math.max(240, Math.min(510, Math.max(0.58 * height, Math.min(room, 410)))))

      function turn(step: int) {
        const place = currentIndex + step
        if (!dialog.controller.isSaving && place >= 0 && place < count) currentIndex = place
      }

      anchors.fill: parent
      highlightMoveDuration: dialog.opened ? Theme.moving(260) : 0
      highlightRangeMode: ListView.StrictlyEnforceRange
      interactive: !dialog.controller.isSaving
      // A new list, after a shuffle, would begin at its start. Without a width all cards would have room.
      model: cardWidth > 0 ? dialog.controller.tiles.length : 0
      orientation: ListView.Horizontal
      preferredHighlightBegin: (width - cardWidth) / 2
      preferredHighlightEnd: (width + cardWidth) / 2
      snapMode: ListView.SnapOneItem
      onCurrentIndexChanged: if (dialog.opened) dialog.controller.preview(currentIndex)

      WheelHandler {  // One step, one page.
        property real turned: 0

        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        onWheel: event => {
          turned += event.angleDelta.y || event.angleDelta.x
          if (Math.abs(turned) < 120) return
          pager.turn(turned < 0 ? 1 : -1)
          turned = 0
        }
      }

      delegate: Item {
        id: place
        required property int index
        readonly property bool isCurrent: ListView.isCurrentItem
        // In cards, from the middle: -1 is the neighbour on the left.
        readonly property real away: (x + width / 2 - pager.contentX - pager.width / 2) / width
        readonly property real depth: Math.min(1, Math.abs(away))

        height: pager.height
        width: pager.cardWidth

        ScenePreviewCard {
          anchors.centerIn: parent
          controller: dialog.controller
          current: place.isCurrent
          height: pager.cardHeight
          objectName: "scene_gallery.card." + place.index
          opacity: 1 - 0.45 * place.depth
          scale: 1 - 0.08 * place.depth
          tile: dialog.controller.tiles[place.index]
          transformOrigin: place.away > 0 ? Item.Left : Item.Right  // Its near edge stays in sight.
          width: parent.width - 12
          onCreditsRequested: credits.show(tile)
        }
        TapHandler {
          enabled: !place.isCurrent
          gesturePolicy: TapHandler.WithinBounds
          onTapped: pager.currentIndex = place.index
        }
      }
    }
  }
}

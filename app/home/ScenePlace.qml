import QtQuick
import Vantrel

// A scene among the others on the home page. Its card is made shortly before it can be seen; until
// then the keyboard and screen readers find its place.
GridTile {
  id: place
  required property sceneTile tile
  property bool editing: false
  property bool selected: false
  property bool wide: false

  signal chosen
  signal editRequested
  signal moreRequested

  Accessible.ignored: button !== null
  Accessible.name: tile.name
  Accessible.onPressAction: chosen()
  Accessible.role: Accessible.Button
  activeFocusOnTab: button === null

  // qmllint disable unqualified
  Later {
    anchors.fill: parent
    asynchronous: !place.isInSight && !place.activeFocus
    wanted: place.isNear || place.activeFocus
    onLoaded: if (place.activeFocus) place.button.forceActiveFocus(Qt.TabFocusReason)

    SceneCard {
      editing: place.editing
      selected: place.selected
      still: !place.isInSight
      tile: place.tile
      wide: place.wide
      onTapped: place.chosen()
      onEditRequested: place.editRequested()
      onMoreRequested: place.moreRequested()
    }
  }
}

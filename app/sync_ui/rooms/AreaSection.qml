pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The rooms of this home, side by side where the window is wide; nothing while there are none.
Column {
  id: section
  required property AreaCards cards
  property alias headingHeight: heading.height
  readonly property int count: cards.areas.length
  readonly property real cardsHeight: count > 0 ? rooms.height : 0

  visible: count > 0

  SectionHeading {
    id: heading
    text: Texts.text("area_rooms")
  }
  Grid {
    id: rooms
    columns: Math.max(1, Math.floor((width + spacing) / (340 + spacing)))
    spacing: Theme.gap
    topPadding: 4
    width: parent.width - 2 * x
    x: Theme.edge

    Repeater {
      model: section.cards.areas

      AreaCard {
        required property AreaLights modelData

        area: modelData
        width: (rooms.width + rooms.spacing) / rooms.columns - rooms.spacing
        onClicked: Navigator.open("/area-detail", modelData.areaId)
      }
    }
  }
}

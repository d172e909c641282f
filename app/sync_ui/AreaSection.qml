pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The rooms of this home; nothing while there are none.
Column {
  id: section
  required property AreaCards cards

  spacing: Theme.gap
  visible: cards.areas.length > 0

  SectionHeading { text: Texts.text("area_rooms") }
  Repeater {
    model: section.cards.areas

    AreaCard {
      required property AreaLights modelData

      area: modelData
      width: section.width - 2 * Theme.edge
      x: Theme.edge
      onClicked: Navigator.open("/area-detail", modelData.areaId)
    }
  }
}

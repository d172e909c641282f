pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The presets of one effect side by side, and a way to a new one.
Column {
  id: section
  required property string title
  required property string addText
  required property list<effectCard> presets
  property string selectedId
  property bool hasHeading: true

  signal chosen(string presetId)
  signal editRequested(string presetId)
  signal addRequested

  spacing: 10

  AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    color: Theme.text70
    size: 12
    text: section.title
    visible: section.hasHeading
    width: parent.width - 2 * x
    x: Theme.edge
  }
  Flickable {
    id: view
    readonly property int chosenCard: {
      for (let i = 0; i < section.presets.length; ++i) {
        if (section.presets[i].id === section.selectedId) return i
      }
      return -1
    }
    property real start: 0  // What has gone beyond the edge where reading begins.

    // Where the chosen card stands in the middle, as far as there are cards. It grows on its way there.
    function placeOfChosen(): real {
      const step = 104 + row.spacing
      const range = 2 * Theme.edge + section.presets.length * step + 156 - width
      return Math.max(0, Math.min(range, Theme.edge + chosenCard * step + 156 / 2 - width / 2))
    }

    function keepPlace() {
      start = Theme.rightToLeft ? contentWidth - width - contentX : contentX
    }

    boundsBehavior: Flickable.StopAtBounds
    contentWidth: row.width + 2 * Theme.edge
    contentX: Theme.rightToLeft ? contentWidth - width - start : start
    height: section.hasHeading ? 120 : 108
    width: section.width
    onChosenCardChanged: {
      if (chosenCard < 0 || width === 0) return
      slide.to = placeOfChosen()
      slide.restart()
    }
    onWidthChanged: if (chosenCard >= 0) start = placeOfChosen()
    onMovementEnded: keepPlace()

    SidewaysWheel {
      fromRight: Theme.rightToLeft
      list: view
      onSettled: view.keepPlace()
    }
    FocusInSight { onSettled: view.keepPlace() }
    NumberAnimation {
      id: slide
      duration: Theme.scrollTime
      easing.bezierCurve: Theme.outCurve
      property: "start"
      target: view
    }

    Row {
      id: row
      spacing: 12
      width: Math.max(implicitWidth, view.width - 2 * Theme.edge)
      x: Theme.edge

      Repeater {
        model: section.presets

        EffectPresetCard {
          required property effectCard modelData

          active: section.selectedId === modelData.id
          preset: modelData
          onClicked: section.chosen(modelData.id)
          onEditRequested: section.editRequested(modelData.id)
        }
      }
      PlainButton {
        id: add
        implicitHeight: 104
        implicitWidth: 104
        objectName: "effect.add." + section.objectName
        scale: down ? 1.05 : 1
        text: section.addText
        onClicked: section.addRequested()
        onDoubleClicked: {}

        Behavior on scale {
          NumberAnimation { duration: Theme.fadeTime; easing.bezierCurve: Theme.inOutCurve }
        }
        background: Rectangle {
          border.color: Theme.line
          color: "#24262A"
          radius: Theme.bannerRadius

          Sheen {
            control: add
            radius: Theme.bannerRadius
          }
          FocusRing {
            control: add
            cornerRadius: Theme.bannerRadius
          }
        }
        contentItem: Column {
          spacing: 8
          topPadding: 18

          Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            color: Theme.text70
            picture: "add"
            size: 31
          }
          AppText {
            color: Theme.text70
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 2
            size: 11
            text: add.text
            width: parent.width - 12
            wrapMode: Text.Wrap
            x: 6
          }
        }
      }
    }
  }
}

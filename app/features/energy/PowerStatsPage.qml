import QtQuick
import QtQuick.Layouts
import Vantrel

// What a light draws, and what it has used in the last thirty days.
Page {
  id: page
  required property PowerStatsController controller

  title: Texts.text("powerStats")

  actions: RoundButton {
    enabled: !page.controller.isLoading
    objectName: "power_stats_refresh"
    picture: page.controller.isLoading ? "" : "refresh"
    text: Texts.text("refreshData")
    onClicked: page.controller.refresh()

    Spinner {
      anchors.centerIn: parent
      size: 18
      visible: page.controller.isLoading
    }
  }

  component BigFigure: ColumnLayout {
    id: figure
    property alias title: heading.text
    property alias value: number.text
    property bool atEnd: false

    Accessible.name: title + ": " + value + " " + unit.text
    Accessible.role: Accessible.StaticText
    spacing: 4

    AppText {
      id: heading
      Accessible.ignored: true
      Layout.fillWidth: true
      color: Theme.grey
      horizontalAlignment: figure.atEnd ? Text.AlignRight : Text.AlignLeft
      maximumLineCount: 2
      size: 13
      wrapMode: Text.Wrap
    }
    Row {
      Layout.alignment: figure.atEnd ? Qt.AlignRight : Qt.AlignLeft
      spacing: 4

      AppText {
        id: number
        Accessible.ignored: true
        font.weight: Font.Bold
        size: 26
      }
      AppText {
        id: unit
        Accessible.ignored: true
        anchors.baseline: number.baseline
        color: Theme.grey
        size: 13
        text: Texts.text("kwh")
      }
    }
  }

  Scroller {
    anchors.fill: parent

    Column {
      id: column
      spacing: Theme.gap
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      Rectangle {
        border.color: Theme.faintLine
        color: Theme.card
        height: card.implicitHeight + 32
        radius: Theme.bannerRadius
        width: parent.width

        ColumnLayout {
          id: card
          anchors.left: parent.left
          anchors.margins: Theme.edge
          anchors.right: parent.right
          anchors.top: parent.top
          spacing: 12

          RowLayout {
            spacing: 12

            ColumnLayout {
              Layout.alignment: Qt.AlignTop
              Layout.fillWidth: true
              spacing: 8

              BigFigure {
                objectName: "power_stats_average"
                title: Texts.text("sevenDayAvgEnergy")
                value: page.controller.average
              }
              Rectangle {
                readonly property real change: page.controller.weekOverWeekChange
                readonly property color ink: change < 0 ? "#00E676" : change > 0 ? "#FFB74D"
                                                                                 : Theme.grey

                color: change < 0 ? Qt.rgba(0, 0.78, 0.33, 0.18)
                       : change > 0 ? Qt.rgba(1, 0.57, 0, 0.18) : Theme.white(0.08)
                implicitHeight: chip.height + 8
                implicitWidth: chip.width + 16
                radius: height / 2
                visible: chip.text

                AppText {
                  id: chip
                  Accessible.name: text
                  anchors.centerIn: parent
                  color: parent.ink
                  font.weight: Font.DemiBold
                  objectName: "power_stats_comparison"
                  size: 12
                  text: page.controller.comparison
                }
              }
            }
            Item { Layout.fillWidth: true }
            BigFigure {
              Layout.alignment: Qt.AlignTop
              Layout.fillWidth: false
              Layout.minimumWidth: implicitWidth
              atEnd: true
              objectName: "power_stats_today"
              title: Texts.text("todayEnergy")
              value: page.controller.todayEnergy
            }
          }
          Rectangle {
            Layout.fillWidth: true
            color: Theme.faintLine
            implicitHeight: 1
          }
          EnergyChart {
            Layout.fillWidth: true
            objectName: "power_stats_days"
            stats: page.controller
          }
        }
      }
      RowLayout {
        spacing: Theme.gap
        width: parent.width

        EnergyFigure {
          Layout.fillHeight: true
          Layout.fillWidth: true
          Layout.preferredWidth: 1
          accent: "#FFD700"
          objectName: "power_stats_power"
          picture: "bolt"
          title: Texts.text("currentPower")
          value: page.controller.currentPower
        }
        EnergyFigure {
          Layout.fillHeight: true
          Layout.fillWidth: true
          Layout.preferredWidth: 1
          accent: "#9C7BFF"
          objectName: "power_stats_total"
          picture: "meter"
          title: Texts.text("totalEnergy")
          value: page.controller.totalEnergy
        }
      }
      Item { height: 8; width: 1 }
      PillButton {
        id: clear
        anchors.horizontalCenter: parent.horizontalCenter
        enabled: !page.controller.isLoading
        foreground: Theme.red
        objectName: "power_stats_clear_button"
        text: Texts.text("clearEnergyData")
        onClicked: question.open()

        background: Rectangle {
          border.color: Theme.red
          color: Qt.alpha(Theme.red, clear.down ? 0.24 : clear.hovered ? 0.16 : 0.08)
          radius: height / 2

          FocusRing { control: clear }
        }
      }
    }
  }

  ConfirmSheet {
    id: question
    actionLabel: Texts.text("clearEnergyData")
    message: Texts.text("clearEnergyDataConfirm")
    title: Texts.text("clearEnergyData")
    onConfirmed: page.controller.clear()
  }
}

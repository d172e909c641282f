pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// Thirty days side by side, today on the right in every language. One of them is selected: by a tap,
// or with the arrow keys.
Item {
  id: chart
  required property PowerStatsController stats

  readonly property int axisWidth: 44
  readonly property int columnWidth: 44
  readonly property int barArea: height - 26  // Below it stand the days.
  readonly property int fullBar: 115
  readonly property int days: stats.dayHeights.length
  readonly property var heights: stats.dayHeights
  readonly property var labels: stats.dayLabels

  // For screen readers, to which the selected day is the value of a slider. They set it without a word.
  readonly property real minimumValue: 1 - days
  readonly property real maximumValue: 0
  readonly property real stepSize: 1
  property real value: -stats.selectedDayIndex

  function yOf(share: real): real {
    return barArea - share * fullBar
  }
  function showToday(animated: bool) {
    const end = Math.max(0, strip.contentWidth - strip.width)
    slide.stop()
    if (!animated) strip.contentX = end
    else slide.to = end, slide.start()
  }
  // Selects a day and brings it into sight.
  function step(daysBack: int) {
    stats.selectDay(stats.selectedDayIndex + daysBack)
    const left = (days - 1 - stats.selectedDayIndex) * columnWidth
    slide.to = Math.max(left + columnWidth - strip.width, Math.min(left, strip.contentX))
    slide.restart()
  }

  Accessible.name: stats.selectedDay + ", " + stats.selectedEnergy
  Accessible.role: Accessible.Slider
  Accessible.onDecreaseAction: step(1)
  Accessible.onIncreaseAction: step(-1)
  Keys.onLeftPressed: step(1)
  Keys.onRightPressed: step(-1)
  LayoutMirroring.childrenInherit: true
  LayoutMirroring.enabled: false
  activeFocusOnTab: true
  height: 210
  onValueChanged: {
    if (value === -stats.selectedDayIndex) return
    step(-Math.round(value) - stats.selectedDayIndex)
    value = Qt.binding(() => -stats.selectedDayIndex)
  }

  Connections {
    function onIsLoadingChanged() { if (!chart.stats.isLoading) chart.showToday(true) }
    target: chart.stats
  }
  NumberAnimation {
    id: slide
    duration: Theme.widthTime
    easing.bezierCurve: Theme.outCurve
    property: "contentX"
    target: strip
  }

  Repeater {
    model: chart.stats.tickHeights

    Item {
      id: tick
      required property int index
      required property real modelData

      width: chart.width
      y: chart.yOf(modelData)

      Rectangle {
        color: Theme.faintLine
        height: 1
        width: parent.width - chart.axisWidth
      }
      AppText {
        Accessible.ignored: true
        color: Theme.grey
        horizontalAlignment: Text.AlignRight
        maxScale: 1
        size: 11
        text: chart.stats.tickLabels[tick.index] ?? ""
        width: parent.width
        y: -height / 2
      }
    }
  }

  Flickable {
    id: strip
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    contentWidth: chart.days * chart.columnWidth
    flickableDirection: Flickable.HorizontalFlick
    height: parent.height
    objectName: "power_stats_chart"
    width: parent.width - chart.axisWidth
    onWidthChanged: chart.showToday(false)

    SidewaysWheel { list: strip }
    Item {
      height: strip.height
      width: strip.contentWidth

      TapHandler {
        gesturePolicy: TapHandler.WithinBounds
        onTapped: point => {
          chart.stats.selectDay(chart.days - 1 - Math.floor(point.position.x / chart.columnWidth))
        }
      }
      SoftRect {
        id: glow
        readonly property real share: chart.heights[chart.stats.selectedDayIndex] ?? 0

        blur: 18
        colors: [Qt.rgba(0, 0.9, 1, 0.45)]
        height: Math.max(3, share * chart.fullBar)
        radius: 6
        width: 18
        x: (chart.days - 1 - chart.stats.selectedDayIndex) * chart.columnWidth + 13
        y: chart.barArea - height
      }
      Item {
        clip: true  // The bars stand on the ground: only their upper corners are round.
        height: chart.barArea
        width: parent.width

        Repeater {
          model: chart.days

          Rectangle {
            id: bar
            required property int index
            readonly property int daysAgo: chart.days - 1 - index
            readonly property real share: chart.heights[daysAgo] ?? 0
            readonly property bool selected: daysAgo === chart.stats.selectedDayIndex
            readonly property bool isToday: daysAgo === 0
            readonly property bool empty: share <= 0

            height: Math.max(3, share * chart.fullBar) + radius
            radius: 5
            width: 18
            x: index * chart.columnWidth + 13
            y: chart.barArea - height + radius

            gradient: Gradient {
              GradientStop {
                color: bar.selected ? "#00E5FF" : bar.isToday ? Qt.rgba(0, 0.69, 1, 0.55)
                                                : bar.empty ? "#4A4C53" : "#2979FF"
                position: 0
              }
              GradientStop {
                color: bar.selected ? "#2979FF" : bar.isToday ? Qt.rgba(0.16, 0.47, 1, 0.55)
                                                : bar.empty ? "#4A4C53" : "#1565C0"
                position: 1
              }
            }
            Behavior on height {
              NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.outCurve }
            }
          }
        }
      }
      Repeater {
        model: chart.days

        AppText {
          required property int index
          readonly property int daysAgo: chart.days - 1 - index
          readonly property bool selected: daysAgo === chart.stats.selectedDayIndex

          Accessible.ignored: true
          color: selected ? "#00E5FF" : daysAgo === 0 ? "#40A9FF" : Theme.grey
          elide: Text.ElideNone  // A long "today" may reach a little into the next column.
          font.weight: selected || daysAgo === 0 ? Font.Bold : Font.Normal
          fontSizeMode: Text.HorizontalFit
          horizontalAlignment: Text.AlignHCenter
          maxScale: 1
          minimumPixelSize: 8
          size: 11
          text: chart.labels[daysAgo] ?? ""
          width: chart.columnWidth - 2
          x: index * chart.columnWidth + 1
          y: chart.barArea + 7
        }
      }
    }
  }

  Item {
    visible: chart.stats.averageHeight > 0
    width: chart.width
    y: chart.yOf(chart.stats.averageHeight)

    Row {
      clip: true
      height: 1
      spacing: 4
      width: parent.width - chart.axisWidth

      Repeater {
        model: Math.ceil(chart.width / 8)

        Rectangle { color: "#00BFA5"; height: 1; width: 4 }
      }
    }
    Rectangle {
      anchors.right: parent.right
      color: "#00BFA5"
      height: badge.height + 4
      radius: 4
      width: badge.width + 8
      y: -height / 2

      AppText {
        id: badge
        Accessible.ignored: true
        anchors.centerIn: parent
        color: "#06231F"
        font.weight: Font.Bold
        maxScale: 1
        size: 11
        text: chart.stats.averageLabel
      }
    }
  }

  Rectangle {
    border.color: Theme.line
    color: "#33363D"
    height: words.height + 14
    radius: 10
    width: words.width + 24
    x: (chart.width - chart.axisWidth - width) / 2

    Column {
      id: words
      anchors.centerIn: parent
      spacing: 2

      AppText {
        Accessible.ignored: true
        anchors.horizontalCenter: parent.horizontalCenter
        color: "#00E5FF"
        font.weight: Font.DemiBold
        maxScale: 1.1
        size: 12
        text: chart.stats.selectedDay
      }
      AppText {
        Accessible.ignored: true
        anchors.horizontalCenter: parent.horizontalCenter
        maxScale: 1.1
        size: 12
        text: chart.stats.selectedEnergy
      }
    }
  }
  FocusRing { control: chart }
}

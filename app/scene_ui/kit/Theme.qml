pragma Singleton
import QtQuick
import Vantrel

// The look of the whole program: one name for each colour, distance and time that screens share.
QtObject {
  // Surfaces
  readonly property color page: "#181B1F"
  readonly property color card: "#26282C"
  readonly property color editCard: "#454952"
  readonly property color syncedCard: "#232832"
  readonly property color header: "#2F3235"
  readonly property color renameSheet: "#2A2B30"
  readonly property color confirmSheet: "#212121"
  readonly property color saveSheet: "#1C1C1E"
  readonly property color effectSheet: "#17191D"
  readonly property color toast: "#303238"
  readonly property color field: "#1C1E23"

  // Texts, from the most to the least important. Ink stands on light faces.
  readonly property color text: "#FFFFFF"
  readonly property color text90: white(0.9)
  readonly property color text70: faint(0.7)
  readonly property color text54: faint(0.54)
  readonly property color text38: faint(0.38)
  readonly property color grey: UiPrefs.highContrast ? "#D0D1D5" : "#9B9CA1"
  readonly property color ink: "#0A0D10"

  readonly property color faintLine: white(UiPrefs.highContrast ? 0.2 : 0.08)
  readonly property color line: white(UiPrefs.highContrast ? 0.4 : 0.12)
  readonly property color strongLine: white(UiPrefs.highContrast ? 0.6 : 0.2)

  readonly property color blue: "#0B6CFF"
  readonly property color editBlue: "#2196F3"
  readonly property color syncBlue: "#007AFF"
  readonly property color syncPink: "#FF2D55"
  readonly property color red: "#FF453A"
  readonly property color orange: "#FF9F0A"
  readonly property color amber: "#E5B64A"
  readonly property color green: "#30D158"
  readonly property color warmWhite: "#FFB866"

  readonly property int fieldRadius: 8
  readonly property int cardRadius: 12
  readonly property int pillRadius: 16
  readonly property int rowRadius: 18
  readonly property int bannerRadius: 22
  readonly property int sheetRadius: 24

  readonly property int edge: 16  // Between a page's content and the window.
  readonly property int gap: 12  // Between cards.
  readonly property int contentWidth: 720
  readonly property int wideContentWidth: 960

  // Windows that are lower than these, on a small screen or on one that shows all larger, put things
  // beside each other that else stand above each other; and do without what nobody has to click.
  readonly property int lowWindow: 640
  readonly property int lowestWindow: 500

  // Milliseconds. All are 0 for people who want no motion, so that an animation needs no condition.
  readonly property int pressTime: moving(100)
  readonly property int fadeTime: moving(150)
  readonly property int stateTime: moving(200)
  readonly property int scrollTime: moving(250)
  readonly property int widthTime: moving(300)
  readonly property int pageTime: moving(320)
  readonly property int pinTime: moving(400)

  // For `easing.bezierCurve`.
  readonly property var outCurve: [0.215, 0.61, 0.355, 1, 1, 1]
  readonly property var inCurve: [0.55, 0.055, 0.675, 0.19, 1, 1]
  readonly property var inOutCurve: [0.42, 0, 0.58, 1, 1, 1]
  readonly property var tileCurve: [0.645, 0.045, 0.355, 1, 1, 1]
  readonly property var flightCurve: [0.4, 0, 0.2, 1, 1, 1]

  readonly property bool rightToLeft: Texts.rightToLeft

  function white(opacity: real): color {
    return Qt.rgba(1, 1, 1, opacity)
  }

  // White for what matters less, unless the person needs strong contrasts.
  function faint(opacity: real): color {
    return white(UiPrefs.highContrast ? Math.max(opacity, 0.85) : opacity)
  }

  function moving(time: int): int {
    return UiPrefs.reducedMotion ? 0 : time
  }
}

pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The emblem above the search for lights: rings go out from it while something is under way, and it
// turns green when a light is there.
Item {
  id: indicator
  property int phase: AddingEnums.ScanFlowPhase.Idle

  readonly property bool isSearching: phase === AddingEnums.ScanFlowPhase.Scanning
  readonly property bool isConnecting: phase === AddingEnums.ScanFlowPhase.Connecting
                                       || phase === AddingEnums.ScanFlowPhase.Authorizing
                                       || phase === AddingEnums.ScanFlowPhase.Initialized
  readonly property bool isReady: phase === AddingEnums.ScanFlowPhase.Ready
  readonly property bool ripples: (isSearching || isConnecting) && !UiPrefs.reducedMotion
  readonly property color glow: isReady ? "#388E3C" : isConnecting ? Theme.blue : Theme.renameSheet

  clip: true
  implicitHeight: 200

  Repeater {
    model: 3

    Rectangle {
      id: ripple
      required property int index
      property real progress: 0
      readonly property real fade: (1 - progress) * (indicator.isConnecting ? 0.28 : 0.2)

      anchors.centerIn: parent
      border.color: Qt.rgba(Theme.blue.r, Theme.blue.g, Theme.blue.b, 0.9 * fade)
      border.width: 1.5
      color: Qt.rgba(Theme.blue.r, Theme.blue.g, Theme.blue.b, 0.4 * fade)
      height: 170
      opacity: indicator.ripples ? 1 : 0
      radius: 85
      scale: indicator.isConnecting ? 0.45 * progress + 0.65 : 0.95 * progress + 0.5
      visible: opacity > 0
      width: 170

      Behavior on opacity {
        NumberAnimation { duration: Theme.pinTime }
      }
      SequentialAnimation {
        running: ripple.visible

        PropertyAction { property: "progress"; target: ripple; value: 1 }
        PauseAnimation { duration: ripple.index * 2600 / 3 }  // One third of a turn apart.
        NumberAnimation {
          duration: 2600
          easing.bezierCurve: Theme.outCurve
          from: 0
          loops: Animation.Infinite
          property: "progress"
          target: ripple
          to: 1
        }
      }
    }
  }

  SoftRect {
    anchors.centerIn: parent
    blur: indicator.isReady || indicator.isConnecting ? 28 : 12
    colors: [Qt.rgba(light.r, light.g, light.b,
                     indicator.isReady || indicator.isConnecting ? 0.45 : 0.15)]
    height: 88
    outset: indicator.isReady || indicator.isConnecting ? 4 : 0
    radius: 44
    width: 88
    property color light: indicator.glow

    Behavior on light {
      ColorAnimation { duration: Theme.moving(600); easing.bezierCurve: Theme.outCurve }
    }
  }
  Rectangle {
    anchors.centerIn: parent
    border.color: indicator.isReady ? "#4CAF50"
                                    : indicator.isConnecting ? Theme.blue : "#993E4046"
    border.width: 1.8
    color: Theme.renameSheet
    height: 88
    radius: 44
    width: 88

    Behavior on border.color {
      ColorAnimation { duration: Theme.moving(600); easing.bezierCurve: Theme.outCurve }
    }

    component Symbol: Icon {
      property bool shown
      anchors.centerIn: parent
      opacity: shown ? 1 : 0
      scale: opacity
      visible: opacity > 0

      Behavior on opacity {
        NumberAnimation { duration: Theme.pinTime }
      }
    }
    Symbol {
      picture: "23"
      shown: !indicator.isReady && !indicator.isConnecting
      size: 52
    }
    Symbol {
      color: Theme.blue
      picture: "spinner"
      shown: indicator.isConnecting
      size: 38

      RotationAnimator on rotation {
        duration: 900
        from: 0
        loops: Animation.Infinite
        running: indicator.isConnecting && !UiPrefs.reducedMotion
        to: 360
      }
    }
    Symbol {
      color: "#4CAF50"
      picture: "done"
      shown: indicator.isReady
      size: 42
    }
  }
}

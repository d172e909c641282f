import QtQuick
import Vantrel

// Gives one light, or several together, a colour, a white or an effect.
FocusScope {
  id: page
  required property ColorPickerController controller
  required property TemperaturePinModel whites
  required property SceneDeviceScope scope
  property SceneCreationController editor  // Of the scene that the page was opened from.
  readonly property string title: Texts.text("color")
  // How far the page has come in, 0 to 1. The cards fly with it from the home page and back.
  property real arrival: 1
  readonly property point way: Qt.point(Theme.rightToLeft ? -strip.inset : strip.inset,
                                        strip.y - scope.stripPlace)
  // The disc comes first: in a low window the buttons stand beside it.
  readonly property bool isLow: height < Theme.lowWindow
  readonly property int sides: modes.isTight ? 116 : isLow ? 64 : 0

  signal backRequested

  focus: true
  Keys.onBackPressed: backRequested()
  Keys.onEscapePressed: backRequested()
  onArrivalChanged: scope.flight = Qt.point(way.x * arrival, way.y * arrival)

  Backdrop {
    anchors.fill: parent
    breath: 0
    colors: page.controller.glowColors
  }
  Item {
    id: column
    anchors.bottom: parent.bottom
    anchors.horizontalCenter: parent.horizontalCenter
    anchors.top: parent.top
    width: Math.min(parent.width, Theme.wideContentWidth)

    Item {
      id: bar
      readonly property color buttonFill: Qt.rgba(0, 0, 0, 0.4)  // The glow may be white.

      height: 56
      width: parent.width
      z: 1

      PillButton {
        id: more
        Accessible.name: Texts.text("settings")
        accent: bar.buttonFill
        anchors.left: parent.left
        anchors.leftMargin: Theme.edge
        anchors.verticalCenter: parent.verticalCenter
        // Beside the button that saves there are pins, and red is where everybody goes first.
        anchors.verticalCenterOffset: page.isLow && save.visible ? height + 8 : 0
        objectName: "color_picker.top.more"
        picture: "more"
        onClicked: page.controller.openSettings()
      }
      PickerSaveButton {
        id: save
        accent: bar.buttonFill
        anchors.left: page.isLow ? parent.left : more.right
        anchors.leftMargin: page.isLow ? Theme.edge : 8
        anchors.verticalCenter: parent.verticalCenter
        picker: page.controller
      }
      PillButton {
        accent: bar.buttonFill
        anchors.right: parent.right
        anchors.rightMargin: Theme.edge
        anchors.verticalCenter: parent.verticalCenter
        objectName: "color_picker.top.done"
        text: Texts.text("done")
        onClicked: page.backRequested()
      }
    }

    AppText {  // Or the page would seem to be broken.
      Accessible.name: text
      Accessible.role: Accessible.StaticText
      anchors.centerIn: parent
      color: Theme.text70
      horizontalAlignment: Text.AlignHCenter
      text: Texts.text("scene_white_light")
      visible: page.controller.offeredPages.length === 0
      width: Math.min(320, parent.width - 2 * Theme.edge)
      wrapMode: Text.Wrap
    }
    // The bodies are made later, by their loaders, and know the page by its id all the same.
    // qmllint disable unqualified
    PickerBody {
      mode: PickerEnums.PickerPage.Temperature

      TemperaturePanel { pins: page.whites }
    }
    PickerBody {
      delay: 72
      mode: PickerEnums.PickerPage.StandardPage

      ColorWheelView { pins: page.controller.pinsOf(PickerEnums.PickerPage.StandardPage) }
    }
    PickerBody {
      delay: 48
      mode: PickerEnums.PickerPage.SpecialPage

      ColorWheelView {
        disc.face: PickerDisc.Special
        disc.paletteKey: page.controller.specialKey
        pins: page.controller.pinsOf(PickerEnums.PickerPage.SpecialPage)
      }
    }
    PickerBody {
      delay: 24
      mode: PickerEnums.PickerPage.Effect

      PickerEffectsRow {
        layer.effect: FadedSides {}
        layer.enabled: width < page.width
        picker: page.controller
      }
    }

    // qmllint enable unqualified
    PickerModeRow {
      id: modes
      anchors.bottom: strip.top
      anchors.bottomMargin: page.isLow ? 0 : 20
      anchors.left: parent.left
      anchors.leftMargin: Theme.edge
      anchors.right: parent.right
      anchors.rightMargin: Theme.edge
      height: page.isLow ? strip.y - bar.height : implicitHeight
      picker: page.controller
      upright: page.isLow
      onBrightnessRequested: brightness.open()
      onStyleRequested: style.open()
    }
    PickerDeviceStrip {
      id: strip
      anchors.bottom: parent.bottom
      anchors.bottomMargin: page.isLow ? 4 : 16
      anchors.left: parent.left
      anchors.leftMargin: -inset
      anchors.right: parent.right
      anchors.rightMargin: -inset
      editor: page.editor
      height: implicitHeight
      inset: column.x
      picker: page.controller
      scope: page.scope
      transform: Translate { x: page.way.x * (page.arrival - 1); y: page.way.y * (page.arrival - 1) }
    }
  }
  // The sheets are made later, and know the page by its id all the same.
  // qmllint disable unqualified
  LaterSheet {
    id: brightness

    BrightnessPopup {
      button: modes.brightnessButton
      card: strip.activeCard
      picker: page.controller
    }
  }
  LaterSheet {
    id: style

    PointStyleSheet {
      behind: page
      picker: page.controller
    }
  }

  // What was shown once stays as it was left; the others are made while nobody waits.
  // qmllint disable unqualified
  component PickerBody: Loader {
    id: body
    required property int mode
    property int delay: 0  // Milliseconds after the page has arrived.
    property bool isWarm: false
    readonly property bool isCurrent: page.controller.pageMode === mode
    readonly property bool isOffered: page.controller.offeredPages.includes(mode)
    default property alias content: body.sourceComponent

    active: isCurrent || isWarm
    anchors.bottom: page.isLow ? strip.top : modes.top
    anchors.bottomMargin: page.isLow ? 4 : 20
    anchors.left: parent.left
    anchors.leftMargin: page.sides
    anchors.right: parent.right
    anchors.rightMargin: page.sides
    anchors.top: bar.bottom
    // Between the bar's buttons there is room for pins.
    anchors.topMargin: page.isLow && mode !== PickerEnums.PickerPage.Effect ? -bar.height : 0
    visible: isCurrent && isOffered
    onIsCurrentChanged: if (isCurrent) isWarm = true

    readonly property Timer warmUp: Timer {
      interval: 24 + body.delay
      running: page.arrival === 1 && body.isOffered && !body.active
      onTriggered: body.isWarm = true
    }
  }
}

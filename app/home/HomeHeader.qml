import QtQuick
import Vantrel

// The head of the home page: all lights as one, over the colours that they show.
Item {
  id: header
  required property HomeController home
  required property SceneGlobalController allLights
  readonly property bool isEditing: home.pageMode === HomeController.Editing
  readonly property bool showsBrightness: home.pageMode === HomeController.Brightness
  // In edit mode the header is slate, whatever the lights show.
  readonly property color ink: isEditing ? Theme.text : face.ink
  readonly property color buttonFill: face.light && !isEditing ? Theme.white(0.5) : Qt.rgba(0, 0, 0, 0.28)

  signal addRequested

  Accessible.name: Texts.text("allLights")
  Accessible.role: Accessible.Pane
  implicitHeight: 148
  objectName: "home.header.panel"

  MouseArea { anchors.fill: parent }  // No click reaches what is scrolled below.
  SoftRect {
    anchors.fill: parent
    colors: [Theme.header]
    hidden: Theme.cardRadius  // Only its lower corners are round.
    radius: Theme.cardRadius
  }
  GradientFace {
    id: face
    anchors.fill: parent
    anchors.topMargin: -Theme.cardRadius
    brightness: header.allLights.globalBrightness
    colors: header.allLights.gradientColors
    hasSlider: true
    lettersFrom: heading.y + controls.y - y
    lettersTo: lettersFrom + heading.height
    lit: header.allLights.anyLightOn
    opacity: lit && !header.isEditing ? 1 : 0
    visible: opacity > 0

    Behavior on opacity {
      NumberAnimation { duration: Theme.fadeTime }
    }
  }
  SoftRect {
    anchors.fill: parent
    colors: [Theme.editCard]
    hidden: Theme.cardRadius
    opacity: header.isEditing ? 0.85 : 0
    radius: Theme.cardRadius
    visible: opacity > 0

    Behavior on opacity {
      NumberAnimation { duration: Theme.fadeTime }
    }
  }

  Item {
    id: controls
    anchors.bottom: slider.top
    anchors.bottomMargin: 8
    anchors.left: slider.left
    anchors.right: slider.right
    height: 50

    // qmllint disable unqualified
    Later {
      anchors.left: parent.left
      anchors.verticalCenter: parent.verticalCenter
      opacity: wanted ? 1 : 0
      visible: opacity > 0
      wanted: header.showsBrightness

      Behavior on opacity {
        NumberAnimation { duration: Theme.fadeTime }
      }

      AppText {
        color: header.ink
        font.weight: Font.Bold
        size: 28
        text: percent.label(header.allLights.globalBrightness)
      }
    }
    Item {
      anchors.fill: parent
      opacity: header.showsBrightness ? 0 : 1
      visible: opacity > 0

      Behavior on opacity {
        NumberAnimation { duration: Theme.fadeTime }
      }

      Column {
        id: heading
        anchors.left: parent.left
        anchors.verticalCenter: parent.verticalCenter
        scale: Math.min(1, (parent.width - buttons.width - buttons.spacing) / width)
        transformOrigin: header.LayoutMirroring.enabled ? Item.Right : Item.Left
        width: Math.max(title.implicitWidth, subtitle.implicitWidth, 1)

        AppText {
          id: title
          color: header.ink
          font.weight: Font.Bold
          size: 18
          text: Texts.text("allLights")
          width: parent.width
        }
        AppText {
          id: subtitle
          color: header.ink
          opacity: header.isEditing ? 0 : 1
          size: 13
          text: header.allLights.connectionLabel
          visible: text
          width: parent.width
        }
      }
      Announcer {
        readonly property string connected: header.allLights.connectionLabel

        onConnectedChanged: say(connected || Texts.text("offline"))
      }
      Row {
        id: buttons
        anchors.right: parent.right
        height: parent.height
        spacing: 8

        RoundButton {
          accent: header.buttonFill
          anchors.verticalCenter: parent.verticalCenter
          foreground: header.ink
          objectName: "home.header.add"
          picture: "add"
          text: Texts.text("add")
          visible: !header.isEditing
          onClicked: header.addRequested()
        }
        RoundButton {
          Accessible.description: text
          Accessible.name: Texts.text("editScene")
          accent: header.buttonFill
          anchors.verticalCenter: parent.verticalCenter
          foreground: header.ink
          objectName: "home.header.edit"
          picture: "more"
          text: Texts.text("arrange_and_delete")
          visible: !header.isEditing
          onClicked: header.home.setEditMode(true)
        }
        Toggle {
          Accessible.name: Texts.text("allLights")
          anchors.verticalCenter: parent.verticalCenter
          enabled: header.allLights.anyControllable
          knobColor: on ? "#23272F" : Theme.text
          objectName: "home.header.power_toggle"
          offColor: Theme.white(0.22)
          litColor: Theme.white(0.92)
          on: header.allLights.anyLightOn
          opacity: enabled ? 1 : 0.45
          visible: !header.isEditing
          onAsked: on => header.allLights.setDevicesOnOff(on)
        }
        Later {
          anchors.verticalCenter: parent.verticalCenter
          visible: header.isEditing
          wanted: header.isEditing

          PillButton {
            accent: header.buttonFill
            foreground: header.ink
            objectName: "home.header.edit_done"
            text: Texts.text("done")
            onClicked: header.home.setEditMode(false)
          }
        }
      }
    }
  }

  BrightnessDrag { id: percent }
  LevelSlider {
    id: slider
    Accessible.description: percent.label(level)
    anchors.bottom: parent.bottom
    anchors.bottomMargin: 8
    enabled: header.allLights.anyControllable && !header.isEditing
    from: 0.001
    glides: !header.showsBrightness
    height: 24
    ink: face.lightFoot ? Theme.ink : Theme.text
    keyStep: level > 0.1 ? 0.05 : 0.01
    knobColor: "#FFFFFF"
    knobSize: 18
    level: header.allLights.globalBrightness
    objectName: "home.header.brightness_slider"
    opacity: header.isEditing ? 0 : 1
    showsLevel: enabled
    text: Texts.text("brightness")
    width: parent.width - 2 * x
    x: Theme.edge

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
    onAsked: brightness => {
      header.allLights.setAllBrightness(brightness, start)
      header.home.showBrightness(pressed)
    }
    onPressedChanged: if (!pressed && header.showsBrightness) header.home.showBrightness(false)
  }
}

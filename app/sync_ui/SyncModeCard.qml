import QtQuick
import QtQuick.Layouts
import Vantrel

// The lights that follow: how many, whether they are on, and how bright they get. While they do, the
// card shines like them.
Item {
  id: card
  property string title
  property int lightCount: 0
  property string lightNames  // Somebody may sleep beside one.
  readonly property string count: Texts.withParams("device_count_lights", {count: lightCount})
  property bool on: false
  property bool busy: false  // Only a tap on the lights is answered then.
  property bool running: false
  property real brightness: 1
  property list<color> colors  // Empty: it does not shine.
  property real level: 0
  property real shift: 0  // Sideways, when it shakes its head.

  signal clicked
  signal toggled(bool on)
  signal brightnessMoved(real brightness)
  signal brightnessLetGo

  function shake() { head.restart() }

  readonly property real glow: on ? Math.min(1, Math.max(0, level)) : 0
  readonly property bool shines: colors.length > 0

  Layout.fillWidth: true
  implicitHeight: column.implicitHeight + 28

  SequentialAnimation {
    id: head
    loops: 3

    NumberAnimation { duration: Theme.moving(27); property: "shift"; target: card; to: 10 }
    NumberAnimation { duration: Theme.moving(53); property: "shift"; target: card; to: -10 }
    NumberAnimation { duration: Theme.moving(27); property: "shift"; target: card; to: 0 }
  }
  Item {
    height: parent.height
    width: parent.width
    x: card.shift

    SoftRect {
      anchors.fill: parent
      blur: 10 + 20 * card.glow
      colors: [card.shines ? Qt.alpha(card.colors[0], Math.min(0.45, 0.4 * card.glow)) : "transparent"]
      drop: 4
      radius: Theme.rowRadius
      visible: card.shines && card.glow > 0.02
    }
    SoftRect {
      anchors.fill: parent
      colors: card.shines ? card.colors : [card.running ? "#18191D" : "#000000"]
      direction: SoftRect.Diagonal
      radius: Theme.rowRadius
    }
    SoftRect {  // White words stay readable on a bright yellow. With half the glow it is dark enough.
      anchors.fill: parent
      colors: [Qt.rgba(0, 0, 0, Math.max(0, card.glow - 0.5))]
      radius: Theme.rowRadius
      visible: card.shines
    }
    SoftRect {
      anchors.fill: parent
      colors: [card.on ? Theme.strongLine : Theme.faintLine]
      line: 1
      radius: Theme.rowRadius
    }
    ColumnLayout {
      id: column
      spacing: 4
      width: parent.width - 32
      x: 16
      y: 14

      RowLayout {
        spacing: 12

        PlainButton {
          id: choose
          Accessible.description: card.lightNames
          Layout.fillWidth: true
          implicitHeight: Math.max(48, words.implicitHeight)
          objectName: "sync.lights"
          text: card.title + ", " + card.count
          onClicked: card.clicked()

          background: Item {
            FocusRing { control: choose }
          }
          contentItem: ColumnLayout {
            id: words
            spacing: 2

            AppText {
              Layout.fillWidth: true
              font.weight: Font.Bold
              size: 18
              text: card.title
            }
            RowLayout {
              Layout.minimumHeight: power.implicitHeight
              spacing: 4

              AppText {
                Layout.fillWidth: true
                Layout.maximumWidth: Math.ceil(implicitWidth)
                color: Theme.text70
                size: 13
                text: card.count + (card.lightNames ? " · " + card.lightNames : "")
              }
              Icon {
                color: Theme.text70
                mirror: choose.mirrored
                picture: "forward"
                size: 16
              }
            }
          }
        }
        Toggle {  // Beside the lights, not beside the music: that has a button of its own.
          id: power
          Accessible.name: Texts.text("turn_on_chosen_lights")
          enabled: !card.busy && card.lightCount > 0
          litColor: "#0A65CC"
          Layout.alignment: Qt.AlignBottom
          objectName: "sync.power"
          on: card.on
          onAsked: on => card.toggled(on)
        }
      }
      RowLayout {
        AppText {
          Layout.fillWidth: true
          color: Theme.text70
          size: 13
          text: Texts.text("brightness")
        }
        AppText {
          id: percent
          color: Theme.text70
          size: 13
          text: Math.round(100 * card.brightness) + "%"
        }
      }
      LevelSlider {
        Accessible.description: percent.text
        Layout.fillWidth: true
        enabled: !card.busy
        from: 0.1
        level: card.brightness
        objectName: "sync.brightness"
        stepSize: 0.01
        text: Texts.text("brightness")
        onAsked: brightness => {
          card.brightnessMoved(brightness)
          if (!pressed) card.brightnessLetGo()  // By keyboard.
        }
        onPressedChanged: if (!pressed) card.brightnessLetGo()
      }
    }
  }
}

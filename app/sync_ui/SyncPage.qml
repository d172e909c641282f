pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// Lights that follow music, a game or a film.
Page {
  id: page
  required property SyncView controller
  readonly property DesktopSyncSession session: controller.session
  readonly property bool rests: !session.isRunning && !session.isBusy
  readonly property bool isMusic: session.mode === SyncValues.SyncMode.Music
  readonly property string modeName: Texts.text(["desktop_mode_game", "desktop_mode_music", "desktop_mode_video"][session.mode])

  title: Texts.text("rhythmPageTitle")

  Connections {
    function onLightsWanted() { shake.start() }
    target: page.session
  }

  Aurora {
    active: page.session.isRunning && page.controller.anyLightOn
    anchors.fill: parent
    levels: [page.controller.loudness, page.controller.loudness, page.controller.loudness * 0.7,
             page.controller.loudness * 0.45, page.session.peakRise, page.session.previewLevel]
    palette: page.session.previewColors
    visible: active
  }
  Flickable {
    anchors.fill: parent
    boundsBehavior: Flickable.StopAtBounds
    contentHeight: column.height + 100

    ColumnLayout {
      id: column
      spacing: 16
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      SyncPanel {
        visible: page.controller.problem !== ""

        AppText {
          Layout.fillWidth: true
          color: Theme.amber
          font.weight: Font.DemiBold
          text: page.controller.problem ? Texts.text(page.controller.problem + "_title") : ""
        }
        AppText {
          Layout.fillWidth: true
          color: Theme.text70
          size: 13
          text: page.controller.problem ? Texts.text(page.controller.problem + "_desc") : ""
          wrapMode: Text.Wrap
        }
      }
      SyncPanel {
        id: lights

        SequentialAnimation {
          id: shake
          loops: 2

          NumberAnimation { duration: Theme.moving(50); property: "shift"; target: lights; to: 10 }
          NumberAnimation { duration: Theme.moving(60); property: "shift"; target: lights; to: -10 }
          NumberAnimation { duration: Theme.moving(50); property: "shift"; target: lights; to: 0 }
        }
        RowLayout {
          Layout.fillWidth: true

          T.AbstractButton {
            id: choose
            Accessible.name: text
            Keys.onReturnPressed: clicked()
            Layout.fillWidth: true
            enabled: page.rests
            implicitHeight: 48
            objectName: "sync.lights"
            text: page.modeName + ", " + count.text
            onClicked: page.session.chooseDevices()

            background: Item {
              FocusRing { control: choose }
            }
            contentItem: Column {
              spacing: 2

              AppText {
                font.weight: Font.Bold
                size: 18
                text: page.modeName
                width: parent.width
              }
              AppText {
                id: count
                color: Theme.text70
                size: 13
                text: page.controller.lightCount > 0
                      ? Texts.withParams("device_count_lights", {count: page.controller.lightCount})
                      : Texts.text("desktop_rhythm_select_lights_first")
                width: parent.width
              }
            }
          }
          Toggle {
            Accessible.name: page.modeName
            enabled: !page.session.isBusy && page.controller.lightCount > 0
            objectName: "sync.power"
            on: page.controller.anyLightOn
            onAsked: on => page.session.setLightsOn(on)
          }
        }
        RowLayout {
          Layout.fillWidth: true

          AppText {
            Layout.fillWidth: true
            color: Theme.text70
            size: 13
            text: Texts.text("brightness")
          }
          AppText {
            color: Theme.text70
            size: 13
            text: Math.round(100 * page.session.maxBrightness) + "%"
          }
        }
        T.Slider {
          id: brightness
          Accessible.name: Texts.text("brightness")
          Layout.fillWidth: true
          enabled: !page.session.isBusy
          from: 0.1
          implicitHeight: 28
          objectName: "sync.brightness"
          stepSize: 0.01
          to: 1
          value: page.session.maxBrightness
          onMoved: page.session.setMaxBrightness(value)
          onPressedChanged: if (!pressed) page.session.keepMaxBrightness()

          background: Rectangle {
            color: Theme.white(0.16)
            height: 4
            radius: 2
            width: parent.width
            y: 12

            Rectangle {
              anchors.left: parent.left
              color: Theme.text
              height: 4
              radius: 2
              width: brightness.position * parent.width
            }
          }
          handle: Rectangle {
            color: Theme.text
            height: 20
            radius: 10
            width: 20
            x: brightness.visualPosition * (brightness.width - width)
            y: 4

            FocusRing { control: brightness }
          }
        }
      }
      RowLayout {
        spacing: Theme.gap

        Repeater {
          model: [{mode: SyncValues.SyncMode.Game, text: "game"},
                  {mode: SyncValues.SyncMode.Music, text: "music"},
                  {mode: SyncValues.SyncMode.Video, text: "video"}]

          SyncChoice {
            required property var modelData

            Layout.fillWidth: true
            Layout.preferredWidth: 1
            chosen: page.session.mode === modelData.mode
            enabled: page.rests
            objectName: "sync.mode." + modelData.text
            picture: modelData.text
            text: Texts.text(modelData.text)
            onClicked: page.session.setMode(modelData.mode)
          }
        }
      }
      SyncPanel {
        visible: !page.isMusic

        AppText {
          font.weight: Font.DemiBold
          text: Texts.text("desktop_screen_input_title")
        }
        SettingRow {
          Layout.fillWidth: true
          enabled: page.rests
          horizontalPadding: 0
          note: page.controller.sourceTitle
          objectName: "sync.source"
          picture: "monitor"
          text: Texts.text("desktop_screen_select_target")
          onClicked: page.session.chooseSource()
        }
        SettingRow {
          Layout.fillWidth: true
          horizontalPadding: 0
          leadsOn: false
          note: Texts.text(page.session.videoWithAudio ? "desktop_screen_audio_enhance_on" : "desktop_screen_audio_enhance_off")
          picture: "sound"
          text: Texts.text("desktop_screen_audio_enhance_title")
          onClicked: page.session.setVideoWithAudio(!page.session.videoWithAudio)

          Toggle {
            Accessible.name: Texts.text("desktop_screen_audio_enhance_title")
            objectName: "sync.enhance"
            on: page.session.videoWithAudio
            onAsked: on => page.session.setVideoWithAudio(on)
          }
        }
        AppText {
          Layout.fillWidth: true
          color: Theme.text54
          size: 12
          text: page.controller.stats
          wrapMode: Text.Wrap
        }
      }
      SyncPanel {
        AppText {
          font.weight: Font.DemiBold
          text: Texts.text("rhythmSensitivity")
        }
        RowLayout {
          Layout.fillWidth: true
          spacing: 8

          Repeater {
            model: ["Weak", "Normal", "High", "Highest"]

            T.AbstractButton {
              id: level
              required property int index
              required property string modelData
              readonly property bool isChosen: page.session.sensitivity === index + 1

              Accessible.checked: isChosen
              Accessible.name: text
              Accessible.role: Accessible.RadioButton
              Keys.onReturnPressed: clicked()
              Layout.fillWidth: true
              Layout.preferredWidth: 1
              implicitHeight: 72
              objectName: "sync.sensitivity." + (index + 1)
              text: Texts.text("rhythmSensitivity" + modelData)
              onClicked: page.session.setSensitivity(index + 1)

              background: Rectangle {
                border.color: level.isChosen ? Theme.strongLine : "transparent"
                color: Theme.white(level.isChosen ? 0.14 : 0.04)
                radius: Theme.cardRadius

                FocusRing { control: level }
              }
              contentItem: Column {
                topPadding: 8

                SensitivityWave {
                  active: level.isChosen
                  anchors.horizontalCenter: parent.horizontalCenter
                  height: 32
                  level: level.index + 1
                  width: 48
                }
                AppText {
                  horizontalAlignment: Text.AlignHCenter
                  maxScale: 1.2
                  size: 12
                  text: level.text
                  width: parent.width
                }
              }
            }
          }
        }
      }
      SyncPanel {
        visible: page.isMusic

        AppText {
          font.weight: Font.DemiBold
          text: Texts.text("desktop_rhythm_palette_title")
        }
        AppText {
          Layout.fillWidth: true
          color: Theme.text70
          size: 12
          text: Texts.text("desktop_rhythm_palette_subtitle")
          wrapMode: Text.Wrap
        }
        Flow {
          id: tiles
          Layout.fillWidth: true
          spacing: 10

          Repeater {
            model: page.controller.palettes

            T.AbstractButton {
              id: tile
              required property paletteTile modelData
              readonly property bool isChosen: page.session.paletteId === modelData.id

              Accessible.checked: isChosen
              Accessible.name: modelData.name
              Accessible.role: Accessible.RadioButton
              Keys.onReturnPressed: clicked()
              height: width
              objectName: "sync.palette." + modelData.id
              width: Math.floor((tiles.width - 40) / 5)
              onClicked: page.session.selectPalette(modelData.id)

              background: Item {
                SoftRect {
                  anchors.fill: parent
                  colors: tile.modelData.colors
                  direction: SoftRect.Diagonal
                  radius: Theme.cardRadius
                }
                SoftRect {
                  anchors.fill: parent
                  colors: [tile.isChosen ? Theme.text : Theme.line]
                  line: tile.isChosen ? 2.5 : 1
                  radius: Theme.cardRadius
                }
                FocusRing { control: tile }
              }
              Tip {
                text: tile.modelData.name
                visible: tile.hovered
              }
            }
          }
        }
      }
    }
  }
  PillButton {
    accent: page.session.isRunning ? Theme.red : "#1F9D45"
    anchors.bottom: parent.bottom
    anchors.bottomMargin: 20
    anchors.horizontalCenter: parent.horizontalCenter
    busy: page.session.isBusy
    enabled: !page.session.isBusy && (page.session.isRunning || page.controller.problem === "")
    implicitHeight: 52
    objectName: "sync.start"
    text: Texts.withParams(page.session.isRunning ? "desktop_rhythm_stop_mode" : "desktop_rhythm_start_mode",
                           {mode: page.modeName})
    width: Math.min(parent.width - 2 * Theme.edge, 360)
    onClicked: page.session.toggleSync(!page.session.isRunning)
  }
}

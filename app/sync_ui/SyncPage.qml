pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// Lights that follow music, a game or a film.
Page {
  id: page
  required property SyncView controller
  readonly property DesktopSyncSession session: controller.session
  readonly property bool rests: !session.isRunning && !session.isBusy
  readonly property bool isMusic: session.mode === SyncValues.SyncMode.Music
  readonly property string modeName: Texts.text(["desktop_mode_game", "desktop_mode_music", "desktop_mode_video"][session.mode])

  readonly property string stopText: Texts.withParams("desktop_rhythm_stop_mode", {mode: modeName})

  title: Texts.text("rhythmPageTitle")

  background: Rectangle {
    color: Theme.page

    Aurora {
      active: page.session.isRunning && page.controller.anyLightOn
      anchors.fill: parent
      focusPoint: Qt.point(0.5, Math.min(0.85, Math.max(0.08, 82 / Math.max(1, height))))
      levels: [page.controller.loudness, page.controller.loudness, page.controller.loudness * 0.7,
               page.controller.loudness * 0.45, page.session.peakRise, page.controller.glow]
      palette: page.controller.colors
      visible: active
    }
  }

  Connections {
    function onLightsWanted() { lights.shake() }
    target: page.session
  }

  Scroller {
    anchors.fill: parent
    endSpace: 100  // For the button over it.

    ColumnLayout {
      id: column
      spacing: Theme.gap
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      SyncBluetoothBanner {
        isOff: page.controller.isBluetoothOff
        visible: page.controller.problem !== ""
        onSettingsRequested: page.controller.openBluetoothSettings()
      }
      SyncModeCard {
        id: lights
        brightness: page.session.maxBrightness
        busy: page.session.isBusy
        colors: page.controller.cardColors
        level: page.controller.glow
        lightCount: page.controller.lightCount
        lightNames: page.controller.lightNames
        on: page.controller.anyLightOn
        running: page.session.isRunning
        title: page.modeName
        onBrightnessLetGo: page.session.keepMaxBrightness()
        onBrightnessMoved: brightness => page.session.setMaxBrightness(brightness)
        onClicked: page.session.chooseDevices()
        onToggled: on => page.session.setLightsOn(on)
      }
      RowLayout {
        Layout.leftMargin: 16
        Layout.rightMargin: 16
        spacing: 10
        visible: page.session.stopReason !== "" && page.controller.problem === ""

        Icon {
          color: Theme.text70
          picture: "info"
          size: 18
        }
        AppText {
          Layout.fillWidth: true
          color: Theme.text70
          objectName: "sync.stopped"
          size: 13
          text: page.session.stopReason && Texts.text(page.session.stopReason)
          wrapMode: Text.Wrap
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
            enabled: !page.session.isBusy && (page.rests || !chosen)
            implicitHeight: 64
            objectName: "sync.mode." + modelData.text
            obstacle: page.session.isRunning && !chosen
                      ? Texts.withParams("desktop_rhythm_stop_mode_first", {mode: page.modeName}) : ""
            picture: modelData.text
            text: Texts.text(modelData.text)
            onClicked: page.session.setMode(modelData.mode)
          }
        }
      }
      SyncPanel {
        visible: !page.isMusic

        AppText {
          Accessible.name: text
          Accessible.role: Accessible.Heading
          font.weight: Font.DemiBold
          text: Texts.text("desktop_screen_input_title")
        }
        AppText {
          Layout.fillWidth: true
          Layout.topMargin: -6
          color: Theme.text70
          size: 12
          text: Texts.withParams("desktop_screen_input_subtitle", {mode: page.modeName})
          wrapMode: Text.Wrap
        }
        SettingRow {
          Layout.fillWidth: true
          Layout.leftMargin: -horizontalPadding
          Layout.rightMargin: -horizontalPadding
          enabled: page.rests
          horizontalPadding: 8
          note: page.controller.sourceTitle
          objectName: "sync.source"
          picture: "monitor"
          text: Texts.text("desktop_screen_select_target")
          onClicked: page.session.chooseSource()
        }
        SettingRow {
          Layout.fillWidth: true
          Layout.leftMargin: -horizontalPadding
          Layout.rightMargin: -horizontalPadding
          Layout.topMargin: -8
          horizontalPadding: 8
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
          objectName: "sync.stats"
          size: 12
          text: page.controller.stats
          wrapMode: Text.Wrap
        }
      }
      RhythmSensitivitySelector {
        Layout.fillWidth: true
        level: page.session.sensitivity
        onSelected: level => page.session.setSensitivity(level)
      }
      SyncPanel {
        visible: page.isMusic

        AppText {
          font.weight: Font.DemiBold
          text: Texts.text("desktop_rhythm_palette_title")
        }
        AppText {
          Layout.bottomMargin: 4
          Layout.fillWidth: true
          Layout.topMargin: -6
          color: Theme.text70
          size: 12
          text: Texts.text("desktop_rhythm_palette_subtitle")
          wrapMode: Text.Wrap
        }
        Flow {
          id: tiles
          readonly property int side: Math.floor((width - 40) / 5)

          Layout.fillWidth: true
          spacing: 10

          Repeater {
            model: page.controller.palettes

            PaletteButton {
              required property paletteTile modelData

              chosen: page.session.palettes.selectedId === modelData.id
              colors: modelData.colors
              objectName: "sync.palette." + modelData.id
              text: Texts.text(modelData.name)
              width: tiles.side
              onClicked: page.session.palettes.select(modelData.id)
              onEditRequested: page.session.palettes.edit(modelData.id)
            }
          }
          PaletteButton {
            objectName: "sync.palette.add"
            text: Texts.text("add")
            width: tiles.side
            onClicked: page.session.palettes.edit("")
          }
        }
      }
    }
  }
  Rectangle {  // What scrolls below the button fades away, or its words would stick out.
    id: veil
    readonly property color ground: page.session.isRunning ? "#0B131C" : Theme.page

    anchors.bottom: parent.bottom
    height: 84
    width: page.width
    x: -parent.x

    gradient: Gradient {
      GradientStop { color: Qt.alpha(veil.ground, 0); position: 0 }
      GradientStop { color: Qt.alpha(veil.ground, 0.94); position: 0.5 }
    }
  }
  SyncToggleButton {
    active: page.session.isRunning
    busy: page.session.isBusy
    enabled: !busy && (active || page.controller.problem === "")
    objectName: "sync.start"
    text: page.controller.problem ? Texts.text(page.controller.problem)
                                  : active ? page.stopText
                                           : Texts.withParams("desktop_rhythm_start_mode", {mode: page.modeName})
    onClicked: page.session.toggleSync(!page.session.isRunning)
  }
}

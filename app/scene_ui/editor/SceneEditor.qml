pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// What the page of a scene shows, once there is one.
FocusScope {
  id: editor
  required property SceneCreationController controller

  signal closeRequested

  Flickable {
    id: body
    anchors.bottom: parent.bottom
    anchors.horizontalCenter: parent.horizontalCenter
    anchors.top: parent.top
    boundsBehavior: Flickable.StopAtBounds
    contentHeight: content.height
    enabled: !editor.controller.isBusy
    width: Math.min(parent.width, Theme.contentWidth)

    Column {
      id: content
      bottomPadding: 32
      spacing: 20
      topPadding: bar.height + 20
      width: parent.width

      SceneDisc {
        anchors.horizontalCenter: parent.horizontalCenter
        colors: editor.controller.colors
        objectName: "scene.edit.thumbnail"
        picture: editor.controller.picture
        side: 96
      }
      Row {
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 8

        AppText {
          anchors.verticalCenter: parent.verticalCenter
          font.weight: Font.DemiBold
          objectName: "scene.edit.name"
          size: 18
          text: editor.controller.name
          width: Math.min(implicitWidth, content.width - 2 * Theme.edge - 44)

          TapHandler { onTapped: renaming.open() }
        }
        RoundButton {
          height: 36
          objectName: "scene.edit.rename"
          picture: "edit"
          text: Texts.text("edit")
          width: 36
          onClicked: renaming.open()
        }
      }
      GlassPanel {
        height: 92
        width: parent.width - 2 * x
        x: Theme.edge

        AppText {
          id: brightnessTitle
          font.weight: Font.DemiBold
          text: Texts.text("sceneBrightness")
          width: parent.width - percent.width - 3 * Theme.edge
          x: Theme.edge
          y: 16
        }
        AppText {
          id: percent
          anchors.right: parent.right
          anchors.rightMargin: Theme.edge
          color: Theme.text70
          text: scale.label(editor.controller.brightnessPercent / 100)
          y: 16
        }
        BrightnessDrag {
          id: scale
          minimum: 0.0001
        }
        LevelSlider {
          Accessible.description: percent.text
          objectName: "scene.edit.brightness.slider"
          stepSize: 0.01
          text: brightnessTitle.text
          value: scale.toPosition(editor.controller.brightnessPercent / 100)
          width: parent.width - 2 * x
          x: Theme.edge
          y: 50
          onMoved: editor.controller.setBrightnessPercent(100 * scale.fromPosition(value))
        }
      }
      Column {
        spacing: 10
        visible: editor.controller.colors.length === 5
        width: parent.width - 2 * x
        x: Theme.edge

        Heading { text: Texts.text("Scene settings") }
        SettingGroup {
          card.color: Theme.white(0.1)

          SettingRow {
            objectName: "scene.edit.speed"
            text: Texts.text("Playback speed")
            value: speed.texts[editor.controller.speed - 1]
            onClicked: speed.open()
          }
          Divider {}
          SettingRow {
            id: autoPlay
            leadsOn: false
            note: Texts.text("Default dynamic settings")
            objectName: "scene.edit.auto_play.row"
            text: Texts.text("Auto play")
            onClicked: editor.controller.setAutoPlay(!editor.controller.autoPlay)

            Toggle {
              on: editor.controller.autoPlay
              objectName: "scene.edit.auto_play"
              text: autoPlay.text
              onAsked: on => editor.controller.setAutoPlay(on)
            }
          }
        }
      }
      Column {
        spacing: 10
        width: parent.width

        RowLayout {
          spacing: 8
          width: parent.width - 2 * x
          x: Theme.edge

          Heading {
            Layout.fillWidth: true
            text: Texts.text("lights")
          }
          PillButton {
            objectName: "scene.edit.select_all"
            text: Texts.text(editor.controller.allChecked ? "deselectAll" : "selectAll")
            visible: lights.count > 1
            onClicked: editor.controller.toggleSelectAll()
          }
          PillButton {
            enabled: editor.controller.colors.length > 1
            objectName: "scene.edit.shuffle"
            picture: "refresh"
            text: Texts.text("colors_caps")
            onClicked: editor.controller.shuffleColors()
          }
        }
        GlassPanel {
          height: lights.height + 24
          width: parent.width - 2 * x
          x: Theme.edge

          ListView {
            id: lights
            Accessible.role: Accessible.List
            boundsBehavior: Flickable.StopAtBounds
            cacheBuffer: 8000  // The keyboard only finds cards that exist.
            clip: true
            currentIndex: -1
            height: 168
            leftMargin: 12
            model: editor.controller.lights
            orientation: ListView.Horizontal
            rightMargin: 12
            spacing: Theme.gap
            width: parent.width
            y: 12

            SidewaysWheel { list: lights }
            delegate: FocusScope {
              id: place
              required property int index
              required property PairedLight light
              readonly property var checked: editor.controller.checkedDeviceIds

              height: card.height
              width: card.width
              y: 4
              onActiveFocusChanged: if (activeFocus) lights.currentIndex = index

              StaticDeviceWidget {
                id: card
                focus: true
                included: place.checked.includes(place.light.deviceId)
                light: place.light
                sceneColors: editor.controller.colors
                onClicked: editor.controller.openColorPicker(place.light)
                onSwitchChanged: included => {
                  editor.controller.toggleDeviceChecked(place.light.deviceId, included)
                }
              }
            }
          }
        }
      }
      PillButton {
        anchors.horizontalCenter: parent.horizontalCenter
        objectName: "scene.edit.reset"
        text: Texts.text("resetScene")
        visible: editor.controller.isEdit
        onClicked: editor.controller.resetToSaved()
      }
      PillButton {
        anchors.horizontalCenter: parent.horizontalCenter
        foreground: Theme.red
        objectName: "scene.edit.delete"
        text: Texts.text("deleteScene")
        visible: editor.controller.isEdit
        onClicked: deletion.open()
      }
    }
  }
  GlassPanel {
    id: bar
    behind: body
    fill: Qt.rgba(0.1, 0.11, 0.13, 0.55)
    height: 56
    line: "transparent"
    radius: 0
    raised: false
    width: parent.width

    RoundButton {
      id: close
      anchors.left: parent.left
      anchors.leftMargin: 8
      anchors.verticalCenter: parent.verticalCenter
      objectName: "scene.edit.close"
      picture: "close"
      text: Texts.text("close")
      onClicked: editor.closeRequested()
    }
    AppText {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      anchors.left: close.right
      anchors.margins: 12
      anchors.right: save.left
      anchors.verticalCenter: parent.verticalCenter
      font.weight: Font.DemiBold
      size: 18
      text: Texts.text(editor.controller.isEdit ? "editScene" : "createScene")
    }
    PillButton {
      id: save
      accent: Theme.blue
      anchors.right: parent.right
      anchors.rightMargin: 8
      anchors.verticalCenter: parent.verticalCenter
      busy: editor.controller.isBusy
      objectName: "scene.edit.save"
      text: Texts.text(editor.controller.isEdit ? "saveChanges" : "createScene")
      onClicked: editor.controller.save()
    }
  }

  RenameSheet {
    id: renaming
    currentName: editor.controller.name
    hint: Texts.text("editScene")
    onSave: name => {
      editor.controller.rename(name)
      finish(name)
    }
  }
  PlaybackSpeedSheet {
    id: speed
    controller: editor.controller
  }
  ConfirmSheet {
    id: deletion
    actionLabel: Texts.text("deleteScene")
    message: Texts.text("scene_delete_confirm_body")
    onConfirmed: editor.controller.deleteScene()
  }

  component Heading: AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    font.weight: Font.DemiBold
    size: 16
  }
}

import QtQuick
import Vantrel

// What the page of a scene shows, once there is one.
FocusScope {
  id: editor
  required property SceneCreationController controller

  signal closeRequested

  Item {
    id: scenery
    anchors.fill: parent

    Atmosphere {
      anchors.fill: parent
      colors: editor.controller.colors
    }
    Scroller {
      anchors.bottom: parent.bottom
      anchors.horizontalCenter: parent.horizontalCenter
      anchors.top: parent.top
      covered: bar.height
      enabled: !editor.controller.isBusy
      endSpace: 32
      width: Math.min(parent.width, Theme.contentWidth)

      Column {
        id: content
        spacing: 20
        topPadding: bar.height + 20
        width: parent.width - 2 * x
        x: Theme.edge

        SceneDisc {
          anchors.horizontalCenter: parent.horizontalCenter
          colors: editor.controller.colors
          picture: editor.controller.picture
          side: 96
        }
        Row {
          anchors.horizontalCenter: parent.horizontalCenter
          spacing: 8

          AppText {
            anchors.verticalCenter: parent.verticalCenter
            font.weight: Font.DemiBold
            size: 18
            text: editor.controller.name
            width: Math.min(implicitWidth, content.width - 44)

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
        SceneBrightnessCard {
          controller: editor.controller
          width: parent.width
        }
        Column {
          spacing: 10
          visible: editor.controller.colors.length === 5
          width: parent.width

          Heading {
            text: Texts.text("Scene settings")
            width: parent.width
          }
          SceneSettingsCard { controller: editor.controller }
        }
        Column {
          spacing: 10
          width: parent.width

          Flow {  // The buttons go below the heading where the words are long.
            spacing: 8
            width: parent.width

            Heading {
              height: choices.height
              text: Texts.text("lights")
              verticalAlignment: Text.AlignVCenter
              width: Math.max(implicitWidth, parent.width - choices.width - parent.spacing)
            }
            PillButton {
              id: choices
              Accessible.name: Texts.text("shuffleColors")
              enabled: editor.controller.colors.length > 1
              objectName: "scene.edit.shuffle"
              picture: "refresh"
              text: Texts.text("colors_caps")
              onClicked: {
                editor.controller.shuffleColors()
                announcer.say(Texts.namesOf(editor.controller.colors))
              }

              Announcer { id: announcer }
            }
          }
          SceneLightList {
            controller: editor.controller
            width: parent.width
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
  }
  GlassPanel {
    id: bar
    // As wide as the content below.
    readonly property real side: Theme.edge + Math.max(0, (width - Theme.contentWidth) / 2)

    behind: scenery
    fill: Qt.rgba(0.1, 0.11, 0.13, 0.55)
    height: 56
    line: "transparent"
    radius: 0
    raised: false
    width: parent.width

    RoundButton {
      id: close
      anchors.left: parent.left
      anchors.leftMargin: bar.side
      anchors.verticalCenter: parent.verticalCenter
      objectName: "scene.edit.close"
      picture: "close"
      text: Texts.text("close")
      onClicked: editor.closeRequested()
    }
    WholeWords {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      anchors.left: close.right
      anchors.margins: 12
      anchors.right: save.left
      anchors.verticalCenter: parent.verticalCenter
      font.weight: Font.DemiBold
      lineHeight: 0.9
      size: 18
      text: Texts.text(editor.controller.isEdit ? "editScene" : "createScene")
    }
    PillButton {
      id: save
      accent: Theme.blue
      anchors.right: parent.right
      anchors.rightMargin: bar.side
      anchors.verticalCenter: parent.verticalCenter
      busy: editor.controller.isBusy
      maxScale: 1.1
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

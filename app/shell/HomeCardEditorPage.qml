pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// Chooses the light and the actions of a card on a phone's home screen.
Page {
  id: page
  required property HomeCardEditorController controller

  maxWidth: 560
  title: Texts.text("ohos_widget_editor_title")

  Connections {
    function onSaved() { page.backRequested() }
    target: page.controller
  }
  AppText {
    anchors.centerIn: parent
    color: Theme.text70
    horizontalAlignment: Text.AlignHCenter
    objectName: "homeCard.missing"
    text: Texts.text("ohos_widget_missing")
    visible: !page.controller.hasCard
    width: parent.width - 4 * Theme.edge
    wrapMode: Text.Wrap
  }
  Scroller {
    anchors.fill: parent
    visible: page.controller.hasCard

    ColumnLayout {
      id: column
      spacing: 10
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      AppText {
        font.weight: Font.Bold
        size: 16
        text: Texts.text("ohos_widget_light")
      }
      SettingRow {
        Layout.fillWidth: true
        objectName: "homeCard.light"
        text: page.controller.deviceName || Texts.text("ohos_widget_select_light")
        onClicked: if (page.controller.lights().length) lightSheet.open()

        leading: Picture {
          fallback: "bulb"
          source: page.controller.deviceImage
        }
      }
      AppText {
        font.weight: Font.Bold
        size: 16
        text: Texts.text("ohos_widget_action_list")
      }
      Column {
        id: slots
        Layout.fillWidth: true

        Repeater {
          model: page.controller.actions

          Item {
            id: slot
            required property int index
            required property homeCardAction modelData
            readonly property string type: modelData.type

            height: 64
            width: slots.width
            z: grip.active ? 1 : 0

            SettingRow {
              id: row
              height: parent.height
              leadsOn: false
              leftPadding: Theme.rightToLeft ? 48 : 56
              objectName: "homeCard.slot." + slot.index
              rightPadding: Theme.rightToLeft ? 56 : 48
              text: slot.modelData.isEmpty ? Texts.text("ohos_widget_add_action")
                                           : Texts.text(slot.modelData.title)
              width: parent.width
              onClicked: {
                actionSheet.slot = slot.index
                actionSheet.open()
              }

              transform: Translate { y: grip.active ? grip.activeTranslation.y : 0 }

              leading: Picture {
                fallback: slot.modelData.isEmpty ? "add" : "palette"
                source: slot.type === "turn_on" || slot.type === "turn_off"
                        ? page.powerPicture(slot.type === "turn_on") : slot.modelData.image
              }
            }
            RoundButton {
              anchors.verticalCenter: parent.verticalCenter
              height: 32
              objectName: "homeCard.clear." + slot.index
              picture: "minus"
              text: Texts.text("ohos_widget_delete_action")
              visible: !slot.modelData.isEmpty && !grip.active
              width: 32
              x: Theme.rightToLeft ? parent.width - 44 : 12
              onClicked: page.controller.clearActionSlot(slot.index)
            }
            Item {
              Accessible.name: Texts.text("ohos_widget_drag_to_sort")
              Accessible.role: Accessible.Graphic  // Nobody can press it.
              height: parent.height
              objectName: "homeCard.grip." + slot.index
              width: 44
              x: Theme.rightToLeft ? 0 : parent.width - width

              Icon {
                anchors.centerIn: parent
                color: Theme.grey
                picture: "more"
              }
              HoverHandler {
                id: hover
                cursorShape: Qt.OpenHandCursor
              }
              Tip {
                text: Texts.text("ohos_widget_drag_to_sort")
                visible: hover.hovered && !grip.active
              }
              DragHandler {
                id: grip
                target: null
                xAxis.enabled: false
                onActiveChanged: {
                  if (active) return
                  const rows = Math.round(persistentTranslation.y / slot.height)
                  persistentTranslation = Qt.vector2d(0, 0)
                  if (rows) page.controller.reorderActions(slot.index, slot.index + rows + (rows > 0 ? 1 : 0))
                }
              }
            }
          }
        }
      }
      PillButton {
        Layout.fillWidth: true
        Layout.topMargin: 16
        accent: Theme.blue
        enabled: !page.controller.saving
        implicitHeight: 48
        objectName: "homeCard.save"
        text: Texts.text(page.controller.saving ? "saving" : "save")
        onClicked: page.controller.save()
      }
    }
  }
  ChoiceSheet {
    id: lightSheet
    choices: () => page.controller.lights()
    title: Texts.text("ohos_widget_select_light")
    onFinished: id => { if (id !== undefined) page.controller.chooseLight(id) }
  }
  ChoiceSheet {
    id: actionSheet
    property int slot
    readonly property int on: -1
    readonly property int off: -2

    choices: () => [
      {id: on, name: Texts.text("ohos_widget_turn_on"), picture: page.powerPicture(true)},
      {id: off, name: Texts.text("ohos_widget_turn_off"), picture: page.powerPicture(false)},
      ...page.controller.scenes()]
    title: Texts.text("ohos_widget_add_action")
    onFinished: id => {
      if (id === on || id === off) page.controller.setPowerAction(slot, id === on)
      else if (id !== undefined) page.controller.setSceneAction(slot, id)
    }
  }

  function powerPicture(on: bool): url {
    return Qt.resolvedUrl("../scene_ui/kit/images/widget_action_" + (on ? "on" : "off") + ".svg")
  }

  component Picture: Item {
    property alias source: image.source
    property string fallback

    implicitHeight: 40
    implicitWidth: 40

    Image {
      id: image
      anchors.fill: parent
      fillMode: Image.PreserveAspectFit
      sourceSize.height: 80
      sourceSize.width: 80
    }
    Icon {
      anchors.centerIn: parent
      picture: parent.fallback
      size: 24
      visible: image.status !== Image.Ready
    }
  }
  component ChoiceSheet: Sheet {
    id: sheet
    property var choices

    surface: Theme.card

    Repeater {
      model: sheet.visible ? sheet.choices() : []  // qmllint disable

      SettingRow {
        id: choice
        required property int index
        required property var modelData

        focus: index === 0
        leadsOn: false
        objectName: "choice." + index
        text: modelData.name
        onClicked: sheet.finish(modelData.id)

        leading: Picture {
          fallback: "bulb"
          source: choice.modelData.picture
        }
      }
    }
  }
}

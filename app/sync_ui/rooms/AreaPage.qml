pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// One room: all of its lights at once, its scenes, its music, and each light.
Page {
  id: page
  required property AreaController controller
  readonly property AreaLights area: controller.area

  title: area.name

  actions: RoundButton {
    objectName: "area.edit"
    picture: "edit"
    text: Texts.text("area_edit_devices")
    onClicked: page.controller.edit()
  }

  Scroller {
    anchors.fill: parent

    ColumnLayout {
      id: column
      spacing: 16
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      AreaPane {
        Layout.fillWidth: true
        area: page.area
        switchName: "area.power"
        text: Texts.text(page.area.anyLightOn ? "area_on" : "area_off")
      }
      SettingGroup {
        Layout.fillWidth: true

        SettingRow {
          note: Texts.text("spatial_area_card_desc")
          objectName: "area.space"
          picture: "space"
          text: Texts.text("spatial_area_card_title")
          onClicked: Navigator.open("/entertainment-space")
        }
      }

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        font.weight: Font.DemiBold
        text: Texts.text("area_scenes")
      }
      AppText {
        color: Theme.text54
        size: 13
        text: Texts.text("area_no_scenes")
        visible: page.controller.scenes.length === 0
      }
      SidewaysStrip {
        Layout.fillWidth: true
        clip: true
        implicitHeight: 44
        leftMargin: 0
        model: page.controller.scenes.length  // A new list would take the keyboard's place away.
        spacing: 8
        visible: count > 0

        delegate: PillButton {
          required property int index
          readonly property areaScene scene: page.controller.scenes[index]

          accent: scene.isCurrent ? Theme.green : "transparent"
          checkable: true
          chosen: scene.isCurrent
          foreground: scene.isCurrent ? Theme.page : Theme.text
          objectName: "area.scene." + scene.id
          text: scene.name
          y: 3
          onClicked: page.controller.playScene(scene.id)
        }
      }

      SyncPanel {
        RowLayout {
          Layout.fillWidth: true
          spacing: 10

          Icon { picture: "equalizer" }
          AppText {
            Layout.fillWidth: true
            font.weight: Font.DemiBold
            text: Texts.text("area_rhythm")
            wrapMode: Text.Wrap
          }
          Rectangle {
            color: Qt.alpha(Theme.green, 0.2)
            implicitHeight: badge.implicitHeight + 8
            implicitWidth: badge.implicitWidth + 16
            radius: height / 2
            objectName: "area.rhythm.on"
            visible: page.controller.rhythmMode !== AreaController.Off && page.area.anyFollowsMusic

            AppText {
              id: badge
              anchors.centerIn: parent
              color: Theme.green
              font.weight: Font.DemiBold
              size: 11
              text: Texts.text("area_rhythm_on")
            }
          }
        }
        SegmentSwitch {
          Layout.fillWidth: true
          accent: Theme.green
          current: page.controller.rhythmMode
          name: "area.rhythm"
          texts: [Texts.text("area_mode_off"), Texts.text("area_mode_phone"), Texts.text("area_mode_device")]
          onChosen: index => {
            page.controller.chooseRhythmMode(index)
            announcer.say([toBegin, oldFirmware].filter(hint => hint.visible).map(hint => hint.text).join(" "))
          }
        }
        Announcer { id: announcer }
        AppText {
          id: toBegin
          Layout.fillWidth: true
          color: Theme.text70
          objectName: "area.rhythm.hint"
          size: 12
          text: Texts.withParams("area_rhythm_hint", {page: Texts.text("rhythmPageTitle")})
          visible: page.controller.rhythmMode !== AreaController.Off && !page.area.anyFollowsMusic
          wrapMode: Text.Wrap
        }
        MultiLightRecommendationCard {
          Layout.fillWidth: true
          lightCount: page.controller.rhythmMode === AreaController.Phone ? page.controller.lights.length : 0
        }
        RowLayout {
          Layout.fillWidth: true
          visible: page.controller.rhythmMode === AreaController.Device && page.controller.someMayLearnToHear

          AppText {
            id: oldFirmware
            Layout.fillWidth: true
            color: Theme.amber
            size: 12
            text: Texts.text("area_old_firmware")
            wrapMode: Text.Wrap
          }
          TextButton {
            color: Theme.amber
            objectName: "area.update"
            text: Texts.text("area_go_update")
            onClicked: Navigator.open("/firmware-updates")
          }
        }
      }

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.fillWidth: true
        font.weight: Font.DemiBold
        text: Texts.withParams("area_devices", {count: page.controller.lights.length})
        wrapMode: Text.Wrap
      }
      SettingGroup {
        Layout.fillWidth: true
        visible: page.controller.lights.length > 0

        Repeater {
          model: page.controller.lights

          DividedRow {
            id: place
            required property areaLight modelData

            RowLayout {
              height: Math.max(64, implicitHeight + 20)
              spacing: 12
              width: parent.width - 2 * x
              x: Theme.edge

              Icon {
                color: place.modelData.isConnected ? Theme.green : Theme.text38
                picture: "bulb"
                size: 24
              }
              ColumnLayout {
                spacing: 2

                AppText {
                  Layout.fillWidth: true
                  text: place.modelData.name
                }
                AppText {
                  Layout.fillWidth: true
                  color: place.modelData.isConnected ? Theme.green : Theme.text54
                  size: 12
                  text: place.modelData.presence
                }
                AppText {
                  Layout.fillWidth: true
                  color: place.modelData.hears ? Theme.green
                         : place.modelData.mayLearnToHear ? Theme.amber : Theme.text54
                  objectName: "area.hears." + place.modelData.id
                  size: 12
                  text: Texts.text(place.modelData.hears ? "area_hears"
                                   : place.modelData.mayLearnToHear ? "area_needs_update" : "area_hears_not")
                }
              }
              RoundButton {
                Accessible.name: text + ", " + place.modelData.name
                objectName: "area.update." + place.modelData.id
                picture: "device_management/firmware-update"
                text: Texts.text("area_update_firmware")
                visible: place.modelData.mayLearnToHear
                onClicked: page.controller.updateFirmware(place.modelData.id)
              }
            }
          }
        }
      }
      Icon {
        Layout.alignment: Qt.AlignHCenter
        color: Theme.text38
        picture: "bulb"
        size: 40
        visible: page.controller.lights.length === 0
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.text70
        horizontalAlignment: Text.AlignHCenter
        text: Texts.text("area_no_devices")
        visible: page.controller.lights.length === 0
        wrapMode: Text.Wrap
      }
      PillButton {
        Layout.alignment: Qt.AlignHCenter
        Layout.maximumWidth: column.width
        maxScale: 1.2
        objectName: "area.add"
        picture: page.controller.lights.length === 0 ? "add" : "edit"
        text: Texts.text(page.controller.lights.length === 0 ? "area_add_devices" : "area_edit_devices")
        onClicked: page.controller.edit()
      }
    }
  }
}

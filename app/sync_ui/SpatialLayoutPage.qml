pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// Where the lights stand: one drags each to its place in a drawn room.
Page {
  id: page
  required property LayoutDeviceListState controller
  readonly property SpatialLayoutController layout: controller.layout
  readonly property bool isEmpty: controller.lights.length === 0

  title: layout.title || Texts.text("spatial_light_layout")

  actions: TextButton {
    color: Theme.editBlue
    objectName: "room.done"
    text: Texts.text("done")
    onClicked: Navigator.pop()
  }

  Connections {
    function onSelectedDeviceIdChanged() {
      highlight.restart()
      strip.showSelected()
    }
    target: page.layout
  }
  NumberAnimation {
    id: highlight
    duration: Theme.stateTime
    from: 0
    property: "highlightTime"
    target: page.controller
    to: 1
  }

  Scroller {
    id: scroller
    anchors.fill: parent
    endSpace: 0

    ColumnLayout {
      height: Math.max(implicitHeight, scroller.height)
      spacing: 12
      width: parent.width

      AppText {
        Layout.fillWidth: true
        Layout.leftMargin: Theme.edge
        Layout.rightMargin: Theme.edge
        color: Theme.text70
        horizontalAlignment: Text.AlignHCenter
        size: 13
        text: Texts.text(page.layout.layoutSubtitleKey)
        wrapMode: Text.Wrap
      }
      PlainButton {
        id: banner
        Layout.fillWidth: true
        Layout.leftMargin: Theme.edge
        Layout.rightMargin: Theme.edge
        implicitHeight: Math.max(48, bannerText.implicitHeight + 20)
        objectName: "room.banner"
        text: Texts.text("spatial_unoriented_banner")
        visible: page.layout.showsUnorientedBanner
        onClicked: page.layout.selectUnoriented()

        background: Rectangle {
          border.color: Qt.alpha(Theme.syncBlue, 0.5)
          color: Qt.alpha(Theme.syncBlue, banner.down ? 0.3 : 0.18)
          radius: Theme.cardRadius

          FocusRing { control: banner }
        }
        contentItem: Item {
          Icon {
            id: info
            anchors.left: parent.left
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            picture: "info"
          }
          AppText {
            id: bannerText
            anchors.left: info.right
            anchors.leftMargin: 10
            anchors.right: dismiss.left
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            size: 13
            text: banner.text
            wrapMode: Text.Wrap
          }
          RoundButton {
            id: dismiss
            anchors.right: parent.right
            anchors.rightMargin: 6
            anchors.verticalCenter: parent.verticalCenter
            implicitHeight: 32
            implicitWidth: 32
            objectName: "room.banner.close"
            picture: "close"
            text: Texts.text("close")
            onClicked: page.layout.dismissUnorientedBanner()
          }
        }
      }
      SegmentSwitch {
        Layout.alignment: Qt.AlignHCenter
        Layout.fillWidth: true
        Layout.leftMargin: Theme.edge
        Layout.maximumWidth: 400
        Layout.rightMargin: Theme.edge
        current: page.layout.tab
        name: "room.tab"
        texts: [Texts.text("spatial_tab_position"), Texts.text("spatial_tab_height")]
        onChosen: index => page.layout.tab = index
      }
      Item {
        id: space
        Layout.fillHeight: true
        Layout.fillWidth: true
        Layout.margins: Theme.edge
        Layout.minimumHeight: 160

        RoomCanvas {
          id: canvas
          anchors.centerIn: parent
          enabled: !page.isEmpty
          highlights: page.controller
          layout: page.layout
          vertical: page.layout.tab === SpatialLayoutController.Height
          width: Math.min(space.width, space.height * aspect)
        }
        Rectangle {
          anchors.centerIn: parent
          border.color: Theme.line
          color: Qt.alpha(Theme.card, 0.92)
          height: empty.implicitHeight + 40
          radius: Theme.rowRadius
          visible: page.isEmpty
          width: Math.min(parent.width - 48, 300)

          Column {
            id: empty
            anchors.centerIn: parent
            spacing: 8
            width: parent.width - 40

            Icon {
              anchors.horizontalCenter: parent.horizontalCenter
              color: Theme.text70
              picture: "bulb"
              size: 36
            }
            AppText {
              font.weight: Font.Bold
              horizontalAlignment: Text.AlignHCenter
              text: Texts.text("spatial_no_available_devices")
              width: parent.width
              wrapMode: Text.Wrap
            }
            AppText {
              color: Theme.text70
              horizontalAlignment: Text.AlignHCenter
              size: 13
              text: Texts.text("spatial_add_and_connect_devices_first")
              width: parent.width
              wrapMode: Text.Wrap
            }
          }
        }
      }
      Item {
        Layout.fillWidth: true
        implicitHeight: 140

        AppText {
          anchors.centerIn: parent
          color: Theme.text54
          text: Texts.text("spatial_no_connected_devices")
          visible: page.isEmpty
        }
        SidewaysStrip {
          id: strip

          function showSelected() {
            const wanted = page.controller.offsetForSelected(scrolled, width)
            if (wanted === scrolled) return
            scroll.to = placeOf(wanted)
            scroll.restart()
          }

          anchors.fill: parent
          clip: true
          leftMargin: 12
          model: page.controller.lights
          spacing: 16

          delegate: Row {
            id: place
            required property PairedLight modelData
            readonly property bool isSelected: page.layout.selectedDeviceId === modelData.deviceId
            readonly property bool turns: isSelected && page.layout.selected.isStrip

            y: 16

            SelectTile {
              Accessible.role: Accessible.RadioButton  // One at a time.
              autoExclusive: true
              colors: place.isSelected ? page.layout.selected.colors : []
              iconNumber: place.modelData.iconNumber
              kind: page.controller.isStrip(place.modelData.deviceId) ? LightEnums.DeviceCategory.LightStrip
                                                                      : LightEnums.DeviceCategory.Bulb
              objectName: "room.light." + place.modelData.deviceId
              ready: place.modelData.ready
              selected: place.isSelected
              text: place.modelData.name
              onClicked: page.layout.selectDevice(place.modelData.deviceId)
            }
            Item {
              clip: true
              height: 108
              visible: width > 0
              width: place.turns ? 48 : 0

              Behavior on width {
                NumberAnimation { duration: Theme.moving(260); easing.bezierCurve: Theme.outCurve }
              }
              RoundButton {
                objectName: "room.orientation"
                picture: "settings"
                text: Texts.text("spatial_orientation_title")
                visible: place.turns
                x: Theme.rightToLeft ? 0 : 8
                y: 34
                onClicked: orientation.open()
              }
            }
          }
          NumberAnimation {
            id: scroll
            duration: Theme.widthTime
            easing.bezierCurve: Theme.outCurve
            property: "contentX"
            target: strip
          }
        }
      }
    }
  }
  SpatialOrientationSheet {
    id: orientation
    controller: page.controller
  }
}

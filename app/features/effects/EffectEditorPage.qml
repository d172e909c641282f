pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// How one effect looks, tried on the light at once.
Page {
  id: page
  required property EffectEditorController controller

  hasUnsavedWork: controller.hasUnsavedChanges
  holdsBack: true
  showsBar: false
  title: controller.title
  onLeaveRequested: {
    if (controller.hasUnsavedChanges && !controller.busy) discardSheet.open()
    else controller.close()
  }

  Connections {
    function onLeft() {
      page.holdsBack = false
      page.backRequested()
    }
    target: page.controller
  }

  RowLayout {
    id: bar
    spacing: 12
    width: parent.width - 2 * x
    x: Theme.edge
    y: Theme.edge

    RoundButton {
      enabled: !page.controller.busy
      objectName: "effect_editor.close"
      picture: "close"
      text: Texts.text("close")
      onClicked: page.backRequested()
    }
    AppText {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      Layout.fillWidth: true
      font.weight: Font.DemiBold
      size: 18
      text: page.controller.title
    }
    PillButton {
      busy: page.controller.busy
      enabled: !page.controller.busy
      objectName: "effect_editor.done"
      text: Texts.text("done")
      onClicked: page.controller.savePresetAndClose()
    }
  }

  Scroller {
    anchors.bottom: parent.bottom
    anchors.top: bar.bottom
    anchors.topMargin: 8
    clip: interactive
    contentHeight: Math.max(height, column.height + bottomRow.height + 40)
    width: parent.width

    Column {
      id: column
      width: parent.width - 2 * x
      x: Theme.edge
      y: 12

      Item {
        anchors.horizontalCenter: parent.horizontalCenter
        height: 70
        width: 58

        SoftRect {
          anchors.fill: picture
          blur: 60
          colors: [Qt.alpha(page.controller.color, 0.45)]
          outset: 6
          radius: 29
        }
        EffectPicture {
          id: picture
          kind: page.controller.kind
          size: 58
          tint: page.controller.color
        }
      }
      Item {
        height: Math.max(name.height, 44)
        width: parent.width

        Row {
          anchors.centerIn: parent

          AppText {
            id: name
            Accessible.ignored: true
            anchors.verticalCenter: parent.verticalCenter
            font.weight: Font.Bold
            fontSizeMode: Text.HorizontalFit
            horizontalAlignment: Text.AlignHCenter
            maxScale: 1.1
            minimumPixelSize: 20
            size: 36
            text: page.controller.title
            width: Math.min(implicitWidth, column.width - renameSpace.width)
          }
          Item {
            id: renameSpace
            property real share: 0

            Component.onCompleted: if (page.controller.isCustom) share = 1
            anchors.verticalCenter: parent.verticalCenter
            height: 44
            width: 56 * share

            Behavior on share {
              NumberAnimation {
                duration: Theme.moving(280)
                easing.bezierCurve: Theme.outCurve
              }
            }
            RoundButton {
              accent: "#4A4D55"
              anchors.right: parent.right
              height: 44
              objectName: "effect_editor.rename"
              opacity: renameSpace.share
              picture: "edit"
              text: Texts.text("effect_rename")
              visible: page.controller.isCustom
              width: 44 * renameSpace.share
              onClicked: renameSheet.open()
            }
          }
        }
      }
      Item {
        height: 26 - 18 * renameSpace.share
        width: 1
      }
      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        bottomPadding: 12
        color: Theme.faint(0.55)
        size: 13
        text: Texts.text("effect_behavior_settings")
        width: parent.width
      }
      SettingGroup {
        SettingRow {
          Accessible.description: Texts.nameOf(page.controller.color)
          objectName: "effect_editor.color"
          text: Texts.text("color")
          onClicked: colorSheet.open()

          Rectangle {
            border.color: Theme.white(0.4)
            color: page.controller.color
            height: 24
            radius: 12
            width: 24
          }
        }
      }
      Item { height: 24; width: 1 }
      EffectLevel {
        from: 1
        keyStep: 13
        objectName: "effect_editor.brightness"
        shown: page.controller.brightnessPercent + "%"
        title: Texts.text("brightness")
        to: 255
        value: page.controller.brightness
        width: parent.width
        onMoved: value => page.controller.setBrightness(value)
      }
      Item { height: 20; width: 1 }
      EffectLevel {
        id: speed
        from: 1
        objectName: "effect_editor.speed"
        shown: page.controller.speedText
        title: Texts.text("effect_speed")
        to: 12
        value: page.controller.speed
        width: parent.width
        onMoved: value => page.controller.setSpeed(value)

        Item {
          id: marks
          // From one number to the next, as far as the thumb goes.
          readonly property real cell: (width - 2 * speed.inset) / 11

          Layout.fillWidth: true
          implicitHeight: numbers.height

          Row {
            id: numbers
            x: (parent.width - width) / 2

            Repeater {
              model: 12

              AppText {
                required property int index
                readonly property bool current: index + 1 === page.controller.speed

                Accessible.ignored: true
                color: current ? Theme.text : Theme.faint(0.55)
                font.weight: current ? Font.DemiBold : Font.Normal
                horizontalAlignment: Text.AlignHCenter
                maxScale: 1.1
                size: 12
                text: index + 1
                width: marks.cell
              }
            }
          }
        }
      }
    }
    Item {
      id: bottomRow
      height: button.height + 24
      width: parent.width
      y: parent.height - height

      PillButton {
        id: button
        accent: "#E5485D"
        anchors.horizontalCenter: parent.horizontalCenter
        enabled: !page.controller.busy
        implicitWidth: Math.max(160, implicitContentWidth + 32)
        objectName: page.controller.isCustom ? "effect_editor.delete" : "effect_editor.reset"
        text: Texts.text(page.controller.isCustom ? "delete" : "effect_reset")
        onClicked: {
          if (page.controller.isCustom) page.controller.deleteCustom()
          else page.controller.reset()
        }
      }
    }
  }

  EffectColorSheet {
    id: colorSheet
    editor: page.controller
  }
  DiscardSheet {
    id: discardSheet
    onConfirmed: page.controller.close()
  }
  RenameSheet {
    id: renameSheet
    currentName: page.controller.title
    heading: Texts.text("effect_rename")
    hint: Texts.text("customScene")
    mayStay: true
    saveText: Texts.text("done")
    onSave: name => {
      page.controller.rename(name)
      finish(name)
    }
  }
}

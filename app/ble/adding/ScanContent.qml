import QtQuick
import QtQuick.Layouts
import Vantrel

// What the search for lights is doing, the lights that it has added, and the way out.
ColumnLayout {
  id: content
  required property AddLightController controller

  signal done

  // The button goes, and the keyboard would go on to "Done": a second Enter would end the search.
  function rescan() {
    list.forceActiveFocus()
    controller.rescan()
  }

  spacing: 0

  component Hint: Rectangle {
    id: hint
    property string picture
    property color tint
    property string text

    Accessible.name: text
    Accessible.role: Accessible.AlertMessage
    Layout.fillWidth: true
    border.color: Qt.rgba(tint.r, tint.g, tint.b, 0.35)
    color: Qt.rgba(tint.r, tint.g, tint.b, 0.12)
    implicitHeight: hintRow.implicitHeight + 24
    radius: Theme.pillRadius

    Announcer { text: hint.visible ? hint.text : "" }
    RowLayout {
      id: hintRow
      anchors.left: parent.left
      anchors.margins: 14
      anchors.right: parent.right
      anchors.verticalCenter: parent.verticalCenter
      spacing: 12

      Icon {
        Layout.alignment: Qt.AlignTop
        color: hint.tint
        picture: hint.picture
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.text90
        size: 13
        text: hint.text
        wrapMode: Text.Wrap
      }
    }
  }

  component NothingFound: Hint {
    objectName: "scan.nothing_found"
    picture: "searchOff"
    tint: Theme.amber
  }

  component Rescan: PillButton {
    objectName: "scan.rescan"
    picture: "refresh"
    text: Texts.text("scan_rescan")
  }

  // Fades over to its next text.
  component Changing: AppText {
    id: changing
    horizontalAlignment: Text.AlignHCenter
    wrapMode: Text.Wrap

    Behavior on text {
      SequentialAnimation {
        NumberAnimation { duration: Theme.fadeTime; property: "opacity"; target: changing; to: 0 }
        PropertyAction {}
        NumberAnimation { duration: Theme.fadeTime; property: "opacity"; target: changing; to: 1 }
      }
    }
  }

  Announcer { id: announcer }
  Scroller {
    id: list
    Layout.fillHeight: true
    Layout.fillWidth: true
    clip: true
    // What has come of a search stands at the end, and may be out of sight.
    onContentHeightChanged: {
      if (added.count === 0 && !content.controller.failure) return
      toEnd.to = contentHeight - height
      toEnd.restart()
    }

    NumberAnimation {
      id: toEnd
      duration: Theme.moving(Theme.widthTime)
      easing.type: Easing.OutCubic
      property: "contentY"
      target: list
    }
    ColumnLayout {
      id: column
      spacing: Theme.gap
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: Theme.edge

      LightSearchIndicator {
        readonly property int spareAir: Window.height < Theme.lowWindow ? 44 : 0  // For the lights below it.

        Layout.bottomMargin: -spareAir
        Layout.fillWidth: true
        Layout.topMargin: -spareAir
        // Its rings go on as long as the search does, though a light was found already.
        phase: content.controller.isScanning ? AddingEnums.ScanFlowPhase.Scanning
                                             : content.controller.phase
      }
      Changing {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.fillWidth: true
        font.weight: Font.DemiBold
        objectName: "scan.title"
        size: 18
        text: content.controller.title
      }
      Changing {
        Accessible.name: text
        Accessible.role: Accessible.StaticText
        Layout.bottomMargin: 8
        Layout.fillWidth: true
        color: Theme.grey
        text: content.controller.subtitle
      }
      Hint {
        picture: "power"
        text: Texts.text("scan_connect_light_tips")
        tint: Theme.orange
        visible: content.controller.problem === AddingEnums.CommissioningProblem.NeedsPowerCycle
      }
      NothingFound {
        text: content.controller.nothingFound
        visible: text && added.count === 0
      }

      ColumnLayout {
        Layout.fillWidth: true
        Layout.maximumWidth: Infinity  // Not only as wide as what stands in it.
        objectName: "scan.candidate_list"
        spacing: 8
        visible: added.count > 0 || content.controller.isScanning

        Repeater {
          id: added
          model: content.controller.addedLights
          onItemAdded: (index, item) => announcer.say(item.Accessible.name)

          Rectangle {
            id: card
            required property string deviceId
            required property string name
            required property int icon
            required property int kind

            Accessible.name: name
            Accessible.role: Accessible.ListItem
            Layout.fillWidth: true
            border.color: Theme.faintLine
            color: Theme.card
            implicitHeight: 64
            objectName: "scan.candidate." + deviceId
            radius: Theme.pillRadius

            NumberAnimation on opacity {
              duration: Theme.widthTime
              from: 0
              to: 1
            }
            RowLayout {
              anchors.fill: parent
              anchors.leftMargin: 14
              anchors.rightMargin: 16
              spacing: 14

              DeviceIcon {
                kind: card.kind
                number: card.icon
                selected: true
                size: 36
              }
              AppText {
                Layout.fillWidth: true
                font.weight: Font.DemiBold
                text: card.name
              }
              Icon {
                color: Theme.green
                picture: "done"
              }
            }
          }
        }
        RowLayout {
          Layout.alignment: Qt.AlignHCenter
          Layout.margins: 8
          objectName: "scan_searching_more"
          spacing: 10
          visible: content.controller.isScanning

          Spinner {
            color: Theme.grey
            size: 16
          }
          AppText {
            Layout.maximumWidth: column.width - 60
            color: Theme.grey
            maximumLineCount: 2
            size: 13
            text: Texts.text("scan_searching_more")
            wrapMode: Text.Wrap
          }
        }
      }
      NothingFound {  // A longer page stands at its end.
        text: content.controller.nothingFound
        visible: text && added.count > 0
      }
      Hint {
        objectName: "scan.failure"
        picture: "warning"
        text: content.controller.failure
        tint: Theme.red
        visible: text
      }
      Item {  // Keeps the button's place also while that is elsewhere, or the list would get shorter.
        Layout.fillWidth: true
        Layout.topMargin: 4
        implicitHeight: below.height
        visible: content.controller.canRescan

        Rescan {
          id: below
          anchors.horizontalCenter: parent.horizontalCenter
          visible: !list.interactive
          onClicked: content.rescan()
        }
      }
    }
  }
  Item {
    Layout.fillWidth: true
    Layout.margins: Theme.edge
    implicitHeight: done.height

    Rescan {  // Nobody would see it below a list that is longer than the window.
      id: beside
      anchors.left: parent.left
      enabled: content.controller.canRescan
      implicitHeight: done.height
      opacity: enabled ? 1 : 0
      visible: list.interactive
      onClicked: content.rescan()
    }
    PillButton {
      id: done
      accent: Theme.blue
      anchors.right: parent.right
      enabled: content.controller.canFinish
      implicitHeight: 48
      objectName: "scan.done"
      text: Texts.text("done")
      width: parent.width - (beside.visible ? beside.width + Theme.gap : 0)
      onClicked: content.done()
    }
  }
}

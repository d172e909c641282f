pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// All programs by which lights wake people and lull them to sleep.
Page {
  id: page
  required property ProgramsController controller
  required property SceneDeviceScope scope

  // For the page of tabs: somebody chose this one, perhaps again.
  function chosen() {
    controller.refreshFromDevices()
  }

  title: Texts.text("program")

  background: Atmosphere { intensity: 0.12 }

  actions: RoundButton {
    accent: Theme.blue
    implicitHeight: 34
    implicitWidth: 34
    objectName: "programs.add"
    picture: "add"
    radius: 10
    text: Texts.text("programCreateAction")
    onClicked: page.controller.openFunctionPicker()
  }

  PulledScroller {
    id: list
    anchors.fill: parent
    contentHeight: Math.max(height, column.height + 2 * Theme.edge)
    onPulled: page.controller.refreshFromDevices()

    Column {
      id: column
      spacing: 24
      visible: page.controller.hasPrograms
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: 8

      Repeater {
        model: page.scope.lights
        delegate: ProgramDeviceSection {
          controller: page.controller
          width: column.width
        }
      }
    }
    Column {
      anchors.verticalCenter: parent.verticalCenter
      spacing: Theme.gap
      visible: !page.controller.hasPrograms
      width: parent.width - 2 * x
      x: 32

      Image {
        id: picture
        source: Qt.resolvedUrl("../../scene_ui/kit/images/program/alarm_routine.svg")
        sourceSize.width: 360
        visible: false
      }
      RoundPicture {
        anchors.horizontalCenter: parent.horizontalCenter
        height: Math.max(0, Math.min(180, list.height - 200))  // All else has its place in a low window.
        radius: height / 2
        source: picture
        width: height
      }
      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        font.weight: Font.DemiBold
        horizontalAlignment: Text.AlignHCenter
        size: 18
        text: Texts.text("programEmptyTitle")
        topPadding: 12
        width: parent.width
        wrapMode: Text.Wrap
      }
      AppText {
        color: Theme.text70
        horizontalAlignment: Text.AlignHCenter
        text: Texts.text("programEmptySubtitle")
        width: parent.width
        wrapMode: Text.Wrap
      }
      Item { height: 4; width: 1 }
      PillButton {
        accent: Theme.blue
        anchors.horizontalCenter: parent.horizontalCenter
        focus: !page.controller.hasPrograms
        implicitHeight: 46
        objectName: "programs.create"
        text: Texts.text("programCreateAction")
        onClicked: page.controller.openFunctionPicker()
      }
    }
  }
}

import QtQuick
import Vantrel

// One of a few ways, with its picture.
Choice {
  id: choice
  property string picture
  property int size: 13  // Of its letters.
  property string obstacle  // What a person has to do before it can be chosen.
  property bool isAsked: false

  Accessible.description: obstacle
  implicitHeight: 72
  opacity: chosen || (enabled && !obstacle) ? 1 : 0.5
  onClicked: {
    isAsked = obstacle !== ""
    announcer.say(obstacle)
    if (isAsked) tip.open()  // At once, also when the mouse has just come to rest.
  }
  onObstacleChanged: isAsked = false

  Announcer { id: announcer }
  Tip {
    id: tip
    delay: choice.isAsked ? 0 : 600
    objectName: "sync.obstacle"
    text: choice.obstacle
    visible: choice.obstacle && (choice.hovered || choice.isAsked)
  }
  Timer {
    interval: 3000
    running: choice.isAsked
    onTriggered: choice.isAsked = false
  }

  background: Rectangle {
    border.color: choice.chosen ? Theme.strongLine : Theme.faintLine
    color: choice.chosen ? Theme.syncBlue : Theme.white(choice.down ? 0.14 : choice.hovered ? 0.1 : 0.06)
    radius: Theme.rowRadius

    Behavior on color {
      ColorAnimation { duration: Theme.stateTime }
    }
    FocusRing {
      control: choice
      cornerRadius: Theme.rowRadius
    }
  }
  contentItem: Column {
    spacing: 6
    topPadding: (choice.height - icon.height - spacing - label.implicitHeight) / 2

    Icon {
      id: icon
      anchors.horizontalCenter: parent.horizontalCenter
      picture: choice.picture
      size: 26
    }
    WholeWords {
      id: label
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      lineHeight: 0.9
      size: choice.size
      text: choice.text
      width: parent.width - 2 * x
      x: 4
    }
  }
}

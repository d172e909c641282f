pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// One of several texts, which open below it.
T.ComboBox {
  id: box

  Accessible.name: displayText
  implicitHeight: 44
  leftPadding: 12
  rightPadding: 40

  background: Rectangle {
    border.color: Theme.line
    color: Theme.field
    opacity: box.enabled ? 1 : 0.5
    radius: Theme.fieldRadius

    FocusRing { control: box }
  }
  contentItem: AppText {
    color: box.enabled ? Theme.text : Theme.text54
    size: 13
    text: box.displayText
    verticalAlignment: Text.AlignVCenter
  }
  delegate: T.ItemDelegate {
    id: row
    required property int index
    required property string modelData

    Accessible.name: modelData
    highlighted: box.highlightedIndex === index
    implicitHeight: 40
    leftPadding: 12
    rightPadding: 12
    width: ListView.view.width

    background: Rectangle {
      color: row.highlighted ? Theme.white(0.1) : "transparent"
    }
    contentItem: AppText {
      size: 13
      text: row.modelData
      verticalAlignment: Text.AlignVCenter
    }
  }
  indicator: Icon {
    color: Theme.text54
    picture: "forward"
    rotation: 90
    size: 16
    x: box.mirrored ? 12 : box.width - width - 12
    y: (box.height - height) / 2
  }
  popup: T.Popup {
    implicitHeight: Math.min(280, list.contentHeight + 2)
    implicitWidth: box.width
    padding: 1
    y: box.height + 4

    background: Rectangle {
      border.color: Theme.line
      color: Theme.toast
      radius: Theme.fieldRadius
    }
    contentItem: ListView {
      id: list
      boundsBehavior: Flickable.StopAtBounds
      clip: true
      currentIndex: box.highlightedIndex
      model: box.popup.visible ? box.delegateModel : null
    }
  }
}

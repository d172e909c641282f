pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// How long a light strip is, on a wheel that turns.
Sheet {
  id: sheet
  property int length  // In units of 12.5 cm.

  signal chosen(int length)

  function label(length: int): string {
    return (length * 12.5).toFixed(1) + " cm"
  }

  onAboutToShow: wheel.currentIndex = Math.max(1, length) - 1

  RowLayout {
    width: parent.width - 2 * x
    x: Theme.edge

    TextButton {
      objectName: "strip_length_cancel"
      text: Texts.text("cancel")
      onClicked: sheet.close()
    }
    AppText {
      Layout.fillWidth: true
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      size: 16
      text: Texts.text("setTotalLength")
    }
    TextButton {
      color: Theme.editBlue
      objectName: "strip_length_confirm"
      text: Texts.text("confirm")
      onClicked: {
        sheet.chosen(wheel.currentIndex + 1)
        sheet.close()
      }
    }
  }
  T.Tumbler {
    id: wheel
    Accessible.name: Texts.text("setTotalLength") + ": " + sheet.label(currentIndex + 1)
    Accessible.role: Accessible.SpinBox
    Keys.onDownPressed: currentIndex = Math.min(count - 1, currentIndex + 1)
    Keys.onUpPressed: currentIndex = Math.max(0, currentIndex - 1)
    focus: true
    height: 220
    model: 255
    objectName: "strip_length_wheel"
    visibleItemCount: 5
    width: parent.width
    wrap: false

    background: Rectangle {
      anchors.centerIn: parent
      color: Theme.white(0.08)
      height: 44
      radius: Theme.cardRadius
      width: parent.width - 2 * Theme.edge

      FocusRing { control: wheel }
    }
    contentItem: ListView {
      clip: true
      delegate: wheel.delegate
      highlightMoveDuration: Theme.scrollTime
      highlightRangeMode: ListView.StrictlyEnforceRange
      model: wheel.model
      preferredHighlightBegin: height / 2 - 22
      preferredHighlightEnd: height / 2 + 22
      snapMode: ListView.SnapToItem
    }
    delegate: AppText {
      required property int index

      height: 44
      horizontalAlignment: Text.AlignHCenter
      opacity: 1 - Math.min(0.75, Math.abs(T.Tumbler.displacement) / 3)
      size: 18
      text: sheet.label(index + 1)
      verticalAlignment: Text.AlignVCenter
      width: wheel.width
    }
    WheelHandler {
      onWheel: event => {
        const step = event.angleDelta.y > 0 ? -1 : 1
        wheel.currentIndex = Math.max(0, Math.min(wheel.count - 1, wheel.currentIndex + step))
      }
    }
  }
}

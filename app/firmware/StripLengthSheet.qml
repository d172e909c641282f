import QtQuick
import QtQuick.Layouts
import Vantrel

// How long a light strip is, on a wheel that turns.
Sheet {
  id: sheet
  property int length  // In units of 12.5 cm.

  signal chosen(int length)

  function label(length: int): string {
    return Texts.measure(length * 12.5, 1) + " cm"
  }

  first: wheel
  spokenName: Texts.text("setTotalLength")
  onAboutToShow: wheel.currentIndex = Math.max(1, length) - 1

  RowLayout {
    width: parent.width - 2 * x
    x: Theme.edge

    TextButton {
      objectName: "strip_length_cancel"
      text: Texts.text("cancel")
      onClicked: sheet.close()
    }
    WholeWords {
      Layout.fillWidth: true
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      maximumLineCount: 3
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
  WheelPicker {
    id: wheel
    name: Texts.text("setTotalLength")
    objectName: "strip_length_wheel"
    texts: Array.from({length: 255}, (_, place) => sheet.label(place + 1))
    width: parent.width
  }
}

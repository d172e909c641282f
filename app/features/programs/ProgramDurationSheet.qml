import QtQuick
import Vantrel

// How long a light takes to wake somebody or to lull them to sleep.
ProgramWheelSheet {
  id: sheet
  required property var lengths  // [[value, words], …]
  required property int length

  signal chosen(int length)

  first: wheel
  heading: Texts.text("programDuration")
  onAboutToShow: wheel.currentIndex = lengths.findIndex(each => each[0] === length)
  onDone: chosen(lengths[wheel.currentIndex][0])

  WheelPicker {
    id: wheel
    Keys.onReturnPressed: sheet.finishWheel()
    name: sheet.heading
    objectName: "program.duration"
    rowHeight: 52
    texts: sheet.lengths.map(each => each[1])
    visibleItemCount: 3
    width: parent.width
  }
}

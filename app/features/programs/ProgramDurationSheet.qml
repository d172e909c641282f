import QtQuick
import Vantrel

// How long a light takes to wake somebody or to lull them to sleep.
ProgramWheelSheet {
  id: sheet
  required property var lengths  // [[value, words], …]
  required property int length

  signal chosen(int length)

  heading: Texts.text("programDuration")
  onAboutToShow: wheel.currentIndex = lengths.findIndex(each => each[0] === length)
  onDone: chosen(lengths[wheel.currentIndex][0])

  PickerWheel {
    id: wheel
    Keys.onEnterPressed: sheet.finishWheel()
    Keys.onReturnPressed: sheet.finishWheel()
    focus: true
    implicitHeight: 3 * 52
    labels: sheet.lengths.map(each => each[1])
    objectName: "program.duration"
    text: sheet.heading
    visibleItemCount: 3
    width: parent.width - 2 * x
    x: Theme.edge
  }
}

import QtQuick
import Vantrel

// When a program starts: two wheels, or four digits typed one after the other.
ProgramWheelSheet {
  id: sheet
  property int hour
  property int minute

  signal chosen(int hour, int minute)

  first: hours
  heading: Texts.text("programTime")
  onAboutToShow: {
    hours.currentIndex = hour
    minutes.currentIndex = minute
  }
  onDone: chosen(hours.currentIndex, minutes.currentIndex)

  Row {
    Keys.onLeftPressed: hours.forceActiveFocus(Qt.TabFocusReason)
    Keys.onReturnPressed: sheet.finishWheel()
    Keys.onRightPressed: minutes.forceActiveFocus(Qt.TabFocusReason)
    // Clocks read from left to right in every language.
    LayoutMirroring.childrenInherit: true
    LayoutMirroring.enabled: false
    anchors.horizontalCenter: parent?.horizontalCenter
    spacing: 12

    TimeWheel {
      id: hours
      name: Texts.text("programHours")
      objectName: "program.time.hours"
      values: 24
      width: 110
      onCompleted: next => minutes.takeOver(next)
    }
    AppText {
      anchors.verticalCenter: parent.verticalCenter
      font.weight: Font.DemiBold
      size: 28
      text: ":"
    }
    TimeWheel {
      id: minutes
      name: Texts.text("programMinutes")
      objectName: "program.time.minutes"
      values: 60
      width: 110
    }
  }
}

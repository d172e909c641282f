pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// In which way a light wakes somebody or lulls them to sleep.
Sheet {
  id: sheet
  required property bool wakes
  required property var styles  // [[value, words, picture], …]
  required property int style

  signal chosen(int style)

  title: Texts.text(wakes ? "programWakeStyleQuestion" : "programSleepStyleQuestion")

  AppText {
    color: Theme.text70
    horizontalAlignment: Text.AlignHCenter
    size: 13
    text: Texts.text("programStyleHint")
    width: parent.width - 2 * x
    wrapMode: Text.Wrap
    x: Theme.edge
  }
  Item { height: 12; width: 1 }
  Repeater {
    model: sheet.styles
    delegate: ChoiceRow {
      id: row
      required property int index
      required property var modelData

      chosen: sheet.style === modelData[0]
      focus: chosen
      objectName: "program.style." + index
      text: modelData[1]
      onClicked: {
        sheet.chosen(modelData[0])
        sheet.close()
      }

      leading: Image {
        height: 30
        source: row.modelData[2]
        sourceSize.width: 60
        width: 30
      }
    }
  }
}

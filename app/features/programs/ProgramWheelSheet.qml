import QtQuick
import QtQuick.Layouts
import Vantrel

// A sheet with a wheel to turn. Enter does the same as its button.
Sheet {
  id: sheet
  required property string heading

  signal done

  spokenName: heading

  function finishWheel() {
    done()
    close()
  }

  RowLayout {
    width: parent.width - 2 * x
    x: Theme.edge

    AppText {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      Layout.fillWidth: true
      font.weight: Font.DemiBold
      size: 18
      text: sheet.heading
    }
    TextButton {
      color: Theme.editBlue
      objectName: "program.sheet.done"
      text: Texts.text("done")
      onClicked: sheet.finishWheel()
    }
  }
  Item { height: 8; width: 1 }
}

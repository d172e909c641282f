import QtQuick
import QtQuick.Templates as T

// A sheet that is made when somebody first asks for it, so that its page need not wait for it:
//   LaterSheet { id: style; PointStyleSheet { … } }     style.open()
Item {
  id: later
  default property Component sheet
  property T.Popup made

  function open() {
    if (!made) made = sheet.createObject(later)
    made.open()
  }
}

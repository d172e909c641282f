import QtQuick
import Vantrel

// One of many rows, with a line between it and the one above:
//   Repeater {
//     delegate: DividedRow { SettingRow {} }
//   }
Column {
  id: place
  required property int index

  width: parent ? parent.width : 0

  Divider { visible: place.index > 0 }
}

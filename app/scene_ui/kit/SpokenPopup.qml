import QtQuick
import QtQuick.Templates as T

// What a popup is called by those who hear the program. It is no item, and cannot say so itself:
//   T.Popup { id: menu; SpokenPopup { name: "…"; popup: menu } }
Item {
  id: spoken
  required property T.Popup popup
  required property string name
  property string description

  visible: false

  Binding {
    property: "name"
    target: spoken.popup.contentItem.parent.Accessible
    value: spoken.name
  }
  Binding {
    property: "description"
    target: spoken.popup.contentItem.parent.Accessible
    value: spoken.description
  }
}

import QtQuick
import Vantrel

// One of several ways to do something; the chosen one has a check mark.
SettingRow {
  id: row

  Accessible.role: Accessible.RadioButton
  autoExclusive: true
  checkable: true
  focusPolicy: Qt.StrongFocus
  leadsOn: false

  Icon {
    color: Theme.editBlue
    opacity: row.chosen ? 1 : 0
    picture: "done"

    Behavior on opacity {
      NumberAnimation { duration: Theme.fadeTime }
    }
  }
}

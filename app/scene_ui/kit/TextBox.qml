import QtQuick
import QtQuick.Templates as T
import Vantrel

// One line to type into, with room for a picture before it and a button that empties it.
T.TextField {
  id: field
  property Item leading

  Accessible.name: placeholderText
  // Arabic text that was scrolled while the field had no width yet would stay out of sight.
  autoScroll: width > leftPadding + rightPadding
  color: Theme.text
  font: hint.font  // By itself a field takes the system's, which may lack letters.
  horizontalAlignment: TextInput.AlignLeft  // The side where people begin to read.
  implicitHeight: Math.max(48, contentHeight + topPadding + bottomPadding)
  implicitWidth: 240
  leftPadding: mirrored ? 44 : leadingSpace
  placeholderTextColor: Theme.grey
  rightPadding: mirrored ? leadingSpace : 44
  selectByMouse: true
  selectedTextColor: Theme.text
  selectionColor: Theme.blue
  verticalAlignment: TextInput.AlignVCenter
  onActiveFocusChanged: {
    if (!activeFocus) return ensureVisible(0)
    // What is typed then takes the place of what is there.
    if (focusReason === Qt.TabFocusReason || focusReason === Qt.BacktabFocusReason) selectAll()
  }
  // What was copied from several lines, or from a table, would keep breaks that nobody sees here.
  onTextChanged: {
    const gap = text.match(/\r\n|[\t\n\v\f\r\u0085\u2028\u2029]/)
    if (!gap) return
    remove(gap.index, gap.index + gap[0].length)
    insert(gap.index, " ")
    textEdited()
  }

  readonly property bool mirrored: Theme.rightToLeft
  readonly property real leadingSpace: leading ? lead.width + 24 : 14

  background: Rectangle {
    border.color: field.activeFocus ? Theme.blue : "#3E4046"
    border.width: 2
    color: Theme.field
    radius: Theme.cardRadius

    Behavior on border.color {
      ColorAnimation { duration: Theme.fadeTime }
    }
  }

  Item {
    id: lead
    anchors.verticalCenter: parent.verticalCenter
    children: field.leading ? [field.leading] : []
    height: childrenRect.height
    width: childrenRect.width
    x: field.mirrored ? parent.width - width - 14 : 14
  }
  AppText {
    id: hint
    anchors.verticalCenter: parent.verticalCenter
    color: field.placeholderTextColor
    size: 16
    text: field.placeholderText
    visible: !field.length && !field.preeditText
    width: parent.width - field.leftPadding - field.rightPadding
    x: field.leftPadding
  }
  RoundButton {
    anchors.verticalCenter: parent.verticalCenter
    focusPolicy: Qt.NoFocus
    foreground: Theme.grey
    objectName: "field.clear"
    opacity: 1
    picture: "close"
    text: Texts.text("clear_text")
    visible: field.length > 0
    width: 32
    height: 32
    x: field.mirrored ? 8 : parent.width - width - 8
    onClicked: {
      field.clear()
      field.forceActiveFocus()  // For another text.
    }
  }
}

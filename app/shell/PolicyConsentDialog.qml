import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// Stands alone in the window until the person has answered.
Item {
  id: dialog
  required property PolicyConsentController controller
  readonly property string title: heading.text

  Rectangle {
    anchors.fill: parent
    color: Qt.rgba(0, 0, 0, 0.85)
  }
  Rectangle {
    anchors.centerIn: parent
    border.color: Theme.faintLine
    color: Theme.renameSheet
    height: Math.min(parent.height - 2 * Theme.edge, card.implicitHeight + 48)
    radius: Theme.sheetRadius
    width: Math.min(400, parent.width - 2 * Theme.edge)

    ColumnLayout {
      id: card
      anchors.fill: parent
      anchors.margins: 24
      spacing: 16

      AppText {
        id: heading
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.fillWidth: true
        elide: Text.ElideNone
        font.weight: Font.DemiBold
        horizontalAlignment: Text.AlignHCenter
        size: 18
        text: Texts.text("policyDialogTitle")
        wrapMode: Text.Wrap
      }
      Scroller {  // A low window shows a part of it.
        Layout.fillHeight: true
        Layout.fillWidth: true
        clip: interactive
        endSpace: 0
        implicitHeight: policy.implicitHeight

        PolicyText {
          id: policy
          objectName: "consent.policy"
          text: dialog.controller.policyText
          width: parent.width
          onLinkActivated: dialog.controller.openPolicy()
        }
      }
      T.CheckBox {
        id: agreement
        Accessible.checkable: true
        Accessible.name: label.Accessible.name
        Accessible.onPressAction: clicked()
        Accessible.onToggleAction: clicked()
        Keys.onReturnPressed: clicked()
        Layout.fillWidth: true
        checked: dialog.controller.agreed
        implicitHeight: Math.max(28, label.implicitHeight)
        objectName: "consent.agreement"
        onClicked: dialog.controller.toggleAgreed()

        transform: Translate { id: shift }

        indicator: Rectangle {
          id: box
          border.color: agreement.checked ? Theme.blue : Theme.grey
          border.width: 2
          color: agreement.checked ? Theme.blue : "transparent"
          height: 20
          radius: 5
          width: 20
          x: agreement.mirrored ? agreement.width - width : 0

          Icon {
            anchors.centerIn: parent
            picture: "done"
            size: 14
            visible: agreement.checked
          }
          FocusRing {
            control: agreement
            cornerRadius: box.radius
          }
        }
        contentItem: PolicyText {
          id: label
          activeFocusOnTab: false  // Its link is that of the text above.
          leftPadding: agreement.mirrored ? 0 : 30
          rightPadding: agreement.mirrored ? 30 : 0
          text: dialog.controller.agreementText
          onLinkActivated: dialog.controller.openPolicy()
        }
      }
      RowLayout {
        Layout.fillWidth: true
        Layout.topMargin: 4
        spacing: 12

        PillButton {
          Layout.fillWidth: true
          Layout.preferredWidth: 1
          objectName: "consent.disagree"
          text: Texts.text("disagree")
          onClicked: dialog.controller.disagree()
        }
        PillButton {
          Layout.fillWidth: true
          Layout.preferredWidth: 1
          accent: Theme.blue
          focus: true
          objectName: "consent.agree"
          text: Texts.text("agree")
          onClicked: dialog.controller.agree()
        }
      }
    }
  }
  Connections {
    function onShakeRequested() {
      shake.restart()
      agreement.forceActiveFocus(Qt.TabFocusReason)  // Nobody hears it shake.
    }
    target: dialog.controller
  }
  SequentialAnimation {
    id: shake
    NumberAnimation { duration: 50; from: 0; property: "x"; target: shift; to: 8 }
    SequentialAnimation {
      loops: 2
      NumberAnimation { duration: 50; property: "x"; target: shift; to: -8 }
      NumberAnimation { duration: 50; property: "x"; target: shift; to: 8 }
    }
    NumberAnimation { duration: 50; property: "x"; target: shift; to: -8 }
    PropertyAction { property: "x"; target: shift; value: 0 }
    PauseAnimation { duration: 200 }
  }
}

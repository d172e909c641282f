pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// People write to the makers here, with pictures if they like.
Page {
  id: page
  required property FeedbackController controller

  // Its button has gone with the picture.
  function removeScreenshot(index: int, byKeyboard: bool) {
    controller.removeScreenshot(index)
    if (byKeyboard) add.forceActiveFocus(Qt.TabFocusReason)
  }

  hasUnsavedWork: controller.description !== "" || controller.screenshots.length > 0
  title: Texts.text("feedback")
  onBackRequested: controller.hideNotice()

  Connections {
    function onSubmitted() { page.backRequested() }
    target: page.controller
  }
  Scroller {
    anchors.fill: parent

    TapHandler { onTapped: parent.forceActiveFocus() }  // Beside the fields: ends the writing.
    ColumnLayout {
      id: column
      spacing: 0
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      Heading { text: Texts.text("issueDescription") }
      Rectangle {
        Layout.fillWidth: true
        border.color: description.activeFocus ? Theme.blue : "#3E4046"
        border.width: 2
        color: Theme.field
        implicitHeight: 5 * metrics.lineSpacing + 24
        radius: Theme.cardRadius

        Flickable {
          anchors.fill: parent
          anchors.margins: 2
          boundsBehavior: Flickable.StopAtBounds
          clip: true

          T.TextArea.flickable: T.TextArea {
            id: description
            Accessible.name: Texts.text("issueDescription")
            Keys.onTabPressed: nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
            color: Theme.text
            focus: true
            font: metrics.font
            horizontalAlignment: TextEdit.AlignLeft  // The side where people begin to read.
            objectName: "feedback.description"
            padding: 12
            selectByMouse: true
            selectedTextColor: Theme.text
            selectionColor: Theme.blue
            text: page.controller.description
            textFormat: TextEdit.PlainText
            wrapMode: TextEdit.Wrap
            onTextChanged: page.controller.description = text

            AppText {
              color: Theme.grey
              text: Texts.text("describeYourIssue")
              visible: !description.length && !description.preeditText
              width: parent.width - 24
              x: 12
              y: 12
            }
          }
        }
      }
      Heading {
        text: Texts.text("screenshots") + " (" + page.controller.screenshots.length + "/4)"
      }
      Flow {
        Layout.fillWidth: true
        spacing: Theme.gap

        Repeater {
          model: page.controller.screenshots

          Item {
            id: tile
            required property int index
            required property url modelData
            readonly property string fileName: decodeURIComponent(String(modelData).split("/").pop())

            height: 80
            width: 80

            // In place of a picture that is too large to be shown, or damaged.
            Rectangle {
              anchors.fill: parent
              color: Theme.card
              radius: Theme.cardRadius
              visible: picture.status !== Image.Ready

              AppText {
                anchors.centerIn: parent
                color: Theme.text70
                horizontalAlignment: Text.AlignHCenter
                maxScale: 1
                maximumLineCount: 3
                size: 11
                text: tile.fileName
                visible: picture.status === Image.Error
                width: parent.width - 16
                wrapMode: Text.WrapAnywhere
              }
            }
            Image {
              id: picture
              anchors.fill: parent
              asynchronous: true
              autoTransform: true
              fillMode: Image.PreserveAspectCrop
              layer.enabled: true
              layer.effect: RoundPicture { radius: Theme.cardRadius }
              source: tile.modelData
              sourceSize.height: 160
            }
            Rectangle {
              anchors.fill: parent
              color: Qt.rgba(0, 0, 0, 0.55)
              radius: Theme.cardRadius
              visible: page.controller.submitting

              ProgressRing {
                anchors.centerIn: parent
                value: page.controller.progress
              }
            }
            RoundButton {
              Accessible.description: tile.fileName
              accent: Theme.toast
              anchors.right: parent.right
              anchors.rightMargin: -6
              anchors.top: parent.top
              anchors.topMargin: -6
              height: 24
              objectName: "feedback.remove." + tile.index
              picture: "close"
              text: Texts.text("delete")
              visible: !page.controller.submitting
              width: 24
              onClicked: page.removeScreenshot(tile.index, visualFocus)
            }
          }
        }
        PlainButton {
          id: add
          enabled: !page.controller.submitting
          height: 80
          objectName: "feedback.add"
          opacity: enabled ? 1 : 0.4
          text: Texts.text("screenshots")
          visible: page.controller.screenshots.length < 4
          width: 80
          onClicked: page.controller.pickScreenshots()

          background: Rectangle {
            border.color: Theme.line
            color: Theme.white(add.down ? 0.14 : add.hovered ? 0.1 : 0.06)
            radius: Theme.cardRadius

            FocusRing { control: add }
          }
          contentItem: Item {
            Icon {
              anchors.centerIn: parent
              color: Theme.text70
              picture: "addPhoto"
              size: 28
            }
          }
        }
      }
      Heading { text: Texts.text("contactInfo") }
      TextBox {
        id: contact
        Layout.fillWidth: true
        objectName: "feedback.contact"
        placeholderText: Texts.text("emailOrPhone")
        text: page.controller.contact
        onTextChanged: page.controller.contact = text
      }
      PillButton {
        Layout.fillWidth: true
        Layout.topMargin: 28
        accent: Theme.blue
        busy: page.controller.submitting
        enabled: !busy
        implicitHeight: 48
        objectName: "feedback.submit"
        text: Texts.text("submit")
        onClicked: page.controller.submit()
      }
    }
  }
  FontMetrics {
    id: metrics
    font.pixelSize: Math.round(15 * UiPrefs.textScale)
  }

  component Heading: AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    Layout.bottomMargin: 10
    Layout.fillWidth: true
    Layout.topMargin: 24
    font.weight: Font.DemiBold
  }
}

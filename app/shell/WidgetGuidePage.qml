pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// How a phone's home screen gets its quick controls.
Page {
  id: page
  required property WidgetGuideController controller

  maxWidth: 560
  title: Texts.text("widget_guide_title")

  Scroller {
    anchors.fill: parent

    ColumnLayout {
      id: column
      spacing: 0
      width: parent.width - 2 * Theme.edge
      x: Theme.edge
      y: 8

      RowLayout {
        Layout.fillWidth: true
        spacing: 16

        Rectangle {
          Layout.alignment: Qt.AlignTop
          color: Theme.white(0.08)
          implicitHeight: 52
          implicitWidth: 52
          radius: Theme.pillRadius

          Icon {
            anchors.centerIn: parent
            picture: "phone"
            size: 28
          }
        }
        ColumnLayout {
          Layout.fillWidth: true
          spacing: 4

          AppText {
            Accessible.name: text
            Accessible.role: Accessible.Heading
            Layout.fillWidth: true
            font.weight: Font.DemiBold
            size: 18
            text: Texts.withParams("widget_guide_platform_title", {platform: Texts.text("device")})
            wrapMode: Text.Wrap
          }
          AppText {
            Layout.fillWidth: true
            color: Theme.text70
            size: 13
            text: Texts.text("widget_guide_intro")
            wrapMode: Text.Wrap
          }
        }
      }
      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.bottomMargin: 10
        Layout.fillWidth: true
        Layout.topMargin: 24
        color: Theme.grey
        size: 13
        text: Texts.text("widget_guide_steps")
      }
      Rectangle {
        Layout.fillWidth: true
        color: Theme.card
        implicitHeight: steps.height
        radius: Theme.rowRadius

        Column {
          id: steps
          width: parent.width

          Repeater {
            model: 4

            DividedRow {
              id: step
              readonly property string key: "widget_guide_android_step_" + (index + 1)

              RowLayout {
                spacing: 14
                width: parent.width - 2 * Theme.edge
                x: Theme.edge

                Rectangle {
                  Layout.alignment: Qt.AlignTop
                  Layout.topMargin: 16
                  color: Theme.white(0.12)
                  implicitHeight: 26
                  implicitWidth: 26
                  radius: 13

                  AppText {
                    anchors.centerIn: parent
                    font.weight: Font.DemiBold
                    maxScale: 1.2
                    size: 13
                    text: step.index + 1
                  }
                }
                ColumnLayout {
                  Layout.bottomMargin: 16
                  Layout.fillWidth: true
                  Layout.topMargin: 16
                  spacing: 4

                  AppText {
                    Layout.fillWidth: true
                    font.weight: Font.DemiBold
                    text: Texts.text(step.key + "_title")
                    wrapMode: Text.Wrap
                  }
                  AppText {
                    Layout.fillWidth: true
                    color: Theme.text70
                    size: 13
                    text: Texts.text(step.key + "_description")
                    wrapMode: Text.Wrap
                  }
                  WidgetGuideCopyButton {
                    Layout.topMargin: 6
                    controller: page.controller
                    visible: step.index === 2
                  }
                }
              }
            }
          }
        }
      }
    }
  }
}

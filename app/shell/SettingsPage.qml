import QtQuick
import Vantrel

// The way to everything that is about the program and not about one light.
Page {
  id: page
  required property SettingsController controller

  showsBack: false
  title: Texts.text("settings")

  Scroller {
    anchors.fill: parent

    Column {
      id: column
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      SectionHeader { text: Texts.text("settings_devices_section") }
      SettingGroup {
        Entry {
          note: page.controller.devicesNote
          objectName: "settings.devices"
          picture: "device_management/device-management"
          text: Texts.text("device_management_title")
          onClicked: Navigator.open("/device-management")
        }
      }
      Loader {
        active: page.controller.isHomeWidgetSupported
        visible: active
        width: parent.width

        sourceComponent: SettingGroup {
          topPadding: 28

          Entry {
            note: Texts.text("widget_settings_subtitle")
            objectName: "settings.widgets"
            picture: "device_management/widgets"
            text: Texts.text("widget_settings")
            onClicked: Navigator.open("/widget-guide")
          }
        }
      }
      SectionHeader { text: Texts.text("settings_support_section") }
      SettingGroup {
        Entry {
          objectName: "settings.feedback"
          picture: "device_management/feedback"
          text: Texts.text("feedback")
          onClicked: Navigator.open("/feedback")
        }
        Line {}
        Entry {
          objectName: "settings.contact"
          picture: "device_management/contact"
          text: Texts.text("contactUs")
          onClicked: Navigator.open("/contact-us")
        }
        Line {}
        Entry {
          objectName: "settings.privacy"
          picture: "device_management/privacy"
          text: Texts.text("privacy")
          onClicked: page.controller.openPrivacyPolicy()
        }
      }
      Item {
        height: 28
        width: 1
      }
      SettingGroup {
        Entry {
          marked: value !== ""
          note: AppUpdates.installedVersion
          objectName: "settings.update"
          picture: "device_management/check-update"
          text: Texts.text("check_for_updates")
          value: AppUpdates.latestVersion
          onClicked: AppUpdates.onSettingsTap()
        }
      }
    }
  }

  component Entry: SettingRow {
    horizontalPadding: 20
    implicitHeight: Math.max(note ? 68 : 60, implicitContentHeight + topPadding + bottomPadding)
    pictureSize: 28
    spacing: 20
    valueWidth: 96
  }
  component Line: Divider {
    width: parent.width - 68
    x: Theme.rightToLeft ? 0 : 68
  }
  component SectionHeader: AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    bottomPadding: 10
    color: Theme.grey
    font.letterSpacing: Theme.rightToLeft ? 0 : 1.5  // Arabic letters hold together.
    leftPadding: 4
    rightPadding: 4
    size: 13
    topPadding: 28
    width: parent.width
  }
}

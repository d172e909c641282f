import QtQuick
import Vantrel

Page {
  id: page
  showsBack: false
  title: Texts.text("settings")

  Samples { id: samples }
  Column {
    width: parent.width

    SettingRow { picture: "mail"; text: Texts.text("contactUs") }
    SettingRow { text: samples.name; value: samples.value }
    SettingRow { marked: true; note: samples.note; text: samples.setting; value: samples.value }
    SettingRow {
      leadsOn: false
      note: samples.note
      text: samples.setting

      Toggle { on: true; text: samples.setting }
    }
    SettingRow {
      enabled: false
      leadsOn: false
      text: samples.name

      Toggle { text: samples.name }
    }
    SettingRow {
      text: samples.name
      objectName: "focused"
    }
    Divider {}
    SheetRow { text: Texts.text("cancel") }
    Divider {}
    SheetRow { color: Theme.red; text: samples.setting }
  }
}

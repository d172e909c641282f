import QtQuick
import Vantrel

// Who made a picture, where it comes from and under which licence.
Sheet {
  id: sheet
  property string author
  property string source
  property string license

  surface: Theme.saveSheet

  Repeater {
    model: [
      {label: "Author", value: sheet.author},
      {label: "Retrieved from", value: sheet.source, link: true},
      {label: "License", value: sheet.license}
    ]
    Column {
      required property var modelData

      bottomPadding: 14
      spacing: 2
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      AppText {
        color: Theme.text54
        size: 12
        text: modelData.label
      }
      AppText {
        color: modelData.link ? "#448AFF" : Theme.text
        font.underline: modelData.link ?? false
        size: 14
        text: modelData.value
        width: parent.width
        wrapMode: Text.WrapAnywhere
      }
    }
  }
}

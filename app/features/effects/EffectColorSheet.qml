import QtQuick
import QtQuick.Layouts
import Vantrel

// The colour of an effect. The light follows the thumb; whoever closes the sheet without "Done" gets
// the colour of before.
Sheet {
  id: sheet
  required property EffectEditorController editor

  first: disc
  spokenName: Texts.text("color")
  surface: Theme.effectSheet
  onAboutToShow: editor.beginColor()
  onFinished: result => { if (result !== true) editor.takeColorBack() }

  RowLayout {
    spacing: 4
    width: parent.width - 2 * x
    x: Theme.edge

    RoundButton {
      objectName: "effect_color.close"
      picture: "close"
      text: Texts.text("close")
      onClicked: sheet.close()
    }
    AppText {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      Layout.fillWidth: true
      Layout.leftMargin: 8
      font.weight: Font.DemiBold
      size: 18
      text: Texts.text("color")
    }
    PillButton {
      accent: "#2B2E33"
      objectName: "effect_color.done"
      text: Texts.text("done")
      onClicked: sheet.finish(true)
    }
  }
  EffectColorDisc {
    id: disc
    color: sheet.editor.color
    height: Math.min(436, (sheet.parent?.height ?? 780) * 0.9 - 140)
    objectName: "effect_color.disc"
    place: sheet.editor.colorPlace
    width: parent.width - 2 * x
    x: Theme.edge
    onTouched: place => sheet.editor.tryColor(place)
  }
  Rectangle {
    anchors.horizontalCenter: parent.horizontalCenter
    border.color: Theme.white(0.4)
    color: sheet.editor.color
    height: 32
    radius: 16
    width: 32
  }
}

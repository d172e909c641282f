pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// Names a room and fills it with lights.
FocusScope {
  id: sheet
  required property AreaEditor controller
  readonly property var chosen: controller.chosen
  readonly property int maxWidth: 600
  readonly property string title: heading.text

  Keys.onEscapePressed: Navigator.pop()
  focus: true
  // On a small screen, too, one sees that there are lights to choose.
  implicitHeight: Math.max(Window.height * 0.85, Math.min(Window.height - 40, 600))

  Rectangle {
    anchors.fill: parent
    color: Theme.renameSheet
  }
  Rectangle {
    anchors.horizontalCenter: parent.horizontalCenter
    color: Theme.white(0.2)
    height: 4
    radius: 2
    width: 36
    y: 8
  }
  WholeWords {
    id: heading
    Accessible.name: text
    Accessible.role: Accessible.Heading
    anchors.left: parent.left
    anchors.leftMargin: Theme.edge
    anchors.right: close.left
    anchors.verticalCenter: close.verticalCenter
    font.weight: Font.DemiBold
    lineHeight: 0.9
    size: 18
    text: Texts.text(sheet.controller.isNew ? "area_add" : "area_editor_title")
  }
  RoundButton {
    id: close
    anchors.right: parent.right
    anchors.rightMargin: 12
    objectName: "area.editor.close"
    picture: "close"
    text: Texts.text("close")
    y: 20
    onClicked: Navigator.pop()
  }
  Scroller {
    anchors.bottom: save.top
    anchors.bottomMargin: 12
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: close.bottom
    anchors.topMargin: 8
    clip: true
    endSpace: 0

    ColumnLayout {
      id: column
      spacing: 10
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      AppText {
        color: Theme.text70
        size: 13
        text: Texts.text("area_name")
      }
      TextBox {
        id: field
        Accessible.name: Texts.text("area_name")
        Component.onCompleted: if (focus) selectAll()
        Layout.fillWidth: true
        focus: sheet.controller.isNew  // It wants a name of its own first.
        maximumLength: 32
        objectName: "area.editor.name"
        placeholderText: Texts.text("area_name_hint")
        text: sheet.controller.name
        onTextEdited: sheet.controller.name = text
        onLengthChanged: if (length === 0) sheet.controller.name = ""
      }
      AppText {
        color: Theme.text70
        size: 13
        text: Texts.text("area_icon")
        topPadding: 6
      }
      GridLayout {
        Layout.fillWidth: true
        columnSpacing: 8
        columns: 4
        rowSpacing: 8

        Repeater {
          model: sheet.controller.iconKeys

          SyncChoice {
            required property string modelData

            Layout.fillWidth: true
            Layout.preferredWidth: 1
            chosen: sheet.controller.iconKey === modelData
            implicitHeight: sheet.height < 600 ? 58 : 72
            objectName: "area.editor.icon." + modelData
            picture: modelData
            size: 11
            text: Texts.text("area_icon_" + modelData)
            onClicked: sheet.controller.chooseIcon(modelData)
          }
        }
      }
      RowLayout {
        Layout.fillWidth: true
        Layout.topMargin: 6

        AppText {
          Layout.fillWidth: true
          color: Theme.text70
          size: 13
          text: Texts.text("area_assign")
        }
        AppText {
          color: Theme.text70
          size: 13
          text: Texts.withParams("area_selected", {count: sheet.controller.chosen.length})
        }
      }
      MultiLightRecommendationCard {
        Layout.fillWidth: true
        lightCount: sheet.controller.chosen.length
      }
      Repeater {
        model: sheet.controller.candidates

        SettingRow {
          id: row
          required property areaCandidate modelData

          Layout.fillWidth: true
          Layout.leftMargin: -horizontalPadding
          Layout.rightMargin: -horizontalPadding
          checkable: true
          chosen: sheet.chosen.includes(modelData.id)
          focusPolicy: Qt.StrongFocus
          horizontalPadding: 8
          leadsOn: false
          note: (modelData.otherArea ? Texts.withParams("area_belongs_to", {name: modelData.otherArea}) + "\n" : "")
                + Texts.text(modelData.hears ? "area_hears_both"
                             : modelData.mayLearnToHear ? "area_hears_phone" : "area_hears_computer")
          objectName: "area.editor.light." + modelData.id
          text: modelData.name
          onClicked: sheet.controller.choose(modelData.id, !chosen)

          Rectangle {
            border.color: row.chosen ? Theme.green : Theme.strongLine
            border.width: 2
            color: row.chosen ? Theme.green : "transparent"
            height: 24
            radius: 7
            width: 24

            Icon {
              anchors.centerIn: parent
              color: Theme.page
              picture: "done"
              size: 16
              visible: row.chosen
            }
          }
        }
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.text54
        horizontalAlignment: Text.AlignHCenter
        text: Texts.text("area_no_lights_known")
        visible: sheet.controller.candidates.length === 0
        wrapMode: Text.Wrap
      }
    }
  }
  PillButton {
    id: save
    accent: Theme.blue
    anchors.bottom: parent.bottom
    anchors.bottomMargin: Theme.edge
    enabled: sheet.controller.name.trim() !== ""
    implicitHeight: 48
    objectName: "area.editor.save"
    text: Texts.text("area_save")
    width: parent.width - 2 * Theme.edge
    x: Theme.edge
    onClicked: sheet.controller.save()
  }
}

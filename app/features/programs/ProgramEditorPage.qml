import QtQuick
import Vantrel

// When a light wakes somebody or lulls them to sleep, and how.
Page {
  id: page
  required property ProgramEditorController controller

  readonly property var lengths: [
    [TimerEnums.FadeTime.TenMinutes, Texts.text("programFade10")],
    [TimerEnums.FadeTime.TwentyMinutes, Texts.text("programFade20")],
    [TimerEnums.FadeTime.ThirtyMinutes, Texts.text("programFade30")]
  ]
  readonly property var styles: controller.wakes
    ? [[TimerEnums.TimerStyle.Sunrise, Texts.text("programStyleSunrise"), picture("sunrise")],
       [TimerEnums.TimerStyle.TransitionToBright, Texts.text("programStyleBright"), picture("bright")]]
    : [[TimerEnums.TimerStyle.Sunset, Texts.text("programStyleSunset"), picture("sunset")],
       [TimerEnums.TimerStyle.TransitionToDim, Texts.text("programStyleDim"), picture("dim")]]
  readonly property var style: styles.find(each => each[0] === controller.style) ?? styles[0]

  function picture(style: string): url {
    return Qt.resolvedUrl("../../scene_ui/kit/images/program/style_" + style + ".svg")
  }

  hasUnsavedWork: controller.isNew || controller.hasUnsavedChanges
  holdsBack: controller.hasUnsavedChanges && !controller.saving
  title: Texts.text(controller.wakes ? "programWakeUp" : "programGoToSleep")
  onLeaveRequested: discardSheet.open()

  actions: RoundButton {
    enabled: !page.controller.saving
    objectName: "program.editor.delete"
    picture: "bin"
    text: Texts.text("delete")
    visible: !page.controller.isNew
    onClicked: deleteSheet.open()
  }

  Scroller {
    anchors.bottom: saveButton.top
    anchors.bottomMargin: Theme.gap
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top
    clip: interactive

    Column {
      id: column
      spacing: Theme.edge
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      ProgramPicture {
        implicitHeight: 190
        wakes: page.controller.wakes
        width: parent.width

        AppText {
          color: Theme.text90
          size: 13
          text: page.controller.lightName
          width: parent.width
        }
        Row {
          spacing: 12
          width: parent.width

          AppText {
            id: start
            font.weight: Font.Bold
            size: 52
            text: page.controller.start
          }
          AppText {
            anchors.baseline: start.baseline
            fontSizeMode: Text.HorizontalFit
            size: 20
            text: page.controller.day
            width: parent.width - start.width - parent.spacing
          }
        }
      }
      SettingGroup {
        SettingRow {
          focus: true
          objectName: "program.editor.start"
          text: Texts.text("programStarts")
          value: page.controller.day + ", " + page.controller.start
          onClicked: timeSheet.open()
        }
        Divider {}
        SettingRow {
          objectName: "program.editor.duration"
          text: Texts.text("programDuration")
          value: page.lengths.find(each => each[0] === page.controller.fadeTime)?.[1] ?? ""
          onClicked: durationSheet.open()
        }
        Divider {}
        SettingRow {
          objectName: "program.editor.style"
          text: Texts.text("programStyle")
          value: page.style[1]
          onClicked: styleSheet.open()

          Image {
            height: 24
            source: page.style[2]
            sourceSize.width: 48
            width: 24
          }
        }
        Divider {}
        SettingRow {
          leadsOn: false
          note: Texts.text("programEnabledHint")
          objectName: "program.editor.enabled"
          text: Texts.text("programEnabled")
          onClicked: page.controller.active = !page.controller.active

          Toggle {
            Accessible.name: Texts.text("programEnabled")
            objectName: "program.editor.enabled.switch"
            on: page.controller.active
            onAsked: active => page.controller.active = active
          }
        }
      }
      PlainCard {
        Accessible.name: summary.text
        Accessible.role: Accessible.StaticText
        objectName: "program.editor.schedule_summary"
        visible: page.controller.active
        width: parent.width

        AppText {
          id: summary
          color: Theme.text70
          elide: Text.ElideNone
          lineHeight: 1.2
          text: Texts.withParams(page.controller.wakes ? "program_wake_schedule_summary"
                                                       : "program_sleep_schedule_summary",
                                 { start: page.controller.start, end: page.controller.end })
                + "\n" + Texts.text("programRunsOnce")
          width: parent.width
          wrapMode: Text.Wrap
        }
      }
    }
  }
  PillButton {
    id: saveButton
    accent: Theme.blue
    anchors.bottom: parent.bottom
    anchors.bottomMargin: Theme.edge
    busy: page.controller.saving
    enabled: !page.controller.saving
    implicitHeight: 50
    objectName: "program.editor.save"
    text: Texts.text(page.controller.isNew ? "programSaveProgram" : "done")
    width: parent.width - 2 * x
    x: Theme.edge
    onClicked: page.controller.save()
  }

  ProgramTimeSheet {
    id: timeSheet
    hour: page.controller.startHour
    minute: page.controller.startMinute
    onChosen: (hour, minute) => page.controller.setStart(hour, minute)
  }
  ProgramDurationSheet {
    id: durationSheet
    length: page.controller.fadeTime
    lengths: page.lengths
    onChosen: length => page.controller.fadeTime = length
  }
  ProgramStyleSheet {
    id: styleSheet
    style: page.controller.style
    styles: page.styles
    wakes: page.controller.wakes
    onChosen: style => page.controller.style = style
  }
  DiscardSheet {
    id: discardSheet
    onConfirmed: Navigator.pop()
  }
  ConfirmSheet {
    id: deleteSheet
    actionLabel: Texts.text("delete")
    message: Texts.text("programDeleteConfirmMessage")
    title: Texts.text("programDeleteConfirmTitle")
    onConfirmed: page.controller.deleteProgram()
  }
}

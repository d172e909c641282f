pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// Leads from one of the four main pages to the others.
Item {
  id: bar
  property int current: 0
  readonly property list<string> names: [Texts.text("home_Light"), Texts.text("program"),
                                         Texts.text("rhythmPageTitle"), Texts.text("setting")]
  property int marked: -1  // This one has a red dot: something new waits there.

  signal chosen(int tab)

  Accessible.role: Accessible.PageTabList
  implicitHeight: 60

  BarGround { anchors.fill: parent }
  Row {
    id: tabs
    anchors.horizontalCenter: parent.horizontalCenter
    height: parent.height
    width: Math.min(parent.width, Theme.contentWidth)

    Repeater {
      model: [{picture: "home", chosen: "homeFilled"},
              {picture: "clock", chosen: "clockFilled"},
              {picture: "equalizer", chosen: "equalizer"},
              {picture: "gear", chosen: "gearFilled"}]

      T.TabButton {
        id: tab
        required property int index
        required property var modelData
        readonly property bool isCurrent: index === bar.current

        Accessible.name: text
        Accessible.onPressAction: clicked()
        Accessible.selected: isCurrent
        Keys.onReturnPressed: clicked()
        checkable: false
        height: bar.height
        objectName: "main.tab." + index
        text: bar.names[index]
        width: tabs.width / 4
        onClicked: {
          const byKeyboard = visualFocus
          bar.chosen(index)
          // What the other page had the keyboard on last might be a switch.
          if (byKeyboard) forceActiveFocus(Qt.TabFocusReason)
        }

        background: Item {
          FocusRing {
            anchors.margins: 4
            control: tab
            cornerRadius: Theme.cardRadius
          }
        }
        contentItem: Item {
          Column {
            id: label
            anchors.centerIn: parent
            opacity: tab.isCurrent ? 1 : tab.hovered ? 0.7 : 0.5
            spacing: 4

            Behavior on opacity {
              NumberAnimation { duration: Theme.stateTime }
            }

            Icon {
              anchors.horizontalCenter: parent.horizontalCenter
              picture: tab.isCurrent ? tab.modelData.chosen : tab.modelData.picture
              size: 24
            }
            AppText {
              font.weight: tab.isCurrent ? Font.DemiBold : Font.Medium
              fontSizeMode: Text.HorizontalFit
              horizontalAlignment: Text.AlignHCenter
              maxScale: 1.2
              minimumPixelSize: 9
              size: 11
              text: tab.text
              width: tab.width - 8
            }
          }
          // At the corner of the icon, and as bright as that of the chosen page.
          Rectangle {
            anchors.horizontalCenter: label.horizontalCenter
            anchors.horizontalCenterOffset: 12
            anchors.verticalCenter: label.top
            color: Theme.red
            height: 7
            objectName: "app_update_tab_dot"
            radius: 3.5
            visible: tab.index === bar.marked
            width: 7
          }
        }
      }
    }
  }
}

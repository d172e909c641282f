pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// The first page: four pages side by side, of which one is seen. A page is built when it is first
// asked for and stays as it was left.
FocusScope {
  id: page
  required property HomeController home
  property int currentTab: 0
  readonly property string title: bar.names[currentTab]

  HomePage {
    anchors.bottom: bar.top
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top
    focus: visible
    home: page.home
    tabsHeight: bar.implicitHeight
    visible: page.currentTab === 0
  }
  Repeater {
    id: others
    model: ["/tab/programs", "/tab/sync", "/tab/settings"]

    Loader {
      required property int index
      required property string modelData
      readonly property bool isCurrent: page.currentTab === index + 1

      anchors.fill: parent
      anchors.bottomMargin: bar.height
      focus: isCurrent
      visible: isCurrent
      onIsCurrentChanged: {
        if (isCurrent && !item) {
          const tab = Navigator.embed(modelData)
          setSource(tab.page, Object.assign({showsBack: false}, tab.properties))
        }
      }
    }
  }

  MainTabBar {
    id: bar
    anchors.bottom: parent.bottom
    current: page.currentTab
    // Not by `visible`: behind another page the lists above would grow and lose their place.
    height: page.home.pageMode === HomeController.Editing ? 0 : implicitHeight
    marked: AppUpdates.hasUnseenUpdate ? 3 : -1
    visible: height > 0
    width: parent.width
    onChosen: tab => {
      page.currentTab = tab
      // A page may want to know of every tap on its tab; not all do.
      const chosen = (others.itemAt(tab - 1) as Loader)?.item
      if (chosen && chosen.chosen) chosen.chosen()
    }
  }
}

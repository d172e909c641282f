import QtQuick
import Vantrel

// The first page: four pages side by side, of which one is seen. A page is built when it is first
// asked for and stays as it was left.
FocusScope {
  id: page
  required property HomeController home
  required property SceneGlobalController allLights
  required property SceneDeviceScope scope
  property int currentTab: 0

  component Tab: Loader {
    required property int tab
    readonly property bool isCurrent: page.currentTab === tab

    active: isCurrent || item
    anchors.bottom: bar.top
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top
    focus: isCurrent
    visible: isCurrent
  }

  Tab {
    tab: 0
    sourceComponent: HomePage {
      allLights: page.allLights
      home: page.home
      scope: page.scope
    }
  }
  Tab {
    tab: 1
    sourceComponent: Page { showsBack: false; title: Texts.text("program") }
  }
  Tab {
    tab: 2
    sourceComponent: Page { showsBack: false; title: Texts.text("rhythmPageTitle") }
  }
  Tab {
    tab: 3
    sourceComponent: Page { showsBack: false; title: Texts.text("setting") }
  }

  MainTabBar {
    id: bar
    anchors.bottom: parent.bottom
    current: page.currentTab
    height: visible ? implicitHeight : 0
    visible: page.home.pageMode !== HomeController.Editing
    width: parent.width
    onChosen: tab => page.currentTab = tab
  }
}

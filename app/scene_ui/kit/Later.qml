import QtQuick

// What most people never see, or not at once: made when it is first wanted, and kept.
//   Later { wanted: banner.shown; Row { … } }
// A file that uses it can't be `ComponentBehavior: Bound`: Qt 6.4 would then make nothing here.
Loader {
  id: later
  property bool wanted: false
  default property alias content: later.sourceComponent

  active: false
  onWantedChanged: if (wanted) active = true
}

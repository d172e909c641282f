import QtQuick

// What most people never see, or not at once: made when it is first wanted, and kept.
//   Later { wanted: banner.shown; Row { … } }
// Not in a file with `pragma ComponentBehavior: Bound`: Qt 6.4 would make nothing at all.
Loader {
  id: later
  property bool wanted: false
  default property alias content: later.sourceComponent

  active: false
  onWantedChanged: if (wanted) active = true
}

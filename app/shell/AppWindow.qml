import QtQuick
import Vantrel

// All that the window shows: the pages, one above the other, and a short word on top.
Rectangle {
  color: Theme.page

  LayoutMirroring.childrenInherit: true
  LayoutMirroring.enabled: Texts.rightToLeft

  Repeater {
    model: Navigator
    delegate: RouteView {
      anchors.fill: parent
    }
  }
  BluetoothOverlay {}
  Toast {
    id: toast
    lift: Navigator.topName === "/" ? 60 : 0  // The tabs.

    Connections {
      function onHideRequested() { toast.hide() }
      function onToastRequested(message, isPale) {
        toast.show(message)
        toast.pale = isPale
      }
      function onNoticeRequested(title, message, atBottom, milliseconds) {
        toast.notify(title, message, atBottom, milliseconds)
      }
      target: Notices
    }
  }
}

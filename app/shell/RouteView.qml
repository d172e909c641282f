import QtQuick
import QtQuick.Templates as T
import Vantrel

// One entry of the navigator's stack: brings its page in, and tells when it is out of sight. The
// keyboard and screen readers stay in the one on top.
FocusScope {
  id: view
  required property int index
  required property double entryId
  required property url page
  required property var properties
  required property int kind
  required property int transition
  required property bool closing
  required property bool covered
  required property bool onTop

  // 0 out of sight, 1 in its place.
  property real arrival: 0
  readonly property bool slides: transition === Navigator.Transition.Slide
  readonly property bool fades: transition === Navigator.Transition.Fade
  readonly property bool isSheet: transition === Navigator.Transition.Sheet

  // A sheet of a page itself stands above all of this and holds the keyboard.
  readonly property bool hasSheetAbove: isInside(Window.activeFocusItem, T.Overlay.overlay)

  // Any page may have these; not all do.
  readonly property var content: loader.item

  // Of the control that last had the keyboard. Only who uses that sees a ring.
  property int focusReason: Qt.OtherFocusReason

  function isInside(item: Item, place: Item): bool {
    while (item && item !== place) item = item.parent
    return item !== null
  }
  function takeKeyboard() {
    if (onTop && !hasSheetAbove) view.forceActiveFocus(focusReason)
  }
  function goOnFrom(gone: Item) {
    if (!isInside(gone, view)) return
    let next = gone.nextItemInFocusChain()
    // From what is hidden as a whole, Qt first leads to what is around it.
    if (!next.activeFocusOnTab) next = next.nextItemInFocusChain()
    next.forceActiveFocus(focusReason)
  }
  // For pages whose parts come in each in their own way.
  function tellArrival() {
    if (content && content.arrival !== undefined) content.arrival = arrival
  }
  // For dialogs that blur the page on which they stand.
  function tellGround() {
    if (content && content.ground !== undefined) {
      content.ground = Array.from(parent.children).find(other => other.index === index - 1) ?? null
    }
  }
  // A page may want to ask the person first.
  function goBack() {
    if (content && content.holdsBack) content.leaveRequested()
    else if (Navigator.canPop && index > 0) Navigator.close(entryId)  // The first one stays.
  }

  // What the page itself leaves alone. A control sends Tab on by itself, through `first` and `last`.
  Keys.onBackPressed: goBack()
  Keys.onBacktabPressed: last.goOn()
  Keys.onEscapePressed: goBack()
  Keys.onTabPressed: first.goOn()
  focus: onTop && content  // Without a page it would be a nameless thing that readers tell of.
  visible: !covered

  Component.onCompleted: {
    loader.setSource(page, properties)
    if (transition === Navigator.Transition.None || index === 0) {
      arrival = 1
      Navigator.entered(entryId)
    } else {
      arrive.start()
    }
    takeKeyboard()
  }
  onArrivalChanged: tellArrival()
  onClosingChanged: if (closing) leave.start()
  onOnTopChanged: takeKeyboard()

  // What stood above the pages, such as a sheet, gives the keyboard to the window when it goes.
  Connections {
    function onActiveFocusItemChanged() {
      const heir = view.Window.activeFocusItem
      if (view.onTop && (!heir || heir === view.Window.contentItem)) view.forceActiveFocus()
      // What has the keyboard on another page counts only for who has taken the mouse meanwhile.
      const reason = (heir as T.Control)?.focusReason ?? view.focusReason
      const isHere = view.isInside(heir, view) || (view.onTop && view.hasSheetAbove)
      if (isHere || reason === Qt.MouseFocusReason) view.focusReason = reason
    }
    target: view.Window.window
  }
  Timer {  // A button may go with its own click, or while another page is open.
    // What it stood in has the keyboard then.
    readonly property bool isLost: view.Window.activeFocusItem?.visible === false
                                   || view.Window.activeFocusItem instanceof Later

    interval: 1  // By then there is what comes in its place.
    running: view.onTop && isLost
    onTriggered: view.goOnFrom(view.Window.activeFocusItem)
  }
  NumberAnimation {
    id: arrive
    duration: Theme.pageTime
    easing.bezierCurve: Theme.outCurve
    property: "arrival"
    target: view
    to: 1
    onFinished: Navigator.entered(view.entryId)
  }
  NumberAnimation {
    id: leave
    // Never 0, which would end it while the navigator is still telling of the change.
    duration: view.transition === Navigator.Transition.None ? 1 : Math.max(1, Theme.stateTime)
    easing.bezierCurve: Theme.inCurve
    property: "arrival"
    target: view
    to: 0
    onFinished: Navigator.left(view.entryId)
  }

  Rectangle {  // Dims the page below a sheet; a tap goes back.
    anchors.fill: parent
    color: Qt.rgba(0, 0, 0, 0.4 * view.arrival)
    visible: view.isSheet

    MouseArea {
      anchors.fill: parent
      hoverEnabled: true
      onClicked: view.goBack()
      onWheel: wheel => { wheel.accepted = true }
    }
  }
  Item {
    id: first
    function goOn() { nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason) }

    activeFocusOnTab: true
    onActiveFocusChanged: if (activeFocus) last.goOn()
  }
  SpokenArea {
    id: place
    readonly property int corner: view.isSheet ? 20 : 0
    readonly property real pageHeight: view.isSheet
                                       ? Math.min(view.height * 0.9,
                                                  loader.implicitHeight || view.height)
                                       : view.height

    Accessible.role: Accessible.Pane
    silent: !view.onTop || view.hasSheetAbove
    title: view.content instanceof T.Page ? "" : view.content?.title ?? ""  // A page says it itself.
    height: pageHeight + corner  // Reaches below the window: only its upper corners are round.
    // A page that fades does so as a whole: what both pages show alike must not grow pale halfway.
    layer.enabled: view.isSheet || view.fades && view.arrival < 1
    opacity: view.isSheet ? 1 : view.arrival
    width: view.isSheet ? Math.min(view.width, view.content?.maxWidth ?? view.width) : view.width
    x: view.slides ? (1 - view.arrival) * 48 * (Theme.rightToLeft ? -1 : 1) : (view.width - width) / 2
    y: view.isSheet ? view.height - pageHeight * view.arrival : 0

    layer.effect: view.isSheet ? sheetCorners : noCorners

    readonly property Component sheetCorners: RoundPicture { radius: 20 }
    readonly property Component noCorners: RoundPicture { radius: 0 }

    // Whatever lies below does not hear what this page leaves alone.
    MouseArea {
      anchors.fill: parent
      hoverEnabled: true
      onWheel: wheel => { wheel.accepted = true }
    }
    Loader {
      id: loader
      anchors.bottomMargin: place.corner
      anchors.fill: parent
      focus: true
      onLoaded: {
        view.tellArrival()
        view.tellGround()
      }
    }
    MouseArea {  // While pages come and go, a click reaches only the one on top.
      anchors.fill: parent
      hoverEnabled: true
      visible: !view.onTop
      onWheel: wheel => { wheel.accepted = true }
    }
    Connections {
      function onBackRequested() { view.goBack() }
      ignoreUnknownSignals: true
      target: loader.item
    }
  }
  Item {
    id: last
    function goOn() { nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason) }

    activeFocusOnTab: true
    onActiveFocusChanged: if (activeFocus) first.goOn()
  }
}

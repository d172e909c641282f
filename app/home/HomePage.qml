import QtQuick
import Vantrel

// The lights of this home.
FocusScope {
  id: page
  required property HomeController home
  readonly property bool isEditing: home.pageMode === HomeController.Editing
  property int tabsHeight: 0  // Below the page. While it is edited, it has their place.

  // The lights' switches, or the way to the first light, shall be in sight. Where the window is too low
  // for that, what stands above them gives way: one of the two lines of scenes, then the air over the
  // header's title, then some of that over the headings.
  readonly property int usualHeading: 48
  readonly property int tightHeading: 36
  readonly property int sceneLines: headingRoom(false, 2) >= tightHeading ? 2 : 1
  readonly property bool hasLowHeader: sceneLines === 1 && headingRoom(false, 1) < tightHeading
  // While the page is edited, buttons stand beside it; 25 is as high as its letters.
  readonly property real headingHeight:
    isEditing ? usualHeading
              : Math.max(25, Math.min(usualHeading, headingRoom(hasLowHeader, sceneLines)))
  // The lights' heading has more, where rooms end right above it. Scenes keep a distance of their own.
  readonly property int roomAboveLights: areaSection.count > 0 ? 8 : 0
  // Without lights, the way to the first must not lie below a low window.
  readonly property bool showsScenes: Window.height >= Theme.lowWindow || home.allLights.lightCount > 0

  // As high as what stands in it, and a little higher where there is room.
  readonly property int lowHeader: Window.height < Theme.lowestWindow ? 92 : 100
  readonly property int airBelowHeader: 4

  // What is left for each heading while the switches are in sight.
  function headingRoom(withLowHeader: bool, lines: int): real {
    const top = withLowHeader ? lowHeader : header.implicitHeight + airBelowHeader
    const room = Window.height - tabsHeight - top - updateNotice.height - rhythmNotice.height
                 - sceneSection.heightOf(lines) - areaSection.cardsHeight
                 - (noLights.visible ? noLights.height + Theme.gap : strip.heightToSwitches)
    return (room - roomAboveLights) / (areaSection.count > 0 ? 3 : 2)
  }

  Keys.onEscapePressed: event => {
    event.accepted = isEditing
    if (isEditing) home.setEditMode(false)
  }

  // qmllint disable unqualified
  Later {
    anchors.fill: parent
    anchors.topMargin: header.height - 20  // Its light comes from under the header's round corners.
    opacity: 0.7
    // Without colours the page is as dark as the window.
    wanted: page.home.hasBeenSeen && page.home.allLights.anyLightOn

    Backdrop { colors: page.home.allLights.anyLightOn ? page.home.allLights.gradientColors : [] }
  }
  HomeHeader {
    id: header
    allLights: page.home.allLights
    height: page.hasLowHeader ? page.lowHeader : implicitHeight
    home: page.home
    width: parent.width
    z: 1
    onAddRequested: addSheet.open()
  }
  Scroller {
    anchors.bottom: deleteGround.top
    anchors.top: header.bottom
    clip: page.isEditing
    interactive: contentHeight > height && !sceneSection.isCarrying && !editedStrip.isCarrying
                 && !strip.isHeld
    width: parent.width

    Column {
      id: content
      topPadding: page.hasLowHeader ? 0 : page.airBelowHeader
      width: parent.width

      FirmwareNoticeBanner {
        id: updateNotice
        message: page.home.firmwareNotice.message
        width: parent.width
        onDismissed: page.home.firmwareNotice.dismissVisibleNotices()
        onOpened: Navigator.open("/firmware-updates")
      }
      RhythmSyncBanner {
        id: rhythmNotice
        shown: page.home.allLights.anyInMusicMode
        width: parent.width
        onStopRequested: page.home.allLights.stopMusicMode()
      }
      SectionHeading {
        bottomPadding: 4  // The tiles keep a distance of their own.
        height: page.headingHeight
        text: Texts.text("scene")
        visible: page.showsScenes
        onTapped: page.home.tapHeading()

        SelectAllButton {
          all: page.home.scenes.allSelected
          buttonName: "home.edit.all_scenes"
          shown: page.isEditing
          onClicked: page.home.scenes.toggleSelectAll()
        }
      }
      SceneSection {
        id: sceneSection
        controller: page.home.scenes
        editing: page.isEditing
        hasLights: page.home.allLights.anyControllable
        lines: page.sceneLines
        previews: page.home.scenePreviews
        visible: page.showsScenes
        onLibraryRequested: page.home.openLibrary()
        onPhotoRequested: page.home.createSceneFromPhoto()
      }
      AreaSection {
        id: areaSection
        cards: page.home.areas
        enabled: !page.isEditing
        headingHeight: page.headingHeight
        // Rooms are not edited here: where there is little space, the lights take theirs.
        visible: count > 0 && !(page.isEditing && page.hasLowHeader)
        width: parent.width
      }
      SectionHeading {
        height: Math.min(page.usualHeading, page.headingHeight + page.roomAboveLights)
        text: Texts.text("home_Light")

        SelectAllButton {
          all: page.home.editedLights.allSelected
          buttonName: "home.edit.all_lights"
          shown: page.isEditing
          onClicked: page.home.editedLights.toggleSelectAll()
        }
      }
      Later {
        id: editedStrip
        readonly property bool isCarrying: (item as EditableDeviceGrid)?.isCarrying ?? false

        visible: page.isEditing && page.home.allLights.lightCount > 0
        wanted: visible
        width: parent.width
        z: item?.z ?? 0  // What is carried passes over all else.

        EditableDeviceGrid {
          contentX: page.home.scope.scrollPosition
          controller: page.home.editedLights
          model: page.isEditing ? page.home.scope.lights : null
          tileHeight: strip.height - 8
        }
      }
      PairedDeviceStrip {
        id: strip
        scope: page.home.scope
        visible: count > 0 && !page.isEditing
        width: parent.width
        onOpened: light => {
          page.home.scope.stripPlace = mapToItem(null, 0, 0).y
          page.home.openColorPicker(light)
        }
        onUpdateRequested: light => page.home.openFirmwareUpdate(light)
      }
      Later {
        id: noLights
        visible: wanted
        wanted: page.home.allLights.lightCount === 0
        width: parent.width

        NoLights {
          buttonName: "home.lights.add"
          topPadding: 16
        }
      }
    }
  }

  // Nothing to be chosen may lie where the bar that deletes it rises: the next click would be on it.
  BarGround {
    id: deleteGround
    anchors.bottom: parent.bottom
    height: page.isEditing ? deleteBar.height + 16 : 0
    visible: height > 0
    width: parent.width
  }
  DeleteBar {
    id: deleteBar
    Accessible.description: Array.from(page.home.editSelection).join(", ")
    shown: page.home.editSelection.length > 0
    onClicked: deletion.open()
  }
  LaterSheet {
    id: deletion

    ConfirmSheet {
      readonly property list<string> names: page.home.editSelection

      actionLabel: Texts.text("delete")
      message: {
        const more = names.length > 6 ? names.length - 5 : 0
        return Array.from(names).slice(0, names.length - more).join(", ") + (more ? " + " + more : "")
      }
      title: actionLabel
      onAboutToShow: note = page.home.deletionEndsPrograms() ? Texts.text("deleteEndsPrograms") : ""
      onConfirmed: page.home.deleteSelected()
    }
  }

  LaterSheet {
    id: addSheet

    Sheet {
      id: choice
      first: photo
      spokenName: Texts.text("add")
      onFinished: result => {
        if (result === "photo") page.home.createSceneFromPhoto()
        else if (result) Navigator.open(result)
      }

      SheetRow {
        id: photo
        objectName: "home.add.photo"
        text: Texts.text("addSceneFromAlbum")
        onClicked: choice.finish("photo")
      }
      Divider {}
      SheetRow {
        objectName: "home.add.light"
        text: Texts.text("addLight")
        onClicked: choice.finish("/scan")
      }
      Divider {}
      SheetRow {
        objectName: "home.add.room"
        text: Texts.text("area_add")
        onClicked: choice.finish("/area-editor")
      }
      Divider {}
      SheetRow {
        color: Theme.text54
        objectName: "home.add.cancel"
        text: Texts.text("cancel")
        onClicked: choice.close()
      }
    }
  }
}

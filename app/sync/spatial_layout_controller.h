#pragma once

#include <QSet>

#include "container.h"
#include "layout_preview_output.h"
#include "notices.h"
#include "spatial_layout_repository.h"
#include "spatial_placement.h"

// The selected light as the screen shows it.
struct SelectedPlacement {
  Q_GADGET
  QML_VALUE_TYPE(selectedPlacement)
  Q_PROPERTY(QString deviceId MEMBER deviceId)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QString place MEMBER place)
  Q_PROPERTY(QList<QColor> colors MEMBER colors)
  Q_PROPERTY(bool isStrip MEMBER isStrip)
  Q_PROPERTY(bool isLocked MEMBER isLocked)

 public:
  QString deviceId;  // Empty when none is selected.
  QString name;
  QString place;         // In words.
  QList<QColor> colors;  // None when all of it has the same.
  bool isStrip = false;  // It can be turned.
  bool isLocked = false;
  MountingPose pose = MountingPose::Planar;
  PlanarHeading heading = PlanarHeading::XAxis;
  bool isCableNear = true;

  bool operator==(const SelectedPlacement&) const = default;
};

// Arranges the lights in a room: which of them is selected, and how it is moved, raised and turned.
// Each step is stored at once, and the real lights show what is being done.
class SpatialLayoutController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString title READ title CONSTANT)
  Q_PROPERTY(QString layoutSubtitleKey READ layoutSubtitleKey CONSTANT)
  Q_PROPERTY(bool isMusic READ isMusic CONSTANT)

 public:
  enum Tab { Position, Height };
  Q_ENUM(Tab)
  OBSERVABLE(SpatialLayoutController, SpatialLayoutSession, session, storeSession)
  OBSERVABLE(SpatialLayoutController, QString, selectedDeviceId, storeSelectedDeviceId)
  // One of its parts; empty for none. No page chooses one yet.
  ADJUSTABLE(SpatialLayoutController, QString, selectedChannelId, setSelectedChannelId)
  OBSERVABLE(SpatialLayoutController, SelectedPlacement, selected, storeSelected)
  ADJUSTABLE(SpatialLayoutController, int, tab, setTab, Position)
  OBSERVABLE(SpatialLayoutController, bool, dragging, storeDragging, false)
  // Strips of which nobody has told yet which way they run.
  OBSERVABLE(SpatialLayoutController, bool, showsUnorientedBanner, storeShowsUnorientedBanner)

 public:
  struct Services {
    DeviceManager& devices;
    std::shared_ptr<LayoutPreviewOutput> output;
    Notices& notices;
    SpatialLayoutRepository repository;
  };
  // Without a list of lights the room holds all.
  explicit SpatialLayoutController(Services services, SpatialSyncMode mode = SpatialSyncMode::Tv,
                                   std::optional<QStringList> deviceIds = {});

  QString title() const { return session().title(); }
  QString layoutSubtitleKey() const;
  bool isMusic() const { return session().mode == SpatialSyncMode::Music; }
  Q_INVOKABLE QString picture(bool isVertical) const { return session().picture(isVertical); }

  // Empty for none. A light without a place changes nothing.
  Q_INVOKABLE void selectDevice(const QString& deviceId);
  Q_INVOKABLE void dismissUnorientedBanner();
  Q_INVOKABLE void selectUnoriented();
  Q_INVOKABLE void markOriented(const QString& deviceId);

  // ---- The pointer on the picture of the room. With `selects` it also chooses the light.
  Q_INVOKABLE void press(QPointF at, bool selects);
  // `raises`: up and down is the height, else the floor.
  Q_INVOKABLE void drag(QPointF to, QSizeF canvas, bool raises);
  Q_INVOKABLE void release(QSizeF canvas);
  Q_INVOKABLE void cancel();
  // The arrow keys: a small step to where they point.
  Q_INVOKABLE void step(int right, int up, bool raises);

  // Of the selected light, with the pointer.
  void moveSelected(double dx, double dy, double width, double height);
  void raiseSelected(double dy, double height);

  // Changes how a strip is put up: its pose, its heading or the side of its cable.
  void turn(const QString& deviceId, const PlacementChange& change);

  // None when there is nothing near enough.
  QString hitTestPlacement(QPointF point, QSizeF canvas) const;
  PlacementList unorientedStripPlacements() const;

 signals:
  // Somebody pulls at a light that can't be moved.
  void lockedPulled();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  struct Grip {
    QPointF from;
    QPointF last;
    bool selects;
  };

  void buildSession();
  SpatialPlacement newPlacement(const std::shared_ptr<BleDevice>& light, int index,
                                const StoredPlacement* stored) const;
  bool hasChannel(const QString& deviceId, const QString& channelId) const;
  void beginDrag(QSizeF canvas);
  void moveSelectedBy(const Vector3D& way);
  bool replacePlacement(int index, const SpatialPlacement& placement);
  bool persistLayout(const PlacementList& placements);
  void refreshSelected();
  void refreshPreviewColors(const QString& newlySelected = {});
  void refreshBanner();

  Services services_;
  const std::optional<QStringList> deviceIds_;
  // Of lights that are not shown here. They stay where they are.
  QList<StoredPlacement> otherPlacements_;
  QSet<QString> confirmedDeviceIds_;
  bool bannerDismissed_ = false;
  std::optional<Grip> grip_;
  // Where the pointer wants the light. Walls may hold it back, but it never gets stuck on them.
  std::optional<Vector3D> wanted_;
};

#pragma once

#include "color_write_session.h"

// Brings what a person picks to the lights while the pointer still moves. Each light is told one
// value at a time, and next the newest of those that have come meanwhile; a slow light keeps no
// other waiting. The last value always arrives: a light that could not take it is told once more.
class DraftWriteBack {
 public:
  DraftWriteBack(const DraftWriteBack&) = delete;
  DraftWriteBack& operator=(const DraftWriteBack&) = delete;

  // Gives up what is not final. What is on its way to a light still arrives.
  void reset();

  bool isIdle() const { return progress_->underWay == 0; }
  // Done when nothing is under way any more, whatever has become of it.
  QFuture<void> whenIdle();

 protected:
  struct Plan {
    LightingStep kind;
    QList<VersionedColorSlot> targets;
    ColorWriteValue value;
  };
  struct Write {
    DeviceList lights;
    // For these lights as they are now. No targets: none of them can take it.
    std::function<Plan(const DeviceList&)> plan;
    LooksOfLights shows;
    bool isFinal;
    // They leave their scene once a light has taken the value: together, or each departure would
    // make the others show it again.
    DeviceList leaving;
    // Whether a light still shows the value. None: nobody can tell.
    std::function<bool(const BleDevice&)> isShown = {};
  };

  DraftWriteBack(std::shared_ptr<ColorWriteSession> session, LightRegistry& lights,
                 DeviceStatusService& status, LightServices& services)
      : session_(std::move(session)), lights_(lights), status_(status), services_(services) {}
  ~DraftWriteBack() { reset(); }

  // The screens show it at once, until the lights have answered. A person is told of a light that
  // the last value has not reached.
  void start(const Write& write);
  // Those that can be told something now.
  DeviceList writable(const DeviceList& lights) const;
  // None while the light is unknown.
  static std::optional<LightEntry> entryOf(LightRegistry& lights, const BleDevice& light);

  const std::shared_ptr<ColorWriteSession> session_;
  LightRegistry& lights_;

 private:
  // Outlives the write-back while something is under way.
  struct Progress {
    int underWay = 0;
    std::optional<Deferred<void>> idle;
    QHash<const BleDevice*, int> newest;  // The last draft of each light.
  };

  void tell(Write write);
  bool isToldAlready(const Write& write, const Plan& plan) const;
  static std::shared_ptr<ColorDraft> begin(ColorWriteSession& session, const Plan& plan);
  using Wishes = std::vector<std::shared_ptr<void>>;
  static QCoro::Task<void> commit(std::shared_ptr<ColorWriteSession> session, Write write,
                                  Wishes shown, std::shared_ptr<ColorDraft> draft,
                                  std::shared_ptr<Progress> progress, LightServices& services);

  DeviceStatusService& status_;
  LightServices& services_;
  std::shared_ptr<ColorDraft> draft_;  // The newest.
  std::shared_ptr<Progress> progress_ = std::make_shared<Progress>();
};

#pragma once

#include "device_manager.h"
#include "navigator.h"
#include "paired_light_list.h"
#include "program_cache_repository.h"
#include "program_list.h"

struct ProgramEditorArguments;

// The programs of all lights, as their page shows them. Made with the first look at that page, it
// stays as long as the application and asks every light that comes within reach.
class ProgramsController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QAbstractItemModel* wakingLights READ wakingLights CONSTANT)
  OBSERVABLE(ProgramsController, bool, hasPrograms, storeHasPrograms, false)
  OBSERVABLE(ProgramsController, bool, loading, storeLoading, false)  // The lights are being asked.

 public:
  struct Services {
    DeviceManager& devices;
    DeviceStatusService& status;
    AppDatabase& database;
    Navigator& navigator;
    Container& container;
    Clock& clock;
    QAbstractItemModel* lightCards;  // All of them.
  };
  explicit ProgramsController(Services services);

  QAbstractItemModel* wakingLights() { return &wakingLights_; }
  Q_INVOKABLE ProgramList* programsOf(PairedLight* light);
  Q_INVOKABLE void refreshFromDevices();
  // Set for the next time that clocks show its time.
  Q_INVOKABLE void setProgramEnabled(PairedLight* light, int slot, bool enabled);

  // From the choice of what and the choice of a light to the editor.
  Q_INVOKABLE void openFunctionPicker();
  Q_INVOKABLE void openDevicePicker(timer_enums::WakeOrSleep type);
  Q_INVOKABLE void openNewProgram(timer_enums::WakeOrSleep type, PairedLight* light);
  Q_INVOKABLE void openProgramEditor(PairedLight* light, int slot);

 protected:
  void onInit() override;

 private:
  void followDevices();
  ProgramList* listOf(const std::shared_ptr<BleDevice>& device);
  void watch(ProgramList& list);
  void countPrograms();
  QCoro::Task<void> askAll();
  QCoro::Task<void> ask(std::shared_ptr<BleDevice> device);
  void openEditor(const ProgramEditorArguments& arguments);

  const Services services_;
  ProgramCacheRepository cache_;
  FittingLights wakingLights_;
  QList<ProgramList*> lists_;  // Its children.
};

#pragma once

#include "area_manager.h"
#include "container.h"
#include "navigator.h"
#include "notices.h"

// A light that one can put into a room.
struct AreaCandidate {
  Q_GADGET
  QML_VALUE_TYPE(areaCandidate)
  Q_PROPERTY(QString id MEMBER id)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QString otherArea MEMBER otherArea)
  Q_PROPERTY(bool hears MEMBER hears)
  Q_PROPERTY(bool mayLearnToHear MEMBER mayLearnToHear)

 public:
  QString id;
  QString name;
  QString otherArea;            // Where it is now, and would leave.
  bool hears = false;           // With its own microphone.
  bool mayLearnToHear = false;  // From the update that waits for it.

  bool operator==(const AreaCandidate&) const = default;
};

// What a room is called, what it is, and which lights are in it. Nothing counts until it is saved.
class AreaEditor : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its sheet")
  Q_PROPERTY(QStringList iconKeys READ iconKeys CONSTANT)
  Q_PROPERTY(bool isNew READ isNew CONSTANT)
  ADJUSTABLE(AreaEditor, QString, name, setName)
  OBSERVABLE(AreaEditor, QString, iconKey, storeIconKey, QStringLiteral("sofa"))
  OBSERVABLE(AreaEditor, QStringList, chosen, storeChosen)
  OBSERVABLE(AreaEditor, QList<AreaCandidate>, candidates, storeCandidates)

 public:
  struct Services {
    AreaManager& areas;
    DeviceManager& devices;
    Navigator& navigator;
    Notices& notices;
  };
  // Without an id the room is new.
  AreaEditor(Services services, const QString& areaId);

  static QStringList iconKeys();
  bool isNew() const { return isNew_; }

  // Also names a room that has no name of its own yet.
  Q_INVOKABLE void chooseIcon(const QString& key);
  Q_INVOKABLE void choose(const QString& deviceId, bool isChosen);
  // Closes the sheet, unless the room could not be saved.
  Q_INVOKABLE void save();

 protected:
  void onInit() override;

 private:
  void refreshCandidates();

  const Services services_;
  const bool isNew_;
  const QString areaId_;
};

#pragma once

#include <QObject>

#include "boot_loader.h"
#include "simulated_lamp.h"

// What can go wrong with a light, on demand.
struct LightFaults {
  bool wrongProof = false;           // It is not one of ours.
  bool badChecksum = false;          // In all that it says.
  bool refusesUnpaired = false;      // Until the system has paired with it.
  int losesLinkAtWrite = 0;          // At the nth write of a connection; 0: never.
  int losesOneWriteIn = 0;           // Though the link holds; 0: none.
  Clock::Milliseconds writeTime{0};  // On top of the usual time.
  // It does not answer to commands that begin so: code, then payload.
  QList<QByteArray> silentOn = {};
  // So often the system goes on showing the services that the light had before it changed them.
  int showsOldServices = 0;
};

// A light as the radio knows it: it advertises, lets somebody connect, and takes and gives bytes.
class SimulatedLight : public QObject {
  Q_OBJECT

 public:
  SimulatedLight(const LightModel& model, const LightKeys& keys, Clock& clock);

  const LightModel& model() const { return model_; }
  const QString& address() const { return model_.address; }
  const SimulatedLamp::Glow& glow() const { return lamp_.glow(); }
  const FirmwareImage& firmware() const { return lamp_.firmware(); }
  LightFaults faults;
  FirmwareFaults& firmwareFaults() { return bootLoader_.faults; }

  // At the mains. Without them it is silent, and the link is lost.
  void unplug();
  void plugIn();
  bool isPluggedIn() const { return pluggedIn_; }
  // A person at the light itself, with the command that does the same, or another program. Some
  // lights don't tell.
  void operate(const LightFrame& frame, bool tells = true);
  // Any bytes, as a notification.
  void say(const QByteArray& bytes);
  // What it still knows the next time.
  void write(QDataStream& memory) const;
  void read(QDataStream& memory);

  // ---- The radio's side

  bool isAdvertising() const { return pluggedIn_ && !connected_ && !silence_.isActive(); }
  // The given name comes with the second advertisement only.
  QString nextAdvertisedName();

  bool connectLink();
  void disconnectLink();
  bool isConnected() const { return connected_; }
  bool isPaired() const { return paired_; }
  void setPaired(bool paired) { paired_ = paired; }

  static constexpr int kLongestWrite = 244;
  enum class WriteAnswer { Taken, NeedsPairing, TooLong, Lost, LinkLost };
  WriteAnswer write(const QByteArray& bytes);

  // Somebody has told it that firmware comes, and has closed the link. Until then it is dark, and
  // takes nothing else. Without a transfer it shines again after two minutes.
  bool isAwaitingFirmware() const { return awaitsFirmware_; }
  WriteAnswer requestFirmwareStep(const QByteArray& request);
  WriteAnswer writeFirmware(const QByteArray& packet);

 signals:
  void notified(const QByteArray& bytes);
  void firmwareStepAnswered(const QByteArray& answer);
  void linkLost();
  // For the log: everything that is written to the light, and everything that it says.
  void bytesTravelled(bool toTheLight, const QByteArray& bytes);

 private:
  void receive(const LightFrame& frame);
  void authenticate(const QByteArray& payload);
  void reset();
  void awaitFirmware();
  void giveUpOnFirmware();
  void install(const FirmwareImage& image);
  void restart();
  void loseLink();
  void sayFrame(const LightFrame& frame);
  uint32_t proofOf(uint32_t seed) const;

  const LightModel model_;
  const LightKeys keys_;
  SimulatedLamp lamp_;
  BootLoader bootLoader_;
  bool awaitsFirmware_ = false;
  Timer silence_;   // While it restarts.
  Timer patience_;  // With somebody who promised firmware.
  QString name_;
  int advertisements_ = 0;
  bool pluggedIn_ = true;
  bool paired_ = false;
  bool connected_ = false;
  int writes_ = 0;  // In this connection, like all below.
  uint32_t seed_ = 0;
  bool trusts_ = false;
  bool expectsFirmware_ = false;  // Once the link has closed.
};

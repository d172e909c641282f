/*
 * Plays the radio side of a lamp, turning written bytes into frames for the lamp and the lamp's
 * frames into notifications. A write passes the checks for link, length and faults, is opened as a
 * frame, and reaches the lamp only after the two-step authentication of this connection. Losing
 * the link clears what belongs to it, and may hand control to the boot loader, which keeps the
 * lamp dark until an image is complete or patience runs out. Everything timed runs on the given
 * clock.
 */
#include "simulated_light.h"

#include <QRandomGenerator>
#include <algorithm>

using namespace std::chrono_literals;

SimulatedLight::SimulatedLight(const LightModel& model, const LightKeys& keys, Clock& clock)
    : model_(model),
      keys_(keys),
      lamp_(model, clock, [this](const LightFrame& frame) { sayFrame(frame); }),
      silence_(clock),
      patience_(clock),
      name_(model.name) {}

void SimulatedLight::unplug() {
  pluggedIn_ = false;
  lamp_.losePower();
  loseLink();
}

void SimulatedLight::plugIn() {
  // A second call changes nothing, so the advertisement count and the lamp are left as they are.
  if (std::exchange(pluggedIn_, true)) return;
  advertisements_ = 0;
  // A part of an image outlasts the loss of power, and the lamp then stays dark.
  awaitsFirmware_ = bootLoader_.holdsPart();
  if (!awaitsFirmware_) lamp_.regainPower();
}

void SimulatedLight::operate(const LightFrame& frame, bool tells) {
  if (!pluggedIn_ || awaitsFirmware_) return;
  tells ? lamp_.operate(frame) : lamp_.receive(frame);
}

void SimulatedLight::write(QDataStream& memory) const {
  memory << name_ << paired_;
  lamp_.write(memory);
  memory << awaitsFirmware_;
  bootLoader_.write(memory);
}

void SimulatedLight::read(QDataStream& memory) {
  // The order must match that of the writing, since the stream carries no names.
  memory >> name_ >> paired_;
  lamp_.read(memory);
  memory >> awaitsFirmware_;
  bootLoader_.read(memory);
  // The wait begins anew with the full two minutes.
  if (awaitsFirmware_) awaitFirmware();
}

QString SimulatedLight::nextAdvertisedName() {
  // The count starts again after each link and each plugging in. With the address
  // C4:5D:83:10:1A:2B the first name is "vantrel (1A2B)".
  const bool known = advertisements_++ > 0 && !name_.isEmpty();
  if (known) return name_;
  return QStringLiteral("vantrel (%1)").arg(QString(address()).remove(u':').right(4));
}

bool SimulatedLight::connectLink() {
  if (!isAdvertising()) return false;
  connected_ = true;
  writes_ = 0;
  trusts_ = false;
  expectsFirmware_ = false;
  // A new seed for each connection, so a proof from an earlier one does not fit.
  seed_ = QRandomGenerator::global()->generate();
  return true;
}

void SimulatedLight::disconnectLink() {
  connected_ = false;
  advertisements_ = 0;
  // This comes before the start below, so a boot loader that starts now is not told of the link
  // that has just ended.
  if (awaitsFirmware_) bootLoader_.onLinkEnded();
  if (std::exchange(expectsFirmware_, false)) {
    bootLoader_.start();
    awaitFirmware();
  }
}

void SimulatedLight::loseLink() {
  if (!connected_) return;
  disconnectLink();
  emit linkLost();
}

SimulatedLight::WriteAnswer SimulatedLight::write(const QByteArray& bytes) {
  if (!connected_) return WriteAnswer::LinkLost;
  if (bytes.size() > kLongestWrite) return WriteAnswer::TooLong;
  ++writes_;
  // Lost writes count too: with 3, the writes 3, 6 and 9 are lost, though none before
  // authentication is done.
  if (trusts_ && faults.losesOneWriteIn > 0 && writes_ % faults.losesOneWriteIn == 0) {
    return WriteAnswer::Lost;
  }
  emit bytesTravelled(true, bytes);
  if (faults.refusesUnpaired && !paired_) return WriteAnswer::NeedsPairing;
  if (writes_ == faults.losesLinkAtWrite) {
    loseLink();
    return WriteAnswer::LinkLost;
  }
  // The single byte that asks for trust has no frame. Taking it is the answer.
  if (const auto frame = LightFrame::open(bytes)) receive(*frame);
  return WriteAnswer::Taken;
}

void SimulatedLight::receive(const LightFrame& frame) {
  const QByteArray told = bytesOf(frame.command) + frame.payload;
  const auto isSilent = [&told](const QByteArray& start) { return told.startsWith(start); };
  // Compared with code and payload joined, so a fault can silence a whole command or just one of
  // its values.
  if (std::any_of(faults.silentOn.begin(), faults.silentOn.end(), isSilent)) return;
  if (frame.command == light_command::Authenticate) return authenticate(frame.payload);
  if (!trusts_) return;
  if (frame.command == light_command::Reset) {
    if (frame.payload == bytesOf(keys_.resetValue)) reset();
    return;
  }
  if (frame.command == light_command::FirmwareType) expectsFirmware_ = true;
  lamp_.receive(frame);
}

// Eight bytes open the exchange: the answer is the light's own seed and the proof of the first
// number in them. The other side must then send the proof of that seed. Anything else costs the
// link.
void SimulatedLight::authenticate(const QByteArray& payload) {
  if (payload.size() == 8) {
    const uint32_t proof = proofOf(longAt(payload, 0)) ^ (faults.wrongProof ? 1 : 0);
    sayFrame({light_command::Authenticate, bytesOf(seed_) + bytesOf(proof)});
  } else if (payload == bytesOf(proofOf(seed_))) {
    trusts_ = true;
  } else {
    loseLink();
  }
}

void SimulatedLight::reset() {
  name_.clear();
  paired_ = false;
  lamp_.forgetEverything();
  loseLink();
}

// ---- New firmware

void SimulatedLight::awaitFirmware() {
  awaitsFirmware_ = true;
  lamp_.losePower();
  patience_.startRepeating(2min, [this] { giveUpOnFirmware(); });
}

void SimulatedLight::giveUpOnFirmware() {
  if (!awaitsFirmware_ || bootLoader_.holdsPart()) return;
  // Cleared before the link goes, or the boot loader would be told that it ended.
  awaitsFirmware_ = false;
  patience_.stop();
  loseLink();
  lamp_.regainPower();
}

SimulatedLight::WriteAnswer SimulatedLight::requestFirmwareStep(const QByteArray& request) {
  if (!connected_) return WriteAnswer::LinkLost;
  emit bytesTravelled(true, request);
  awaitFirmware();  // With new patience.
  const QByteArray answer = bootLoader_.answer(request);
  if (!answer.isEmpty()) {
    emit bytesTravelled(false, answer);
    emit firmwareStepAnswered(answer);
  }
  if (const auto image = bootLoader_.takeImage()) {
    if (!bootLoader_.faults.keepsOldVersion) install(*image);
    restart();
  }
  return WriteAnswer::Taken;
}

void SimulatedLight::install(const FirmwareImage& image) {
  // A copy, because installing replaces what firmware() refers to.
  const FirmwareImage before = firmware();
  lamp_.install(image);
  if (firmware().type == before.type && firmware().number == before.number) return;
  name_.clear();
  paired_ = false;
  lamp_.forgetEverything();
}

void SimulatedLight::restart() {
  const auto shine = [this] { lamp_.regainPower(); };
  // First the link drops, then five seconds pass without advertisements, then the lamp shines.
  const auto fallSilent = [this, shine] {
    awaitsFirmware_ = false;
    patience_.stop();
    loseLink();
    silence_.start(5s, shine);
  };
  // Its last answer needs a moment to arrive.
  silence_.start(bootLoader_.faults.restartsWithoutAnswer ? 0ms : 100ms, fallSilent);
}

SimulatedLight::WriteAnswer SimulatedLight::writeFirmware(const QByteArray& packet) {
  if (!connected_) return WriteAnswer::LinkLost;
  if (packet.size() > kLongestWrite) return WriteAnswer::TooLong;
  emit bytesTravelled(true, packet);
  // The writer still gets Taken, and learns of the refusal by the lost link.
  if (!bootLoader_.take(packet)) loseLink();
  return WriteAnswer::Taken;
}

void SimulatedLight::sayFrame(const LightFrame& frame) {
  QByteArray bytes = frame.seal();
  if (faults.badChecksum) bytes.back() = char(bytes.back() ^ 1);
  say(bytes);
}

void SimulatedLight::say(const QByteArray& bytes) {
  if (!connected_) return;
  emit bytesTravelled(false, bytes);
  emit notified(bytes);
}

uint32_t SimulatedLight::proofOf(uint32_t seed) const {
  // Unsigned, so it wraps at 32 bits. Seed 5 with addend 3 and shift 2 gives 32.
  return (seed + keys_.authAddend) << keys_.authShift;
}

#include "moc_simulated_light.cpp"

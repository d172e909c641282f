#include "simulated_light.h"

#include <QRandomGenerator>
#include <algorithm>

SimulatedLight::SimulatedLight(const LightModel& model, const LightKeys& keys, Clock& clock)
    : model_(model),
      keys_(keys),
      lamp_(model, clock, [this](const LightFrame& frame) { sayFrame(frame); }),
      name_(model.name) {}

void SimulatedLight::unplug() {
  pluggedIn_ = false;
  lamp_.losePower();
  loseLink();
}

void SimulatedLight::plugIn() {
  if (std::exchange(pluggedIn_, true)) return;
  advertisements_ = 0;
  lamp_.regainPower();
}

void SimulatedLight::operate(const LightFrame& frame) {
  if (pluggedIn_) lamp_.operate(frame);
}

void SimulatedLight::write(QDataStream& memory) const {
  memory << name_ << paired_;
  lamp_.write(memory);
}

void SimulatedLight::read(QDataStream& memory) {
  memory >> name_ >> paired_;
  lamp_.read(memory);
}

QString SimulatedLight::nextAdvertisedName() {
  const bool known = advertisements_++ > 0 && !name_.isEmpty();
  if (known) return name_;
  return QStringLiteral("vantrel (%1)").arg(QString(address()).remove(u':').right(4));
}

bool SimulatedLight::connectLink() {
  if (!isAdvertising()) return false;
  connected_ = true;
  writes_ = 0;
  trusts_ = false;
  seed_ = QRandomGenerator::global()->generate();
  return true;
}

void SimulatedLight::disconnectLink() {
  connected_ = false;
  advertisements_ = 0;
}

void SimulatedLight::loseLink() {
  if (!connected_) return;
  disconnectLink();
  emit linkLost();
}

SimulatedLight::WriteAnswer SimulatedLight::write(const QByteArray& bytes) {
  if (!connected_) return WriteAnswer::LinkLost;
  if (bytes.size() > kLongestWrite) return WriteAnswer::TooLong;
  emit bytesTravelled(true, bytes);
  if (faults.refusesUnpaired && !paired_) return WriteAnswer::NeedsPairing;
  if (++writes_ == faults.losesLinkAtWrite) {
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
  if (std::any_of(faults.silentOn.begin(), faults.silentOn.end(), isSilent)) return;
  if (frame.command == light_command::Authenticate) return authenticate(frame.payload);
  if (!trusts_) return;
  if (frame.command == light_command::Reset) {
    if (frame.payload == bytesOf(keys_.resetValue)) reset();
    return;
  }
  lamp_.receive(frame);
}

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
  return (seed + keys_.authAddend) << keys_.authShift;
}

#include "moc_simulated_light.cpp"

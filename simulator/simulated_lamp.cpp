/*
 * Turns the commands given to a light into the state in glow_, and into frames spoken through
 * say_. receive() either answers a question or lets obey() change the state; operate() makes the
 * same change and then tells what became different. Code that changes how the light shines has to
 * end with measure(), so that the energy meter keeps up. A timer that fires starts a fade, which
 * computes each step from the time of the timers and ends when a command sets another way of
 * shining. write() and read() go through one shared list of fields.
 */
#include "simulated_lamp.h"

#include <algorithm>
#include <cmath>

namespace command = light_command;

namespace {

constexpr qsizetype kColorSize = 4;
constexpr qsizetype kColorCount = 5;
const QByteArray kWhite = QByteArray::fromHex("500d5439");
// Eight bytes, as showEffect() takes them: the second, 0xfe or 254, is full brightness, and the
// last four are the colour.
const QByteArray kCandle = QByteArray::fromHex("01fe0601") + kWhite;

QByteArray steps(double part, int full) {
  // The result is at least 1, even for a light at zero: of 254, a part of 0.5 gives 127, and 0.001
  // rounds to 0 and is raised to 1. A scale beyond 255 needs two bytes.
  const long value = std::clamp(std::lround(part * full), 1l, long(full));
  return full > 255 ? bytesOf(uint16_t(value)) : QByteArray(1, char(value));
}

// The cast matters because char may be signed, which would make 254 negative. A byte of 255 counts
// as full.
double partOf254(char value) { return std::min(1.0, uint8_t(value) / 254.0); }

// A value of 1.5 becomes 15000, as a 32-bit number.
QByteArray tenThousandths(double value) { return bytesOf(uint32_t(std::lround(value * 10000))); }

// The colours that a light brings along for the scenes it knows by number.
QByteArray presetColors(uint8_t scene) {
  static const QByteArray all =
      QByteArray::fromHex("a3d6547b8f5c68f573337ae14ccc99993852547b27ae11eb40001eb866663852");
  QByteArray chosen;
  for (int i = 0; i < kColorCount; ++i) {
    // Takes five neighbours out of the eight colours, starting at the scene's number and wrapping
    // round: scene 6 gets colours 6, 7, 0, 1 and 2.
    chosen += all.mid((scene + i) % (all.size() / kColorSize) * kColorSize, kColorSize);
  }
  return chosen;
}

}  // namespace

SimulatedLamp::SimulatedLamp(const LightModel& model, Clock& clock, Say say)
    : model_(model),
      say_(std::move(say)),
      firmware_{model.number, FirmwareImage::Zigbee, 0x0104},
      energy_(clock),
      timers_(clock, [this](const QByteArray& record) { runTimer(record); }),
      fading_(clock) {
  // Sets the first state too, and stands in the body because it uses the meter, the timers and the
  // fade, which have to exist by then.
  forgetEverything();
}

void SimulatedLamp::forgetEverything() {
  endFade();
  timers_.forgetAll();
  energy_.clear();
  glow_ = {.colors = kWhite.repeated(kColorCount), .effect = kCandle, .music = {}};
  powerReaction_ = QByteArray(1, 0);
  fadeTimes_ = QByteArray(2, 2);
  microphone_ = QByteArray(1, 0);
  // The entries made here also decide which commands the default branches of answer() and obey()
  // accept, as both pass over a command without one.
  for (const uint16_t setting : command::keptAsTold) kept_[setting] = QByteArray(1, 0);
  // Follows the loop, so that a zero from there cannot replace the length.
  kept_[command::StripLength] = QByteArray(1, char(model_.segments));
  measure();
}

void SimulatedLamp::install(const FirmwareImage& image) {
  if (image.type == FirmwareImage::Boot) {
    // Of a boot image only the version is kept; the running firmware stays what it was.
    bootVersion_ = image.version;
  } else {
    firmware_ = image;
  }
}

void SimulatedLamp::receive(const LightFrame& frame) {
  // A command the model does not understand gets no reply at all, not even an error.
  if (!model_.understands(frame.command)) return;
  if (isQuestion(frame)) {
    if (const auto payload = answer(frame)) say_({frame.command, *payload});
    return;
  }
  obey(frame);
  measure();
  // These are acknowledged with a single byte of 1, once they have been carried out. After other
  // commands nothing is sent here.
  switch (frame.command) {
    case command::FirmwareType:
    case command::ClearEnergy:
    case command::MusicFrame:
      say_({frame.command, QByteArray(1, 1)});
  }
}

void SimulatedLamp::operate(const LightFrame& frame) {
  const Glow before = glow_;
  obey(frame);
  measure();
  tell(frame.command);
  // Side effects are told as well. A colour set on a white light that is off tells Color, Mode and
  // Power, in this order; Power is left out here when it was the command itself and has been told
  // already.
  if (glow_.mode != before.mode) tell(command::Mode);
  if (glow_.on != before.on && frame.command != command::Power) tell(command::Power);
}

void SimulatedLamp::losePower() {
  endFade();
  // Without power not even the standby draw remains. The rest of glow_ stays, so that
  // regainPower() can bring it back.
  energy_.draw(0);
}

void SimulatedLamp::regainPower() {
  endFade();  // Its time came in between.
  glow_.music.clear();
  const bool asBefore = powerReaction_ == QByteArray(1, 1);
  // A single byte of 1 restores the former state. Otherwise the light turns on, and the length
  // decides how: one byte means white at full brightness, three bytes are brightness and kelvin,
  // five are brightness and one colour for all points.
  if (!asBefore) {
    glow_.on = true;
    glow_.brightness = powerReaction_.size() > 1 ? partOf254(powerReaction_[0]) : 1;
    glow_.mode = powerReaction_.size() == 5 ? Mode::Color : Mode::White;
    if (powerReaction_.size() == 3) glow_.kelvin = wordAt(powerReaction_, 1);
    if (powerReaction_.size() == 5) glow_.colors = powerReaction_.mid(1).repeated(kColorCount);
  }
  measure();
}

template <typename Lamp, typename Visitor>
void SimulatedLamp::visitMemory(Lamp& lamp, Visitor visit) {
  // One list serves both directions, so writing and reading cannot get out of step. Its order is
  // the stored format: a field moved or inserted shifts whatever follows when an older memory is
  // read.
  auto& glow = lamp.glow_;
  visit(glow.on, glow.brightness, glow.mode, glow.kelvin, glow.colors, glow.effect,
        glow.sceneBrightness, glow.sceneSpeed, glow.scenePlays, lamp.powerReaction_,
        lamp.fadeTimes_, lamp.microphone_, lamp.kept_[command::SwitchType],
        lamp.kept_[command::StripLength], lamp.firmware_.number, lamp.firmware_.type,
        lamp.firmware_.version, lamp.bootVersion_, lamp.fade_, lamp.fadesFrom_, glow.music);
}

void SimulatedLamp::write(QDataStream& memory) const {
  visitMemory(*this, [&memory](const auto&... value) { (memory << ... << value); });
  // read() has to fetch these two in the same order, after the shared fields.
  memory << energy_.usedByDay() << timers_.records();
}

void SimulatedLamp::read(QDataStream& memory) {
  visitMemory(*this, [&memory](auto&... value) { (memory >> ... >> value); });
  QMap<QDate, double> days;
  QList<QByteArray> records;
  memory >> days >> records;
  energy_.remember(days);
  // The repeating timer is not stored, so a fade that was under way needs this call to set it
  // going again.
  if (!fade_.isEmpty()) fade();
  std::sort(records.begin(), records.end());  // By their time, with which they begin.
  for (const QByteArray& record : records) timers_.restore(record);
  measure();
}

bool SimulatedLamp::isQuestion(const LightFrame& frame) const {
  // An empty payload is usually the question. Where a question has to name an entry, one byte does
  // so and longer payloads are orders. ClearEnergy is an order even when empty.
  switch (frame.command) {
    case command::ClearEnergy:
      return false;
    case command::FadeTime:
    case command::EnergyOfDay:
    case command::Timer:
      return frame.payload.size() == 1;
    default:
      return frame.payload.isEmpty();
  }
}

std::optional<QByteArray> SimulatedLamp::answer(const LightFrame& question) const {
  const uint8_t selector = question.payload.isEmpty() ? 0 : uint8_t(question.payload[0]);
  // Printed on the light, and different for each.
  const QByteArray digits = model_.address.toLatin1().replace(":", "");
  switch (question.command) {
    case command::Brightness:
      return brightnessBytes();
    case command::Color:
      return colorBytes();
    case command::Temperature:
      return temperatureBytes();
    case command::Version:
      return versionBytes();
    case command::SerialNumber:
      return digits.right(6);
    case command::PairingCode:
      // Reduces the address, read as a hexadecimal number, to ten digits and puts a 3 in front:
      // 00:00:00:00:00:0A gives 30000000010.
      return QByteArray::number(30000000000 + digits.toLongLong(nullptr, 16) % 10000000000);
    case command::QrCode:
      return "MT:Y.K90" + digits + "00";
    case command::Power:
      return QByteArray(1, glow_.on);
    case command::PowerReaction:
      return powerReaction_;
    case command::Timer:
      return timers_.record(selector);
    case command::Effect:
      return glow_.effect;
    case command::Mode:
      return QByteArray(1, char(glow_.mode));
    case command::FadeTime:
      // Any selector but 0 means the second time, and the answer names the entry as 0 or 1.
      return QByteArray(1, selector != 0) + fadeTimes_[selector != 0];
    case command::BootVersion:
      return bytesOf(bootVersion_);
    case command::ProtocolVersion:
      return bytesOf(uint16_t(3));
    case command::CurrentPower:
      return tenThousandths(energy_.watts());
    case command::EnergyToday:
      return tenThousandths(energy_.usedDaysAgo(0));
    case command::EnergyTotal:
      return tenThousandths(energy_.usedInAll());
    case command::EnergyOfDay:
      return tenThousandths(energy_.usedDaysAgo(selector));
    case command::TemperatureRange:
      // Reads the range without a check, so a model that understands this command has to have one.
      return QByteArray(1, model_.kelvinRange->second > 6500);
    case command::Microphone:
      return microphone_;
    case command::MusicColor:
      return QByteArray(1, 1);
    case command::SegmentCount:
      return QByteArray(1, char(model_.segments));
    default:
      // No value means silence, which differs from an answer with an empty payload.
      if (!kept_.contains(question.command)) return {};
      return kept_[question.command];
  }
}

void SimulatedLamp::tell(uint16_t command) {
  // Asks with an empty payload, so a command with a selector reports its entry 0.
  if (const auto payload = answer({command, {}})) say_({command, *payload});
}

void SimulatedLamp::obey(const LightFrame& frame) {
  const QByteArray& payload = frame.payload;
  const qsizetype size = payload.size();
  // Power and Brightness read the first byte unchecked. receive() treats their empty payloads as
  // questions, but callers of operate() have to pass at least one byte.
  switch (frame.command) {
    case command::Power:
      endFade();
      glow_.on = payload[0] == 1;
      break;
    case command::Brightness:
      // Two bytes count in ten-thousandths, one byte in 254ths: 5000 and 127 both mean half.
      // Setting the brightness also turns the light on, in the mode it had.
      glow_.brightness = size == 2 ? wordAt(payload, 0) / 10000.0 : partOf254(payload[0]);
      shineAs(glow_.mode);
      break;
    case command::Temperature:
      if (size != 2) break;
      glow_.kelvin = wordAt(payload, 0);
      if (const auto& range = model_.kelvinRange) {
        glow_.kelvin = std::clamp(glow_.kelvin, range->first, range->second);
      }
      shineAs(Mode::White);
      break;
    case command::Color:
      if (size % kColorSize == 0) showColors(payload);
      break;
    case command::Effect:
      if (size == 8) showEffect(payload);
      break;
    case command::PresetScene:
      if (size == 2) playScene(presetColors(uint8_t(payload[1])), payload[0], 6, true);
      break;
    case command::CustomScene:
      // Whole colours are followed by brightness, speed and whether the scene plays: 11 bytes are
      // two colours and these three. The second test turns away a payload without colours.
      if (size % kColorSize != 3 || size < kColorSize) break;
      playScene(payload.chopped(3), payload[size - 3], uint8_t(payload[size - 2]),
                payload[size - 1] == 1);
      break;
    case command::MusicFrame:
      endFade();
      // The last byte is not kept. The mode stays untouched, so the light is back in it once the
      // music is cleared.
      glow_.music = payload.chopped(1);
      glow_.on = true;
      break;
    case command::Microphone:
      microphone_ = payload;
      if (payload == QByteArray(1, 0)) glow_.music.clear();
      break;
    case command::Timer:
      setTimer(payload);
      break;
    case command::SetClock:
      if (size == 4) timers_.setClock(longAt(payload, 0));
      break;
    case command::FadeTime:
      if (size == 2) fadeTimes_[payload[0] != 0] = payload[1];
      break;
    case command::PowerReaction:
      powerReaction_ = payload;
      break;
    case command::ClearEnergy:
      energy_.clear();
      break;
    default:
      if (kept_.contains(frame.command)) kept_[frame.command] = payload.first(1);
  }
}

void SimulatedLamp::shineAs(Mode mode) {
  // A fade still running would overwrite the new brightness at its next step.
  endFade();
  glow_.on = true;
  glow_.mode = mode;
  glow_.music.clear();
}

// Stores five colours, 20 bytes: A and B become A B B B B, and of seven the last two are cut off.
void SimulatedLamp::showColors(const QByteArray& colors) {
  // A light with fewer points shows the last colour on the rest.
  glow_.colors =
      (colors + colors.right(kColorSize).repeated(kColorCount)).first(kColorCount * kColorSize);
  shineAs(Mode::Color);
}

void SimulatedLamp::showEffect(const QByteArray& effect) {
  glow_.effect = effect;
  glow_.brightness = partOf254(effect[1]);
  shineAs(Mode::Effect);
}

void SimulatedLamp::playScene(const QByteArray& colors, char brightness, uint8_t speed,
                              bool plays) {
  showColors(colors);
  // Has to follow showColors(), which sets the mode to Color.
  shineAs(Mode::Scene);
  glow_.brightness = partOf254(brightness);
  glow_.sceneBrightness = uint8_t(brightness);
  glow_.sceneSpeed = speed;
  glow_.scenePlays = plays;
}

void SimulatedLamp::setTimer(const QByteArray& payload) {
  // The length tells the two orders apart: ten bytes set a timer, two remove the one named by the
  // first byte. Other lengths change nothing.
  if (payload.size() == 10) timers_.set(payload);
  if (payload.size() == 2) timers_.remove(uint8_t(payload[0]));
}

void SimulatedLamp::runTimer(const QByteArray& record) {
  const bool wakes = record[4] == 1;
  // A timer for sleep has nothing to do when the light is already off.
  if (!wakes && !glow_.on) return;
  shineAs(wakes ? Mode::Wake : Mode::Sleep);
  fadesFrom_ = wakes ? 0 : glow_.brightness;
  // Set after shineAs(), which clears it. From here on fade() reads its start, direction and
  // minutes from this record.
  fade_ = record;
  tell(command::Power);
  tell(command::Mode);
  fade();
}

// Up from the dimmest glow to full, or down until the light is off. How far it is by now, the clock
// tells, so that the light fades on while the program is closed.
void SimulatedLamp::fade() {
  constexpr int kSteps = 100;
  const bool wakes = fade_[4] == 1;
  const int64_t seconds = 60 * uint8_t(fade_[5]);
  // Ten minutes are 600 seconds, so 150 seconds after the start a quarter is done: waking has
  // reached 0.25, and falling asleep from 0.8 has come down to 0.6. Clamping covers a time before
  // the start or long after the end.
  const double done =
      std::clamp(double(timers_.now() - longAt(fade_, 0)) / double(seconds), 0.0, 1.0);
  glow_.brightness = fadesFrom_ + done * ((wakes ? 1 : 0) - fadesFrom_);
  if (done < 1) {
    const Clock::Milliseconds step = std::chrono::seconds(seconds);
    // A hundred steps make 6 seconds each for ten minutes. The timer calls this method itself, so
    // it must not be started anew at each step.
    if (!fading_.isActive()) fading_.startRepeating(step / kSteps, [this] { fade(); });
  } else {
    glow_.on = wakes;
    if (!wakes) glow_.brightness = fadesFrom_;  // For when somebody turns it on again.
    endFade();
    tell(command::Brightness);
    tell(command::Power);
  }
  measure();
}

void SimulatedLamp::endFade() {
  fade_.clear();
  fading_.stop();
}

void SimulatedLamp::measure() {
  constexpr double kStandby = 0.3;
  // A 10 W light at half brightness draws 5 W. At one percent it would be 0.1 W, which is raised
  // to the standby value that a light turned off draws too.
  energy_.draw(glow_.on ? std::max(kStandby, model_.watts * glow_.brightness) : kStandby);
}

QByteArray SimulatedLamp::versionBytes() const {
  return QByteArray()
             .append(char(model_.colorPoints))
             .append(char(model_.type))
             .append(char(model_.icon)) +
         bytesOf(firmware_.version) + bytesOf(uint16_t(0x0001)) + firmware_.number +
         char(firmware_.type);
}

QByteArray SimulatedLamp::brightnessBytes() const {
  return steps(glow_.brightness, model_.fineBrightness ? 10000 : 254);
}

QByteArray SimulatedLamp::colorBytes() const {
  // In a scene the colours are followed by the same three settings that CustomScene takes, 23
  // bytes in place of 20.
  if (glow_.mode != Mode::Scene) return glow_.colors;
  return glow_.colors + char(glow_.sceneBrightness) + char(glow_.sceneSpeed) +
         char(glow_.scenePlays);
}

QByteArray SimulatedLamp::temperatureBytes() const {
  // The answer is two bytes without a range, and six with its lower and upper end.
  if (!model_.kelvinRange) return bytesOf(glow_.kelvin);
  return bytesOf(glow_.kelvin) + bytesOf(model_.kelvinRange->first) +
         bytesOf(model_.kelvinRange->second);
}

#pragma once

#include <QByteArray>
#include <QDataStream>
#include <functional>

#include "energy_meter.h"
#include "firmware_image.h"
#include "light_model.h"
#include "light_timers.h"

// What a light does with the commands of somebody it trusts.
class SimulatedLamp {
 public:
  enum class Mode : uint8_t { Scene, White, Color, Effect, Sleep, Wake };

  // All that can be seen of it.
  struct Glow {
    bool on = true;
    double brightness = 1;  // 0..1
    Mode mode = Mode::White;
    uint16_t kelvin = 4000;
    QByteArray colors;              // Five, 4 bytes each: x, y.
    QByteArray effect;              // 8 bytes: kind, brightness, speed, whether it plays, colour.
    uint8_t sceneBrightness = 254;  // Told with the scene. It may have been dimmed since.
    uint8_t sceneSpeed = 6;
    bool scenePlays = false;
    QByteArray music;  // 6 bytes a segment, while somebody makes the light dance.
  };

  using Say = std::function<void(const LightFrame&)>;

  SimulatedLamp(const LightModel& model, Clock& clock, Say say);

  void receive(const LightFrame& frame);
  // The same, done by hand at the light itself: it tells what has changed without being asked.
  void operate(const LightFrame& frame);

  void losePower();
  void regainPower();
  void forgetEverything();  // But its firmware.
  void install(const FirmwareImage& image);
  const FirmwareImage& firmware() const { return firmware_; }
  // What it still knows the next time.
  void write(QDataStream& memory) const;
  void read(QDataStream& memory);

  const Glow& glow() const { return glow_; }

 private:
  template <typename Lamp, typename Visitor>
  static void visitMemory(Lamp& lamp, Visitor visit);
  bool isQuestion(const LightFrame& frame) const;
  std::optional<QByteArray> answer(const LightFrame& question) const;
  void tell(uint16_t command);
  void obey(const LightFrame& frame);

  void shineAs(Mode mode);
  void showColors(const QByteArray& colors);
  void showEffect(const QByteArray& effect);
  void playScene(const QByteArray& colors, char brightness, uint8_t speed, bool plays);
  void setTimer(const QByteArray& payload);
  void runTimer(const QByteArray& record);
  void fade();
  void endFade();
  void measure();

  QByteArray versionBytes() const;
  QByteArray brightnessBytes() const;
  QByteArray colorBytes() const;
  QByteArray temperatureBytes() const;

  const LightModel model_;
  Say say_;
  FirmwareImage firmware_;
  uint16_t bootVersion_ = 0x0102;
  Glow glow_;
  QByteArray powerReaction_;
  QByteArray fadeTimes_;  // When turned off, when turned on.
  QByteArray microphone_;
  QMap<uint16_t, QByteArray> kept_;  // By command.
  EnergyMeter energy_;
  LightTimers timers_;
  // While it wakes somebody or lulls them to sleep: the timer, and how bright the light was.
  QByteArray fade_;
  double fadesFrom_ = 0;
  Timer fading_;
};

#pragma once

#include <QSet>

#include "scene_model.h"

// A scene while a person makes or changes it. What lights can't do is not in it.
struct SceneDraft {
  QString name;
  QList<SceneColorPoint> colors;  // As they follow each other on a light.
  int colorTemperature = 4000;
  double brightness = 1;  // 0.0001..1
  int speed = 9;          // 1..12
  bool autoPlay = false;
  QSet<QString> deviceIds;  // The lights that take part.

  // Brings every value into its range.
  static SceneDraft create(SceneDraft values);
  static double clampBrightness(double brightness);

  // Whether a person would see a difference: spaces round the name and the last digits of a
  // brightness or a colour are none.
  bool differsFrom(const SceneDraft& other) const;
};

// What a scene was, and what has become of it since. The changes answer whether they were any.
class SceneEditSession {
 public:
  explicit SceneEditSession(const SceneDraft& draft) : initialDraft_(draft), currentDraft_(draft) {}

  const SceneDraft& currentDraft() const { return currentDraft_; }
  bool isDirty() const { return currentDraft_.differsFrom(initialDraft_); }

  bool setName(const QString& name);  // An empty one is none.
  bool setBrightnessPercent(double percent);
  bool setSpeed(int speed);
  bool setAutoPlay(bool autoPlay);
  bool setColors(const QList<SceneColorPoint>& colors);
  bool setLightsChecked(const QStringList& deviceIds, bool checked);
  // Each light takes the colour of the next.
  bool rotateColors();

  bool reset() { return replaceCurrent(initialDraft_); }
  // It was saved like this.
  void rebaseline() { initialDraft_ = currentDraft_; }
  // Elsewhere, with other colours, their brightness and perhaps more lights.
  void rebaseline(const SceneDraft& saved);

 private:
  bool replaceCurrent(const SceneDraft& draft);

  SceneDraft initialDraft_;
  SceneDraft currentDraft_;
};

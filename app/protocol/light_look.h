#pragma once

#include <functional>

#include "command_type.h"
#include "light_values.h"
#include "scene_view_model.h"

// What a light shows, as one value.
//
// `mode` says which of the contents shines; the others are the last of their kind. The functions
// leave one content for another, and no trace of the old one that could be taken for the new.
struct LightLook {
  bool power = false;
  double brightness = 1;                    // 0..1
  std::optional<LightMode> mode;            // None: nobody knows.
  std::optional<LightMode> modeBeforeFade;  // Of what the last fade has followed.
  std::optional<QList<PickedColor>> colors;
  std::optional<int> colorTemperature;  // Kelvin.
  std::optional<EffectSelection> effect;
  // What it showed until it began to play its effect; null when nobody knows.
  std::shared_ptr<const LightLook> beforeEffect;
  // The scene that the light belongs to. It may have been edited since the light took it, which is
  // why that is kept beside it, as long as the light shows exactly that.
  std::shared_ptr<SceneViewModel> scene;
  std::optional<SceneModel> takenScene;
  bool scenePlaying = false;
  int sceneSpeed = 6;
  // Something lies over all this for a while: frames of music, or a colour to know lights apart.
  bool isCovered = false;

  bool operator==(const LightLook&) const = default;

  // A light in these colours may still belong to a scene: one edits it so.
  void showColors(const QList<PickedColor>& picked);
  void showTemperature(int kelvin);
  void showEffect(const EffectSelection& selection);
  void showScene(const std::shared_ptr<SceneViewModel>& of, const SceneModel& model, bool playing);
  void leaveScene();
  // One that shines white only shows a white instead of the scene, and takes part in it all the
  // same.
  void showWhiteOf(const SceneModel& model, int kelvin);
  // Whether it is known for sure: the light took it in this session, and has not left it since.
  bool isInScene() const { return power && takenScene; }

  // What the light tells by itself. Some of it says that it shows something else by now.
  void hearMode(LightMode told);
  void hearColors(const QList<PickedColor>& told);
  // Its colours, which it has told before, are those of a scene. One that was away may return with
  // its own.
  void hearScene(int speed, bool playing);
  void hearTemperature(int kelvin);
  // In one byte, which is too coarse for the dimmest glow: what is known more finely stays.
  void hearCoarseBrightness(double told);

  // What it shows when its effect is stopped: the same as before, or else its colours without it.
  LightLook withoutEffect() const;

  // Whether nobody has changed it in between.
  bool isLike(const LightLook& other) const;
  bool showsLike(const LightLook& other) const;  // But for power and brightness.
  // The same for a light that was away, as far as it can tell: it has no name for scenes. Unless we
  // are sure of what it showed when it left, any colours will do.
  bool mayStillBe(const LightLook& left, bool isSure) const;
  // Whether it looks as a light does that has just got its power back.
  bool isAfterPowerCut(const PowerOnSettings& settings) const;
  // Frames have colours and a brightness of their own, and a light may tell those.
  bool mayOnlyTellItsCover(CommandType told, const LightLook& next) const;

 private:
  void beginEffect();
  // In a scene that the lights know by number. What they tell then of colours and movement is not
  // what shines.
  bool isInProgram() const;
};

// What becomes of a light's look.
using LookChange = std::function<void(LightLook&)>;
// None: it only dims the light, or switches it.
std::optional<LightMode> modeChosenBy(const LookChange& change);
bool onlyDims(const LookChange& change);

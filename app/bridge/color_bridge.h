#pragma once

#include "hue_cpp_picker_mapper.h"
#include "hue_spatial_native_ffi.h"
#include "picker_path.h"
#include "smooth_gradient.h"
#include "special_sessions.h"
#include "standard_palette_joint_inverse.h"
#include "temperature_colors.h"

class QQmlEngine;

// All that the application asks the colour library. One object, owned by the application's context.
struct ColorBridge {
  explicit ColorBridge(const QStringList& places = ColorLibrary::usualPlaces()) : library(places) {}

  // Lights must be understood even where the library is missing: these two never fail, and answer a
  // colour that is near enough.
  QColor colorOfKelvin(int kelvin);
  PickedColor colorOfXy(XyPoint xy);

  // For items that draw colours: the bridge behind their QML engine, null where there is none, and
  // its way between colours over the wheel, which is empty then.
  static ColorBridge* behind(const QObject* item);
  static WheelGradient gradientFor(const QObject* item);
  void attachTo(QQmlEngine& engine);

  ColorLibrary library;
  HueCppPickerMapper mapper{library};
  PickerPathBinding paths{library};
  TemperatureFunctionBindings temperatures{library};
  SpecialSessionRegistry sessions{mapper};
  HueSpatialNativeFfi screen{library};
  StandardPaletteJointInverse standardInverse{mapper};
};

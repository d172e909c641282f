#pragma once

#include "hue_cpp_picker_mapper.h"
#include "hue_spatial_native_ffi.h"
#include "picker_path.h"
#include "smooth_gradient.h"
#include "special_sessions.h"
#include "temperature_colours.h"

class QQmlEngine;
struct LightServices;

// All that the application asks the colour library. One object, owned by the application's context.
struct ColourBridge {
  explicit ColourBridge(const QStringList& places = ColourLibrary::usualPlaces())
      : library(places) {}

  // Lights must be understood even where the library is missing, so here its failures turn into
  // colours that are near enough. This object must outlive the services.
  void serve(LightServices& services);

  // For items that draw gradients: the wheel's way between colours, from the bridge behind their
  // QML engine. Empty where there is none.
  static WheelGradient gradientFor(const QObject* item);
  void attachTo(QQmlEngine& engine);

  ColourLibrary library;
  HueCppPickerMapper mapper{library};
  PickerPathBinding paths{library};
  TemperatureFunctionBindings temperatures{library};
  SpecialSessionRegistry sessions{mapper};
  HueSpatialNativeFfi screen{library};
};

#pragma once

#include "color_bridge.h"
#include "image_picker.h"
#include "navigator.h"
#include "notices.h"

struct PhotoSceneServices {
  ImagePicker pickImages;
  ColorBridge& colors;
  Navigator& navigator;
  Notices& notices;
};

// A person chooses a photo, sees its colours, and goes on to the editor of a new scene.
QCoro::Task<void> createSceneFromPhoto(PhotoSceneServices services);

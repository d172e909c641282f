#pragma once

#include <QCoroTask>

#include "http_client.h"
#include "library_scene.h"

// The pictures of library scenes, as what a kept scene gets its thumbnail from.
class LibraryCovers {
 public:
  explicit LibraryCovers(Clock& clock);

  // The file's bytes. Empty when there is none to be had within a few seconds.
  QCoro::Task<QByteArray> loadTemplateCover(LibraryScene scene);

 private:
  Clock& clock_;
  HttpClient http_;
};

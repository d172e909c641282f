#pragma once

#include <QCoroTask>

#include "http_client.h"
#include "scene_group.h"

enum class SceneLibraryQueryErrorCode { InvalidPayload, EmptyResponse, NetworkError, Timeout };

struct SceneLibraryQueryError {
  SceneLibraryQueryErrorCode code;
  QString message;

  QString toString() const;  // For the log.
};

// What the vendor's server says when it is asked for the scene library.
struct SceneLibraryApiResponse {
  QList<SceneGroup> groups = {};
  QString version = {};  // To ask the next time whether anything is new.
  bool notModified = false;
  std::optional<SceneLibraryQueryError> failure = {};
};

class SceneLibraryApiClient {
 public:
  // `groupsUrl` is asked before each request; an empty one means that there is no server.
  SceneLibraryApiClient(Clock& clock, std::function<QUrl()> groupsUrl,
                        ColorPointFromXy colorPointFromXy);

  // Never throws. `language` is that of the names; `version` that of the groups one has already.
  QCoro::Task<SceneLibraryApiResponse> fetchRemoteSceneGroups(QString language, QString version);

 private:
  SceneLibraryApiResponse read(const HttpAnswer& answer) const;

  HttpClient http_;
  const std::function<QUrl()> groupsUrl_;
  const ColorPointFromXy colorPointFromXy_;
};

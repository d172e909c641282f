#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// Groups of lights that follow the same music by themselves.
namespace rhythm_group_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(RhythmGroupEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class RhythmGroupOperation { Unknown = -1, Idle = 0, Forming, Joining, Leaving };
Q_ENUM_NS(RhythmGroupOperation)

enum class RhythmGroupLastResult {
  Unknown = -1,
  Ok = 0,
  BusyOrRejected,
  NetworkOrRoleMismatch,
  RadioFailed,
  Timeout,
  StorageFailed
};
Q_ENUM_NS(RhythmGroupLastResult)

enum class RhythmGroupNetworkRole {
  Unknown,
  NotJoined,
  ExternalGateway,
  PrivateLeader,
  PrivateFollower
};
Q_ENUM_NS(RhythmGroupNetworkRole)

enum class RhythmGroupMusicRole { Unknown = -1, Unassigned = 0, Leader, Follower };
Q_ENUM_NS(RhythmGroupMusicRole)

enum class RhythmGroupParseErrorKind {
  UnknownPrefix,
  InvalidLength,
  UnsupportedProtocolVersion,
  InvalidRegisteredCount
};
Q_ENUM_NS(RhythmGroupParseErrorKind)

}  // namespace rhythm_group_enums
using namespace rhythm_group_enums;

/*
 * Names the states and failures that the search, the pairing and the page pass to one another,
 * registered so that QML can use them as well.
 */
#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// How far a new light has come, and what went wrong.
namespace adding_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(AddingEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class ScanFlowPhase {
  Idle,
  Scanning,
  CandidateFound,
  // Stands for the pairing phases Preparing, PhysicalConnecting and Cleanup alike.
  Connecting,
  Authorizing,
  Initialized,
  Ready
};
Q_ENUM_NS(ScanFlowPhase)

enum class CommissioningProblem {
  // The numbers are written out, and 4 is not in use.
  None = 0,
  BluetoothDisabled = 1,
  PermissionDenied = 2,
  LocationServiceDisabled = 3,
  NeedsPowerCycle = 5,
  ScanTimeout = 6,
  ScanFailed = 7,
  ConnectionTimeout = 8,
  AuthorizationFailed = 9,
  Unknown = 10,
  NotStored = 11
};
Q_ENUM_NS(CommissioningProblem)

enum class PairingSessionPhase {
  Idle,
  // Set by ScanController before a PairingSession exists, as Persisting, Success and Failure are
  // set after it has ended.
  Preparing,
  PhysicalConnecting,
  ProtocolSettingUp,
  PairingCommand,
  Authenticating,
  Initializing,
  Persisting,
  Success,
  Failure,
  Cleanup
};
Q_ENUM_NS(PairingSessionPhase)

enum class PairingFailureStage {
  PhysicalConnection,
  ProtocolSetup,
  PairCommand,
  Authentication,
  // Also the stage given for a cancelled session, whichever step it had reached.
  Cleanup,
  Unknown
};
Q_ENUM_NS(PairingFailureStage)

enum class PairingFailureCause {
  Timeout,
  Disconnected,
  AuthRejected,
  PermissionDenied,
  Cancelled,
  Unknown
};
Q_ENUM_NS(PairingFailureCause)

}  // namespace adding_enums
using namespace adding_enums;

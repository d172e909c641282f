#pragma once

#include <QCoroTask>

class DebugLog;
class Storage;

// Packs the log files of the last days into one file for the support, away from the event loop.
// Empty when there are none or when that fails.
QCoro::Task<QString> compressLogs(DebugLog& log, const Storage& storage);

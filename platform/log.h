#pragma once

#include <QString>

// One line for the developer and the support: to the console, and to the log file of the day once
// the application has started. Begins with the class in brackets: "[ScanController] ...".
void appLog(const QString& line);

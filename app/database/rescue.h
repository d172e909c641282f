#pragma once

#include <QString>

// Puts a damaged database aside, as "….broken", and in its place a new one with all rows that can
// still be read. When that fails, with SqliteError, the damaged file stays where it is.
void replaceDamagedFile(const QString& file);

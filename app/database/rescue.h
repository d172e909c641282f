#pragma once

#include <QString>

// Puts a damaged database aside, as "….broken", and in its place a new one with all rows that can
// still be read. SqliteError when the disk doesn't let it; the damaged file is there all the same,
// under one of the two names.
void replaceDamagedFile(const QString& file);

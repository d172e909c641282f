#include "desktop_rhythm_layout_placements_dao.h"

using Placement = db::DesktopRhythmLayoutPlacement;

QList<Placement> DesktopRhythmLayoutPlacementsDao::selectSessionRows(
    const QString& sessionId) const {
  return database_.select<Placement>(QStringLiteral("WHERE session_id = ? ORDER BY device_id"),
                                     {sessionId});
}

void DesktopRhythmLayoutPlacementsDao::replaceSessionRows(const QString& sessionId,
                                                          const QList<Placement>& rows) {
  Transaction transaction(database_.sqlite());
  database_.sqlite().execute(
      QStringLiteral("DELETE FROM desktop_rhythm_layout_placements WHERE session_id = ?"),
      {sessionId});
  for (const Placement& row : rows) database_.insert(row);
  transaction.commit();
}

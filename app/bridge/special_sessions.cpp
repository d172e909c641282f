/*
 * Registers a palette with the mapper under its token and hands out a session that asks all later
 * questions under that token. Registry and sessions hold only a reference to the mapper, which
 * must outlive them. A question without an answer becomes an exception that names both the
 * question and the token.
 */
#include "special_sessions.h"

#include <cmath>
#include <numbers>

#include "log.h"
#include "oklab.h"

namespace {

// Such as "#0@270.0=#FF0000": its number, where it lies, and what colour it has.
QString formatPaletteEntry(const PaletteAnchor& anchor, qsizetype index) {
  const QPointF point = anchor.displayPoint;
  double degrees = std::atan2(point.y(), point.x()) * 180 / std::numbers::pi;
  // atan2 gives -180 to 180 degrees: a point at (0, -1) comes out as -90 and is written as 270.0.
  if (degrees < 0) degrees += 360;
  return QStringLiteral("#%1@%2=%3")
      .arg(index)
      .arg(degrees, 0, 'f', 1)
      .arg(anchor.color.name(QColor::HexRgb).toUpper());
}

// A wheel fades to white in its middle by itself. White on its rim would get a direction, and with
// it a golden sector that nobody picked.
QList<PaletteAnchor> withoutWhites(const QList<PaletteAnchor>& anchors) {
  QList<PaletteAnchor> colorful;
  for (const PaletteAnchor& anchor : anchors) {
    if (OklchColor::fromColor(anchor.color).chroma >= 0.03) colorful.append(anchor);
  }
  // If nothing but near greys was given, all are kept, so that the palette does not end up empty.
  return colorful.isEmpty() ? anchors : colorful;
}

template <typename Answer>
Answer answerOf(const std::optional<Answer>& answer, const char* question, const QString& token) {
  if (answer) return *answer;
  throw std::runtime_error(std::string("Missing native special session ") + question +
                           " for token=" + token.toStdString());
}

}  // namespace

QColor NativeSpecialPaletteSession::displayPointToColor(QPointF point) const {
  return answerOf(mapper_.specialSessionPointToColor(token_, point), "point->rgb", token_);
}

XyPoint NativeSpecialPaletteSession::displayPointToXy(QPointF point) const {
  return answerOf(mapper_.specialSessionPointToXy(token_, point), "point->xy", token_);
}

QPointF NativeSpecialPaletteSession::xyToDisplayPoint(XyPoint xy) const {
  return answerOf(mapper_.specialSessionXyToPoint(token_, xy), "xy->point", token_);
}

QPointF NativeSpecialPaletteSession::colorToDisplayPoint(const QColor& color) const {
  return answerOf(mapper_.specialSessionColorToPoint(token_, color), "rgb->point", token_);
}

const NativeSpecialPaletteSession& SpecialSessionRegistry::specialSessionFor(
    const QString& token, const QList<PaletteAnchor>& anchors) {
  // A known token is answered without a look at the anchors, even if they differ from those it was
  // registered with.
  if (const auto known = sessions_.find(token); known != sessions_.end()) return known->second;
  // Only the library's list loses its whites; the log and the session keep all anchors.
  const bool registered = mapper_.upsertSpecialSession(token, withoutWhites(anchors));
  QStringList palette;
  for (const PaletteAnchor& anchor : anchors) {
    palette.append(formatPaletteEntry(anchor, palette.size()));
  }
  appLog(QStringLiteral("[SPC_RT_DIAG] build token=%1 anchors=%2 registered=%3")
             .arg(token)
             .arg(anchors.size())
             .arg(registered ? QStringLiteral("true") : QStringLiteral("false")));
  appLog("[SPC_RT_DIAG] palette " + palette.join(' '));
  // Thrown before the session is stored, so the token stays unknown and the next call registers it
  // again.
  if (!registered) {
    throw std::runtime_error("Failed to register native special session for token=" +
                             token.toStdString());
  }
  // An unordered_map does not move its elements when it grows, so this reference holds as long as
  // the registry does.
  return sessions_.try_emplace(token, mapper_, token, anchors).first->second;
}

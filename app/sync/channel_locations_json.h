#pragma once

#include "spatial_layout_record.h"

// What a stored light has besides its place, as one text: how far it reaches, its channels, and the
// channels that several lights share.
struct ChannelLocations {
  std::optional<ServiceGeometry> serviceGeometry;
  QList<ChannelLocation> channels;
  QList<LogicalChannel> logicalChannels;
  bool operator==(const ChannelLocations&) const = default;
};

QString encodeChannelLocationsJson(const ChannelLocations& locations);
// A part that can't be read is empty; the others still count.
ChannelLocations decodeChannelLocationsJson(const QString& text);

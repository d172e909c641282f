/*
 * Offers palette wheels through a C interface, each known by a token. The upsert call builds a
 * SpecialSession from the caller's anchors and puts it into the registry, replacing one with the
 * same token. The other calls find the session again by token, ask it for a colour, a point or its
 * whole description, and turn the answer into plain records. They return 0 for success, 1 for a
 * bad request and 2 for an unknown token, and write to `out` only on success.
 */
#include <cstdio>

#include "color/chromaticity.h"
#include "color/guarded.h"
#include "picker/c_records.h"
#include "picker/color_wheel.h"
#include "picker/special_session.h"
#include "tintmill.h"

using namespace hue_recovered;

namespace {

bool IsGiven(const char* token) { return token != nullptr && *token != '\0'; }

// Printing a null pointer with %s is undefined, so the log gets a word instead.
const char* NameOf(const char* token) { return token == nullptr ? "<null>" : token; }

// Tells on standard error what became of a palette, for whoever wonders about a wheel.
void LogSession(const char* token, size_t anchors, size_t rim, const SpecialSession& session,
                size_t registry_size) {
  constexpr const char* kTag = "[SPC_RT_DIAG]";
  const auto& sectors = session.sectors();
  // One number serves for anchors, rim and dominant colours, since all of them are derived one per
  // sector.
  const size_t count = sectors.size();
  std::fprintf(
      stderr, "[HueSpecialSession/upsert] token=%s anchors=%zu rim=%zu dominant=%zu registry=%zu\n",
      token, count, count, count, registry_size);
  std::fprintf(stderr,
               "%s[upsert] token=%s input_anchors=%zu input_rim=%zu derived_anchors=%zu "
               "derived_rim=%zu dominant=%zu edge_lut=%zu radial_lut=%zu\n",
               kTag, token, anchors, rim, count, count, count, count, session.rim().size());
  for (size_t i = 0; i < count; ++i) {
    const Rgb& color = sectors[i].dominant;
    std::fprintf(
        stderr, "%s[upsert][lut1] token=%s i=%zu hue01=%.6f center01=%.6f rgb=(%.4f,%.4f,%.4f)\n",
        kTag, token, i, sectors[i].hue, sectors[i].center, color.red, color.green, color.blue);
  }
  for (size_t i = 0; i < count; ++i) {
    const Rgb& color = sectors[i].edge;
    std::fprintf(stderr, "%s[upsert][lut_edge] token=%s i=%zu center01=%.6f rgb=(%.4f,%.4f,%.4f)\n",
                 kTag, token, i, sectors[i].center, color.red, color.green, color.blue);
  }
  // A few samples stand for the whole rim table, which must have at least 96 entries for the last
  // index.
  for (const size_t i : {0, 24, 48, 72, 95}) {
    const Oklab& color = session.rim()[i];
    std::fprintf(stderr,
                 "%s[upsert][lut_edge_lab] token=%s i=%zu angle01=%.6f lab=(%.4f,%.4f,%.4f)\n",
                 kTag, token, i, static_cast<double>(i) / static_cast<double>(session.rim().size()),
                 color.L, color.a, color.b);
  }
}

HueSpecialSessionDescriptor Describe(const char* token, const SpecialSession& session) {
  HueSpecialSessionDescriptor out{};
  out.version = 2;
  // Only the pointer is stored, so the token in the descriptor lasts no longer than the caller's
  // string.
  out.token = token;
  const auto& sectors = session.sectors();
  const auto feathers = session.SectorFeathers();
  const auto count = static_cast<int32_t>(sectors.size());
  out.anchor_count = out.rim_count = out.sector_count = count;
  for (size_t i = 0; i < sectors.size(); ++i) {
    // These points are derived from the sectors and are not the ones once passed in. Each sector
    // gets one at radius 0.58 and one on the rim, both in the direction of its centre; with 4
    // sectors that is 0, 0.25, 0.5 and 0.75 turns.
    const Point2d anchor = PolarToDisc({sectors[i].center, 0.58});
    const Point2d rim = PolarToDisc({sectors[i].center, 1.0});
    out.anchor_points[i] = ToRecord(anchor);
    out.anchor_colors[i] = ToEntry(session.ColorAt(anchor));
    out.rim_points[i] = ToRecord(rim);
    out.rim_colors[i] = ToEntry(session.ColorAt(rim));
    out.sector_centers[i] = sectors[i].center;
    out.sector_colors[i] = ToEntry(sectors[i].edge);
    out.left_feathers[i] = feathers[i].left;
    out.right_feathers[i] = feathers[i].right;
  }
  out.lut_count = static_cast<int32_t>(session.rim().size());
  for (size_t i = 0; i < session.rim().size(); ++i) {
    const Oklab& color = session.rim()[i];
    out.lut[i][0] = color.L, out.lut[i][1] = color.a, out.lut[i][2] = color.b;
  }
  return out;
}

// Used for points coming in as well as going out, so that a caller has the same direction of y in
// both.
Point2d Turned(const Point2d& point, int32_t invert_y) {
  return invert_y != 0 ? FlipY(point) : point;
}

// The colour at a point, null for an unknown token.
int32_t ColorAt(const HueSpecialPointRequest* request, const void* out, Rgb* color) {
  // `out` is only tested for null, so callers with different record types can share this. A null
  // token passes here, but Find answers it with null, which gives 2.
  if (request == nullptr || out == nullptr) return 1;
  const auto session = SpecialSessionRegistry::Find(request->token);
  if (session == nullptr) return 2;
  *color = session->ColorAt(Turned({request->x, request->y}, request->invert_y));
  return 0;
}

// The type of `color` picks the overload of SpecialSession::PointOf, for a colour or a
// chromaticity. The caller must have checked `out`.
template <typename Color>
int32_t PointOf(const char* token, const Color& color, int32_t invert_y, HuePoint* out) {
  const auto session = SpecialSessionRegistry::Find(token);
  if (session == nullptr) return 2;
  *out = ToRecord(Turned(session->PointOf(color), invert_y));
  return 0;
}

}  // namespace

int32_t hue_recovered_special_session_upsert(const HueSpecialSessionDescriptor* descriptor) {
  return Guarded(1, [&] {
    // A null descriptor becomes a null token, so one test covers both, and after it the descriptor
    // can be read.
    const char* token = descriptor == nullptr ? nullptr : descriptor->token;
    if (!IsGiven(token)) {
      std::fprintf(stderr, "[HueSpecialSession/upsert] invalid descriptor token=%s\n",
                   NameOf(token));
      return 1;
    }
    const auto anchors = CollectPaletteAnchors(descriptor->anchor_count, descriptor->anchor_points,
                                               descriptor->anchor_colors);
    const auto rim = CollectPaletteAnchors(descriptor->rim_count, descriptor->rim_points,
                                           descriptor->rim_colors);
    // Finished before it is stored, so an exception here leaves an earlier session with this token
    // in place. The rim anchors matter only when there are no others.
    const SpecialSession session(anchors, rim);
    // Store takes a copy, as the log still reads the session. The size it returns belongs to this
    // very insertion.
    const size_t registry_size = SpecialSessionRegistry::Store(token, session);
    LogSession(token, anchors.size(), rim.size(), session, registry_size);
    return 0;
  });
}

int32_t hue_recovered_special_session_get_descriptor(const char* token,
                                                     HueSpecialSessionDescriptor* out) {
  return Guarded(1, [&] {
    if (!IsGiven(token) || out == nullptr) {
      std::fprintf(stderr, "[HueSpecialSession/get] invalid request token=%s out=%p\n",
                   NameOf(token), static_cast<void*>(out));
      return 1;
    }
    // The shared pointer keeps the session alive while it is described, even if another thread
    // replaces it.
    const auto session = SpecialSessionRegistry::Find(token);
    if (session == nullptr) {
      std::fprintf(stderr, "[HueSpecialSession/get] miss token=%s registry=%zu\n", token,
                   SpecialSessionRegistry::Count());
      return 2;
    }
    *out = Describe(token, *session);
    return 0;
  });
}

int32_t hue_recovered_special_session_display_point_to_rgb(const HueSpecialPointRequest* request,
                                                           HueRgb* out) {
  return Guarded(1, [&] {
    Rgb color;
    const int32_t status = ColorAt(request, out, &color);
    if (status == 0) *out = ToRecord(color);
    return status;
  });
}

int32_t hue_recovered_special_session_display_point_to_xy(const HueSpecialPointRequest* request,
                                                          HueXy* out) {
  return Guarded(1, [&] {
    Rgb color;
    const int32_t status = ColorAt(request, out, &color);
    // Starts from the same colour that the RGB call returns, so both calls agree about a point.
    if (status == 0) *out = ToRecord(SrgbToXy(color));
    return status;
  });
}

int32_t hue_recovered_special_session_display_rgb_to_point(const char* token,
                                                           const HueSpecialRgbRequest* request,
                                                           HuePoint* out) {
  return Guarded(1, [&] {
    // A null token gives 1 here, while the calls that carry it inside the request give 2.
    if (!IsGiven(token) || request == nullptr || out == nullptr) return 1;
    return PointOf(token, Rgb{request->red, request->green, request->blue}, request->invert_y, out);
  });
}

int32_t hue_recovered_special_session_xy_to_display_point(const HueSpecialXyRequest* request,
                                                          HuePoint* out) {
  return Guarded(1, [&] {
    if (request == nullptr || out == nullptr) return 1;
    return PointOf(request->token, Xy{request->x, request->y}, request->invert_y, out);
  });
}

// tintmill: which colour lies under a point of a colour wheel, where a colour lies on it, what a
// kelvin looks like, which colours a photo has and what a film frame does to the lights around it.
//
// Plain C. The caller owns every record and every buffer; nothing is kept after a call returns.
// No function throws. A status of 0 is success; after a failure `out` is as it was, unless a
// function says otherwise. Failures are positive, those of the functions that begin with `hue_` but
// not with `hue_recovered_`, of `generate_async` and of `is_file_ready` are negative. Every
// function may be called from any thread.
//
// Colours are sRGB-encoded channels from 0 to 1. Chromaticities are CIE 1931 x and y. A display
// point lies on a wheel as it is drawn: the unit disc, x to the right, y downwards.
// Flags are 0 for no and anything else for yes.
#ifndef TINTMILL_H
#define TINTMILL_H

#include <assert.h>
#include <stdint.h>

#if defined(_WIN32)
#if defined(TINTMILL_BUILDING)
#define TINTMILL_API __declspec(dllexport)
#else
#define TINTMILL_API
#endif
#else
#define TINTMILL_API __attribute__((visibility("default")))
#endif

// Both sides of the border are compiled apart: a record that changes its size must not compile.
#define TINTMILL_RECORD(name, size) static_assert(sizeof(name) == (size), #name " changed its size")

#ifdef __cplusplus
extern "C" {
#endif

// ---------------------------------------------------------------------------------------------
// Values that all records share

typedef struct HuePoint {
  double x, y;
} HuePoint;
TINTMILL_RECORD(HuePoint, 16);

typedef struct HueXy {
  double x, y;
} HueXy;
TINTMILL_RECORD(HueXy, 16);

typedef struct HueRgb {
  double red, green, blue;
} HueRgb;
TINTMILL_RECORD(HueRgb, 24);

// An entry of a list of colours. `weight` is the share of a palette's colour in its picture, 0..1;
// where no palette is meant it is never read and written as 0.
typedef struct HueWeightedRgb {
  double red, green, blue, weight;
} HueWeightedRgb;
TINTMILL_RECORD(HueWeightedRgb, 32);

typedef struct HueWeightedXyb {
  double x, y, brightness, weight;
} HueWeightedXyb;
TINTMILL_RECORD(HueWeightedXyb, 32);

// ---------------------------------------------------------------------------------------------
// The standard wheel

// `special` shows another palette: with anchors the one they describe, without anchors a fixed one,
// which takes the point as it is given. The standard wheel ignores `invert_y`.
typedef struct HuePickerPointRequest {
  double x, y;
  int32_t invert_y;
  int32_t special;
  int32_t anchor_count;  // At most 8 are used.
  HuePoint anchor_points[8];
  HueWeightedRgb anchor_colors[8];
} HuePickerPointRequest;
TINTMILL_RECORD(HuePickerPointRequest, 416);

// `special` searches the whole wheel for the nearest chromaticity, and its point then has y upwards
// unless `invert_y` is set too.
typedef struct HuePickerXyRequest {
  double x, y;
  int32_t invert_y;
  int32_t special;
} HuePickerXyRequest;
TINTMILL_RECORD(HuePickerXyRequest, 24);

typedef struct HuePickerRgbRequest {
  double red, green, blue;
  int32_t invert_y;
  int32_t special;  // Must be 0.
} HuePickerRgbRequest;
TINTMILL_RECORD(HuePickerRgbRequest, 32);

typedef struct HueCurvePoint {
  double input, output;
} HueCurvePoint;
TINTMILL_RECORD(HueCurvePoint, 16);

// What a caller needs to draw the standard wheel by itself.
typedef struct HueStandardWheelDescriptor {
  int32_t version;  // 2
  int32_t primary_count;
  HuePoint primary_directions[6];
  HueWeightedRgb primary_colors[6];
  int32_t ring_count;
  HueWeightedRgb ring_colors[144];  // The rim, anticlockwise from the right.
  int32_t chroma_count;
  HueCurvePoint chroma_curve[13];
  int32_t response_count;
  HueCurvePoint response_curve[11];
} HueStandardWheelDescriptor;
TINTMILL_RECORD(HueStandardWheelDescriptor, 5312);

TINTMILL_API int32_t hue_recovered_runtime_revision(void);

TINTMILL_API int32_t hue_recovered_picker_display_point_to_rgb(const HuePickerPointRequest* request,
                                                               HueRgb* out);
TINTMILL_API int32_t hue_recovered_picker_display_point_to_xy(const HuePickerPointRequest* request,
                                                              HueXy* out);
// 2: `special` was set. 3: the colour has no place on the wheel.
TINTMILL_API int32_t hue_recovered_picker_display_rgb_to_point(const HuePickerRgbRequest* request,
                                                               HuePoint* out);
// 2: the chromaticity has no place on the wheel.
TINTMILL_API int32_t hue_recovered_picker_xy_to_display_point(const HuePickerXyRequest* request,
                                                              HuePoint* out);
TINTMILL_API int32_t hue_recovered_standard_wheel_get_descriptor(HueStandardWheelDescriptor* out);

// ---------------------------------------------------------------------------------------------
// Places for colours that are known by what they look like

typedef struct HueSceneInverseRequest {
  double x, y;
  double red, green, blue;
  int32_t spare;
  int32_t local_radius;      // In cells around the first guess; 0 keeps the guess.
  int32_t local_resolution;  // Cells across the wheel.
  double xy_weight, hue_weight, radius_weight;
  int32_t grid_size;          // Cells across the wheel of an additional search; 0 for none.
  int32_t grid_refine_count;  // How many of its best cells to refine, at most 16.
} HueSceneInverseRequest;
TINTMILL_RECORD(HueSceneInverseRequest, 88);

typedef struct HueRecoveredStandardSceneInverseCandidate {
  int32_t
      kind;  // 0 from the xy, 1 from the colour, 2 seed, 5 refined seed, 6 grid, 7 refined grid.
  int32_t index;
  HuePoint point;
  HueXy xy;
  HueWeightedRgb color;
  double score;  // Lower is better.
  double color_error, xy_error;
} HueRecoveredStandardSceneInverseCandidate;
TINTMILL_RECORD(HueRecoveredStandardSceneInverseCandidate, 96);

typedef struct HueSceneInverseResult {
  int32_t count;
  int32_t best_index;
  HueRecoveredStandardSceneInverseCandidate candidates[16];
} HueSceneInverseResult;
TINTMILL_RECORD(HueSceneInverseResult, 1544);

typedef struct HueDiscreteColor {
  double x, y;
  double red, green, blue;
  int32_t has_color;
} HueDiscreteColor;
TINTMILL_RECORD(HueDiscreteColor, 48);

typedef struct HueDiscreteColorsRequest {
  int32_t count;  // At most 5 are used.
  HueDiscreteColor colors[5];
  double min_distance;  // Between two points; 0 for the usual one.
  int32_t spare;
} HueDiscreteColorsRequest;
TINTMILL_RECORD(HueDiscreteColorsRequest, 264);

typedef struct HueDiscreteColorsResult {
  int32_t count;
  HuePoint points[5];
} HueDiscreteColorsResult;
TINTMILL_RECORD(HueDiscreteColorsResult, 88);

// 5: out of memory.
TINTMILL_API int32_t hue_recovered_picker_standard_scene_inverse(
    const HueSceneInverseRequest* request, HueSceneInverseResult* out);
// Every colour gets a place; no two are nearer than asked.
TINTMILL_API int32_t hue_recovered_picker_discrete_colors_to_points(
    const HueDiscreteColorsRequest* request, HueDiscreteColorsResult* out);

// ---------------------------------------------------------------------------------------------
// Wheels of their own for palettes, kept under a token

// An upsert reads the part up to `rim_colors`, which is the first 800 bytes; the rest is output.
typedef struct HueSpecialSessionDescriptor {
  int32_t version;  // 2
  const char* token;
  int32_t anchor_count;  // At most 8 are used.
  HuePoint anchor_points[8];
  HueWeightedRgb anchor_colors[8];
  int32_t rim_count;  // Read only when there are no anchors.
  HuePoint rim_points[8];
  HueWeightedRgb rim_colors[8];
  int32_t sector_count;
  double sector_centers[8];  // This and the feathers are in turns.
  HueWeightedRgb sector_colors[8];
  double left_feathers[8];
  double right_feathers[8];
  int32_t lut_count;
  double lut[96][3];  // The rim as Oklab L, a, b.
} HueSpecialSessionDescriptor;
TINTMILL_RECORD(HueSpecialSessionDescriptor, 3568);

typedef struct HueSpecialPointRequest {
  const char* token;
  double x, y;
  int32_t invert_y;
} HueSpecialPointRequest;
TINTMILL_RECORD(HueSpecialPointRequest, 32);

typedef struct HueSpecialRgbRequest {
  double red, green, blue;
  int32_t invert_y;
  int32_t special;  // 1. Not read here, only by other builds of this library.
} HueSpecialRgbRequest;
TINTMILL_RECORD(HueSpecialRgbRequest, 32);

typedef struct HueSpecialXyRequest {
  const char* token;
  double x, y;
  int32_t invert_y;
} HueSpecialXyRequest;
TINTMILL_RECORD(HueSpecialXyRequest, 32);

// 1: no descriptor or no token.
TINTMILL_API int32_t
hue_recovered_special_session_upsert(const HueSpecialSessionDescriptor* descriptor);
// 1: no token or no `out`. 2: unknown token.
TINTMILL_API int32_t hue_recovered_special_session_get_descriptor(const char* token,
                                                                  HueSpecialSessionDescriptor* out);
// The next four, 1: something is null. 2: unknown token.
TINTMILL_API int32_t hue_recovered_special_session_display_point_to_rgb(
    const HueSpecialPointRequest* request, HueRgb* out);
TINTMILL_API int32_t hue_recovered_special_session_display_point_to_xy(
    const HueSpecialPointRequest* request, HueXy* out);
TINTMILL_API int32_t hue_recovered_special_session_display_rgb_to_point(
    const char* token, const HueSpecialRgbRequest* request, HuePoint* out);
TINTMILL_API int32_t hue_recovered_special_session_xy_to_display_point(
    const HueSpecialXyRequest* request, HuePoint* out);

// ---------------------------------------------------------------------------------------------
// The path of a gradient through picked points

typedef struct HuePickerPathRequest {
  int32_t anchor_count;  // 2 to 5, anything else is 3.
  int32_t target_count;  // Stops of the gradient.
  int32_t distribution;  // Of additional stops: 0 even, 1 by length, 2 all at equal distances.
  int32_t curve_type;    // 0 keeps the stops, 1 to 7 draw a curve through them.
  double curve_density;
  double sample_density;  // With `adaptive`: stops for each unit of length.
  int32_t adaptive;
  int32_t point_count;  // 1 to 8
  HuePoint points[8];
} HuePickerPathRequest;
TINTMILL_RECORD(HuePickerPathRequest, 168);

typedef struct HuePickerPathResult {
  int32_t anchor_count;
  int32_t gradient_count;
  int32_t curve_count;
  HuePoint anchor_points[8];
  HuePoint gradient_points[32];
  HuePoint curve_points[256];
} HuePickerPathResult;
TINTMILL_RECORD(HuePickerPathResult, 4752);

typedef struct HuePickerFrameRequest {
  HuePickerPathRequest path;
  int32_t special;  // Colours from the wheel of `token` instead of the standard one.
  int32_t invert_y;
  const char* token;
} HuePickerFrameRequest;
TINTMILL_RECORD(HuePickerFrameRequest, 184);

typedef struct HuePickerFrameSample {
  HuePoint point;
  double red, green, blue;
  double spare;
  HueXy xy;
} HuePickerFrameSample;
TINTMILL_RECORD(HuePickerFrameSample, 64);

typedef struct HuePickerFrameResult {
  HuePickerPathResult path;
  int32_t anchor_sample_count;
  int32_t gradient_sample_count;
  HuePickerFrameSample anchor_samples[8];
  HuePickerFrameSample gradient_samples[32];
} HuePickerFrameResult;
TINTMILL_RECORD(HuePickerFrameResult, 7320);

// 2: not 1 to 8 points. 3: a point is no number. 4: more points than the result has room for; the
// lists before the one that was too long are written.
TINTMILL_API int32_t hue_recovered_build_picker_path(const HuePickerPathRequest* request,
                                                     HuePickerPathResult* out);
// The same, and 5: unknown token; the path is written then, the samples are not.
TINTMILL_API int32_t hue_recovered_build_picker_frame(const HuePickerFrameRequest* request,
                                                      HuePickerFrameResult* out);

// ---------------------------------------------------------------------------------------------
// Wheels as pictures

typedef struct PickerRenderRequest {
  int32_t mode;  // 0 standard wheel, 1 special wheel, 2 temperature wheel.
  int32_t size;  // Side of the picture in pixels.
  int32_t invert_y;
  int32_t spare;
  int32_t special_style;  // Of older callers. All styles look the same.
  int32_t anchor_count;   // At most 8 are used.
  HuePoint anchor_points[8];
  HueWeightedRgb anchor_colors[8];
} PickerRenderRequest;
TINTMILL_RECORD(PickerRenderRequest, 408);

typedef struct TemperatureRenderRequest {
  int32_t size;
  int32_t invert_y;
} TemperatureRenderRequest;
TINTMILL_RECORD(TemperatureRenderRequest, 8);

// Rows from top to bottom, four bytes a pixel: red, green, blue, alpha, premultiplied.
// 2: `size` is not positive. 3: the buffer is too short. 4: out of memory.
TINTMILL_API int32_t hue_recovered_render_picker_rgba(const PickerRenderRequest* request,
                                                      uint8_t* out, int32_t out_length);
TINTMILL_API int32_t hue_recovered_render_temperature_rgba(const TemperatureRenderRequest* request,
                                                           uint8_t* out, int32_t out_length);

// These two write a message for people into `message` when they fail. Paths are UTF-8.
TINTMILL_API int32_t hue_recovered_generate_palette_png_file(const PickerRenderRequest* request,
                                                             const char* path, char* message,
                                                             int32_t message_length);
TINTMILL_API int32_t hue_recovered_generate_special_session_palette_png_file(
    int32_t size, int32_t invert_y, const char* token, const char* path, char* message,
    int32_t message_length);

// A wheel that is drawn in the background, cut to a disc of `wheel_radius` pixels.
typedef struct WheelImageRequest {
  int32_t size;  // 1 to 4096
  int32_t wheel_radius;
  int32_t render_value_a;  // `invert_y` of the picture.
  int32_t render_value_b;  // Its `mode`.
  int32_t temperature;     // Draws the temperature wheel, whatever the mode.
  int32_t render_value_c;  // Its `special_style`.
  uint32_t anchor_count;   // 0 to 8
  HuePoint anchor_points[8];
  HueWeightedRgb anchor_data[8];
} WheelImageRequest;
TINTMILL_RECORD(WheelImageRequest, 416);

// -3: something is missing or out of range. -4: the work could not be queued.
TINTMILL_API int32_t generate_async(const char* path, const WheelImageRequest* request);
// 1 ready, 0 not yet, -1 failed, -2 never asked for, -3 no path.
TINTMILL_API int32_t is_file_ready(const char* path);

// ---------------------------------------------------------------------------------------------
// Colour temperatures, from 1000 to 20000 kelvin. Normalised, they run from 0 to 1 evenly in mired.

TINTMILL_API int32_t hue_recovered_temperature_kelvin_to_rgb(double kelvin, HueRgb* out);
TINTMILL_API int32_t hue_recovered_temperature_normalized_to_rgb(double normalized, HueRgb* out);
TINTMILL_API int32_t hue_recovered_temperature_point_to_rgb(const HuePoint* point, int32_t invert_y,
                                                            HueRgb* out);
// What a light shows, where the others answer what the temperature wheel shows.
TINTMILL_API int32_t hue_recovered_temperature_kelvin_to_light_rgb(double kelvin, HueRgb* out);
TINTMILL_API int32_t hue_recovered_temperature_normalized_to_light_rgb(double normalized,
                                                                       HueRgb* out);

// ---------------------------------------------------------------------------------------------
// The palette of a photo

typedef struct ProcessImageRequest {
  const uint8_t* pixels;
  int32_t width, height;
  int32_t stride;       // Bytes from one row to the next.
  int32_t pixelFormat;  // 1: three bytes blue, green, red. 2: four bytes red, green, blue, unused.
  int32_t paletteSize;
} ProcessImageRequest;
TINTMILL_RECORD(ProcessImageRequest, 32);

typedef struct ProcessImageResult {
  int32_t count;
  double extractorMetric;
  double whiteKelvin, whiteMired, whiteBrightness;
  HueWeightedRgb colors[16];
  HueWeightedXyb xyb[16];
} ProcessImageResult;
TINTMILL_RECORD(ProcessImageResult, 1064);

// 2: unknown pixel format. 3: no palette could be made.
TINTMILL_API int32_t hue_recovered_process_image(const ProcessImageRequest* request,
                                                 ProcessImageResult* out);
// Every palette is then explained in this file; null for no more.
TINTMILL_API int32_t hue_recovered_set_debug_json_path(const char* path);

// ---------------------------------------------------------------------------------------------
// The colours of a film or a game for the lights around the screen

// Four bytes a pixel: blue, green, red, unused.
typedef struct BgraFrame {
  const uint8_t* pixels;
  int32_t width, height;
  int32_t stride;
} BgraFrame;
TINTMILL_RECORD(BgraFrame, 24);

typedef struct RoiColor {
  double red, green, blue;
  uint32_t sample_count;
} RoiColor;
TINTMILL_RECORD(RoiColor, 32);

// A light in the room: x from -1 at the left edge of the screen to 1, z from -1 at its bottom to 1.
typedef struct RenderFixture {
  char id[64];
  double x, y, z;
} RenderFixture;
TINTMILL_RECORD(RenderFixture, 88);

typedef struct RenderFixtureColor {
  char id[64];
  double red, green, blue;
  double x, y;  // Its chromaticity, not its place.
  double brightness;
} RenderFixtureColor;
TINTMILL_RECORD(RenderFixtureColor, 112);

typedef struct GraphicsAudioLevels {
  int32_t version;  // 1
  int32_t valid;
  float left_level, right_level;
  int64_t captured_at_ns;
} GraphicsAudioLevels;
TINTMILL_RECORD(GraphicsAudioLevels, 24);

typedef struct ZoneColor {
  int32_t index;  // 0 to 13
  double red, green, blue;
} ZoneColor;
TINTMILL_RECORD(ZoneColor, 32);

// `out` needs room for 14 colours. 2: the frame could not be read.
TINTMILL_API int32_t hue_recovered_analyse_video_bgra(const BgraFrame* frame, RoiColor* out,
                                                      int32_t capacity);
TINTMILL_API int32_t hue_recovered_analyse_game_bgra(const BgraFrame* frame, RoiColor* out,
                                                     int32_t capacity);
// The pixels of all regions one after the other, and how many each has. 1 also for a negative
// number; the colours before it are then written.
TINTMILL_API int32_t hue_recovered_analyse_video_samples_bgra(const uint8_t* samples,
                                                              const int32_t* counts,
                                                              int32_t region_count, RoiColor* out,
                                                              int32_t capacity);

// One colour for each light, in their order. 2: the frame could not be read.
TINTMILL_API int32_t hue_recovered_render_video_bgra(const BgraFrame* frame,
                                                     const RenderFixture* fixtures,
                                                     int32_t fixture_count,
                                                     RenderFixtureColor* out);
TINTMILL_API int32_t hue_recovered_render_game_bgra(const BgraFrame* frame,
                                                    const RenderFixture* fixtures,
                                                    int32_t fixture_count, RenderFixtureColor* out);
TINTMILL_API int32_t hue_recovered_render_video_bgra_with_audio(const BgraFrame* frame,
                                                                const RenderFixture* fixtures,
                                                                int32_t fixture_count,
                                                                const GraphicsAudioLevels* levels,
                                                                RenderFixtureColor* out);
TINTMILL_API int32_t hue_recovered_render_game_bgra_with_audio(const BgraFrame* frame,
                                                               const RenderFixture* fixtures,
                                                               int32_t fixture_count,
                                                               const GraphicsAudioLevels* levels,
                                                               RenderFixtureColor* out);
TINTMILL_API int32_t hue_recovered_spatial_render(const RenderFixture* fixtures,
                                                  int32_t fixture_count, const ZoneColor* zones,
                                                  int32_t zone_count, double brightness_scale,
                                                  RenderFixtureColor* out);

// ---------------------------------------------------------------------------------------------
// Palettes for other programs. -1: something is null or out of range. -2: the work failed.

typedef struct HueExtractPaletteRequest {
  const uint8_t* pixels;
  int32_t width, height;
  int32_t stride;
  int32_t pixelFormat;  // 0 RGB, 1 BGR, 2 RGB and an unused byte, 3 BGR and an unused byte.
  int32_t paletteSize;  // 1 to 16
} HueExtractPaletteRequest;
TINTMILL_RECORD(HueExtractPaletteRequest, 32);

typedef struct HuePaletteResult {
  int32_t count;
  HueWeightedRgb entries[16];
  double kelvin, mired, brightness;  // Not written by `hue_extend_palette`.
} HuePaletteResult;
TINTMILL_RECORD(HuePaletteResult, 544);

TINTMILL_API int32_t hue_extract_palette(const HueExtractPaletteRequest* request,
                                         HuePaletteResult* out);
TINTMILL_API int32_t hue_extend_palette(const HueWeightedRgb* colors, int32_t color_count,
                                        int32_t target_count, HuePaletteResult* out);
TINTMILL_API int32_t hue_rgb_to_xyb_2021(const HueWeightedRgb* color, HueXy* out,
                                         double* brightness_out);
TINTMILL_API int32_t hue_rgb_to_xyb_legacy(const HueWeightedRgb* color, HueXy* out,
                                           double* brightness_out);
TINTMILL_API int32_t hue_xyb_to_rgb_2021(const HueXy* xy, double brightness, HueWeightedRgb* out);
// Every extraction then adds a line to this file; null for no more.
TINTMILL_API int32_t hue_set_debug_jsonl_path(const char* path);

#ifdef __cplusplus
}
#endif

#endif

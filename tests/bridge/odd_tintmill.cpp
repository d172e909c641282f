#include "tintmill.h"

// A colour library as it may come one day: with a better variant of one function, without many
// others, and with some that fail or lie.
extern "C" {

TINTMILL_API int32_t hue_recovered_ios_bridge_picker_display_point_to_xy(
    const HuePickerPointRequest* request, HueXy* out) {
  if (request->x > 1) return 7;
  *out = {0.25, 0.5};
  return 0;
}

int32_t hue_recovered_picker_display_point_to_xy(const HuePickerPointRequest*, HueXy* out) {
  *out = {0.1, 0.1};
  return 0;
}

int32_t hue_recovered_picker_discrete_colors_to_points(const HueDiscreteColorsRequest* request,
                                                       HueDiscreteColorsResult* out) {
  out->count = request->count == 5 ? 4 : request->count;
  out->points[0].x = request->count == 2 ? 1.1 : 1;
  return 0;
}

int32_t hue_recovered_build_picker_path(const HuePickerPathRequest*, HuePickerPathResult* out) {
  out->curve_count = 257;
  return 0;
}

int32_t hue_recovered_build_picker_frame(const HuePickerFrameRequest*, HuePickerFrameResult* out) {
  out->path.anchor_count = 3;
  out->anchor_sample_count = 2;
  return 0;
}

}  // extern "C"

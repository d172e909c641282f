#version 440

layout(location = 0) in vec2 qt_TexCoord0;
layout(location = 0) out vec4 fragColor;

layout(std140, binding = 0) uniform buf {
  mat4 qt_Matrix;
  float qt_Opacity;
  float radius;
  vec2 size;
  vec2 shown;  // The share of the picture that fits into the box.
  vec4 tint;
};
layout(binding = 1) uniform sampler2D source;

float lightness(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }

// The colour of one with the lightness of the other, as far as there is such a colour.
vec3 colored(vec3 color, float wanted) {
  color += wanted - lightness(color);
  float least = min(min(color.r, color.g), color.b);
  float most = max(max(color.r, color.g), color.b);
  if (least < 0.0) color = wanted + (color - wanted) * wanted / (wanted - least);
  if (most > 1.0) color = wanted + (color - wanted) * (1.0 - wanted) / (most - wanted);
  return color;
}

void main() {
  vec2 place = (qt_TexCoord0 - 0.5) * size;
  vec2 corner = abs(place) - size * 0.5 + radius;
  float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - radius;
  float cover = clamp(0.5 - outside / fwidth(place.x), 0.0, 1.0);
  vec4 color = texture(source, (qt_TexCoord0 - 0.5) * shown + 0.5);
  if (tint.a > 0.0) {
    color.rgb = mix(color.rgb, colored(tint.rgb / tint.a, lightness(color.rgb)) * color.a, tint.a);
  }
  fragColor = color * cover * qt_Opacity;
}

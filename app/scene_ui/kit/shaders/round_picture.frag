#version 440

layout(location = 0) in vec2 qt_TexCoord0;
layout(location = 0) out vec4 fragColor;

layout(std140, binding = 0) uniform buf {
  mat4 qt_Matrix;
  float qt_Opacity;
  float radius;
  vec2 size;
  vec2 shown;  // The share of the picture that fits into the box.
};
layout(binding = 1) uniform sampler2D source;

void main() {
  vec2 place = (qt_TexCoord0 - 0.5) * size;
  vec2 corner = abs(place) - size * 0.5 + radius;
  float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - radius;
  float cover = clamp(0.5 - outside / fwidth(place.x), 0.0, 1.0);
  fragColor = texture(source, (qt_TexCoord0 - 0.5) * shown + 0.5) * cover * qt_Opacity;
}

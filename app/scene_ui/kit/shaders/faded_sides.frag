#version 440

layout(location = 0) in vec2 qt_TexCoord0;
layout(location = 0) out vec4 fragColor;

layout(std140, binding = 0) uniform buf {
  mat4 qt_Matrix;
  float qt_Opacity;
  float width;
  float fade;
};
layout(binding = 1) uniform sampler2D source;

void main() {
  float inside = min(qt_TexCoord0.x, 1.0 - qt_TexCoord0.x) * width;
  fragColor = texture(source, qt_TexCoord0) * clamp(inside / fade, 0.0, 1.0) * qt_Opacity;
}

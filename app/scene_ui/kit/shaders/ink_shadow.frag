#version 440

// The soft shadow of letters, from a small picture of them: a bell curve over 9 x 9 neighbours,
// so strong that it is full between the lines of a letter and has gone a little way off.
layout(location = 0) in vec2 qt_TexCoord0;
layout(location = 0) out vec4 fragColor;

layout(std140, binding = 0) uniform buf {
  mat4 qt_Matrix;
  float qt_Opacity;
  vec2 pixel;  // Its size, as a share of the picture.
  float strength;
};
layout(binding = 1) uniform sampler2D source;

void main() {
  float sum = 0.0;
  float weights = 0.0;
  for (int x = -4; x <= 4; ++x) {
    for (int y = -4; y <= 4; ++y) {
      float weight = exp(-float(x * x + y * y) / 8.0);
      sum += weight * texture(source, qt_TexCoord0 + vec2(x, y) * pixel).a;
      weights += weight;
    }
  }
  float shadow = strength * smoothstep(0.0, 0.3, sum / weights);
  fragColor = vec4(0.05, 0.05, 0.07, 1.0) * shadow * qt_Opacity;
}

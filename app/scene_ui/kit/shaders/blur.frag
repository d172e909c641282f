#version 440

// Blurs a picture that is small already: a bell curve, two pixels wide, over 7 x 7 neighbours.
layout(location = 0) in vec2 qt_TexCoord0;
layout(location = 0) out vec4 fragColor;

layout(std140, binding = 0) uniform buf {
  mat4 qt_Matrix;
  float qt_Opacity;
  vec2 pixel;  // Its size, as a share of the picture.
};
layout(binding = 1) uniform sampler2D source;

void main() {
  vec4 sum = vec4(0.0);
  float weights = 0.0;
  for (int x = -3; x <= 3; ++x) {
    for (int y = -3; y <= 3; ++y) {
      float weight = exp(-float(x * x + y * y) / 8.0);
      sum += weight * texture(source, qt_TexCoord0 + vec2(x, y) * pixel);
      weights += weight;
    }
  }
  fragColor = sum / weights * qt_Opacity;
}

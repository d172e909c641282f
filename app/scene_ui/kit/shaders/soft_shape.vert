#version 440

layout(location = 0) in vec4 position;
layout(location = 1) in vec4 vertexTone;
layout(location = 2) in vec4 vertexPlace;
layout(location = 3) in vec4 vertexEdge;

layout(location = 0) out vec4 tone;
layout(location = 1) out vec4 place;
layout(location = 2) out vec4 edge;

layout(std140, binding = 0) uniform buf {
  mat4 qt_Matrix;
  float qt_Opacity;
};

void main() {
  tone = vertexTone * qt_Opacity;
  place = vertexPlace;
  edge = vertexEdge;
  gl_Position = qt_Matrix * position;
}

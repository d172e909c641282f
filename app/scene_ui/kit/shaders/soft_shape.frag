#version 440

layout(location = 0) in vec4 tone;   // Premultiplied.
layout(location = 1) in vec4 place;  // From the middle of the shape; half its size.
// Corner radius, width of the line or 0, width of the blur; for a shadow, how far above it lies
// what casts it, and covers it. Otherwise negative.
layout(location = 2) in vec4 edge;

layout(location = 0) out vec4 fragColor;

float distanceToEdge(vec2 point) {
  vec2 corner = abs(point) - place.zw + edge.x;
  return length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - edge.x;
}

void main() {
  float outside = distanceToEdge(place.xy);
  if (edge.y > 0.0) outside = abs(outside) - edge.y * 0.5;
  float onePixel = fwidth(place.x);
  float cover = clamp(0.5 - outside / max(edge.z, onePixel), 0.0, 1.0);
  if (edge.z > 0.0) cover *= cover * (3.0 - 2.0 * cover);
  if (edge.w >= 0.0) {
    cover *= clamp(0.5 + distanceToEdge(place.xy + vec2(0.0, edge.w)) / onePixel, 0.0, 1.0);
  }

  // Dark colours in 8 bits show bands; half a step of noise hides them.
  float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
  fragColor = tone * cover;
  fragColor.rgb += (noise - 0.5) / 255.0 * fragColor.a;
}

#version 440

// A shape without corners, which fills a page: no edge has to be worked out for every pixel.
layout(location = 0) in vec4 tone;  // Premultiplied.

layout(location = 0) out vec4 fragColor;

void main() {
  // Dark colours in 8 bits show bands; half a step of noise hides them.
  float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
  fragColor = vec4(tone.rgb + (noise - 0.5) / 255.0 * tone.a, tone.a);
}

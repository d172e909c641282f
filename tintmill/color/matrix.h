#pragma once

#include <array>

#include "color/values.h"

namespace hue_recovered {

struct Xyz {
  double X = 0, Y = 0, Z = 0;
};

using Row = std::array<double, 3>;
using Matrix = std::array<Row, 3>;

constexpr std::array<double, 3> Multiply(const Matrix& m, double a, double b, double c) {
  return {m[0][0] * a + m[0][1] * b + m[0][2] * c, m[1][0] * a + m[1][1] * b + m[1][2] * c,
          m[2][0] * a + m[2][1] * b + m[2][2] * c};
}

constexpr Xyz ToXyz(const Matrix& m, const Rgb& linear) {
  const auto v = Multiply(m, linear.red, linear.green, linear.blue);
  return {v[0], v[1], v[2]};
}

constexpr Rgb ToRgb(const Matrix& m, const Xyz& xyz) {
  const auto v = Multiply(m, xyz.X, xyz.Y, xyz.Z);
  return {v[0], v[1], v[2]};
}

constexpr Matrix Inverse(const Matrix& m) {
  const auto minor = [&](int r, int c) {
    const int r1 = (r + 1) % 3, r2 = (r + 2) % 3, c1 = (c + 1) % 3, c2 = (c + 2) % 3;
    return m[r1][c1] * m[r2][c2] - m[r1][c2] * m[r2][c1];
  };
  const double determinant = m[0][0] * minor(0, 0) + m[0][1] * minor(0, 1) + m[0][2] * minor(0, 2);
  Matrix inverse{};
  for (int r = 0; r < 3; ++r) {
    for (int c = 0; c < 3; ++c) inverse[c][r] = minor(r, c) / determinant;
  }
  return inverse;
}

// The XYZ of a chromaticity at Y = 1; black where there is none.
constexpr Xyz XyzOf(const Xy& xy) {
  if (!(xy.y > 1e-12)) return {};
  return {xy.x / xy.y, 1.0, (1.0 - xy.x - xy.y) / xy.y};
}

// `black` is the answer for a colour without light.
constexpr Xy XyOf(const Xyz& xyz, const Xy& black) {
  const double sum = xyz.X + xyz.Y + xyz.Z;
  if (!(sum > 1e-12)) return black;
  return {xyz.X / sum, xyz.Y / sum};
}

// Linear RGB to XYZ, so that each primary has its chromaticity and equal channels have the white's.
constexpr Matrix MatrixFromPrimaries(const Xy& white, const Xy& red, const Xy& green,
                                     const Xy& blue) {
  const Xyz r = XyzOf(red), g = XyzOf(green), b = XyzOf(blue), w = XyzOf(white);
  const Matrix primaries{{{r.X, g.X, b.X}, {r.Y, g.Y, b.Y}, {r.Z, g.Z, b.Z}}};
  const auto scale = Multiply(Inverse(primaries), w.X, w.Y, w.Z);
  Matrix result = primaries;
  for (Row& row : result) {
    for (int i = 0; i < 3; ++i) row[i] *= scale[i];
  }
  return result;
}

// Linear sRGB to XYZ, with D65 as white.
constexpr Matrix kSrgbToXyz{{{0.4124564, 0.3575761, 0.1804375},
                             {0.2126729, 0.7151522, 0.0721750},
                             {0.0193339, 0.1191920, 0.9503041}}};

}  // namespace hue_recovered

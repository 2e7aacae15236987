#pragma once
// Vectors, colours, rectangles and 2D transforms, in single precision.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>

namespace Engine {

struct Vec2 {
  float x = 0, y = 0;

  bool operator==(const Vec2&) const = default;  // exact; -0 equals 0
  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
  Vec2 operator*(float f) const { return {x * f, y * f}; }
  Vec2 operator/(float f) const { return {x / f, y / f}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  Vec3() = default;
  Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  Vec3(Vec2 flat, float z = 0) : x(flat.x), y(flat.y), z(z) {}
  bool operator==(const Vec3&) const = default;
  Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  Vec3 operator-() const { return {-x, -y, -z}; }
  Vec3& operator+=(Vec3 o) { return *this = *this + o; }
  Vec2 Flat() const { return {x, y}; }
};

/// Returns whether the distance is below 0.00001. To detect changes, and for map keys, use ==.
inline bool ApproxEqual(Vec2 a, Vec2 b) {
  const Vec2 d = a - b;
  return d.x * d.x + d.y * d.y < 1e-10f;
}
inline bool ApproxEqual(Vec3 a, Vec3 b) {
  const Vec3 d = a - b;
  return d.x * d.x + d.y * d.y + d.z * d.z < 1e-10f;
}

/// Colour with straight alpha. Channels go from 0 to 1.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;

  bool operator==(const Colour&) const = default;
  Colour operator*(Colour o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  static constexpr Colour Rgb(uint32_t rgb, float alpha = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
  }
  /// Returns 0xRRGGBB.
  uint32_t Rgb() const {
    const auto byte = [](float c) { return uint32_t(std::lround(std::clamp(c, 0.f, 1.f) * 255)); };
    return byte(r) << 16 | byte(g) << 8 | byte(b);
  }
  Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

/// Colour of a pixel, 8 bits per channel.
struct Colour32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Colour32&) const = default;
};

/// Rectangle. (x, y) is its lower left corner.
struct Box {
  float x = 0, y = 0, w = 0, h = 0;

  bool operator==(const Box&) const = default;
  Vec2 Min() const { return {x, y}; }
  Vec2 Max() const { return {x + w, y + h}; }
  Vec2 Size() const { return {w, h}; }
  Vec2 Centre() const { return {x + w / 2, y + h / 2}; }
  bool Has(Vec2 p) const { return p.x >= x && p.x < x + w && p.y >= y && p.y < y + h; }
};

/// Widths of the four edges.
struct Margins {
  float Top = 0, Right = 0, Bottom = 0, Left = 0;
  bool operator==(const Margins&) const = default;
};

/// 2D affine transform.
struct Affine {
  Vec2 X{1, 0}, Y{0, 1}, Origin;  // images of the unit vectors and of the origin

  bool operator==(const Affine&) const = default;
  Vec2 operator()(Vec2 p) const { return Origin + TransformVector(p); }
  Vec2 TransformVector(Vec2 direction) const { return X * direction.x + Y * direction.y; }
  Affine operator*(const Affine& inner) const {
    return {TransformVector(inner.X), TransformVector(inner.Y), (*this)(inner.Origin)};
  }
  /// Applies the inverse transform. Returns the origin if there is no inverse.
  Vec2 InverseTransform(Vec2 p) const {
    const float area = X.x * Y.y - X.y * Y.x;
    if (area == 0) return {};
    const Vec2 d = p - Origin;
    return {(d.x * Y.y - d.y * Y.x) / area, (d.y * X.x - d.x * X.y) / area};
  }
  static Affine From(Vec2 at, Vec2 scale, float degrees) {
    if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, at};
    const float angle = degrees * 0.017453292519943295f, c = std::cos(angle), s = std::sin(angle);
    return {{c * scale.x, s * scale.x}, {-s * scale.y, c * scale.y}, at};
  }
};

/// Axis-aligned box in world coordinates.
struct Bounds {
  Vec3 Min, Max;
  Vec3 Centre() const { return (Min + Max) * 0.5f; }
  Vec3 Size() const { return Max - Min; }
};

}  // namespace Engine

template <> struct std::hash<Engine::Vec2> {
  size_t operator()(Engine::Vec2 v) const {
    const std::hash<float> of;  // gives 0 and -0 the same hash
    return of(v.x) * 31 + of(v.y);
  }
};
template <> struct std::hash<Engine::Vec3> {
  size_t operator()(Engine::Vec3 v) const { return std::hash<Engine::Vec2>()(v.Flat()) * 31 + std::hash<float>()(v.z); }
};

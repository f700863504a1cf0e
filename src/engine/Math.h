// Points, rotations and colours of the scene, in the float numbers that drawing uses. y is up, z ahead.
#pragma once

#include <cmath>

namespace engine {

struct Vector2 {
  float x = 0, y = 0;
  friend constexpr bool operator==(Vector2, Vector2) = default;
};

struct Vector3 {
  float x = 0, y = 0, z = 0;
  friend constexpr bool operator==(Vector3, Vector3) = default;
  friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vector3 operator*(Vector3 v, float scale) { return {v.x * scale, v.y * scale, v.z * scale}; }
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;
  friend constexpr bool operator==(Vector4, Vector4) = default;
};

struct Color {
  float r = 0, g = 0, b = 0, a = 1;
  friend constexpr bool operator==(Color, Color) = default;
};

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;
  friend constexpr bool operator==(Quaternion, Quaternion) = default;

  // Turns about z, then x, then y, in degrees.
  static Quaternion Euler(float x, float y, float z);
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  // First b, then a.
  friend constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
  }
  friend constexpr Vector3 operator*(Quaternion q, Vector3 v) {
    const Quaternion turned = q * Quaternion{v.x, v.y, v.z, 0} * q.Inverse();
    return {turned.x, turned.y, turned.z};
  }
};

inline Quaternion Quaternion::Euler(float x, float y, float z) {
  constexpr float kHalf = 3.14159265f / 360;
  return Quaternion{0, std::sin(y * kHalf), 0, std::cos(y * kHalf)} * Quaternion{std::sin(x * kHalf), 0, 0, std::cos(x * kHalf)} *
         Quaternion{0, 0, std::sin(z * kHalf), std::cos(z * kHalf)};
}

}  // namespace engine

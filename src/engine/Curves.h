// Values that change over time, and what follows a target smoothly. A frame of 0 seconds changes nothing.
#pragma once

#include <vector>

#include "engine/Math.h"

namespace engine {

// A value for each time, smooth from key to key. Before the first and after the last one it stays.
struct Curve {
  struct Key {
    float Time = 0, Value = 0;
    float In = 0, Out = 0;  // how steep it comes and goes, per second
  };
  std::vector<Key> Keys;

  float At(float time) const;
  static Curve Line(float from, float to, float seconds = 1);
  static Curve Ease(float from, float to, float seconds = 1);
};

// On the way to the target, which takes about so many seconds, without going past it. `speed` is kept by the caller, from 0 on.
float Follow(float now, float target, float& speed, float seconds, float frame, float fastest = 1e9f);
Vector3 Follow(Vector3 now, Vector3 target, Vector3& speed, float seconds, float frame, float fastest = 1e9f);
// Moves `now` towards `target`, by `step` at most.
float Approach(float now, float target, float step);

// How far one way goes along the other, and the way at right angles to both.
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

// The turn that looks that way; as it was before, or {}, if there is none to look.
Quaternion LookAlong(Vector3 ahead, Vector3 up = {0, 1, 0});
// From one to the other by the shorter way; of places, their direction turns and their length changes evenly. `share`: 0 to 1.
Quaternion Between(Quaternion from, Quaternion to, float share);
Vector3 Between(Vector3 from, Vector3 to, float share);
Color Between(const Color& from, const Color& to, float share);
// The turn by these angles, and the angles of a turn, from 0 to 360.
inline Quaternion TurnOf(Vector3 angles) { return Quaternion::Euler(angles.x, angles.y, angles.z); }
Vector3 AnglesOf(Quaternion turn);
// The shorter way between two angles, -180 to 180.
float AngleBetween(float from, float to);

}  // namespace engine

#include "engine/Curves.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kDegree = 3.14159265f / 180;

}  // namespace

float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  const auto after = std::find_if(Keys.begin(), Keys.end(), [&](const Key& key) { return key.Time > time; });
  if (after == Keys.begin()) return Keys.front().Value;
  if (after == Keys.end()) return Keys.back().Value;
  const Key &a = after[-1], &b = *after;
  const float length = b.Time - a.Time, t = (time - a.Time) / length, u = 1 - t;
  return a.Value * (u * u * (1 + 2 * t)) + b.Value * (t * t * (1 + 2 * u)) + a.Out * (t * u * u * length) - b.In * (t * t * u * length);
}

Curve Curve::Line(float from, float to, float seconds) {
  const float steep = seconds > 0 ? (to - from) / seconds : 0;
  return {{{0, from, steep, steep}, {seconds, to, steep, steep}}};
}
Curve Curve::Ease(float from, float to, float seconds) { return {{{0, from}, {seconds, to}}}; }

float Follow(float now, float target, float& speed, float seconds, float frame, float fastest) {
  Vector3 way{speed, 0, 0};
  const float next = Follow(Vector3{now, 0, 0}, {target, 0, 0}, way, seconds, frame, fastest).x;
  speed = way.x;
  return next;
}

// A spring that is damped just so much that it doesn't swing.
Vector3 Follow(Vector3 now, Vector3 target, Vector3& speed, float seconds, float frame, float fastest) {
  if (frame <= 0) return now;
  const float pull = 2 / std::max(seconds, 1e-4f), x = pull * frame;
  const float damp = 1 / (1 + x + .48f * x * x + .235f * x * x * x);
  Vector3 off = now - target;
  const float most = fastest * std::max(seconds, 1e-4f);
  if (off.Length() > most) off = off * (most / off.Length());
  const Vector3 end = now - off, push = (speed + off * pull) * frame;
  speed = (speed - push * pull) * damp;
  const Vector3 next = end + (off + push) * damp;
  if (Dot(target - now, next - target) <= 0) return next;
  speed = {};
  return target;
}

float Approach(float now, float target, float step) {
  return std::abs(target - now) <= step ? target : now + std::copysign(step, target - now);
}

Quaternion LookAlong(Vector3 ahead, Vector3 up) {
  const float length = ahead.Length();
  if (length < 1e-6f) return {};
  const Vector3 z = ahead * (1 / length);
  Vector3 x = Cross(up, z);
  if (x.Length() < 1e-5f) x = Cross(std::abs(z.x) < .9f ? Vector3{1, 0, 0} : Vector3{0, 0, 1}, z);
  x = x * (1 / x.Length());
  const Vector3 y = Cross(z, x);
  // From the matrix of these axes, by its largest part.
  const float w = 1 + x.x + y.y + z.z, i = 1 + x.x - y.y - z.z, j = 1 - x.x + y.y - z.z, k = 1 - x.x - y.y + z.z;
  const float most = std::max({w, i, j, k}), scale = .5f / std::sqrt(most);
  if (most == w) return {(y.z - z.y) * scale, (z.x - x.z) * scale, (x.y - y.x) * scale, w * scale};
  if (most == i) return {i * scale, (x.y + y.x) * scale, (z.x + x.z) * scale, (y.z - z.y) * scale};
  if (most == j) return {(x.y + y.x) * scale, j * scale, (y.z + z.y) * scale, (z.x - x.z) * scale};
  return {(z.x + x.z) * scale, (y.z + z.y) * scale, k * scale, (x.y - y.x) * scale};
}

Quaternion Between(Quaternion from, Quaternion to, float share) {
  share = std::clamp(share, 0.f, 1.f);
  float near = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
  if (near < 0) to = {-to.x, -to.y, -to.z, -to.w}, near = -near;
  float a = 1 - share, b = share;
  if (near < .9995f) {
    const float angle = std::acos(near), sine = std::sin(angle);
    a = std::sin(a * angle) / sine, b = std::sin(b * angle) / sine;
  }
  const Quaternion q{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b};
  const float size = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  return {q.x / size, q.y / size, q.z / size, q.w / size};
}

Vector3 Between(Vector3 from, Vector3 to, float share) {
  share = std::clamp(share, 0.f, 1.f);
  const float a = from.Length(), b = to.Length();
  const float near = a * b > 0 ? Dot(from, to) / (a * b) : 1;
  if (std::abs(near) > .9995f) return from + (to - from) * share;  // in line: there is no one way around
  const float angle = std::acos(near), sine = std::sin(angle);
  const Vector3 way = from * (std::sin((1 - share) * angle) / sine / a) + to * (std::sin(share * angle) / sine / b);
  return way * (a + (b - a) * share);
}

Color Between(const Color& from, const Color& to, float share) {
  const auto mix = [&](float a, float b) { return a + (b - a) * share; };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

Vector3 AnglesOf(Quaternion turn) {
  const Vector3 z = turn * Vector3{0, 0, 1}, y = turn * Vector3{0, 1, 0}, x = turn * Vector3{1, 0, 0};
  const auto round = [](float angle) { return angle < 0 ? angle / kDegree + 360 : angle / kDegree; };
  const float steep = std::clamp(-z.y, -1.f, 1.f);
  // Straight up or down, only the sum of the other two turns counts.
  if (std::abs(steep) > .99999f) return {round(std::asin(steep)), round(std::atan2(-x.z, x.x)), 0};
  return {round(std::asin(steep)), round(std::atan2(z.x, z.z)), round(std::atan2(x.y, y.y))};
}

float AngleBetween(float from, float to) { return std::remainder(to - from, 360.f); }

}  // namespace engine

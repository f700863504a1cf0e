// Tests rays against boxes, capsules and meshes in the scene. Moving one of these counts at once, with a window or without.
//
//   if (const Hit ground = CastDown({x, 100, z}, 500)) marker.Position(ground.Point);
#pragma once

#include <span>
#include <vector>

#include "engine/Scene.h"

namespace engine {

struct MeshData;
struct Ray;
class SceneCollider;

constexpr int32_t kGroundLayer = 14;  // "Zuv"
constexpr uint32_t kGround = 1u << kGroundLayer;
// The ground that one sees, also where nobody can walk. Only what is painted on it asks for that.
constexpr int32_t kSlopeLayer = 15;
constexpr uint32_t kSlopes = 1u << kSlopeLayer;

struct Hit {
  Vector3 Point, Normal;
  float Distance = 0;
  SceneCollider* What = nullptr;  // null: nothing was met
  explicit operator bool() const { return What; }
};

// The nearest one on a layer of `layers` (a bit for each), if it isn't further away than `reach`.
Hit Cast(const Ray& ray, float reach, uint32_t layers = ~kSlopes);
Hit CastDown(Vector3 from, float reach, uint32_t layers = kGround);

// How high the ground around a place is. It is only measured anew for another place.
class GroundHeights {
 public:
  void Measure(Vector3 middle, float reach, uint32_t grounds = kGround | kSlopes);
  float At(float x, float z) const;

 private:
  std::vector<float> heights_;
  Vector3 middle_;
  float reach_ = 0;
};

class SceneCollider : public Component {
 public:
  // Tests this collider alone. Rays pass through inactive ones.
  Hit Cast(const Ray& ray, float reach) const;

 protected:
  // In the object's own space. A line from `from` on, of which `way` is the whole; the share at which it is met, or more than 1.
  virtual float Meet(Vector3 from, Vector3 way, Vector3& normal) const = 0;
  void OnEnable() override;
  void OnDisable() override;
};

class BoxCollider : public SceneCollider {
 public:
  Vector3 Center, Size{1, 1, 1};
  // Around all that is drawn of the object and of those below it.
  void Fit();

  template <class V>
  void fields(V& v) {
    v("center, size", Center, Size);
  }

 private:
  float Meet(Vector3 from, Vector3 way, Vector3& normal) const override;
  Ref<Component> Copy() const override;
};

// Stands upright; its height counts both round ends.
class CapsuleCollider : public SceneCollider {
 public:
  Vector3 Center;
  float Radius = .5f, Height = 2;

  template <class V>
  void fields(V& v) {
    v("center, radius, height", Center, Radius, Height);
  }

 private:
  float Meet(Vector3 from, Vector3 way, Vector3& normal) const override;
  Ref<Component> Copy() const override;
};

class MeshCollider : public SceneCollider {
 public:
  void Set(std::span<const Vector3> triangles);  // three points each, seen from both sides
  void Set(const MeshData& mesh);

 private:
  float Meet(Vector3 from, Vector3 way, Vector3& normal) const override;
  Ref<Component> Copy() const override;

  struct Grid;
  Ref<Grid> grid_;  // copies share it
};

}  // namespace engine

// Effects in the scene, which content/art/effects describes, and trails of moving objects. They go on by the time of the frames and end,
// whether anybody draws them or not.
#pragma once

#include <vector>

#include "base/Event.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Meshes.h"

namespace engine {

namespace art {
struct Effect;
}

// How far an effect is: for the scene and for the UI.
class Playing {
 public:
  // The file of that name, else the one with the longest of its words in it.
  void Choose(const Str& name);
  const art::Effect* Effect() const { return effect_; }

  void Play();                                   // from its start
  void Stop();                                   // nothing new comes; what is there ends
  void Clear() { isPlaying_ = false; }           // all of it is gone
  bool Step(float seconds);                      // true when it has ended just now
  bool IsPlaying() const { return isPlaying_; }  // something is to be seen, or will be
  bool IsEmitting() const { return isPlaying_ && !isStopped_ && age_ <= stopsAt_; }
  bool Loops() const { return loops_; }
  void Loops(bool value);  // other than the file says
  float Age() const { return age_; }
  float StopsAt() const { return stopsAt_; }

 private:
  const art::Effect* effect_ = nullptr;
  static constexpr float kNever = 1e9f;
  float age_ = 0, stopsAt_ = kNever;
  bool isPlaying_ = false, isStopped_ = false, loops_ = false;
};

class Particles : public Renderer {
 public:
  engine::Color Color{1, 1, 1, 1};
  float Size = 1;
  int32_t Limit = 1000;        // 0: there are none, and it never plays
  bool PlaysItself = true;     // whenever it is switched on
  bool RemovesObject = false;  // once it has ended
  bool IsRealTime = false;
  Vector3 Target;           // in the world: where beams end
  Live<MeshRenderer> From;  // its pieces begin on that one's surface, such as a blade's
  Event<> OnEnd;

  const Str& Name() const { return name_; }
  void Name(const Str& name);
  void Play();
  void Stop() { playing_.Stop(); }
  void Clear() { playing_.Clear(); }
  bool IsPlaying() const { return playing_.IsPlaying(); }
  bool IsEmitting() const { return playing_.IsEmitting(); }
  bool Loops() const { return playing_.Loops(); }
  void Loops(bool value) { playing_.Loops(value); }

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

  template <class V>
  void fields(V& v) {
    v("effect, color, size, limit, playsItself, removesObject, realTime", name_, Color, Size, Limit, PlaysItself, RemovesObject,
      IsRealTime);
  }

 private:
  void OnEnable() override;
  void Update() override;
  Ref<Component> Copy() const override;
  void Shine();

  Str name_;
  Playing playing_;
  Live<GameObject> lamp_;
  std::vector<Vector3> path_;  // where it was, the newest place first
  GroundHeights ground_;
  uint32_t seed_ = 0;
};

// A band along the way that its object takes.
class Trail : public Renderer {
 public:
  float Seconds = .5f;  // how long a place stays in it
  float Width = .2f, EndWidth = 0;
  engine::Color Color{1, 1, 1, 1}, EndColor{1, 1, 1, 0};
  float Light = 1;  // 0 paints, 1 only adds light
  bool IsEmitting = true;

  void Clear() { places_.clear(); }
  bool IsEmpty() const { return places_.size() < 2; }

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

  template <class V>
  void fields(V& v) {
    v("seconds, width, endWidth, color, endColor, light", Seconds, Width, EndWidth, Color, EndColor, Light);
  }

 private:
  void OnEnable() override;
  void LateUpdate() override;
  Ref<Component> Copy() const override;

  struct Place {
    Vector3 Point;
    float Age;
  };
  std::vector<Place> places_;  // the newest one first
};

}  // namespace engine

// Objects with components, in a tree. Frames run their steps; routines go on over many frames.
//
// Objects live until they are destroyed. Keep one over frames with a Live<T>, which reads as null from then on.
// An error that leaves a step or a routine is logged; it ends that routine, and nothing else.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Routine.h"
#include "base/Str.h"
#include "engine/Math.h"

namespace engine {

class Component;
class GameObject;
struct RunningRoutine;

// What a routine yields: how long it waits, a frame at least.
struct Wait {
  enum class Kind : uint8_t { Frame, Seconds, RealSeconds, While } kind = Kind::Frame;
  float seconds = 0;
  Func<bool()> keepWaiting;

  static Wait Frame() { return {}; }
  static Wait Seconds(float seconds) { return {Kind::Seconds, seconds, {}}; }  // scaled by Time::timeScale
  static Wait RealSeconds(float seconds) { return {Kind::RealSeconds, seconds, {}}; }
  // An operation, a download, another routine: whatever can be asked.
  static Wait While(Func<bool()> keepWaiting) { return {Kind::While, 0, static_cast<Func<bool()>&&>(keepWaiting)}; }
};

// A routine that was started. It may have ended.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(Ref<RunningRoutine> routine) : routine_(routine) {}
  bool IsRunning() const;
  void Stop();

 private:
  Ref<RunningRoutine> routine_;
};

// The part of objects and components that Live needs.
struct Destructible : Counted {
  bool IsDestroyed = false;
};

template <class T>
class Live {
 public:
  Live(T* object = nullptr) : ref_(object) {}
  T* get() const { return ref_ && !ref_->IsDestroyed ? ref_.get() : nullptr; }
  T* operator->() const { return Ptr<T>(get()).operator->(); }
  explicit operator bool() const { return get(); }

 private:
  Ref<T> ref_;
};

class Component : public Destructible {
 public:
  virtual ~Component() = default;

  GameObject& Object() const { return *object_; }
  bool Enabled = true;  // else its steps don't run

  // For a copy of its object; null if the copy is to have none.
  virtual Ref<Component> Copy() const { return {}; }
  // Ends with the component. The first step runs at once.
  RoutineHandle StartRoutine(Routine<Wait> routine);

 protected:
  // Inside AddComponent; before the first frame step; the steps; before the end.
  virtual void Awake() {}
  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void OnDestroy() {}

 private:
  friend class GameObject;
  friend struct Frames;
  GameObject* object_ = nullptr;
  bool started_ = false;
};

class GameObject final : public Destructible {
 public:
  // At the top of the tree if there is no parent.
  static GameObject& Create(const Str& name, Ptr<GameObject> parent = nullptr);

  Str Name;
  int32_t Layer = 0;
  bool Active = true;                // without it, neither its own steps run nor those of objects below it
  bool SurvivesSceneChange = false;  // for objects at the top
  Vector3 LocalPosition;
  Quaternion LocalRotation;

  Vector3 Position() const;
  void Position(Vector3 value);
  Quaternion Rotation() const;
  void Rotation(Quaternion value);

  Ptr<GameObject> Parent() const { return parent_; }
  const std::vector<Ref<GameObject>>& Children() const { return children_; }
  bool IsActiveInTree() const { return Active && (!parent_ || parent_->IsActiveInTree()); }

  // A copy of it and all below it, in the same place as the parent.
  GameObject& CopyTo(GameObject& parent) const;
  // Now, or at the end of the frame. Everything below it goes too.
  void Destroy();
  void DestroyLater();

  template <class T, class... Args>
  T& AddComponent(Args&&... args) {
    const Ref<T> component = Ref<T>::New(static_cast<Args&&>(args)...);
    Add(component);
    return *component;
  }
  // The first one of the type, or null.
  template <class T>
  Ptr<T> GetComponent() const {
    for (const auto& component : components_)
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
  const std::vector<Ref<Component>>& Components() const { return components_; }

 private:
  friend struct Frames;
  void Add(const Ref<Component>& component);

  GameObject* parent_ = nullptr;
  std::vector<Ref<GameObject>> children_;
  std::vector<Ref<Component>> components_;
};

namespace Scene {

// All components of the type, also those of inactive objects.
template <class T>
std::vector<T*> FindAll();
void ForEach(const Func<void(Component&)>& visit);

// Destroys all objects but those that survive it.
void Clear();
// One frame: starts, updates, routines, late updates, and the end of what is to be destroyed.
void RunFrame(float realSeconds);

}  // namespace Scene

template <class T>
std::vector<T*> Scene::FindAll() {
  std::vector<T*> found;
  ForEach([&](Component& component) {
    if (auto* match = dynamic_cast<T*>(&component)) found.push_back(match);
  });
  return found;
}

}  // namespace engine

#include "engine/Scene.h"

#include <string>

#include "base/Errors.h"
#include "engine/Application.h"
#include "engine/Log.h"

namespace engine {

float Time::timeScale = 1;

namespace {

struct Clock {
  float delta = 0, realDelta = 0;
  double time = 0, realTime = 0;
} now;

std::vector<Ref<GameObject>> roots, condemned;

// An error that leaves what the program hangs in here ends that call alone.
template <class F>
bool Guard(F call) {
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    Log::Error(error.what());
    return false;
  }
}

}  // namespace

float Time::deltaTime() { return now.delta; }
float Time::unscaledDeltaTime() { return now.realDelta; }
double Time::time() { return now.time; }
double Time::realtime() { return now.realTime; }

struct RunningRoutine {
  Live<Component> owner;
  Routine<Wait> routine;
  Wait wait;
  float waited = 0;
  bool ended = false;

  void Step() {
    if (!Guard([this] {
          if (!routine.Next()) {
            ended = true;
          } else {
            wait = routine.Current();
            waited = 0;
          }
        }))
      ended = true;
  }
  bool IsWaiting() {
    switch (wait.kind) {
      case Wait::Kind::Frame:
        return false;
      case Wait::Kind::Seconds:
        waited += now.delta;
        return waited < wait.seconds;
      case Wait::Kind::RealSeconds:
        waited += now.realDelta;
        return waited < wait.seconds;
      case Wait::Kind::While:
        break;
    }
    bool keepWaiting = false;
    if (!Guard([&] { keepWaiting = wait.keepWaiting(); })) ended = true;
    return keepWaiting;
  }
};

namespace {
std::vector<Ref<RunningRoutine>> routines;
}

bool RoutineHandle::IsRunning() const { return routine_ && !routine_->ended && routine_->owner; }
void RoutineHandle::Stop() {
  if (routine_) routine_->ended = true;
}

RoutineHandle Component::StartRoutine(Routine<Wait> routine) {
  const auto running = Ref<RunningRoutine>::New();
  running->owner = this;
  running->routine = static_cast<Routine<Wait>&&>(routine);
  running->Step();
  if (!running->ended) routines.push_back(running);
  return RoutineHandle(running);
}

GameObject& GameObject::Create(const Str& name, Ptr<GameObject> parent) {
  const auto object = Ref<GameObject>::New();
  object->Name = name;
  object->parent_ = parent.get();
  (parent ? parent->children_ : roots).push_back(object);
  return *object;
}

Vector3 GameObject::Position() const { return parent_ ? parent_->Position() + parent_->Rotation() * LocalPosition : LocalPosition; }
void GameObject::Position(Vector3 value) {
  LocalPosition = parent_ ? parent_->Rotation().Inverse() * (value - parent_->Position()) : value;
}
Quaternion GameObject::Rotation() const { return parent_ ? parent_->Rotation() * LocalRotation : LocalRotation; }
void GameObject::Rotation(Quaternion value) { LocalRotation = parent_ ? parent_->Rotation().Inverse() * value : value; }

void GameObject::Add(const Ref<Component>& component) {
  component->object_ = this;
  components_.push_back(component);
  Guard([&] { component->Awake(); });
}

GameObject& GameObject::CopyTo(GameObject& parent) const {
  GameObject& copy = Create(Name, &parent);
  copy.Layer = Layer;
  copy.Active = Active;
  for (const auto& child : std::vector(children_)) {
    GameObject& below = child->CopyTo(copy);
    below.LocalPosition = child->LocalPosition;
    below.LocalRotation = child->LocalRotation;
  }
  for (const auto& component : std::vector(components_))
    if (const auto own = component->Copy()) copy.Add(own);
  return copy;
}

void GameObject::Destroy() {
  if (IsDestroyed) return;
  const Ref<GameObject> self = this;
  while (!children_.empty()) children_.back()->Destroy();
  for (const auto& component : std::vector(components_)) {
    Guard([&] { component->OnDestroy(); });
    component->IsDestroyed = true;
  }
  IsDestroyed = true;
  std::erase(parent_ ? parent_->children_ : roots, self);
}

void GameObject::DestroyLater() { condemned.push_back(this); }

struct Frames {
  static void Collect(const std::vector<Ref<GameObject>>& objects, bool activeOnly, std::vector<Ref<Component>>& found) {
    for (const auto& object : objects) {
      if (activeOnly && !object->Active) continue;
      for (const auto& component : object->components_)
        if (!activeOnly || component->Enabled) found.push_back(component);
      Collect(object->children_, activeOnly, found);
    }
  }
  static std::vector<Ref<Component>> All(bool activeOnly) {
    std::vector<Ref<Component>> found;
    Collect(roots, activeOnly, found);
    return found;
  }

  static void Run(float realSeconds) {
    now.realDelta = realSeconds;
    now.delta = realSeconds * Time::timeScale;
    now.realTime += now.realDelta;
    now.time += now.delta;

    const auto components = All(true);
    for (const auto& component : components) {
      if (component->started_ || component->IsDestroyed) continue;
      component->started_ = true;
      Guard([&] { component->Start(); });
    }
    for (const auto& component : components)
      if (component->started_ && !component->IsDestroyed) Guard([&] { component->Update(); });

    // Those that start now have had their first step.
    for (const auto& routine : std::vector(routines))
      if (routine->owner && !routine->ended && !routine->IsWaiting() && !routine->ended) routine->Step();
    std::erase_if(routines, [](const auto& routine) { return routine->ended || !routine->owner; });

    for (const auto& component : components)
      if (component->started_ && !component->IsDestroyed) Guard([&] { component->LateUpdate(); });

    while (!condemned.empty()) {
      const Ref<GameObject> object = condemned.back();
      condemned.pop_back();
      object->Destroy();
    }
  }
};

void Scene::ForEach(const Func<void(Component&)>& visit) {
  for (const auto& component : Frames::All(false))
    if (!component->IsDestroyed) visit(*component);
}

void Scene::Clear() {
  for (const auto& object : std::vector(roots))
    if (!object->SurvivesSceneChange) object->Destroy();
}

void Scene::RunFrame(float realSeconds) { Frames::Run(realSeconds); }

}  // namespace engine

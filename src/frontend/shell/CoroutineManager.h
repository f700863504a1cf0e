// Calls back later, whatever happens to the caller: after a time, in the next frame, or when something has ended. The
// callbacks don't run inside the call that asks for them, but for UpdateThenCallback's.
#pragma once

#include "base/Format.h"
#include "engine/Log.h"
#include "engine/Wait.h"

// A component of which there is one, made when it is first asked for. It survives all scenes.
template <class T>
class SingletonScript : public engine::Component {
 public:
  static T& instance() {
    if (!instance_) engine::GameObject::Create(Format("__{0}", T::Name)).template AddComponent<T>();
    return *instance_.get();
  }

 protected:
  virtual void OnInit() {}

 private:
  void Awake() final {
    if (instance_) {
      engine::Log::Error(Format("'{0}' is singleton", T::Name));
      Object().DestroyLater();
      return;
    }
    instance_ = static_cast<T*>(this);
    Object().SurvivesSceneChange = true;
    OnInit();
  }

  static inline engine::Live<T> instance_;
};

class CoroutineManager final : public SingletonScript<CoroutineManager> {
 public:
  static constexpr char Name[] = "CoroutineManager";
  using Wait = engine::Wait;
  using Callback = Func<void()>;

  // Seconds of the game's time, which TimeScaleSetter stretches, or of real time.
  void WaitThenCallback(float time, Callback callback) { Then(Wait::Seconds(time), callback); }
  void WaitThenCallback(float time, Routine<Wait> routine) { Then(Wait::Seconds(time), static_cast<Routine<Wait>&&>(routine)); }
  void WaitRealTimeThenCallback(float time, Callback callback) { Then(Wait::RealSeconds(time), callback); }
  void NextThenCallback(Callback callback) { Then(Wait::Frame(), callback); }
  void NextThenCallback(Routine<Wait> routine) { Then(Wait::Frame(), static_cast<Routine<Wait>&&>(routine)); }
  // Once onUpdate, which is asked now and in each frame, gives false.
  void UpdateThenCallback(Func<bool()> onUpdate, Callback callback);
  // After an operation or a download, while that says to keep waiting, or after a routine.
  void YieldThenCallback(Func<bool()> keepWaiting, Callback callback) { Then(Wait::While(keepWaiting), callback); }
  void YieldThenCallback(engine::RoutineHandle running, Callback callback);
  void YieldThenCallback(Routine<Wait> routine, Callback callback);

 private:
  void Then(const Wait& wait, Callback callback);
  void Then(const Wait& wait, Routine<Wait> routine);
};

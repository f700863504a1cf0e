// Effects of screens: particles between their widgets, clips of tweens, and containers that run them one after the other. All of
// them end by the time of the frames, drawn or not.
#pragma once

#include "base/Event.h"
#include "engine/Drawing/Particles.h"
#include "engine/Ui/Widget.h"

namespace engine {

struct UiPictures;

// An effect that a container can play.
struct PlaysEffect {
  virtual ~PlaysEffect() = default;
  virtual void PlayEffect() = 0;
  virtual void StopEffect() = 0;
};

// An effect of content/art/effects.
class UiParticles : public Widget, public PlaysEffect {
 public:
  float Scale = 100;        // units to its metre
  bool PlaysItself = true;  // whenever it is switched on
  bool IsRealTime = true;
  bool RemovesObject = false;  // once it has ended
  Event<> OnEnd;

  const Str& Name() const { return name_; }
  void Name(const Str& name);
  void Play();
  void Stop() { playing_.Stop(); }
  void Clear() { playing_.Clear(); }
  bool IsPlaying() const { return playing_.IsPlaying(); }
  void Loops(bool value) { playing_.Loops(value); }

  void PlayEffect() override { Play(); }
  void StopEffect() override { Clear(); }
  void Paint(Canvas& canvas, const UiPictures& pictures, float alpha) override;
  bool Looks(Appearance&) const override { return false; }

  template <class V>
  void fields(V& v) {
    Widget::fields(v);
    v("effect, metre, playsItself, realTime, removesObject", name_, Scale, PlaysItself, IsRealTime, RemovesObject);
  }

 private:
  void OnEnable() override;
  void Update() override;

  Str name_;
  Playing playing_;
};

// All tweens on its object and below it, as one. It has ended when the last of them has.
class Clip : public Component, public PlaysEffect {
 public:
  Str Name;
  bool PlaysItself = false;  // whenever it is switched on
  Event<> OnEnd;

  void Play();
  void Stop();
  bool IsPlaying() const { return isPlaying_; }
  // The clip of that name, on the object or below it. False if there is none: then nothing happens.
  static bool Play(GameObject& object, std::string_view name);

  void PlayEffect() override { Play(); }
  void StopEffect() override { Stop(); }

  template <class V>
  void fields(V& v) {
    v("clip, playsItself", Name, PlaysItself);
  }

 private:
  void OnEnable() override;
  void OnDisable() override { isPlaying_ = false; }
  void LateUpdate() override;
  bool isPlaying_ = false;
};

// Tells its start, waits, plays all that is below it, and tells its end after a time. Switched off, it does none of the rest.
class EffectContainer : public Component {
 public:
  float Hold = 0, Seconds = 1;  // before the effects begin; from there to the end
  bool PlaysItself = false;     // whenever it is switched on
  Event<EffectContainer&> OnStart, OnEnd;

  void Play();
  void PlayNow();       // what is below, without the rest
  void Stop();          // the sequence and the effects
  void StopSequence();  // the effects go on
  bool IsPlaying() const { return sequence_.IsRunning(); }

  template <class V>
  void fields(V& v) {
    v("hold, seconds, playsItself", Hold, Seconds, PlaysItself);
  }

 private:
  void OnEnable() override;
  static base::Routine<Wait> Run(Live<EffectContainer> container);
  RoutineHandle sequence_;
};

// A line in a panel, with a picture that is repeated along it; without one it is plain.
struct UiLine : Widget {
  std::vector<Vector2> Points;  // counted from the object
  float Thickness = 4;
  Str Picture;

  void Paint(Canvas& canvas, const UiPictures& pictures, float alpha) override;
  bool Looks(Appearance&) const override { return false; }

  template <class V>
  void fields(V& v) {
    Widget::fields(v);
    v("thickness, picture", Thickness, Picture);
  }
};

}  // namespace engine

// Plays named sequences: at its time, each event calls the method of the host that has its name.
//
//   <Group name="Sequences" class="SequencePlayer">
//     <Group name="Intro" class="SequenceEvents" events="IntroView PlayBoard@0.5-1.8 PauseIntroBG(0.4)@1"/>
//   </Group>
//
//   void PlayBoard(float seconds);  // as many as it likes of: how long the event lasts, and its three arguments
//   HANDLERS(IntroView, PlayBoard, PauseIntroBG)
//
//   handlers(*Sequences);
//   Sequences->PlaySequence("Intro", [this] { OnEndIntro(); });
#pragma once

#include <utility>
#include <vector>

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "engine/Scene.h"
#include "frontend/kit/Actions.h"

#define HANDLERS(...)                \
  template <class V_>                \
  void handlers(V_& v_) {            \
    FOR_EACH_(HANDLER_, __VA_ARGS__) \
  }
#define HANDLER_(Method) v_.Handler(#Method, this, &std::remove_pointer_t<decltype(this)>::Method);

class SequencePlayer final : public engine::Component {
 public:
  struct Event {
    Str Type;
    float Start = 0, End = 0;
    float Arguments[3]{};
  };
  // Adds a sequence to those of the layout. Events that can't be read are left out, and logged.
  void Add(const Str& name, std::string_view events);

  // The newest one for a type of event counts. With `atEnd` it is called when the event ends.
  template <class Host, class Declares, class... Args>
  void Handler(const Str& type, Host* host, void (Declares::*method)(Args...), bool atEnd = false) {
    static_assert(sizeof...(Args) <= 4 && (std::is_same_v<Args, float> && ...));
    (atEnd ? ends_ : starts_)[type] = [host, method](const float* values) {
      [&]<size_t... I>(std::index_sequence<I...>) { (host->*method)(values[I]...); }
      (std::index_sequence_for<Args...>());
    };
  }

  // From its start, with the next frame; false if there is no such sequence. The `then` of an earlier run is called now.
  // A sequence without events never ends.
  bool PlaySequence(const Str& name, Func<void()> then = {});
  bool ContainsSequence(const Str& name) const { return sequences_.Find(name); }
  bool IsPlayingSequence(const Str& name) const;  // also in the frame in which it ends
  void ForceStopSequence(const Str& name);        // as if it had ended
  void AbortSequence(const Str& name);            // nobody hears of it
  void Close();                                   // aborts all
  void Pause() { isPause_ = true; }
  void Resume() { isPause_ = false; }

 private:
  struct Player : Counted {
    std::vector<Event> Events;                     // by their starts
    std::vector<const Event*> WaitStart, WaitEnd;  // the next to start is the last one
    Func<void()> Then;
    float Elapsed = 0;
    int32_t Run = 0;
    bool IsPlaying = false;

    void End();
  };
  void Awake() override;
  void Update() override;
  void Step(Player& player, float seconds);
  void Execute(const Event& event, bool atEnd);

  OrderedMap<Str, Ref<Player>> sequences_;
  std::vector<Ref<Player>> active_;
  OrderedMap<Str, Func<void(const float*values)>> starts_, ends_;
  bool isPause_ = false;
};

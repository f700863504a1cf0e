// Builds the actors of "ActorPresetList" one after the other, so that one sees whether each of them comes and moves, and how it looks in
// all that it may wear. Buttons of the panel begin and end that.
#pragma once

#include <vector>

#include "frontend/actors/Actor.h"

class ActorReference final : public engine::Component {
 public:
  enum class Check : uint8_t { Build, Attachment, Animation, Costume, Hair };
  float speed = 1;                     // of all that moves; 0 holds what an actor shows, too
  std::vector<Str> targetCategories;   // empty: all
  std::vector<Str> containProperties;  // columns that a row must have
  bool isPaused = false;

  void Begin(Check check);
  void Stop();

 private:
  using Self = engine::Live<ActorReference>;
  void Awake() override;
  void Update() override;
  void OnDestroy() override { Stop(); }
  bool BuildActor(const IES::IESClass& row);
  bool IsHeld() const { return isPaused || speed <= 0; }
  // What the row's actor can show in that check: names, and a function for each.
  struct Look {
    Str Name;
    Func<void(Actor&)> Show;
    float Seconds = .5f;
  };
  std::vector<Look> LooksOf(const IES::IESClass& row, Check check) const;
  static Routine<engine::Wait> Run(Self self, Check check);

  engine::Live<Actor> actor_;
  Str title_ = "", state_ = "";
  engine::RoutineHandle running_;
};

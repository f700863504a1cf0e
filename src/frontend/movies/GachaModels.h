// The figures and things of a loot box's scene. All are built before it begins, and wait unseen for their moment.
#pragma once

#include <vector>

#include "frontend/actors/Actor.h"

struct GachaModel : Counted {
  Str Preset;
  engine::Live<engine::GameObject> Root;  // carries its place, turn and size
  engine::Live<Actor> actor;
  bool IsBuilt = false, IsUsed = true;

  void Show() { actor && !actor->IsVisible() ? actor->ShowActor() : void(); }
  void Hide() { actor && actor->IsVisible() ? actor->HideActor() : void(); }
  bool IsVisible() const { return actor && actor->IsVisible(); }
  void Play(const Str& animation);
  void PlayLastFrame(const Str& animation);
  bool IsFinishedAnimation(const Str& animation) const { return !actor || actor->IsFinishedAnimation(animation); }
  void Freeze(const Str& pose);  // it moves no more
  void ApplyGrayscale();
  void Place(engine::Vector3 place, engine::Vector3 turn = {}, float scale = 1);
};

class GachaModels {
 public:
  explicit GachaModels(engine::Component& owner) : owner_(owner) {}
  // By a row of "ActorPresetList"; null without a name. Flat ones look the same from everywhere.
  Ref<GachaModel> Load(const Str& preset, bool isFlat);
  bool AreBuilt() const;
  // Models that aren't built by now won't be waited for.
  void GiveUp();
  void Update(float seconds);
  void ReturnAll();  // they wait for the next draw

 private:
  engine::Component& owner_;
  std::vector<Ref<GachaModel>> all_;
};

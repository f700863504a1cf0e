// What one hears in a zone: its tune, and what sounds at places of its map, heard from where the player's character stands.
#pragma once

#include "base/Event.h"
#include "base/Str.h"
#include "engine/Scene.h"

class FieldSounds final : public engine::Component {
 private:
  void Update() override;
  void OnDisable() override;
  void Enter();

  Str zone_ = "";
  Subscription music_;  // that a dungeon's phases ask for
};

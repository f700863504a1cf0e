// What happens in the states of animations, by the tables "event_" and the controller's name: a category for each state, with a row for
// each event.
#pragma once

#include <optional>
#include <vector>

#include "data/IES/Fwd.h"
#include "frontend/effects/EffectEvent.h"

namespace ovkAnimation {

struct EventInfo {
  Ptr<IES::IESClass> iesClass;  // all that its kind asks for
  Str Type;
  float AniTime = 0;         // seconds after the state's start
  int32_t LoopInterval = 1;  // in each round, in each second one...; 0: in the first one only
  std::optional<EffectInfo> effectInfo = {};
};
// Of one state.
struct EventList : Counted {
  Ref<IES::IESTable> Table;                            // which holds the rows
  bool hideMainWeapon = false, hideSubWeapon = false;  // from the start
  std::vector<EventInfo> infoList;
};

namespace EventManager {

// Null if nothing happens in it. Reserved effects are there when they are due.
Ref<EventList> GetEventList(const Str& controller, const Str& state, bool reserveEffect);
// Ahead of need: effects, models, and the banks of voices, whose "_default_" stands for the actor's own voice.
void Reserve(const Str& controller, bool reserveEffect, const Str& replaceVoice);
void LoadSoundBank(const Str& voice);
void Clear();

}  // namespace EventManager
}  // namespace ovkAnimation

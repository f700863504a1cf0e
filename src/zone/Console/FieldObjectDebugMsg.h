// Shows an operator what the players and monsters nearby are doing: its client draws it over them.
#pragma once

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FieldObjectDebugMsg : public FOComponent {
 public:
  // A skill of the object's was used.
  void BroadcastSkillName(const Str& skillName);
  void OnUpdate(double elapsedTime) override;

 private:
  // The state of an object that the client was sent last.
  struct Shown {
    double sendTime = 0;  // of its place, by the engine's clock
    float x = 0, y = 0, destX = 0, destY = 0, destZ = 0;
    Str action, caster;
    bool isSeen = false;
  };

  void Show(FieldObject& fo, Shown& shown);

  OrderedMap<int32_t, Shown> shown_;  // by handle
};

}  // namespace ZoneServerLib::Components::Basic

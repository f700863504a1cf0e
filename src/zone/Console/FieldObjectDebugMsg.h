// Shows an operator the states of players and monsters near by: the client draws them over these.
#pragma once

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FieldObjectDebugMsg : public FOComponent {
 public:
  // Shows that the object used the skill.
  void BroadcastSkillName(const Str& skillName);
  void OnUpdate(double elapsedTime) override;

 private:
  // The state of an object that the client was sent last.
  struct Shown {
    double sendTime = 0;  // engine time at which the position was sent
    float x = 0, y = 0, destX = 0, destY = 0, destZ = 0;
    Str action, caster;
    bool isSeen = false;
  };

  void Show(FieldObject& fo, Shown& shown);

  OrderedMap<int32_t, Shown> shown_;  // by handle
};

}  // namespace ZoneServerLib::Components::Basic

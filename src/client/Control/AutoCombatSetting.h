// What the player has chosen for automatic combat; kept for each character.
#pragma once

#include "base/OrderedMap.h"
#include "client/Fwd.h"

namespace ClientLib {

// For one skill.
struct SkillAutoCombatSetting {
  bool Enabled = false;
  int32_t UsageCondition_Cooldown = 0, UsageCondition_HpRatio = 100, UsageCondition_MpRatio = 100;
};

class AutoCombatSetting {
 public:
  // Below this share of the maximum a potion is taken, in percent.
  int32_t HpPotionUsageCondition_HpRatio = 0, MpPotionUsageCondition_MpRatio = 0;
  float SearchRange = 0, FixedTargetRange = 0;
  bool TargetLock = false, WeightOnHostileNpc = true, WeightOnQuestNpc = false, EnableAutoTargeting = false, EnableSkillChase = false,
       EnableGroundSkillAutoMode = false, EnableAutoCombatStartOnHit = false;
  float GroundSkillAreaRatio = 0;
  OrderedMap<int32_t, SkillAutoCombatSetting> SkillAutoSettings;  // by skill class id

  void Init() {}
  void Load(Ptr<FieldObject> player) {}
  void Dump() {}
};

}  // namespace ClientLib

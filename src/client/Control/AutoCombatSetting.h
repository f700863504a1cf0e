// The player's settings for automatic combat; kept for each character.
#pragma once

#include "base/OrderedMap.h"
#include "client/Fwd.h"

namespace ClientLib {

// What the options keep of one skill. Automatic play chooses by the job's "BT_SkillSet" alone.
struct SkillAutoCombatSetting {
  int32_t SkillClassId = 0;
  bool Enabled = false;
  int32_t UsageCondition_Cooldown = 0, UsageCondition_HpRatio = 100, UsageCondition_MpRatio = 100;

  explicit SkillAutoCombatSetting(int32_t skillClassId = 0) : SkillClassId(skillClassId) {}

  // Takes a value from the player, as below.
  void Set(bool SkillAutoCombatSetting::*option, bool value);
  void Set(int32_t SkillAutoCombatSetting::*option, int32_t value);
  void Load();
  void Dump() const;
};

struct AutoCombatSetting {
  static constexpr float SearchRangeMin = 0, SearchRangeMax = 8, FixedTargetInRangeMin = 4, FixedTargetInRangeMax = 8,
                         GroundSkillAreaRatioMin = 0.1f, GroundSkillAreaRatioMax = 1;

  // Below this share of the maximum a potion is taken, in percent.
  int32_t HpPotionUsageCondition_HpRatio = 0, MpPotionUsageCondition_MpRatio = 0;
  float SearchRange = 0, FixedTargetRange = 0;
  bool TargetLock = false, WeightOnHostileNpc = true, WeightOnQuestNpc = false, EnableAutoTargeting = false, EnableSkillChase = false,
       EnableGroundSkillAutoMode = false, EnableAutoCombatStartOnHit = false;
  float GroundSkillAreaRatio = 0;
  OrderedMap<int32_t, SkillAutoCombatSetting> SkillAutoSettings;  // by skill class id

  // Takes a value from the player: within its bounds, and kept on the device if it is new.
  //   settings.Set(&AutoCombatSetting::TargetLock, true);
  void Set(bool AutoCombatSetting::*option, bool value);
  void Set(int32_t AutoCombatSetting::*option, int32_t percent);
  void Set(float AutoCombatSetting::*option, float value);

  // Back to the settings of a new character; those on the device stay.
  void Init();
  // Reads the settings that the device keeps for the character. Needs the ranges' rows of "SystemConstant".
  void Load(Ptr<FieldObject> player);
  void Dump() const;
};

}  // namespace ClientLib

// The names of settings that several parts of the client share.
#pragma once

namespace Stowlet::DefinitionWord {

namespace Device {
inline constexpr char Language[] = "Device_Language";
inline constexpr char GameServUrl[] = "Device_GameServUrl";
inline constexpr char AccssTkn[] = "Device_AccssTkn";
inline constexpr char AccssTknExTime[] = "Device_AccssTknExTime";
inline constexpr char LastLoginID[] = "Device_LastLoginID";
inline constexpr char LastEnterID[] = "Device_LastEnterID";
inline constexpr char LastEnterWorld[] = "Device_LastEnterWorld";
inline constexpr char LastSelectServer[] = "Device_LastSelectServer";
}  // namespace Device

namespace AutoCombat {
inline constexpr char HpPotionUsageCondition_HpRatio[] = "AutoCombatSettingHpPotionUsageCondition_HpRatio";
inline constexpr char MpPotionUsageCondition_MpRatio[] = "AutoCombatSettingMpPotionUsageCondition_MpRatio";
inline constexpr char SearchRange[] = "AutoCombatSettingSearchRange";
inline constexpr char FixedTargetRange[] = "AutoCombatSettingFixedTargetRange";
inline constexpr char WeightOnHostileNpc[] = "AutoCombatSettingWeightOnHostileNpc";
inline constexpr char WeightOnQuestNpc[] = "AutoCombatSettingWeightOnQuestNpc";
inline constexpr char EnableSkillChase[] = "AutoCombatSettingEnableSkillChase";
inline constexpr char EnableGroundSkillAutoMode[] = "AutoCombatSettingEnableGroundSkillAutoMode";
inline constexpr char EnableAutoCombatStartOnHit[] = "AutoCombatSettingEnableAutoCombatStartOnHit";
inline constexpr char TargetLock[] = "TargetLock";
inline constexpr char EnableAutoTargeting[] = "AutoTargeting";
inline constexpr char GroundSkillAreaRatio[] = "GroundSkillAreaRatio";
}  // namespace AutoCombat

// Followed by "_" and the skill's class id.
namespace SkillAutoCombat {
inline constexpr char Enabled[] = "SkillAutoCombatSettingEnabled";
inline constexpr char UsageCondition_Cooldown[] = "SkillAutoCombatSettingUsageCondition_Cooldown";
inline constexpr char UsageCondition_HpRatio[] = "SkillAutoCombatSettingUsageCondition_HpRatio";
inline constexpr char UsageCondition_MpRatio[] = "SkillAutoCombatSettingUsageCondition_MpRatio";
}  // namespace SkillAutoCombat

namespace Craft {
inline constexpr char New[] = "CraftNew";
inline constexpr char Filter[] = "CraftFilter";
}  // namespace Craft

namespace Quest {
inline constexpr char BookMark[] = "QuestBookMark";
}  // namespace Quest

// Followed by the slot's number.
namespace PotionSlot {
inline constexpr char Save[] = "PotionSlotSave_";
}  // namespace PotionSlot

// Followed by the tutorial's name.
namespace Tutorial {
inline constexpr char Prefix[] = "Tuto";
}  // namespace Tutorial

namespace NewDot {
inline constexpr char Ability[] = "NewDot_Ability";
inline constexpr char BarrackShop[] = "NewDot_BarrackShop";
inline constexpr char BossCard[] = "NewDot_BossCard";
inline constexpr char Companions[] = "NewDot_Companions";
inline constexpr char Craft[] = "NewDot_Craft";
inline constexpr char Dungeon[] = "NewDot_Dungeon";
inline constexpr char DungeonCategory[] = "NewDot_DungeonCategory";
inline constexpr char Fellows[] = "NewDot_Fellows";
inline constexpr char Vidarus[] = "NewDot_Vidarus";
}  // namespace NewDot

}  // namespace Stowlet::DefinitionWord

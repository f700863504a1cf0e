// Tables and properties that travel by number.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Sym.h"

namespace GameCommon {

// The data tables that packets and code address by number: a member's name is the table's.
ENUM(EIdspace, uint8_t, None, Account, Buff, FamilyBuff, Skill, Item, Companion, Vidaru, Job, Quest, CraftQuest, QuestRecord, Craft, Fellow,
     FamilyItem, PC, Npc, StaticNpc, CollectingResource, Warp, Ability, Package);

// The properties that the zone reports by number: a member's name is the property's.
ENUM(EPropId, uint16_t, None, HP, ExHPCount, MP, MaxHP, RegenHP, MaxMP, RegenSP, Level, Exp, GameMoney, RevivedCount, OverAllPoint,
     Strength, Agility, Constitution, Dexterity, Intelligence, Willpower, AttackPower, HealPower, AddDamage, MoveSpeed, MaxTargetRange,
     GroundShapeMax, Defense, Accuracy, BlockingIgnore, CriticalHit, CriticalResist, CriticalTrueDamage, BurningResist, FreezeResist,
     ShockResist, SclerosisResist, StigmataResist, TerrorResist, AttackSpeed, Dodge, Blocking, BlockingDamageRatio, Quality, MulRegenHP,
     MulMaxHP, MulDodge, MulAccuracy, MulBlocking, MulBlockingIgnore, MulCriticalHit, MulSkillConsumeMP, MulSkillCooldownTime,
     AddSkillSplashCount, BoostDamageActiveSkill, BoostDamageNormalAttack, BoostDamageCommonMonster, BoostDamageEliteMonster,
     BoostDamageBossMonster, BoostDamageMeleeType, BoostDamageShootType, BoostDamageMagicType, BoostDamageFireAttribute,
     BoostDamageIceAttribute, BoostDamageElectroAttribute, BoostDamageEarthAttribute, BoostDamagePoisonAttribute, BoostDamageHolyAttribute,
     BoostDamageDarkAttribute, BoostDamagePlantRace, BoostDamageBeastRace, BoostDamageMutantRace, BoostDamageDemonRace,
     BoostDamageInsectRace, BoostDamageHuman, ReduceDamagePlantRace, ReduceDamageBeastRace, ReduceDamageMutantRace, ReduceDamageDemonRace,
     ReduceDamageInsectRace, ReduceDamageHuman, ReduceDamageCommonMonster, ReduceDamageEliteMonster, ReduceDamageBossMonster,
     ReduceDamageMeleeType, ReduceDamageShootType, ReduceDamageMagicType, ReduceDamageFireAttribute, ReduceDamageIceAttribute,
     ReduceDamageElectroAttribute, ReduceDamageEarthAttribute, ReduceDamagePoisonAttribute, ReduceDamageHolyAttribute,
     ReduceDamageDarkAttribute, MaxInventorySlot, RewardInventorySlot, CharacterTitle, Unlock_Craft, Unlock_ItemReinforce,
     Unlock_ItemLevelUp, Unlock_SkillReinforce, Unlock_Dungeon, Unlock_BossCard, Unlock_RelicBox, Unlock_Ranking, Unlock_SpecialShop,
     Unlock_Community, Unlock_DyeingShop, Unlock_Pose, Unlock_CreateGuild, Unlock_FieldAchievement, Unlock_Achievement, Unlock_GuideBook,
     Unlock_Event, Unlock_Map, Unlock_btnJobChange, Unlock_Vidaru, Unlock_Lootbox, Unlock_AdventureWiki, Unlock_JobAcquire_1,
     Unlock_JobAcquire_2, Unlock_JobAcquire_3, DungeonConditionUnlock, Unlock_Companion, Unlock_Market, Unlock_DailyQuest,
     Unlock_MasterAchievement, Unlock_Partner, Unlock_ScenarioDungeon, Unlock_DayofWeekDungeon, Unlock_GameMoneyDungeon,
     Unlock_InfiniteDungeon, Unlock_CooperationDungeon, Unlock_RankingDungeon, Unlock_SanctumWar, Unlock_GuildDungeon,
     Unlock_UniqueRaidDungeon, Unlock_WeeklyDungeon, Unlock_EventDungeon, Unlock_Revelation, Unlock_BarrackCondition, IsHostile, Peaceful,
     AggroTarget, Cooldown, ConsumeMP, CooldownTime, CastingDuration, remainTime, openStatus, CompanionConsumeExp, Durability, Reinforce,
     Status, Grade, AddStrength, AddAgility, AddConstitution, AddDexterity, AddIntelligence, FeedingCount, Born, ItemExp,
     TranscendenceValue, HandleOfSummoner, OwnerHandle, EnchantCount, ActivatedOptionCount, FixedOptionSlot0, FixedOptionSlotValue0,
     FixedOptionSlot1, FixedOptionSlotValue1, FixedOptionSlot2, FixedOptionSlotValue2, FixedOptionSlot3, FixedOptionSlotValue3, OptionSlot0,
     OptionSlotValue0, OptionSlot1, OptionSlotValue1, OptionSlot2, OptionSlotValue2, OptionSlot3, OptionSlotValue3, OptionSlot4,
     OptionSlotValue4, StackCount, StackItemMerge, BindOnChar, BindOnFamily, JobExp, JobLevel, Skill0, Skill1, Skill2, Skill3,
     VidaruEmotionClassId, VidaruUseSkillClassId, ZoneId, dungeonId, TargetId, trigger_id, QuestTypeId, CraftId, Value, trigger_count,
     IsNew, IsLoad, StartDate, LifeTime, ActiveCount, CreatedTime, Infinite, dropX, dropY, CompanionExp, BeakMask, NumOfCrafted,
     DungeonPhase, completed, LoopInterval, ChannelingDurationTime, ChannelingLoopCount, MaxAttachCount, BoostSkillSpeed, SkillUseCount,
     Activated, ChargeIntervalRatio, SplashCount, AddAreaMax, AddAreaMin, AddAreaOffset, SanctumWarResourcePoint, SanctumWarKillPoint,
     SanctumWarDeathPoint, LocalExp, LocalJobExp, LocalFellowExp, LocalGameMoney, LocalEquip_Item, LocalMaterial_Normal, LocalMaterial_Rare,
     ExpireTime, Stamina, ExtraValue, MarketVipGrade, First, NoEffect, Package, RestPoint);

// The table's or property's name; null for numbers without a member.
Sym NameOf(EIdspace idspace);
// A number is the member's place in the list, counted from None as 0: HP is 1, ExHPCount 2, MP 3,
// so the number 3 gives the name "MP". Inserting, removing or reordering members shifts the
// numbers of all that follow, and both ends of a packet would then mean different properties by
// the same number; adding at the end keeps the existing ones. None is a member as well and gives
// the name "None", not null. Numbers past the end are checked, so a number can be cast to EPropId
// and looked up without testing its range first.
Sym NameOf(EPropId id);
// None for any other name.
EIdspace IdspaceOf(Sym name);
// The way back from NameOf: the name of a member gives that member again. A property that isn't in
// the list has no number and comes back as None, so test for None before using the result as a
// property's number. The name alone doesn't tell which enumeration is meant: "Package" is a member
// of both, and gives EIdspace::Package from IdspaceOf but EPropId::Package here. The lookup goes
// by the name's index in an array, without comparing texts.
EPropId PropIdOf(Sym name);

}  // namespace GameCommon

// Names of columns and properties, and of the rows that code asks for by name.
#pragma once

#include "rules/Names.h"

namespace ServiceCommon::IESNames {

namespace PropNames {
NAMES(CostType, CostTP, IsPurchaseCashTP, CostItem, CostFamilyItem, CostGuildSymbol, CostGameMoney, CostHonor, SellPrice, NotSale,
      RewardGroup, RewardType, RewardExp, RewardJobExp, RewardGameMoney, RewardTP, RewardBonusTP, RewardTable, ItemBoxGroupChoice,
      ItemBoxGroupAll, ItemBoxGroupProbability, FamilyItemBoxGroupProbability, RewardQuest, RewardItem, RewardItemDropRate, HostItem,
      RewardItem_, RewardItems, ItemEA, ItemReward, FirstClearRewardItem, UpgradeAmount, Name, ItemName, ItemNames, GroupName, OptionName,
      NpcClassName, MaxLevel, MaxLimitValue, GuildLevel, ReqLevel, UsableLevel, SkillLevel, FamilyLimitLevel, CharLimitLevel,
      QuestLimitLevel, BaseMaxLevel, UnlockLv, LimitPlayCountPerDay, BasePlayCountPerDay, NeedCount, MaxDonationPoint, RepeatableCountLimit,
      LimitCount, LimitCountPerLevel, ClientCountLimit, Desc, Description, QuestCaption, Duration, Time, WaitTime, ReceivableTime, Type,
      ExpType, TaskType, ItemType, MaxPlayer, MaxMemberCount, MaxStackPerSlot, BaseSlotCount, MaxSlotCount, DropX, DropY, ActiveSkills,
      DefaultActiveSkills, DefaultAbility, PropertyName, Strength, AddStrength, MulStrength, Intelligence, AddIntelligence, MulIntelligence,
      JobMulIntelligence, Dexterity, AddDexterity, MulDexterity, JobMulDexterity, Constitution, AddConstitution, MulConstitution, Willpower,
      AddWillpower, MulWillpower, Agility, AddAgility, MulAgility, AttackPower, AddAttackPower, MulAttackPower, FixedAttackPower, Defense,
      MulDefense, AddDefense, FixedDefense, HealPower, MulHealPower, AddHealPower, FixedHealPower, MoveSpeed, AddMoveSpeed, FixedMoveSpeed,
      AttackSpeed, MulAttackSpeed, AddAttackSpeed, FixedAttackSpeed, MaxHP, FixedMaxHP, MaxMP, MulMaxMP, AddMaxMP, FixedMaxMP, RegenHP,
      FixedRegenHP, RegenHPInterval, RegenSP, MulRegenSP, AddRegenSP, FixedRegenSP, Accuracy, FixedAccuracy, Dodge, AddDodge, FixedDodge,
      BlockingIgnore, FixedBlockingIgnore, Blocking, AddBlocking, FixedBlocking, BlockingDamageRatio, MulBlockingDamageRatio,
      AddBlockingDamageRatio, FixedBlockingDamageRatio, CriticalHit, FixedCriticalHit, CriticalResist, MulCriticalResist, AddCriticalResist,
      FixedCriticalResist, CriticalTrueDamage, MulCriticalTrueDamage, AddCriticalTrueDamage, FixedCriticalTrueDamage, AddDamage,
      FixedAddDamage, ConsumeMPRatio, MaxTargetRange, MulMaxTargetRange, AddMaxTargetRange, AccuracyRate, DodgeRate, BlockingIgnoreRate,
      BlockingRate, BurningStack, FreezeStack, ShockStack, SclerosisStack, StigmataStack, TerrorStack, BurningResist, MulBurningResist,
      AddBurningResist, FreezeResist, MulFreezeResist, AddFreezeResist, ShockResist, MulShockResist, AddShockResist, SclerosisResist,
      MulSclerosisResist, AddSclerosisResist, StigmataResist, MulStigmataResist, AddStigmataResist, TerrorResist, MulTerrorResist,
      AddTerrorResist, BoostBurningStack, BoostFreezeStack, BoostShockStack, BoostSclerosisStack, BoostStigmataStack, BoostTerrorStack,
      ReduceDamageSplashAttack, ReduceDebuffRate, IncreaseDebuffRate, ReduceDamageMinion, ReduceDOT, StunAttack, BleedingAttack, SlowAttack,
      PoisonAttack, CurseAttack, ExplosionAttack, CompleteBlocking, PerfectlyDodge, ReduceTrueDamage, BurningSpread, FreezeSpread,
      ShockSpread, SclerosisSpread, StigmataSpread, TerrorSpread, BoostDamageNormalAttack, MulBoostDamageNormalAttack,
      AddBoostDamageNormalAttack, BoostDamageActiveSkill, MulBoostDamageActiveSkill, AddBoostDamageActiveSkill, BoostDamagePlantRace,
      MulBoostDamagePlantRace, AddBoostDamagePlantRace, BoostDamageBeastRace, MulBoostDamageBeastRace, AddBoostDamageBeastRace,
      BoostDamageMutantRace, MulBoostDamageMutantRace, AddBoostDamageMutantRace, BoostDamageDemonRace, MulBoostDamageDemonRace,
      AddBoostDamageDemonRace, BoostDamageInsectRace, MulBoostDamageInsectRace, AddBoostDamageInsectRace, BoostDamageCommonMonster,
      MulBoostDamageCommonMonster, AddBoostDamageCommonMonster, BoostDamageEliteMonster, MulBoostDamageEliteMonster,
      AddBoostDamageEliteMonster, BoostDamageBossMonster, MulBoostDamageBossMonster, AddBoostDamageBossMonster, BoostDamageHuman,
      MulBoostDamageHuman, AddBoostDamageHuman, BoostDamageMeleeType, MulBoostDamageMeleeType, AddBoostDamageMeleeType,
      BoostDamageShootType, MulBoostDamageShootType, AddBoostDamageShootType, BoostDamageMagicType, MulBoostDamageMagicType,
      AddBoostDamageMagicType, BoostDamageFireAttribute, MulBoostDamageFireAttribute, AddBoostDamageFireAttribute, BoostDamageIceAttribute,
      MulBoostDamageIceAttribute, AddBoostDamageIceAttribute, BoostDamageElectroAttribute, MulBoostDamageElectroAttribute,
      AddBoostDamageElectroAttribute, BoostDamageEarthAttribute, MulBoostDamageEarthAttribute, AddBoostDamageEarthAttribute,
      BoostDamagePoisonAttribute, MulBoostDamagePoisonAttribute, AddBoostDamagePoisonAttribute, BoostDamageHolyAttribute,
      MulBoostDamageHolyAttribute, AddBoostDamageHolyAttribute, BoostDamageDarkAttribute, MulBoostDamageDarkAttribute,
      AddBoostDamageDarkAttribute, WeaponAttribute, SkillAttribute, AttributeLevel, BoostDamageFireDefenderAttribute,
      MulBoostDamageFireDefenderAttribute, AddBoostDamageFireDefenderAttribute, BoostDamageIceDefenderAttribute,
      MulBoostDamageIceDefenderAttribute, AddBoostDamageIceDefenderAttribute, BoostDamageElectroDefenderAttribute,
      MulBoostDamageElectroDefenderAttribute, AddBoostDamageElectroDefenderAttribute, BoostDamageEarthDefenderAttribute,
      MulBoostDamageEarthDefenderAttribute, AddBoostDamageEarthDefenderAttribute, BoostDamageHolyDefenderAttribute,
      AddBoostDamageHolyDefenderAttribute, BoostDamageDarkDefenderAttribute, MulBoostDamageDarkDefenderAttribute,
      AddBoostDamageDarkDefenderAttribute, ReduceDamagePlantRace, MulReduceDamagePlantRace, AddReduceDamagePlantRace, ReduceDamageBeastRace,
      MulReduceDamageBeastRace, AddReduceDamageBeastRace, ReduceDamageDemonRace, MulReduceDamageDemonRace, AddReduceDamageDemonRace,
      ReduceDamageMutantRace, MulReduceDamageMutantRace, AddReduceDamageMutantRace, ReduceDamageInsectRace, MulReduceDamageInsectRace,
      AddReduceDamageInsectRace, ReduceDamageCommonMonster, MulReduceDamageCommonMonster, AddReduceDamageCommonMonster,
      ReduceDamageEliteMonster, MulReduceDamageEliteMonster, AddReduceDamageEliteMonster, ReduceDamageBossMonster,
      MulReduceDamageBossMonster, AddReduceDamageBossMonster, ReduceDamageHuman, MulReduceDamageHuman, AddReduceDamageHuman,
      ReduceDamageMeleeType, MulReduceDamageMeleeType, AddReduceDamageMeleeType, ReduceDamageShootType, MulReduceDamageShootType,
      AddReduceDamageShootType, ReduceDamageMagicType, MulReduceDamageMagicType, AddReduceDamageMagicType, ReduceDamageFireAttribute,
      MulReduceDamageFireAttribute, AddReduceDamageFireAttribute, ReduceDamageIceAttribute, MulReduceDamageIceAttribute,
      AddReduceDamageIceAttribute, ReduceDamageElectroAttribute, MulReduceDamageElectroAttribute, AddReduceDamageElectroAttribute,
      ReduceDamageEarthAttribute, MulReduceDamageEarthAttribute, AddReduceDamageEarthAttribute, ReduceDamagePoisonAttribute,
      MulReduceDamagePoisonAttribute, AddReduceDamagePoisonAttribute, ReduceDamageHolyAttribute, MulReduceDamageHolyAttribute,
      AddReduceDamageHolyAttribute, ReduceDamageDarkAttribute, MulReduceDamageDarkAttribute, AddReduceDamageDarkAttribute,
      FireAttributeLevel, IceAttributeLevel, ElectroAttributeLevel, EarthAttributeLevel, PoisonAttributeLevel, HolyAttributeLevel,
      DarkAttributeLevel, AttributeBoostDamage, BaseAttackPower, AttackPowerFix, AttackPowerRatio, BaseDefense, DefenseFix, DefenseRatio,
      BaseAccuracy, AccuracyFix, BaseBlockingIgnore, BlockingIgnoreFix, BaseDodge, DodgeFix, BaseBlocking, BlockingFix, MulRegenHP,
      AddRegenHP, BoostRegenSP, MulMaxHP, AddMaxHP, MulBlocking, AddBlockingIgnore, MulBlockingIgnore, MulDodge, MulAccuracy, AddAccuracy,
      MulCriticalHit, AddCriticalHit, MulSkillConsumeMP, MulSkillCooldownTime, AddSkillSplashCount, TP, BonusTP, GameMoney, Grade,
      Reinforce, StackCount, StackItemMerge, MaxStackCount, AddStackSkills, AddStackType, StackBuffName, RemoveAfterUseSkill,
      RemoveAndAddBuffAtMaxStack, AvailableJob, Durability, StatusPoint, CharacterPoint, JobExp, JobLastStanceClassId, JobTier, FellowExp,
      FellowId, Job, Level, JobLevel, DefaultLevel, Exp, Ratio, ColumnRatio, Color, Value, Episode, Caption, AtlasName, Icon, Chapter,
      CharacterTitle, Condition, Companion, CompanionConsumeExp, CompanionExp, ChannelType, Script, LifeTime, MaxBarrackSlot, ClickDialog,
      ClickMovie, DialogExtend, CharExp, HP, BaseMaxHP, MP, BaseMaxMP, ConsumeMP, StartZone, StartPos, DefaultJob, JobList, DefaultItems,
      DefaultCountItems, EquipSlot, BTFileName, Faction, HitDelay, AppliedDelay, RevivedCount, OwnerHandle, OwnerFaction, JobMoveSpeed,
      JobAttackSpeed, JobMaxTargetRange, BaseMoveSpeed, MulMoveSpeed, OverrideMoveSpeed, CheckType, AcquireType, AcquireWeight,
      AdditionalRewardMulExp, AdditionalRewardMulJobExp, AdditionalRewardMulGameMoney, AdditionalRewardItemCategory, UnlockConditionQuest,
      UnlockConditionDungeon, UnlockConditionLevel, UnlockConditionFamilyLevel, UnlockKey, LevelCondition, OpenDateTime, CloseDateTime,
      DailyOpenTime, DailyCloseTime, DayoftheWeek, MaxFee, RankDescription, ResetCount, PlayTime, OverAllPoint, Monster, MonsterInfo,
      BossInfo, MinRanking, MaxRanking, Adventure, Challenge, Banner, ScenarioDungeon, DayofWeekDungeon, InfiniteDungeon, GameMoneyDungeon,
      RankingDungeon, SanctumWar, DungeonLevel, ContentsId, SeasonIdx, SeasonName, Events, EventType, Days, StartTime, EndTime, StartDate,
      Point, Unlock_Craft, Unlock_ItemReinforce, Unlock_ItemLevelUp, Unlock_SkillReinforce, Unlock_RelicBox, Unlock_Ranking,
      Unlock_SpecialShop, Unlock_Community, Unlock_DyeingShop, Target, TargetType, TargetId, trigger, trigger_job, trigger_id,
      trigger_count, caption, DungeonName, DungeonReward, OpenUI, Zone, ZoneId, ZoneName, QuestType, QuestTypeId, CraftId,
      PrivateChannelOnly, SaveDB, QuestExtend, EventPosition, MainQuest, NpcVisibleState, StartEffect, EndEffect, LoopEffect, TouchEffect,
      NextProgressChecker, IsChildQuest, RemoveItem, EscortNpc, EscortQuestTarget, CreatedNpcByWave, Event_Collecting, Event_ItemUse,
      Event_NpcKill, Event_NpcTrigger, Event_QuestComplete, Event_EnterRegion, TempState_Collecting, TempState_CollectingGroup,
      TempState_ItemGet, TempState_ItemUse, TempState_NpcKill, TempState_NpcKillGroup, TempState_NpcTrigger, State_ItemHave,
      State_AtLeast_JobLevel, State_JobLevel, State_Level, State_QuestComplete, State_AtLeast_QuestComplete, State_QuestProgress,
      State_Unlock, State_Zone, State_EnterRegion, Group, Count, MaxOptionCount, ItemExp, Quality, NoEffect, Material, SumFactor, Rank,
      Probability, OptionSlot, OptionSlotValue, OptionSlotProbability, FixedOption, FixedOptionSlot, FixedOptionSlotValue, FixedOptionCount,
      EnchantCount, Transcendence, TranscendenceValue, TranscendenceCount, TranscendenceMultipleValue, TranscendenceGroup, FusionGroup,
      MaxInventorySlot, RecycleItem, RecycleFamilyItem, GuildSymbol, FamilyPoint, Equip_Item, Material_Normal, Material_Rare, RestPoint,
      RewardInventorySlot, RewardCharPoint, RewardCount, RewardClassName, RewardCraft, RewardProperty, RewardFamilyProperty,
      RewardFamilyItem, RewardFamilyItems, RewardCompanion, RewardItemCategory, RewardVidaru, RewardFurniture, RewardFellow, RewardUnlock,
      RewardQuestClear, UnlockCategories, StartProgressChecker, ReqQuest, StorageExtend, BindUnlock, BindOnChar, BindOnFamily, ExpireTime,
      ExpireDateTime, ExpireTimeSpan, BonusCount, BonusGroupCategory, CheckFamilyBuff, GroupCategory, Stamina, Story, Horizontal, Vertical,
      MoveFormationType, MoveEasingType, MoveEasingFlag, HandleOfEmployer, HandleOfSummoner, ChaseSight, PossessOption,
      PossessOptionPerRank, PossessOptionPerLevel, EquipOptionRank1, EquipOptionRank2, EquipOptionRank3, EquipOptionRank4, EquipOptionRank5,
      IsMaintainOnDead, DefaultVisibleState, EndQuestVisibleState, EndSubQuestVisibleState);
NAME(MulBoostDamageHolyDefenderAttribute, "MullBoostDamageHolyDefenderAttribute");
NAME(DungeonId, "dungeonId");
NAME(State_Job, "Job");
NAME(Msg, "Message");
}  // namespace PropNames

namespace DungeonProp {
NAMES(DungeonPhase, CountPerPhase, DungeonModuleHandle, PhaseBGMDic, EventEndCount);
}  // namespace DungeonProp

namespace MongenProp {
NAMES(PhaseGenCount, ActivePhase, GenRange);
}  // namespace MongenProp

namespace SanctumWarProp {
NAMES(SanctumWarZone, SanctumWarSequence, GoddessSanctum, DemonSanctum, HumanSanctum, IsTeamBuff_Goddess, IsTeamBuff_Demon,
      IsTeamBuff_Human, CurGenCount, GoddessTeamScore, DemonTeamScore, HumanTeamScore, GoddessSanctumCount, DemonSanctumCount,
      HumanSanctumCount, SanctumWar_KillPoint_Goddess, SanctumWar_KillPoint_Demon, SanctumWar_KillPoint_Human,
      SanctumWar_DeathPoint_Goddess, SanctumWar_DeathPoint_Demon, SanctumWar_DeathPoint_Human, SanctumWarResourcePoint, SanctumWarKillPoint,
      SanctumWarDeathPoint, SanctumWar_PlayerIndex);
}  // namespace SanctumWarProp

namespace BuffProp {
NAMES(Health, Mind, Element, HealthResist, MindResist, ElementResist, HealthCoolTime, MindCoolTime, ElementCoolTime);
}  // namespace BuffProp

namespace BTPropNames {
NAMES(IsMoveForAttack, MoveForAttack);
}  // namespace BTPropNames

namespace VidaruPropNames {
NAMES(RandomEmotionId, CoolDownTime_Equip, CoolDownTime_Skill);
}  // namespace VidaruPropNames

// Rows of the table "SystemConstant".
namespace SystemConstantNames {
NAMES(MaxDamageLimit, IgnoreDefenseLimit, AutoCombatPrioritySearchRangeMax, AutoCombatSearchRangeMax, MinAttackPowerRatio, BaseMetaStat,
      BaseMetaStatByLevel);
}  // namespace SystemConstantNames

// Categories of rows.
namespace CategoryNames {
NAMES(CraftQuest, Information, ScenarioDungeon);
NAME(SkillPCSystem, "Skill_PC_System");
NAME(QuestSub, "Quest_Sub");
NAME(QuestJob, "Quest_Job");
}  // namespace CategoryNames

// Rows of dungeons.
namespace ClassNames {
NAMES(DailyDungeon, WeeklyDungeon, DayoftheWeekDungeon, ScenarioDungeon, EventDungeon);
}  // namespace ClassNames

// Folders of the table files.
namespace DirNames {
NAME(IES, "ies");
NAME(UnitTest, "unittest");
}  // namespace DirNames

namespace DirNamesByLoadTime {
NAME(WhenBoot, "load_when_boot");
}  // namespace DirNamesByLoadTime

}  // namespace ServiceCommon::IESNames

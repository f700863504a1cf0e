// The words that tables use for kinds of items, NPCs, jobs, quests and achievements.
#pragma once

#include <vector>

#include "rules/Names.h"

namespace ServiceCommon::IESNames {

// Groups of items.
namespace ItemNames {
NAMES(Weapon, Armor, Accessory, Consume, Costume, Material, Material_LevelUp, Material_Transcendence, Material_Reinforce, Material_Enchant,
      Manufactured_Normal, Manufactured_Rare, Manufactured_bossCard);

// "Armor" or "Weapon".
std::string_view GetPartByPredicate(bool armor);
// The equipment kinds that automatic equipping walks, in its order.
std::vector<std::string_view> GetEquipGroup();
}  // namespace ItemNames

// Kinds of equipment and items.
namespace ItemNames::Extend {
NAMES(Weapon, SubWeapon, Shirts, Pants, Boots, Gloves, Bracelet, Necklace, BossCard, Box, BoxKind, Consume, Material, Manufactured, Costume,
      Wing, ArmBand, HairAcc0, HairAcc1, HairAcc2, HairAcc3, FaceAcc1, FaceEye, JumpStamp, Probability, All, Choice);
}  // namespace ItemNames::Extend

// Kinds of weapons.
namespace ItemNames::SubExtend {
NAMES(Sword, THstaff, Bow, Dagger, Hammer, Shield);
}  // namespace ItemNames::SubExtend

namespace NpcGrade {
NAMES(StageBoss, FieldBoss, Elite, Common);

bool IsBoss(std::string_view grade);
bool IsElite(std::string_view grade);
bool IsCommon(std::string_view grade);
bool IsEliteOrCommon(std::string_view grade);
}  // namespace NpcGrade

namespace NpcRace {
NAMES(None, Human, Insect, Mutant, Beast, Plant, Demon, StaticNpc);

bool IsDemon(std::string_view race);
bool IsBeast(std::string_view race);
bool IsPlant(std::string_view race);
bool IsInsect(std::string_view race);
bool IsMutant(std::string_view race);
}  // namespace NpcRace

namespace JobNames {
NAMES(Swordsman, Highlander, Peltasta, Murmillo, Wizard, Elementalist, Pyromancer, Cryomancer, Archer, Ranger, Fletcher, Mergen, Cleric,
      Paladin, Inquisitor, PlagueDoctor, Scout, Rogue, Assassin, Shinobi);
}  // namespace JobNames

namespace JobCategories {
NAMES(Warrior, Mage, Archer, Cleric, Scout);
}  // namespace JobCategories

// Values of a quest's type.
namespace QuestTypes {
NAMES(BoardQuestStart, Craft, CraftGroup, CraftGroupStart, CraftQuestStart, CraftGroupHaveItem, CraftQuestHaveItem, CollectStack,
      DialogShow, DungeonClear, Enchant, EnterRegion, EnterZone, EscortNpc, EquipItem, EquipVidaru, Fusion, GatherEquipItem, GatherItem,
      GatherQuestItem, GatherStack, HaveItem, ItemLevelUp, ItemLevel, JobChange, Kill, KillAny, KillGroup, KillZone, LevelChanged, OpenUI,
      ProtectNpc, QuestClear, QuestStart, Transcendence, Trigger, UseItem, UseSkill, WaitTime, WarpRegion, HaveItemCraft, HaveItemShop);
}  // namespace QuestTypes

namespace DailyQuestNames {
NAMES(TotalCount, KillCount, GetMaterialItemCount, GetBossCardCount, ItemLevelUpCount, GetEquipItemCount, QuestCount, SpendSilver,
      DungeonClear, BarrackTask, BarrackCookTask, BarrackProduct, MaxCount, ClearCount);
}  // namespace DailyQuestNames

namespace AchievementNames {
NAMES(SourceType, SourceValue, CheckType, JobLevel, Level, Skill, Count, ClearOfDungeon, Episode, KillCountOfNpc, CollectingResource,
      DistrictObj, Elite, Boss, GetItem, Equip, NotEquip, Card, CardFusion, CategoryNum, Costume, Cloth, Wing, ArmBand, HairAcc, FaceEye,
      FellowTotalCount, RankUp, Invite, InviteFellowCount, Grade, ItemLevelUp, ItemReinforceSuccess, ItemReinforceFail, EnchantItem,
      TranscendenceItem, FusionItem, CraftItem, BarrackShop, Furniture, Login, Daily, FamilyPoint, Normal, Weapon, Armor, Accessory,
      BossCard);
}  // namespace AchievementNames

namespace MasterAchievementName {
NAMES(Index, Count, RewardRankPoint, MasterAchievementPoint, RankPoint, MonsterKill, EliteKill, BossKill, InsectKill, MutantKill, BeastKill,
      PlantKill, DemonKill, GetGameMoney, GetEquipItem, GetCollectingResource, GetRareMaterialItem, GetCardItem, SpendGameMoney, ItemCraft,
      ItemReinforce, ItemEnchant, CardFusion, QuestClear, RepeatQuestClear, DungeonClear, ScenarioDungeonClear, DayofWeekDungeonClear,
      InfiniteDungeonClear, GameMoneyDungeonClear, CompetitionIn, SanctumWarIn, RankingDungeonIn);
}  // namespace MasterAchievementName

// Rows of the table "Achievement".
namespace AchievementClasses {
inline constexpr int32_t LoginDays = 5001, FellowTotalCount = 300701, FellowRankUpCount = 300702;
}

// Properties of rewards earned in local play (LocalExp) and of the same rewards once confirmed (Exp).
namespace NameMatchmaker {
bool LR_LocalToPublicName(std::string_view localPropName, std::string_view& publicPropName);
// Empty for any other name.
std::string_view LR_PublicToLocName(std::string_view propName);
}  // namespace NameMatchmaker

}  // namespace ServiceCommon::IESNames

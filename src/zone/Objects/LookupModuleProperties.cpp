// The lists of properties that clients are sent, in their order.
#include <array>
#include <span>

#include "base/EnumInfo.h"
#include "rules/GameCommon/Idspace.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::Modules {

using enum GameCommon::EPropId;
using GameCommon::EPropId;

namespace {

// One key with its ids. The arrays differ in length and so in type; seen through a span, they can
// share one table.
struct PropertyList {
  std::string_view key;
  // Refers to the array without copying it, so the array has to outlive the entry, as the
  // constants of this namespace do.
  std::span<const EPropId> ids;
};

// Takes the length from the number of arguments, so a list can grow without a count to update:
// Ids(Level) is an array of one, Ids(MaxHP, Level, HP) one of three.
template <class... Id>
constexpr std::array<EPropId, sizeof...(Id)> Ids(Id... ids) {
  return {ids...};
}

// Comes second under each of the four Item keys in kSync, so Item.CARD ends up as Level, NoEffect,
// BindOnChar, BindOnFamily, ExpireTime.
constexpr auto kAllItems = Ids(NoEffect, BindOnChar, BindOnFamily, ExpireTime);
// Serves both skill keys: Skill has these 16 alone, and Skill.Channeling has them and then
// SkillUseCount, 17 in all.
constexpr auto kAllSkills =
    Ids(MaxTargetRange, GroundShapeMax, CastingDuration, ChargeIntervalRatio, ConsumeMP, CooldownTime, SplashCount, AddAreaMax, AddAreaMin,
        AddAreaOffset, LoopInterval, ChannelingDurationTime, ChannelingLoopCount, MaxAttachCount, BoostSkillSpeed, Cooldown);
constexpr auto kResource = Ids(MaxHP, Level, HP);
// Combat values such as AttackPower and Defense go to all who see an Npc, whereas for a PC they
// stand in kOwnPc and not in kPc. OwnerHandle is the property that AddRaceAndOwner sets.
constexpr auto kNpc = Ids(HP, MaxHP, Level, AttackPower, Defense, Accuracy, Dodge, BlockingIgnore, Blocking, BlockingDamageRatio,
                          CriticalHit, CriticalResist, CriticalTrueDamage, MoveSpeed, MaxTargetRange, RegenHP, IsHostile, Peaceful,
                          HandleOfSummoner, OwnerHandle, AggroTarget, CreatedTime, Stamina);
// None of these four is repeated in kOwnPc, so moving a property from one list to the other
// changes who is told of it.
constexpr auto kPc = Ids(HP, MaxHP, Level, MoveSpeed);
constexpr auto kOwnPc = Ids(
    RegenHP, MP, MaxMP, RegenSP, Exp, GameMoney, RevivedCount, OverAllPoint, Strength, Agility, Constitution, Dexterity, Intelligence,
    Willpower, AttackPower, HealPower, MaxTargetRange, Defense, Accuracy, BlockingIgnore, CriticalHit, CriticalResist, CriticalTrueDamage,
    AttackSpeed, Dodge, Blocking, BlockingDamageRatio, BurningResist, FreezeResist, ShockResist, SclerosisResist, StigmataResist,
    TerrorResist, BoostDamagePlantRace, BoostDamageBeastRace, BoostDamageMutantRace, BoostDamageDemonRace, BoostDamageInsectRace,
    BoostDamageHuman, BoostDamageMeleeType, BoostDamageShootType, BoostDamageMagicType, BoostDamageFireAttribute, BoostDamageIceAttribute,
    BoostDamageElectroAttribute, BoostDamageEarthAttribute, BoostDamagePoisonAttribute, BoostDamageHolyAttribute, BoostDamageDarkAttribute,
    BoostDamageNormalAttack, BoostDamageActiveSkill, ReduceDamagePlantRace, ReduceDamageBeastRace, ReduceDamageMutantRace,
    ReduceDamageDemonRace, ReduceDamageInsectRace, ReduceDamageHuman, ReduceDamageMeleeType, ReduceDamageShootType, ReduceDamageMagicType,
    ReduceDamageFireAttribute, ReduceDamageIceAttribute, ReduceDamageElectroAttribute, ReduceDamageEarthAttribute,
    ReduceDamagePoisonAttribute, ReduceDamageHolyAttribute, ReduceDamageDarkAttribute, SanctumWarResourcePoint, SanctumWarKillPoint,
    SanctumWarDeathPoint, CharacterTitle, BeakMask, MaxInventorySlot, RewardInventorySlot);
// Each option slot is directly followed by its value, for four fixed slots, 0 to 3, and five
// others, 0 to 4. A further slot needs both ids.
constexpr auto kItemPlayerEquipment = Ids(
    AttackPower, AddDamage, Defense, Accuracy, BlockingIgnore, MoveSpeed, AttackSpeed, MaxHP, MaxMP, RegenHP, Dodge, Blocking,
    BlockingDamageRatio, CriticalHit, CriticalResist, CriticalTrueDamage, Strength, Intelligence, Dexterity, Agility, Willpower,
    Constitution, HealPower, MulRegenHP, MulMaxHP, MulDodge, MulAccuracy, MulBlocking, MulBlockingIgnore, MulCriticalHit, MulSkillConsumeMP,
    MulSkillCooldownTime, AddSkillSplashCount, BoostDamageActiveSkill, BoostDamageNormalAttack, BoostDamageCommonMonster,
    BoostDamageEliteMonster, BoostDamageBossMonster, BoostDamagePlantRace, BoostDamageBeastRace, BoostDamageMutantRace,
    BoostDamageDemonRace, BoostDamageInsectRace, BoostDamageHuman, BoostDamageMeleeType, BoostDamageShootType, BoostDamageMagicType,
    BoostDamageFireAttribute, BoostDamageIceAttribute, BoostDamageElectroAttribute, BoostDamageEarthAttribute, BoostDamagePoisonAttribute,
    BoostDamageHolyAttribute, BoostDamageDarkAttribute, ReduceDamageCommonMonster, ReduceDamageEliteMonster, ReduceDamageBossMonster,
    ReduceDamagePlantRace, ReduceDamageBeastRace, ReduceDamageMutantRace, ReduceDamageDemonRace, ReduceDamageInsectRace, ReduceDamageHuman,
    ReduceDamageMeleeType, ReduceDamageShootType, OverAllPoint, EnchantCount, ActivatedOptionCount, FixedOptionSlot0, FixedOptionSlotValue0,
    FixedOptionSlot1, FixedOptionSlotValue1, FixedOptionSlot2, FixedOptionSlotValue2, FixedOptionSlot3, FixedOptionSlotValue3, OptionSlot0,
    OptionSlotValue0, OptionSlot1, OptionSlotValue1, OptionSlot2, OptionSlotValue2, OptionSlot3, OptionSlotValue3, OptionSlot4,
    OptionSlotValue4, Level, ItemExp, Born, Durability, Reinforce, TranscendenceValue);
constexpr auto kItemCard = Ids(Level);
// Shared by Item.NONE and Item.CONSUME, so a change here reaches both.
constexpr auto kItemStack = Ids(StackCount);
// FamilyPropertiesSyncCache doesn't read this list: it takes its names from the table
// SyncFamilyProperties, so a new property may have to be entered in both places.
constexpr auto kFamilyProperty =
    Ids(MarketVipGrade, RestPoint, Unlock_Craft, Unlock_ItemLevelUp, Unlock_SkillReinforce, Unlock_Dungeon, Unlock_BossCard,
        Unlock_ScenarioDungeon, Unlock_EventDungeon, Unlock_DayofWeekDungeon, Unlock_WeeklyDungeon, Unlock_GameMoneyDungeon,
        Unlock_InfiniteDungeon, Unlock_SanctumWar, Unlock_RankingDungeon, Unlock_CooperationDungeon, Unlock_GuildDungeon,
        Unlock_UniqueRaidDungeon, Unlock_RelicBox, Unlock_Ranking, Unlock_SpecialShop, Unlock_Community, Unlock_DyeingShop, Unlock_Pose,
        Unlock_CreateGuild, Unlock_FieldAchievement, Unlock_Achievement, Unlock_GuideBook, Unlock_Event, Unlock_Map, Unlock_btnJobChange,
        Unlock_Vidaru, Unlock_Lootbox, Unlock_AdventureWiki, Unlock_Companion, Unlock_Market, Unlock_DailyQuest, Unlock_MasterAchievement,
        Unlock_Partner, Unlock_Revelation, Unlock_BarrackCondition, Unlock_JobAcquire_1, Unlock_JobAcquire_2, Unlock_JobAcquire_3,
        DungeonConditionUnlock);
constexpr auto kAbility = Ids(Level, Activated);
constexpr auto kBuff = Ids(Level, LifeTime, ActiveCount, CreatedTime, Infinite, StackCount);
constexpr auto kCompanion = Ids(Level, Exp, CompanionConsumeExp, Reinforce, Status, Grade, AddStrength, AddAgility, AddConstitution,
                                AddDexterity, AddIntelligence, FeedingCount, Strength, Agility, Constitution, Dexterity, Intelligence);
constexpr auto kJob = Ids(JobExp, JobLevel, Skill0, Skill1, Skill2, Skill3);
constexpr auto kVidaru = Ids(VidaruEmotionClassId, VidaruUseSkillClassId);
constexpr auto kCraft = Ids(First);
constexpr auto kSkillChanneling = Ids(SkillUseCount);
constexpr auto kQuest = Ids(IsLoad, Value, Status, IsNew);
constexpr auto kCraftQuest = Ids(ZoneId, dungeonId, TargetId, trigger_id, QuestTypeId, CraftId, Value, trigger_count, Status, IsNew);

// For all players who see an object of the category.
constexpr PropertyList kBroadcast[] = {
    {"CollectingResource", kResource},
    {"Npc", kNpc},
    {"PC", kPc},
};

// For the object's own client only.
constexpr PropertyList kClientSync[] = {
    {"PC", kOwnPc},
};

// Properties of items, skills and so on that are sent to their owner's client. A key may have several lists.
constexpr PropertyList kSync[] = {
    {"Item.PLAYER_EQUIPMENT", kItemPlayerEquipment},
    {"Item.PLAYER_EQUIPMENT", kAllItems},
    {"Item.CARD", kItemCard},
    {"Item.CARD", kAllItems},
    {"Item.NONE", kItemStack},
    {"Item.NONE", kAllItems},
    {"Item.CONSUME", kItemStack},
    {"Item.CONSUME", kAllItems},
    {"FamilyProperty", kFamilyProperty},
    {"Ability", kAbility},
    {"Buff", kBuff},
    {"Companion", kCompanion},
    {"Job", kJob},
    {"Vidaru", kVidaru},
    {"Craft", kCraft},
    {"Skill", kAllSkills},
    {"Skill.Channeling", kAllSkills},
    {"Skill.Channeling", kSkillChanneling},
    {"Quest", kQuest},
    {"CraftQuest", kCraftQuest},
};

// Makes a table at the first use of a key and adds to the same one when the key comes up again, so
// the order of the entries also decides the order of the properties. Lists that share a key have
// no id in common, and a new entry should keep to that.
void Add(OrderedMap<Str, LookupModule::PropertyIds>& tables, std::span<const PropertyList> lists) {
  for (const auto& [key, ids] : lists) {
    auto& table = tables[key];
    // A changed property is later looked up by this name, so the enumerator has to bear the name
    // that the property has in the data. If they differ, PacketSyncCache finds no id and passes
    // over the change without logging it.
    for (const EPropId id : ids) table.Add(Sym(EnumName(id)), id);
  }
}

const LookupModule::PropertyIds& FindOrEmpty(const OrderedMap<Str, LookupModule::PropertyIds>& tables, std::string_view category) {
  // Static, so that the reference returned for an unknown category stays valid after the call.
  static const LookupModule::PropertyIds none;
  const auto* table = tables.Find(category);
  return table ? *table : none;
}

}  // namespace

// The maps are only added to here, never cleared, so this relies on their being empty at the
// start.
void LookupModule::InitProperties() {
  Add(broadcast_, kBroadcast);
  Add(clientSync_, kClientSync);
  Add(sync_, kSync);
}

// The reference leads into the module's own table, so callers may hold it only while the module
// lives.
const LookupModule::PropertyIds& LookupModule::GetBroadcastPacketProperties_FocSynchronize(std::string_view category) const {
  return FindOrEmpty(broadcast_, category);
}

const LookupModule::PropertyIds& LookupModule::GetClientSyncPacketProperties_FocSynchronize(std::string_view category) const {
  return FindOrEmpty(clientSync_, category);
}

// Each PacketSyncCache asks for this pointer in its constructor and keeps it. A cache made before
// InitProperties has run would hold null and record no changes, even once the tables are filled.
Ptr<const LookupModule::PropertyIds> LookupModule::GetSyncProperties(std::string_view lookUpKey) const { return sync_.Find(lookUpKey); }

}  // namespace ZoneServerLib::Modules

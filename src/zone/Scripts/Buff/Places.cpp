// Buffs that belong to a place: to a whole map, to kinds of dungeons and their events, to
// the battleground and to statues.
#include <algorithm>
#include <vector>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/SanctumWarExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;
using FieldBattleMessage::HpHeal;
using FieldBattleMessage::MpHeal;

namespace {

// Ties buffs to where their owner is: at the start they turn values of their row into stats, on
// ticks they grow, heal, hurt or spawn, and in battle they alter the message of the hit or heal
// under way. OnUpdate ends a buff by returning false, so checks that the owner is still in its
// place sit there. The buffs that grow pass through Grow at the start and on ticks, and the boss
// events share SpawnEvent, which keeps handles for the clean-up in OnRemove. An object between
// maps has no current map, so that is tested before use.
void Notice(FieldObject& owner, std::string_view name) {
  if (const auto map = owner.CurrentMap()) map->BroadcastNotice(owner.Handle(), name, Seq<Str>(empty));
}
// False while the object is between two maps.
bool IsOutside(FieldObject& fo) {
  const auto map = fo.CurrentMap();
  return map && !map->IsInstanceZone();
}

}  // namespace

// Of whole maps.

BUFF(FieldMapBuff) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    SetNamed("PropertyName1", "BasePropValue1");
    SetNamed("PropertyName2", "BasePropValue2");
    if (Self()->ContainsKey("MulConsumeMPRatio")) Set("MulConsumeMPRatio", Int("MulConsumeMPRatio"));
  }
  // Adds two separate bonuses, so a hit that matches both the damage type and the attribute gets
  // both: 10 and 20 in the row add 0.1 + 0.2 = 0.3 to what is there already. The attribute counts
  // once even if skill and weapon both have it.
  ON(Attack)(DamageMessage& m) {
    if (m.damageType == BattleFunc::GetDamageTypeToString(Self()->GetStringOrDefault("DamageType")))
      m.DamageBoost_Buff += Num("DamageTypeBoostDamage") * 0.01;
    const Str attribute = Self()->GetStringOrDefault("Attribute");
    if (m.SkillAttribute == BattleFunc::GetSkillAttributeToString(attribute) ||
        m.WeaponAttribute == BattleFunc::GetWeaponAttributeToString(attribute))
      m.DamageBoost_Buff += Num("AttributeBoostDamage") * 0.01;
  }
  ON(ReceiveHeal)(HealMessage& m) { m.healpower *= 1 + Num("ApplyMulHealPower") * 0.01; }
  ON(ReceiveItemHeal)(ItemHealMessage& m) { m.healpower *= 1 + Num("ApplyMulHealPower") * 0.01; }
  // Lengthens and strengthens "AffectBuffList" buffs that the owner gives itself.
  ON(AddBuff)(AddBuffMessage& m, FieldObject& receiver) {
    if (receiver.Handle() != Owner()->Handle() || !GetStringArray(*Self(), "AffectBuffList").Contains(m.buffName)) return;
    if (const double time = Num("MulBuffLifeTime"); time != 0) m.overrideProps.Set("MulLifeTime", time);
    if (const double damage = Num("MulDOTDamage"); damage != 0) m.overrideProps.Set("MulDOTDamageBoost", damage);
  }
};
BUFF(FieldMap_Common, FieldMapBuff) {
  bool OnUpdate(double) override {
    if (Self()->ContainsKey("DiffuseBuffName"))
      BuffHelper::AddWithApply(Owner(), Self()->GetString("DiffuseBuffName"),
                               {.buffLevel = Int("DiffuseBuffLevel"), .applyChance = static_cast<double>(Int("DiffuseBuffRate"))});
    return true;
  }
};
BUFF(FieldMap_DOT, FieldMapBuff) {
  bool OnUpdate(double) override {
    DamageOverTime(Num("DOTDamage"), 1, 1, true);
    return true;
  }
};
BUFF(FieldMap_Thorn) {
  bool OnUpdate(double) override {
    // Looks at the action afresh on each tick: a DOTDamage of 30 becomes 60 while the owner moves
    // and is 30 again once it stops.
    DamageOverTime(Num("DOTDamage") * (Owner()->CurrentAction() == ACTIONFSMSTATE::MOVE ? 2 : 1), 1, 1, true);
    return true;
  }
};
BUFF(FieldMapSample) { KEEPS_LIFETIME STATS({"AddMaxHP", 0, 100}) };
BUFF(FieldMapSample2) { KEEPS_LIFETIME STATS({"AddMaxHP", 0, 200}) };
BUFF(FieldMapSample3) { KEEPS_LIFETIME STATS({"AddMaxHP", 0, 500}) };

// Dungeons: buffs that grow by a step with each tick, up to the twentieth.

BUFF(MoneyDungeon_TimeBuff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Grow(1);
  }
  // Keeps stack count and level at the same number, as OnUpdate reads the count to find the next
  // step. The start comes through here too, so the first step is announced like the later ones.
  void Grow(int32_t step) {
    StackCount(step);
    Level(step);
    SetNamed("PropertyName1", "BasePropValue1", step);
    Notice(*Owner(), "unknocker_moneyDungeon_Event");
  }
  bool OnUpdate(double) override {
    // Stands before the test for 20, so that leaving the instance ends a full-grown buff as well.
    // Between two maps IsOutside is false and the buff lives on.
    if (IsOutside(*Owner())) return false;
    if (StackCount() >= 20) return true;
    Grow(StackCount() + 1);
    Owner()->RecalcByQueue({ScriptMsg::recalcStat});
    return true;
  }
};
BUFF(RankDungeon_Zawra_EventBuff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Grow(1);
  }
  void Grow(int32_t step) {
    Level(step);
    SetNamed("PropertyName1", "PropertyValue1", step);
  }
  bool OnUpdate(double) override {
    if (IsOutside(*Owner())) return false;
    if (lvl() >= 20) return true;
    Grow(lvl() + 1);
    Owner()->RecalcByQueue({ScriptMsg::recalcStat});
    return true;
  }
};
// The twentieth step adds much more than the others.
BUFF(UniqueRaid_Madnessbuff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Grow(1);
    Notice(*Owner(), "UniqueRaid_Boss_Madness");
  }
  void Grow(int32_t step) {
    StackCount(step);
    Level(step);
    SetNamed("PropertyName1", "BasePropValue1", step == 20 ? 100 : step);
    SetNamed("PropertyName2", "BasePropValue2", step == 20 ? 25 : step);
  }
  bool OnUpdate(double) override {
    if (StackCount() < 20) Grow(StackCount() + 1);
    return true;
  }
};

// Events that last for the "TimeOut" of the boss's behaviour tree; their monsters leave at the end.
struct SpawnEvent : BuffCommon {
  bool IsActive = false;
  // Handles instead of pointers, since a monster can be gone before the event ends; OnRemove looks
  // each one up and skips those it no longer finds.
  std::vector<int32_t> SpawnFCHandleList;

  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    const auto behavior = Owner()->ContainsKey("BehaviorTreeSet")
                              ? IES::IESTableManager::GetClass("BehaviorTreeSet", Owner()->GetString("BehaviorTreeSet"))
                              : nullptr;
    if (behavior && behavior->ContainsKey("TimeOut")) LifeTime(behavior->Get("TimeOut"));
  }
  // Returns true on every path, so the OnUpdate of the events can pass the result on without
  // ending the buff. Without a map it returns before IsActive is set, and the next tick tries
  // again.
  bool Spawn(double nearest, double farthest) {
    const auto map = Owner()->CurrentMap();
    if (IsActive || !map || !Self()->ContainsKey("SpawnNpc")) return true;
    IsActive = true;
    for (const Str& name : GetStringArray(*Self(), "SpawnNpc")) {
      const Vec2 place = BattleFunc::GetRandomPosition(*map, Owner()->Position(), nearest, farthest);
      if (const auto npc = ScriptLib::Util::CreateNPC(*map, name, place, 0, Owner()->Level())) SpawnFCHandleList.push_back(npc->Handle());
    }
    return true;
  }
  // Does not ask why the buff ended: the monsters leave and the time-out message goes out in each
  // case, provided that the owner has a map.
  void OnRemove() override {
    const auto map = Owner()->CurrentMap();
    if (!map) return;
    for (const int32_t handle : SpawnFCHandleList)
      if (const auto npc = map->GetFieldObject(handle)) npc->Suicide();
    Owner()->SendMsg(map, FieldMapMsg::rankDungeonEventTimeOut);
  }
};
BUFF(RankDungeon_Bramble_Event, SpawnEvent) {
  bool OnUpdate(double) override { return Spawn(7.5, 8.5); }
};
BUFF(RankDungeon_Neop_Event, SpawnEvent) {
  bool OnUpdate(double) override { return Spawn(5, 7.5); }
};

// Lasts until the boss's "BehaviorTreeSet" changes.
BUFF(RankDungeon_CCImmune) {
  Str CurBehaviorTreeSet;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    CurBehaviorTreeSet = Owner()->GetStringOrDefault("BehaviorTreeSet");
  }
  bool OnUpdate(double) override {
    // A boss that had no tree at the start has nothing to compare, so the buff stays. Otherwise a
    // new tree, or none, ends it on the next tick.
    return CurBehaviorTreeSet.empty() || Owner()->GetStringOrDefault("BehaviorTreeSet") == CurBehaviorTreeSet;
  }
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& m) {
    if (m.buffType == EBuffType::CrowdControl) m.buffSuccess = false;
  }
};
BUFF(RankDungeon_ChangeStatus) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Base plus share per level: 10 and 2 at level 3 set 16. A row without a name sets nothing.
    if (const Str name = Self()->GetStringOrDefault("PropertyName1"); !name.empty())
      Set(name, Num("PropertyValue1") + Num("PropValuePerLevel1") * level);
  }
};
BUFF(RankDungeon_GimmickDamage) {
  ON(TakeDamage)(DamageMessage& m) { m.DamageBoost_Buff += 1; }
};
BUFF(RankDungeon_Stun) {};
BUFF(UniqueDungeon_Immediately_CC) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Notice(*Owner(), "UniqueRaid_Boss_SpecialAttack");
    for (const Str& group : GetStringArray(*Self(), "ImmuneDebuffGroup")) BuffHelper::TryRemoveBuffGroup(Owner(), group);
  }
};
BUFF(UniqueBossHealing) {
  // The level counts only for the first heal. With 5000 maximum HP, level 10 gives 500 at once and
  // then 50 on each tick.
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    HpHeal(Owner(), Owner()->MaxHP() * 0.01 * lvl(), "");
  }
  bool OnUpdate(double) override {
    HpHeal(Owner(), Owner()->MaxHP() * 0.01, "");
    return true;
  }
};

// Ends when the owner leaves the map on which it began.
BUFF(CooperationDungeonBuff) {
  KEEPS_LIFETIME
  STATS({"MulAttackPower", 0, 50})
  Str _initMap;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    _initMap = MapName();
  }
  // Gives the class name, so another map of the same class counts as the same place. Between maps
  // it gives an empty string, which differs from a stored name, and a tick at that moment ends the
  // buff.
  Str MapName() const {
    const auto map = Owner()->CurrentMap();
    return map ? map->ClassName() : Str();
  }
  bool OnUpdate(double) override { return MapName() == _initMap; }
};
BUFF(CooperationDungeonBuff_Accuracy, CooperationDungeonBuff) { STATS({"MulAccuracy", 0, 50}, {"MulAttackPower", 0, 25}) };
BUFF(CooperationDungeonBuff_BlockingIgnore, CooperationDungeonBuff) { STATS({"MulBlockingIgnore", 0, 50}, {"MulAttackPower", 0, 25}) };

BUFF(Dungeon_Common) { KEEPS_LIFETIME };
BUFF(DungeonGimmickBuffAddProperty) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    SetNamed("PropertyName1", "BasePropValue1", lvl());
    SetNamed("PropertyName2", "BasePropValue2");
  }
};

BUFF(JobDungeon_Archer) { KEEPS_LIFETIME STATS({"MulAccuracy", 30}, {"MulCriticalHit", 30}, {"MulMoveSpeed", 20}) };
BUFF(JobDungeon_Cleric) { KEEPS_LIFETIME STATS({"MulAttackPower", 20}, {"MulAttackSpeed", 25}) };
BUFF(FreezeSlow_JobDungeon) {
  STATS({"MulMoveSpeed", 0, -15})
  bool OnUpdate(double) override {
    DamageOverTime(Num("CasterAttackPower"), Num("DOTMulAtkPower"));
    return true;
  }
};
BUFF(Shock_JobDungeon) {
  bool OnUpdate(double) override {
    DamageOverTime(Num("CasterAttackPower"), Num("DOTMulAtkPower"));
    return true;
  }
  ON(TakeDamage)(HitMessage& m) { m.addDamage += Num("AddDamage") + PropertyValue(); }
};

// Endless dungeon.

BUFF(Infinite_Attack_Buf) {
  // Writes the debuff into the hit itself, replacing a buff that the message already named. Skills
  // other than normal attacks leave the message as it is.
  ON(Attack)(HitMessage& m) {
    if (m.SkillType != ESkillType::NormalAttack || !Self()->ContainsKey("DebuffName")) return;
    m.buffName = Self()->GetString("DebuffName");
    m.buffLevel = Int("BasePropertyValue");
    m.buffRate = 100;
    m.buffType = "Force";
    m.buffActivate = true;
  }
};
// Each level that the attacker is below the owner takes off 1 %, and each ten of them after the first another 10 %.
BUFF(Infinite_Level_Buff) {
  ON(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    const int32_t lacks = Owner()->Level() - attacker.Level();
    // Whole-number division holds the extra back until the eleventh level: 10 levels take off 10
    // %, 11 take 21 %, 25 take 45 %. From 51 levels on the sum passes 100 %, and the floor of 0.01
    // keeps a hundredth of the damage.
    if (lacks > 0) m.damage *= std::max(Less(lacks + 10 * ((lacks - 1) / 10)), 0.01);
  }
};

// The battleground.

BUFF(SanctumWar_AddResource) {
  int32_t ApplyCheck = 20;  // ticks until it pays
  bool OnUpdate(double) override {
    const auto owner = Owner();
    if (!owner->HasTag(EFOTag::PC)) return false;
    const auto map = owner->CurrentMap();
    // The map is tested first, so ticks elsewhere don't run the counter down. From 20, twenty
    // ticks bring it to 0 and the next one pays.
    if (!map || !map->ContainsKey("SanctumWarZone") || ApplyCheck-- > 0) return true;
    ApplyCheck = 20;
    Kv7::Script::SanctumWarExtensions::SanctumWar_SetResourcePoint(*owner,
                                                                   owner->GetInt("SanctumWarResourcePoint") + Int("BasePropValue"));
    return true;
  }
};
BUFF(SanctumWar_ChangeStatus) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    SetNamed("PropertyName1", "BasePropValue1");
    SetNamed("PropertyName2", "BasePropValue2");
    SetNamed("PropertyName3", "BasePropValue3");
  }
};
// Buffs from the sanctum war's shop take effect once and end.
BUFF(SanctumShop_Critical) {
  bool IsActiveEnd = false;
  // A hit that is dodged, blocked or met by an invulnerable target does not use the buff up. The
  // flag only asks for the end, which the next tick carries out.
  ON(Attack)(HitMessage& m) {
    if (m.IsInvulnerable || m.IsDodge || m.IsBlocking) return;
    m.IsCritical = IsActiveEnd = true;
  }
  bool OnUpdate(double) override { return !IsActiveEnd; }
};
BUFF(SanctumShop_Stun) {
  bool IsActiveEnd = false;
  ON(Attack_AfterHitCheck)(HitMessage& m, FieldObject& target) {
    // A blocked hit still tries to stun and spends the buff, unlike the one for criticals.
    if (m.IsInvulnerable || m.IsDodge) return;
    BuffHelper::AddWithApply(Owner(), &target, "Stun");
    IsActiveEnd = true;
  }
  bool OnUpdate(double) override { return !IsActiveEnd; }
};
BUFF(SanctumShop_Heal) {
  // Each path returns false, so the buff lives for one tick at most; outside an instance it ends
  // without healing.
  bool OnUpdate(double) override {
    const auto owner = Owner();
    const auto map = owner->CurrentMap();
    if (!map || !map->IsInstanceZone()) return false;
    for (const auto pc : map->GetFieldPlayer()) {
      const double missing = pc->MaxHP() - pc->HP();
      // The heal is capped by what is missing: of 1000 HP, a member at 500 gets 200 and one at 900
      // gets 100.
      if (missing > 0 && owner->IsEffectiveByRelation(pc, "Party")) HpHeal(owner, pc, std::min(pc->MaxHP() * 0.2, missing), "");
    }
    return false;
  }
};

// Statues.

BUFF(StatueBuff_Protection) {
  bool OnUpdate(double) override {
    HpHeal(Owner(), Owner()->MaxHP() * 0.01, "");
    return true;
  }
  void OnRemove() override {
    const double time = ElapsedTime();
    // The time under protection picks the level: below 10 gives 1, from 10 to below 300 gives 2,
    // from 300 on 3. An owner that still has the blessing keeps it as it is.
    if (!Owner()->HasBuff("StatueBuff_Bless")) AddBuff("StatueBuff_Bless", time < 10 ? 1 : time < 300 ? 2 : 3);
  }
};
BUFF(StatueBuff_Bless) {
  double LastMpRegenedTime = 0;
  double rest = 0;  // MP come in whole numbers
  // The effect is 1, 2 or 4 times that of level 1.
  int32_t Strength() const { return lvl() == 3 ? 4 : lvl(); }
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulAttackPower", Strength() * 5);
    Set("MulDefense", Strength() * 5);
  }
  bool OnUpdate(double) override {
    const double now = ElapsedTime();
    if (now < LastMpRegenedTime + 3) return true;
    LastMpRegenedTime = now;
    // Level 1 adds 0.5 each time and so gives 1 MP every second time; level 2 gives 1 and level 3
    // gives 2. What is left below 1 stays in rest.
    rest += Strength() * 0.5;
    if (rest < 1) return true;
    const auto whole = static_cast<int32_t>(rest);
    MpHeal(Owner(), whole, false);
    rest -= whole;
    return true;
  }
};

}  // namespace ZoneServerLib::Scripting::Buff

// Buffs of skills that strengthen or change their owner's hits, strike again, or let it fight
// beside shadows of itself.
#include <algorithm>
#include <string>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;
using namespace ScriptLib;
using FieldBattleMessage::HpHeal;
using FieldBattleMessage::MpHeal;
using Util::RAND::Range;
using Util::RAND::RangeInt;

namespace {

// Reacts to the owner's battle events and changes the message at hand, or starts a skill object of
// its own. Most numbers come from the buff's properties, which may be set by abilities, and are
// read at the start or when the event comes. A strike that a buff adds raises battle events, too,
// so handlers look at the skill type, object name or CreateIndex to tell it from an ordinary hit.
// Where OnUpdate returns false the buff ends, and OnRemove takes back what lives outside the buff:
// stance, clones and helper buffs.
bool IsNormal(const HitMessage& m) { return m.SkillType == ESkillType::NormalAttack; }
bool IsUnhurt(FieldObject& fo) { return fo.HP() >= fo.MaxHP(); }
// An object without a Race counts as None and so isn't of these races.
bool IsOfRace(const FieldObject& fo) {
  const auto race = fo.GetEnumOrDefault("Race", ERace::None);
  return race == ERace::Demon || race == ERace::Mutant;
}
// Sets the power only; callers add a range or a splash count where they need one.
SkillPropertyInfo Power(double mulAttackPower) {
  SkillPropertyInfo numbers;
  numbers.MulAttackPower = mulAttackPower;
  return numbers;
}

}  // namespace

// Against demons, mutants and pagans.

BUFF(Crusade) {
  // Time of the last healing by a block; it keeps quick blocks from healing each time.
  double lastHealUsedTime = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("AddCriticalHit", Int("Crusade_CriticalHit") * lvl());
  }
  ON_CHARACTER(Attack)(DamageMessage& m, FieldObject& target) {
    // The level's part stops at 100, from level 5 on; the reinforcement comes on top. Level 3 with
    // a reinforcement of 10 gives (60 + 10) * 0.01 = 0.7.
    if (IsOfRace(target) || target.HasTag("Pagan")) m.DamageBoost_Buff += (std::min(20 * lvl(), 100) + Int("Crusade_Reinforce")) * 0.01;
  }
  ON_CHARACTER(Attack_Kill)(FieldObject& killed) {
    // Such a kill makes the buff last longer, by the amount in Crusade_SacredWar.
    if (killed.HasTag("Demon") || killed.HasTag("Mutant") || killed.HasTag("Pagan"))
      LifeTime(LifeTime() + Num("Crusade_SacredWar"));
  }
  ON_CHARACTER(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    // A factor, not a sum: a protection of 20 leaves 0.8 of the value that is already there.
    if ((Kv7ScriptHelper::IsNpc(attacker) && IsOfRace(attacker)) || attacker.HasTag("Pagan"))
      m.DamageReduce_Ability *= Less(Num("Crusade_Protection"));
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    const auto owner = Owner();
    const double now = owner->Time_Total();
    // More than 1 second must have passed since the last healing. A block that comes sooner
    // doesn't move that time.
    if (!m.IsBlocking || now <= lastHealUsedTime + 1) return;
    lastHealUsedTime = now;
    // Each party member within 5 units gets a quarter of the owner's HealPower.
    for (const auto mate : owner->EnumerateFieldCharByRelation(5, "PartyMate"))
      HpHeal(owner, mate, owner->GetOrDefault("HealPower") * 0.25, "");
  }
};
BUFF(Crusade_Punishment_Buff) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    const auto numbers = Power(0.5);
    if (IsNormal(m)) UseSkillExistTarget(Owner(), &target, "CommonTargetSkill", "Crusade_Punishment", {.Numbers = &numbers});
  }
};

// Rage.

// The count grows with each hit. A rampage costs MP, and restores none.
BUFF(Frenzy) {
  STATS({"FrenzyCount", 0}, {"MulAttackSpeed", 10}, {"MulDefense", -10})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // The count may reach 5 even when Frenzy_StackCount is 0.
    Set("FrenzyCountLimit", Num("Frenzy_StackCount") + 5);
    Set("MulMoveSpeed", Num("MoveSpeed"));
  }
  bool IsRampage() const { return Is("Rampage"); }
  bool OnUpdate(double) override {
    if (!IsRampage()) return true;
    // Each update of a rampage takes 2 percent of MaxMP. With 500 MaxMP, an owner with 10 MP falls
    // to 0 and goes on; with 8 MP the rest is -2, so MP becomes 0 and the buff ends.
    const double rest = Owner()->Get("MP") - Owner()->Get("MaxMP") * 0.02;
    Owner()->Set("MP", std::max(rest, 0.0));
    return rest >= 0;
  }
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (!IsRampage()) return;
    m.ConsumeMP *= 0.5;
    m.RegenSPUseSkill = 0;
  }
  ON(Attack)(HitMessage& m) {
    // Stands before the test for normal attacks, so that hits of skills restore nothing either.
    if (IsRampage()) m.RegenSPPerHit = 0;
    if (!IsNormal(m)) return;
    // The new hit is counted before the boost is worked out, so the first one already gains.
    // Without reinforcement a count of 3 gives 3 * 5 * 0.01 = 0.15.
    const double count = std::min(Num("FrenzyCount") + 1, Num("FrenzyCountLimit"));
    m.DamageBoost_Buff += count * (Num("Frenzy_Reinforce") + 5) * 0.01;
    Set("FrenzyCount", count);
  }
};
BUFF(Fury) {
  STATS({"MulAttackPower", 5, 1}, {"MulAttackSpeed", 15})
  ON(TakeDamage)(DamageMessage& m) { m.DamageBoost_Buff += lvl() * 0.01 + 0.2; }
};
BUFF(Warcry_Buff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Extends the lifetime that the base class has already set, so it must come after it.
    LifeTime(LifeTime() + Num("Warcry_Keep"));
    Set("MulAttackPower", Num("Warcry_Reinforce") + 10);
  }
};

// Elements.

// Turns its owner into a form of fire with a stance of its own.
BUFF(FlameIncarnation) {
  static constexpr const char* kStance = "Pyromancer_THstaff_Flame";
  STATS({"MulAttackPower", 100}, {"FirePillarCount", 1})
  int32_t firePillerLevel = 0;
  // Keeps the pillar to one for the life of the buff.
  bool firePillerActivated = false;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    firePillerLevel = Int("FlameIncarnation_FirePillar");
    // Left alone if the owner is already in the flame stance.
    if (Owner()->CurrentStanceName() != kStance) Owner()->ChangeStanceByIndex(1);
  }
  bool OnUpdate(double) override {
    const auto owner = Owner();
    if (const int32_t stack = Int("FlameIncarnation_BurningStack"); stack > 0)
      for (const auto enemy : owner->EnumerateFieldCharByRelation(4, "Enemy"))
        FieldBattleMessage::DebuffStack(owner, enemy, stack, ESkillAttribute::Fire);
    // Creates a FirePillar once, as soon as the owner isn't idle.
    if (firePillerLevel < 1 || firePillerActivated || Is("FirePillarActivate") || owner->CurrentAction() == ACTIONFSMSTATE::IDLE)
      return true;
    const auto numbers = Power(firePillerLevel * 0.01);
    UseSkillGroundPos(owner, owner->Position(), "FirePillar", "FirePillar", {.Numbers = &numbers});
    firePillerActivated = true;
    return true;
  }
  ON(Attack)(HitMessage& m) {
    // Replaces any addDamage that the hit had, instead of adding to it. A BlockingIgnore of 60
    // gives 30.
    if (IsNormal(m)) m.addDamage = Owner()->GetInt("BlockingIgnore") * 0.5;
    m.BoostBurningStackValue += 100;
  }
  ON(TakeDamage)(HitMessage& m) {
    // With a BulletProof of 30, about three shots in ten are marked as dodged.
    if (m.damageType == EDamageType::Shoot && Range(0, 1) <= Num("FlameIncarnation_BulletProof") * 0.01) m.IsDodge = true;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    // Only direct melee hits are thrown back; damage over time isn't.
    if (m.damageType != EDamageType::Melee || m.IsDOT) return;
    const auto owner = Owner();
    // Damage of 1000 with a Reinforce of 50 reflects 1000 * 0.3 * 1.5 = 450, but no more than the
    // owner's AttackPower.
    const int32_t reflected = std::min(static_cast<int32_t>(m.damage * 0.3 * (1 + Num("Reinforce") * 0.01)), owner->GetInt("AttackPower"));
    if (reflected < 1) return;
    HitMessage hit = HitHelper::ScriptHit(0, EDamageType::Magic, ESkillAttribute::Fire);
    // The reflected amount goes in as TrueDamage, while the ordinary damage of the hit is 0.
    hit.TrueDamage = reflected;
    hit.AttackerHandle = owner->Handle();
    HitHelper::Hit(owner, &attacker, hit);
  }
  void OnRemove() override {
    // A stance that the owner has changed to in the meantime is kept.
    if (Owner()->CurrentStanceName() == kStance) Owner()->ChangeStanceByIndex(0);
  }
};

struct ElementalistBuff : BuffCommon {
  // Applies only if the hit carries the element's flag and the owner has a level in the job. Job
  // level 10 gives (8 + 11) * 0.01 = 0.19; other hits stay as they are.
  void Boost(DamageMessage& m, HitType element) {
    const int32_t level = HitMaskUtil::HasFlag(m.hitType, element) ? JobLevel("Elementalist") : 0;
    if (level > 0) m.DamageBoost_Buff += (level * 0.8 + 11) * 0.01;
  }
};
BUFF(ElementalistDefaultAbility2_Fire_Buff, ElementalistBuff) {
  ON(Attack)(DamageMessage& m) { Boost(m, HitType::FIRE); }
};
BUFF(ElementalistDefaultAbility2_Ice_Buff, ElementalistBuff) {
  ON(Attack)(DamageMessage& m) { Boost(m, HitType::ICE); }
};
BUFF(ElementalistDefaultAbility2_Electro_Buff, ElementalistBuff) {
  ON(Attack)(DamageMessage& m) { Boost(m, HitType::ELECTRO); }
};
BUFF(ElementalistDefaultAbility2_Earth_Buff, ElementalistBuff) {
  ON(Attack)(DamageMessage& m) { Boost(m, HitType::EARTH); }
};

BUFF(FlameGround_FlameWalk_Buff) {
  bool OnUpdate(double) override {
    const auto numbers = Power(5);
    UseSkillGroundPos(Owner(), Owner()->Position(), "FlameGround", "FlameGround_FlameWalk", {.Numbers = &numbers});
    return true;
  }
};

// Arrows and knives.

BUFF(SpecialArrow) {
  STATS({"AddCriticalHit", 50})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulCriticalTrueDamage", Int("SpecialArrow_SharpArrow"));
    Set("MulAttackSpeed", Int("SpecialArrow_MagicArrow"));
  }
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (IsNormal(m)) {
      MpHeal(Owner(), Num("SpecialArrow_TargetPoint"), false);
    } else if (const int32_t chance = Int("SpecialArrow_StoneHead"); chance > 0) {
      // Hits other than normal attacks may stun, with the property as the chance. At 0 no attempt
      // is made.
      BuffHelper::AddWithApply(Owner(), &target, "Stun", {.applyChance = static_cast<double>(chance)});
    }
    // Holds for both kinds of hits: a BodkinPoint of 20 leaves 0.8 of the ratio.
    m.ReduceDefenseRatio *= Less(Int("SpecialArrow_BodkinPoint"));
  }
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) { m.ConsumeMP *= Less(Int("SpecialArrow_Concentration")); }
};
BUFF(KnifeThrowing_AttackInstinct_Buff) {
  ON(Attack)(HitMessage& m) {
    if (m.SkillName != "KnifeThrowing") return;
    m.mulAtkPower *= 1 + lvl() * 0.1;
    // The bonus serves a single hit of KnifeThrowing; hits of other skills don't use it up.
    RemoveSelf();
  }
};

// Strengthens hits on targets with full HP.
struct FirstBlow : BuffCommon {
  // The factor is added to the boost, so 0.5 means half as much again before other boosts.
  void Boost(DamageMessage& m, FieldObject& target, double factor) {
    if (IsUnhurt(target)) m.DamageBoost_Buff += factor;
  }
};
BUFF(SearchNDestroy, FirstBlow) {
  STATS({"MulMoveSpeed", 30})
  ON(Attack)(DamageMessage& m, FieldObject& target) { Boost(m, target, 0.5); }
};
BUFF(SearchNDestroy_Ability, FirstBlow) {
  STATS({"MulMoveSpeed", 5, 2})
  ON(Attack)(DamageMessage& m, FieldObject& target) { Boost(m, target, (lvl() * 2 + 10) * 0.01); }
};

BUFF(Assassin_Cruelty_Buff) {
  ON(Attack)(DamageMessage& m) { m.DamageBoost_Buff += lvl() * 0.02; }
};
BUFF(AssassinationStackBuff) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) { m.ConsumeMP = 0; }
};
BUFF(JutsuStackBuff) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (target.Faction() == "Summon") m.DamageBoost_Buff += 0.2;
  }
};
BUFF(NightOfTheHunter_Buff) {
  STATS({"MulAttackSpeed", 50}, {"MulMoveSpeed", 50})
  void OnRemove() override {
    // Passes on its own caster and caster level, so the debuff belongs to whoever gave this buff.
    BuffHelper::AddWithApply(Owner(), "NightOfTheHunter_Debuff",
                             {.applyType = "Force", .casterLevel = CasterLevel(), .casterHandle = CasterHandle()});
  }
};

// Additional strikes.

// The additional strikes have CreateIndex 1, so they bring no others.
BUFF(Endurance_Spirit_Buff) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (!IsNormal(m) || m.CreateIndex != 0 || RangeInt(0, 100) > 49) return;
    // AbilityLevel comes from the ability that gave the buff; level 3 makes strikes with power
    // 1.5.
    const auto numbers = Power(Int("AbilityLevel") * 0.5);
    SkillUseInfo use;
    use.CreateIndex = 1;
    UseSkillExistTarget(Owner(), &target, m.SkillName, "Endurance_Spirit_Attack", {.Numbers = &numbers, .Use = &use});
  }
  ON(Attack)(HitMessage& m) {
    if (m.SkillObjectName != "Endurance_Spirit_Attack") return;
    // Only the additional strike gets here. If no row has the name, the hit keeps the event that
    // it had.
    const auto events = IES::IESTableManager::GetByCategory("SkillObjectEvent", Self()->GetStringOrDefault("SkillObjectEventName"));
    if (!events.empty()) m.SkillObjectEventClassId = events[0]->ClassId();
  }
};

BUFF(Provoke_SpiritReleaseStack) {
  int32_t SpiritReleaseLevel = 1;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Copied from the owner, where the ability Provoke_SpiritRelease writes it. A level that
    // changes later doesn't reach this buff.
    SpiritReleaseLevel = Owner()->GetIntOrDefault("SpiritReleaseLevel", 1);
  }
  ON(Attack)(HitMessage& m) {
    // Waits for a hit of Provoke with the stack full. Level 3 then gives a burst with power 4, and
    // the buff removes itself, so stacking starts anew.
    if (m.SkillName != "Provoke" || StackCount() < MaxStackCount()) return;
    SkillPropertyInfo numbers = Power(SpiritReleaseLevel + 1);
    numbers.SplashCount = 5;
    UseSkillGroundPos(Owner(), Owner()->Position(), "SwordAttack", "Provoke_SpiritRelease", {.Numbers = &numbers});
    RemoveSelf();
  }
};

BUFF(SwordsmanComboStackBuff) {
  ON(Attack)(HitMessage& m) {
    if (m.SkillName == "Bash") {
      // The usual lifetime comes from the row, so a prolonged buff strengthens Bash more: the
      // usual time adds 9, twice that adds 17. A row with 0 counts as the usual time, which also
      // avoids a division by zero.
      const int32_t usual = Self()->IES()->GetBaseClass()->GetIntOrDefault("LifeTime");
      m.DamageBoost_Buff += (usual == 0 ? 1 : LifeTime() / usual) * 8 + 1;
    } else if (m.SkillName == "Highkick" || m.SkillName == "DeadlyCombo") {
      m.DamageBoost_Buff += 1;
    }
  }
  ON(Attack_End)(HitMessage& m) {
    // Removed at Attack_End and not in Attack, so that hits of the same Bash before that event
    // still find the buff.
    if (m.SkillName == "Bash") RemoveSelf();
  }
};

BUFF(Mutilate_CrueltyStack) {
  ON(AddBuff_AfterSuccess)(AddBuffMessage& m) {
    // Grows by the ability's level, or by 1 if that isn't set, and stops at the maximum.
    if (BuffHelper::IsTagged(m.buffName, "Bleeding"))
      StackCount(std::min(StackCount() + Self()->GetIntOrDefault("Mutilate_Cruelty_Level", 1), MaxStackCount()));
  }
};

// Skills cost no MP; at the buff's end the owner loses a part of its MP.
BUFF(Intensive) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    if (Owner()->GetStringOrDefault("MPType") == "Concentration") Set("MulConsumeMPRatio", -100);
  }
  void OnRemove() override {
    // In percent of the MP left at the end: an attenuation of 4 with 200 MP costs 12. From 10 on
    // nothing is taken.
    const int32_t price = 10 - Int("Intensive_Attenuation");
    if (price > 0) FieldBattleMessage::MPReduce(Owner(), Owner(), price * 0.01 * Owner()->Get("MP"), false);
  }
};

BUFF(IronMaiden) {
  void OnRemove() override { BuffHelper::TryRemove(Owner(), "IronMaidenDOT"); }
};
BUFF(HeadButtAttach_Buff) {
  void OnRemove() override {
    Owner()->Set("ApplyCount", 0);
    Owner()->Set("CoolDown", 0);
  }
};

// Shadows.

BUFF(BunshinNoJutsu_Buff) {
  // Summon is called again at each update, and this keeps the clones from being made twice.
  bool isSummoned = false;
  void OnAdded() override { Summon(); }
  bool OnUpdate(double) override {
    // A player who enters the zone with the buff is on no map at first.
    Summon();
    // Each update costs 3 MP, down to 0, unless the owner has HighConcentration; the buff doesn't
    // end when MP runs out.
    if (!Is("BunshinNoJutsu_HighConcentration")) Owner()->Set("MP", std::max(0.0, Owner()->Get("MP") - 3));
    return true;
  }
  void OnRemove() override {
    if (const auto summons = Owner()->ReferenceFieldObjects()) summons->Remove(false, ReferenceFieldObjectType::SummonFieldObject);
  }

 private:
  void Summon() {
    FieldObject& owner = *Owner();
    const auto map = owner.CurrentMap();
    if (isSummoned || !map) return;
    // Set only once there is a map, so earlier calls can try again. A missing row is not looked up
    // a second time.
    isSummoned = true;
    const auto row = IES::IESTableManager::GetClass("Npc", "ShinobiBunshin");
    if (!row) return;

    IES::PropertyDictionaryView props{{"Level", owner.GetInt("Level")}, {"Faction", Format("{0}Object", owner.Faction())}};
    // Each calculated stat is handed over under a name with "Fixed" in front, with its value at
    // this moment. Later changes of the owner's stats aren't copied.
    for (const Sym name : owner.IES()->CalculatedProperties()) props.Add(Format("Fixed{0}", name.view()), owner.GetOrDefault(name));
    FieldObjectModelInfo look;
    look.Customize = owner.GetCustomize();
    look.Gender = owner.Gender();
    if (const auto job = owner.CurrentJob()) look.JobClassId = job->ClassId();
    if (const auto stance = owner.GetCurrentStance()) look.StanceClassId = stance->ClassId();
    if (const auto items = owner.Items()) look.EquippedItems = items->CustomizeEquippedItems();

    // A ShadowClone of 2 makes 3 clones.
    const int32_t count = owner.GetIntOrDefault("BunshinNoJutsu_ShadowClone") + 1;
    for (int32_t i = 0; i < count; ++i) {
      const auto clone = map->AddSummonFieldObject(&owner, row, owner.Position(), owner.LookDirection(), &props, &look);
      if (!clone) continue;
      BuffHelper::AddWithApply(&owner, clone, "BunshinNoJutsu_Bunshin_Buff", {.applyType = "Force"});
      // The clone's place in the formation.
      clone->Set("Horizontal", i % 2);
      // Fills rows of two: the first four clones get (0, 1), (1, 1), (0, 2) and (1, 2).
      clone->Set("Vertical", i / 2 + 1);
    }
  }
};
BUFF(BunshinNoJutsu_Bunshin_Buff) {
  ON(Attack)(DamageMessage& m) { m.DamageReduce_Buff *= 0.5; }
};

// A normal attack also throws a volley, which is ready again after 5 seconds.
BUFF(BunshinNoJutsu_PhantomSyuriken_Buff) {
  // Only the front part of the buff's name, as the level follows it. Tests and removals therefore
  // go by the group.
  static constexpr const char* kReady = "BunshinNoJutsu_PhantomSyuriken_CountBuff";
  double LastUsedTime = 0;
  bool OnUpdate(double) override {
    // The time is counted from the last volley, and the ready buff isn't given again while one is
    // there.
    if (Owner()->Time_Total() >= LastUsedTime + 5 && !Owner()->HasBuffGroup(kReady))
      BuffHelper::AddWithApply(Owner(), Format("{0}{1}", kReady, lvl()));
    return true;
  }
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    const auto owner = Owner();
    if (!IsNormal(m) || !owner->HasBuffGroup(kReady)) return;
    // Level 3 throws 3 projectiles, each with power 1.5 and a skill object numbered from 1 to 3.
    SkillPropertyInfo numbers = Power(lvl() * 0.5);
    numbers.MaxTargetRange = 10;
    for (int32_t i = 1; i <= lvl(); ++i)
      UseProjectileSkillOnTarget(owner, owner, &target, "CommonTargetSkill", Format("BunshinNoJutsu_PhantomSyuriken{0}", i),
                                 {.Numbers = &numbers});
    // Without this each normal attack would throw a volley, as the buff is what the handler tests.
    BuffHelper::TryRemoveBuffGroup(owner, kReady);
    LastUsedTime = owner->Time_Total();
  }
  void OnRemove() override { BuffHelper::TryRemoveBuffGroup(Owner(), kReady); }
};

}  // namespace ZoneServerLib::Scripting::Buff

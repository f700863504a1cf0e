// Buffs of monsters: auras for their allies, armour that wears off, reactions to
// hits, and debuffs that spread around them.
#include <algorithm>
#include <string>
#include <vector>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Buff/BuffCommon.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;
using FieldBattleMessage::HpHeal;

// Auras. A character gets a link when it comes into the range, and loses it outside.

struct RangeAura : BuffCommon {
  // One row stands for one registered buff: its own name, the link it hands out, and whether its
  // range grows with the level. A row that leaves out the last value keeps a fixed range.
  struct Row {
    std::string_view Name, Link;
    bool isWiderByLevel = false;
  };
  const Row* row = nullptr;
  // Handles of the allies found by the last update. It is the only record of who was given the
  // link, so the next update compares against it to see who came and who left.
  std::vector<int32_t> FieldObjectsInRange;

  bool SearchesAround() const override { return true; }
  bool OnUpdate(double) override {
    const auto owner = Owner();
    // With a Range of 50 at level 3, Monster_Range_Main searches 150, while the other rows still
    // search 50.
    const int32_t range = Int("Range") * (row->isWiderByLevel ? lvl() : 1);
    std::vector<int32_t> now;
    for (const auto fc : owner->EnumerateFieldCharByRelation(range, "Ally")) {
      // The owner must not get its own link, so it is left out even if the search returns it.
      if (fc->Handle() == owner->Handle()) continue;
      now.push_back(fc->Handle());
      // Just the newcomers get the link; an ally that stays in range is not given it again at each
      // update. StatusName is copied into the link's properties because the link reads its stats
      // from there, and the caster handle lets it find this owner later.
      if (!std::count(FieldObjectsInRange.begin(), FieldObjectsInRange.end(), fc->Handle()))
        BuffHelper::AddWithApply(owner, fc, row->Link,
                                 {.applyType = "Force",
                                  .casterLevel = 1,
                                  .casterHandle = owner->Handle(),
                                  .overrideProps = {{"StatusName", GetStringIntDictionary(*Self(), "StatusName")}}});
    }
    const auto map = owner->CurrentMap();
    // Allies of the last update that were not found this time lose the link. If the old list is 1,
    // 2 and the new one is 2, 3, then 3 got the link above and 1 loses it here. This needs the old
    // list, so it must run before the list is replaced.
    for (const int32_t handle : FieldObjectsInRange)
      if (map && !std::count(now.begin(), now.end(), handle)) BuffHelper::TryRemove(map->GetFieldObject(handle), row->Link);
    FieldObjectsInRange = std::move(now);
    return true;
  }
};
SCRIPT_ROWS(RangeAura, {"Monster_Range_Main", "Monster_Range_Link", true}, {"Monster_Range_Accuracy", "Monster_Range_Link_Accuracy"},
            {"Monster_Range_Blocking", "Monster_Range_Link_Blocking"},
            {"Monster_Range_BlockingIgnore", "Monster_Range_Link_BlockingIgnore"}, {"Monster_Range_Dodge", "Monster_Range_Link_Dodge"});

BUFF(Monster_Range_Link) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Each entry of the dictionary becomes a property of the link: Defense with 20 sets MulDefense
    // to 20. The entries come from the aura through overrideProps.
    for (const auto& [stat, percent] : GetStringIntDictionary(*Self(), "StatusName")) Set(Format("Mul{0}", stat), percent);
  }
  // The link ends by itself when its caster can't be found, since the aura is then no longer there
  // to take it away.
  bool OnUpdate(double) override { return static_cast<bool>(Caster()); }
};
BUFF(Monster_Range_Link_Accuracy, Monster_Range_Link) {};
BUFF(Monster_Range_Link_Blocking, Monster_Range_Link) {};
BUFF(Monster_Range_Link_BlockingIgnore, Monster_Range_Link) {};
BUFF(Monster_Range_Link_Dodge, Monster_Range_Link) {};

// Buffs and debuffs for characters around the owner.

BUFF(Meta_DiffuseBuff) {
  bool SearchesAround() const override { return true; }
  bool OnUpdate(double) override {
    // Everyone in range is given the buff at each update. No list is kept and nothing is taken
    // back when somebody leaves, so how long the buff stays depends on the buff itself.
    for (const auto fc : Owner()->EnumerateFieldCharByRelation(Int("DiffuseBuffRange"), "Friend"))
      BuffHelper::AddWithApply(Owner(), fc, Self()->GetString("DiffuseBuffName"),
                               {.buffLevel = Int("DiffuseBuffLevel"), .applyType = "Force"});
    return true;
  }
};
struct Diffusion : BuffCommon {
  bool SearchesAround() const override { return true; }
  // Shared by the player and monster versions, which differ in range, pace and the tag of their
  // victims. The debuff gets this buff's own level.
  void Diffuse(double range, EFOTag victims) {
    // The chance grows with the level: a rate of 10 at level 3 gives 30. A result of zero or less
    // ends the method before the search is made.
    const double chance = lvl() * Int("DebuffRatePerLevel");
    if (chance <= 0) return;
    const Str debuff = Self()->GetString("DiffuseDebuffName");
    for (const auto fc : Owner()->EnumerateFieldCharByRelation(range, "Enemy", [=](FieldObject& each) { return each.HasTag(victims); }))
      BuffHelper::AddWithApply(Owner(), fc, debuff, {.buffLevel = lvl(), .applyChance = chance});
  }
};
BUFF(Meta_DiffuseDebuff_Player, Diffusion) {
  bool OnUpdate(double) override {
    // Spreads at each update, without the pause that the PacedDiffusion versions have.
    Diffuse(14, EFOTag::Npc);
    return true;
  }
};
struct PacedDiffusion : Diffusion {
  // Counts updates, including those that spread nothing.
  int32_t ticks = 0;
  // Hides the base method of the same name and aims at players. It returns true even when nothing
  // was spread, so that OnUpdate can return the result directly and the buff goes on.
  bool Diffuse(double range, int32_t cooldown) {
    // The cooldown is the number of updates skipped between two spreads. With 7 the spread comes
    // at updates 8, 16 and 24, with 10 at updates 11 and 22; so the first one also has to wait.
    if (++ticks % (cooldown + 1) == 0) Diffusion::Diffuse(range, EFOTag::PC);
    return true;
  }
};
BUFF(Meta_DiffuseDebuff, PacedDiffusion) {
  KEEPS_LIFETIME
  static constexpr int32_t MAX_COOLDOWN = 7;
  bool OnUpdate(double) override { return Diffuse(5, MAX_COOLDOWN); }
};
BUFF(Meta_DiffuseDebuff_Dungeon, PacedDiffusion) {
  KEEPS_LIFETIME
  static constexpr int32_t MAX_COOLDOWN = 10;
  bool OnUpdate(double) override { return Diffuse(14, MAX_COOLDOWN); }
};

// Enough damage of one element weakens the owner, and again after a pause. All such buffs on a monster share one count.
BUFF(Meta_RD_AttributeType) {
  // These keys live on the owner, not on the buff, which is how several buffs share them. The
  // first holds the damage still needed, counting down; the second the time left in the pause; the
  // third tells whether hits count at the moment; the last marks that the others have been set up.
  static constexpr const char *kDamage = "Meta_RD_AttributeType_AccumulateAttributeDamage",
                              *kPause = "Meta_RD_AttributeType_AccumulateImmuneTime",
                              *kIsOpen = "Meta_RD_AttributeType_IsAbleToAccumulateDamage",
                              *kInitialized = "MetaBuff_RD_AttributeType_Initialized";
  int32_t WeakAttributeType = -1;

  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    FieldObject& owner = *Owner();
    // Just the first such buff on a monster fills in the shared values. A later one, perhaps for
    // another element, must not reset a count that is already running.
    if (!owner.GetBoolOrDefault(kInitialized)) {
      owner.Set(kInitialized, true);
      Refill();
      owner.Set(kPause, Num("AccumulateImmuneTime"));
      owner.Set(kIsOpen, true);
    }
    const Str name = Self()->GetStringOrDefault("WeakAttributeType");
    // A name that the enum doesn't know throws here, rather than leaving -1 in place for the
    // comparison with hits.
    const auto* member = EnumInfoOf<EWeaponAttribute>().Find(name, false);
    if (!member) throw FormatError(Format("WeakAttributeType: {0} names no attribute", name));
    WeakAttributeType = static_cast<int32_t>(member->Value);
  }
  // Starts the count again from the full amount, at the first set-up and after each time the
  // debuffs are given.
  void Refill() { Owner()->Set(kDamage, Int("AccumulateAttributeDamage")); }
  bool OnUpdate(double) override {
    FieldObject& owner = *Owner();
    // The pause runs down only while hits don't count. With a pause of 10 and an interval of 2,
    // the fifth update brings it to zero; counting then opens again and the timer is refilled for
    // the next pause.
    if (!owner.GetBoolOrDefault(kIsOpen)) owner.Set(kPause, owner.GetOrDefault(kPause) - Num("UpdateInterval"));
    if (owner.GetOrDefault(kPause) <= 0) {
      owner.Set(kIsOpen, true);
      owner.Set(kPause, Num("AccumulateImmuneTime"));
    }
    return true;
  }
  // ESkillAttribute and EWeaponAttribute have the same numbers.
  ON(TakeDamage_AfterCalc)(DamageMessage& m) {
    FieldObject& owner = *Owner();
    // A match of either the weapon's or the skill's element is enough, and a hit that matches with
    // both still counts once.
    const bool isWeak =
        static_cast<int32_t>(m.WeaponAttribute) == WeakAttributeType || static_cast<int32_t>(m.SkillAttribute) == WeakAttributeType;
    if (!isWeak || !owner.GetBoolOrDefault(kIsOpen)) return;
    // The damage is taken off what is left: from 1000, hits of 600 and 500 leave 400 and then
    // -100, which sets off the debuffs. The surplus of 100 is not carried over, because the refill
    // starts from the full amount.
    owner.Set(kDamage, owner.GetIntOrDefault(kDamage) - m.damage);
    if (owner.GetInt(kDamage) > 0) return;
    const auto debuffs = GetStringIntDictionary(*Self(), "AccumulateDebuffList");
    if (debuffs.empty()) return;
    for (const auto& [name, debuffLevel] : debuffs) AddBuff(name, debuffLevel);
    Refill();
    // Closing the count starts the pause, as OnUpdate lowers the timer only while this is false.
    owner.Set(kIsOpen, false);
  }
};

// Armour and senses.

BUFF(MetaDummy) {};
// Up to seven plates lessen the damage; each hit breaks one, and updates without hits restore them.
BUFF(Meta_BrokenArmor) {
  // Measured in updates, not in seconds.
  static constexpr int32_t MAX_COOLDOWN = 10;
  int32_t armorCount = 7, remainCooldown = MAX_COOLDOWN;
  bool OnUpdate(double) override {
    // After a hit, ten updates just count down. From the eleventh on, each update restores one
    // plate until there are seven again.
    if (remainCooldown >= 1) {
      --remainCooldown;
    } else {
      armorCount = std::min(armorCount + 1, 7);
    }
    return true;
  }
  ON(TakeDamage)(HitMessage& m) {
    // The reduction uses the number of plates before this hit breaks one: with seven it is
    // Less(70), then Less(60), down to Less(10) for the last. Without plates the damage stays as
    // it is.
    if (armorCount >= 1) m.DamageReduce_Buff *= Less(10 * armorCount--);
    // Every hit starts the wait again, even one that found no plate left.
    remainCooldown = MAX_COOLDOWN;
  }
};
// The reduction is smaller with each hit.
struct WornSense : BuffCommon {
  // Percentage used for the last hit. It starts from BasePropertyValue, and nothing in the hit
  // handlers raises it again.
  int32_t count = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    count = Int("BasePropertyValue");
  }
  // Lowers the count first and then uses it, so a start of 10 gives Less(9) for the first hit and
  // Less(0) from the tenth on. The floor of 0 keeps a worn-out sense from turning into a bonus.
  double Next() { return Less(count = std::max(count - 1, 0)); }
};
BUFF(Meta_BrokenArmor_1, WornSense) {
  // Changes the value in the message of this hit; the owner's own stat is not touched.
  ON(TakeDamage)(HitMessage& m) { m.Blocking *= Next(); }
};
BUFF(Meta_DullSense, WornSense) {
  ON(TakeDamage)(HitMessage& m) { m.Dodge *= Next(); }
};

// Only critical hits do damage, but twice as much.
BUFF(Meta_CriticalDefense) {
  ON(TakeDamage_AfterHitCheck)(HitMessage& m) {
    if (m.IsCritical) {
      // Added to the field, so it sums with other boosts there instead of multiplying them.
      m.DamageBoost_Buff += 1;
      return;
    }
    // A hit that isn't critical is turned into a dodged one. The message holds the outcome twice,
    // in the booleans and in the bits of hitType, so both are changed together; otherwise code
    // that reads one would disagree with code that reads the other.
    m.damage = 0;
    m.IsAccuracy = m.IsBlockingIgnore = false;
    HitMaskUtil::RemoveFlag(m.hitType, HitType::ACCURACY | HitType::BLOCKINGIGNORE);
    m.IsDodge = true;
    HitMaskUtil::AddFlag(m.hitType, HitType::DODGE);
    BattleMsg::ClearFactors(m);
  }
};

BUFF(Meta_Resist_DamageType) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // A ratio of 5 at level 4 gives Less(20).
    const double factor = Less(Num("DamageReduceRatioPerLevel") * lvl());
    // True if at least one name in the column fits the hit. An empty column fits nothing.
    const auto has = [&](const char* column, auto isIt) {
      const auto names = GetStringArray(*Self(), column);
      return std::any_of(names.begin(), names.end(), isIt);
    };
    using namespace BattleFunc;
    // The two columns are checked apart, so a hit that fits both is reduced twice. Several fitting
    // names in one column reduce it once. The factor goes straight into the damage, which has been
    // calculated by now.
    if (has("ResistDamageType", [&](const Str& name) { return CheckFlagHitTypeDamageType(m.hitType, GetDamageTypeToString(name)); }))
      m.damage *= factor;
    if (has("ResistAttribute", [&](const Str& name) { return CheckFlagHitTypeAttribute(m.hitType, GetSkillAttributeToString(name)); }))
      m.damage *= factor;
  }
};

// Debuffs.

BUFF(Meta_DebuffImmuneGroup) { KEEPS_LIFETIME };
BUFF(Meta_DebuffImmuneGroup_Immediately) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Removes the groups once, at the start; this loop does nothing about debuffs that come later.
    for (const Str& group : GetStringArray(*Self(), "ImmuneDebuffGroup")) BuffHelper::TryRemoveBuffGroup(Owner(), group);
  }
};
// The raised resistances stay after the buff's end.
BUFF(Meta_DebuffResist) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Raises just the resistances that the owner already has as a property; other names are
    // skipped. With a rate of 10 at level 3, a ResistStun of 20 becomes 50. The value is written
    // to the owner and not to the buff, which is why it outlasts the buff.
    for (const Str& name : GetStringArray(*Self(), "ResistDebuffList"))
      if (const auto resist = Format("Resist{0}", name); Owner()->ContainsKey(resist))
        Owner()->Set(resist, Owner()->GetInt(resist) + lvl() * Int("ResistDebuffRatePerLevel"));
  }
};
BUFF(Meta_Resist_DeBuff) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Each listed debuff that the owner has reduces the damage again, so two of them apply the
    // factor twice.
    for (const Str& name : GetStringArray(*Self(), "ResistDeBuff"))
      if (Owner()->HasBuff(name)) m.damage *= Less(Num("DamageReduceRatioPerLevel") * lvl());
  }
};
// The first time that the owner gives this debuff, it loses the debuff itself and gets stronger.
struct Mutant : BuffCommon {
  bool debuffRemoved = false;
  // Returns true just once, for the first successful debuff with the right name. Meta_Mutant1 acts
  // on that result, while Meta_Mutant2 looks at the flag in its updates.
  bool RemoveDebuff(const AddBuffMessage& m) {
    if (debuffRemoved || m.buffName != Self()->GetStringOrDefault("DebuffName")) return false;
    BuffHelper::TryRemove(Owner(), m.buffName);
    return debuffRemoved = true;
  }
};
BUFF(Meta_Mutant1, Mutant) {
  ON(AddBuff_AfterSuccess)(AddBuffMessage& m) {
    if (RemoveDebuff(m)) Owner()->Set("MulAttackPower", lvl() * 5);
  }
};
BUFF(Meta_Mutant2, Mutant) {
  ON(AddBuff_AfterSuccess)(AddBuffMessage& m) { RemoveDebuff(m); }
  bool OnUpdate(double) override {
    // Nothing is healed until the debuff has been given. After that, level 2 heals 10 percent of
    // the maximum at each update.
    if (debuffRemoved) HpHeal(Owner(), Owner()->MaxHP() * lvl() * 5 * 0.01, "");
    return true;
  }
};

BUFF(Meta_CounterDebuff) {
  ON(TakeDamage_AfterCalc)(HitMessage&, FieldObject& attacker) {
    // The rate is drawn here, while Meta_EyeofGorgon passes its chance on as applyChance.
    if (Util::RAND::Range(0, 100) < Int("CounterBuffRate"))
      BuffHelper::AddWithApply(Owner(), &attacker, Self()->GetString("CounterDebuffName"), {.buffLevel = lvl()});
  }
};
// The chance is smaller the longer nobody has hit the owner.
BUFF(Meta_EyeofGorgon) {
  static constexpr int32_t MAX_COOLDOWN = 5;
  int32_t reduceRateCount = 0, remainCooldown = 0;
  bool OnUpdate(double) override {
    // For five updates after a hit the chance stays full. Then each further update takes away one
    // step, up to ten.
    if (remainCooldown >= 1) {
      --remainCooldown;
    } else {
      reduceRateCount = std::min(reduceRateCount + 1, 10);
    }
    return true;
  }
  ON(TakeDamage)(HitMessage&, FieldObject& attacker) {
    // Each step costs as much as one level: level 8 with 3 steps gives 50. Level 12 with none
    // would give 120 and is cut to 100. At zero or below no debuff is tried, but the hit still
    // resets the steps, so the next one has the full chance.
    const int32_t chance = std::min((lvl() - reduceRateCount) * 10, 100);
    if (chance > 0)
      BuffHelper::AddWithApply(Owner(), &attacker, Self()->GetString("DebuffName"),
                               {.buffLevel = lvl(), .applyChance = static_cast<double>(chance)});
    reduceRateCount = 0;
    remainCooldown = MAX_COOLDOWN;
  }
};

// Health and power.

BUFF(Meta_Regeneration) {
  bool OnUpdate(double) override {
    // One percent of the maximum for each level: level 3 heals 30 of 1000.
    HpHeal(Owner(), Owner()->MaxHP() * lvl() * 0.01, "");
    return true;
  }
};
BUFF(Meta_Suffering) {
  bool OnUpdate(double) override {
    // A share of the owner's own maximum, whoever gave the buff: a value of 2 takes 100 of 5000.
    // Zero or less sends no damage at all.
    const double damage = Owner()->MaxHP() * Num("BasePropertyValue") * 0.01;
    if (damage > 0) DamageOverTime(damage, 1);
    return true;
  }
};
BUFF(Meta_StrengthAttack) {
  // Each level adds 0.1 against a target with the tag, so level 3 adds 0.3.
  ON_CHARACTER(Attack)(DamageMessage& m, FieldObject& target) {
    if (target.HasBuffTag(Self()->GetStringOrDefault("CheckBuffTag"))) m.DamageBoost_Buff += lvl() * 0.1;
  }
};
BUFF(Meta_StrengthDeath) {
  // The tag is checked before the draw, so nothing is drawn for other targets. The argument of the
  // draw is 30 at level 3 and reaches 100 at level 10.
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    if (target.HasBuffTag(Self()->GetStringOrDefault("CheckBuffTag")) && UpTo(lvl() * 10)) m.Death = true;
  }
};
// Each hit makes the owner stronger; time without hits weakens it again.
BUFF(Meta_WillofFight) {
  // Time until a hit is forgotten, in the unit of UpdateInterval. A hit sets it back to 5, so
  // under steady attack the count doesn't fall.
  double cooldown = 5;
  int32_t hitCount = 0;
  bool OnUpdate(double) override {
    cooldown -= Self()->GetOrDefault("UpdateInterval", 1);
    if (cooldown > 0) return true;
    cooldown = 5;
    // One hit is forgotten for each full wait, not all at once: with an interval of 1, that is one
    // for every five updates.
    hitCount = std::max(hitCount - 1, 0);
    return true;
  }
  ON(TakeDamage)(DamageMessage&) {
    cooldown = 5;
    hitCount = std::min(hitCount + 1, 10);
  }
  // Four hits at level 3 give 60, so 0.6 is added. The cap of 100 limits the bonus to 1, which
  // level 2 reaches with its tenth hit.
  ON(Attack)(DamageMessage& m) { m.DamageBoost_Buff += std::min(hitCount * lvl() * 5, 100) * 0.01; }
};

BUFF(MonsterAddProperty) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Each pair of columns names a property and its value. The level is passed along here, but not
    // in MonsterAddPropertyUnique.
    SetNamed("PropertyName", "BasePropValue", lvl());
    SetNamed("PropertyName1", "BasePropValue1", lvl());
    SetNamed("PropertyName2", "BasePropValue2", lvl());
  }
};
BUFF(MonsterStatusBuff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    SetNamed("PropertyName1", "BasePropValue1", lvl());
  }
};
// Only in dungeons; shields against one attack.
BUFF(MonsterAddPropertyUnique) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    SetNamed("PropertyName1", "BasePropValue1");
    SetNamed("PropertyName2", "BasePropValue2");
    SetNamed("PropertyName", "BasePropValue");
  }
  bool OnUpdate(double) override {
    const auto map = Owner()->CurrentMap();
    // An owner without a map keeps the buff; it ends on a map that is not an instance.
    return !map || map->IsInstanceZone();
  }
  ON(TakeDamage)(HitMessage& m) {
    if (m.SkillObjectName != "lithorex_shot6") return;
    // The value that was set as a property at the start serves here as a percentage. From 100 on
    // the hit does nothing at all, and the |= keeps an invulnerability that was set earlier.
    m.DamageReduce_Buff *= Less(Num("BasePropValue2"));
    m.IsInvulnerable |= Num("BasePropValue2") >= 100;
  }
};
BUFF(MonsterBoostReward) {
  ON(RewardValuesDead)(BoostMessage& m) {
    // Turns percent per level into a multiplier: 20 at level 3 gives 1.6, and 0 gives 1, which
    // changes nothing.
    const auto factor = [&](const char* perLevel) { return lvl() * Int(perLevel) * 0.01 + 1; };
    m.BoostGameMoney = factor("BoostRewardGameMoneyPerLevel");
    m.BoostExp = factor("BoostRewardExpPerLevel");
    m.BoostJobExp = factor("BoostRewardJobExpPerLevel");
    m.BoostItemDropRate = factor("BoostRewardDropRatePerLevel");
    // Not scaled by the level. Without the column the message keeps the count it came with.
    m.BoostItemDropCount = Self()->GetIntOrDefault("BoostRewardDropCount", m.BoostItemDropCount);
  }
};

// For a monster that returns to where it was spawned.
BUFF(ReturnToMonGenPos_Buff) {
  STATS({"MulMoveSpeed", 200})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Heals at once instead of waiting for the first update.
    OnUpdate(0);
  }
  bool OnUpdate(double) override {
    // The amount is the whole maximum, so one heal is enough however much is missing.
    HpHeal(Owner(), Owner()->GetOrDefault("MaxHP"), "");
    return true;
  }
  ON(TakeDamage)(DamageMessage& m) { m.IsInvulnerable = true; }
};
BUFF(UseGroundSkillOnDeath) {
  // Does nothing unless both columns exist. The skill is used by the dying owner at the place
  // where it stands.
  ON(TakeDamage_Death)() {
    if (Self()->ContainsKey("UseSkillName") && Self()->ContainsKey("UseSkillObjectName"))
      UseSkillGroundPos(Owner(), Owner()->Position(), Self()->GetString("UseSkillName"), Self()->GetString("UseSkillObjectName"));
  }
};
BUFF(RepeatGroundSkill) {};
BUFF(RepeatNormalMissile) {};

}  // namespace ZoneServerLib::Scripting::Buff

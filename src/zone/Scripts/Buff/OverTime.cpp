// Buffs that hurt or heal with each tick. The skill or ability that gave them sets
// the amount in their properties.
#include <algorithm>

#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;

// Ticks with the attack power that the caster had when it gave the buff.

struct PowerTicks : BuffCommon {
  bool OnUpdate(double) override {
    Tick(1);
    return true;
  }
  // The buffs built on this differ in the factor they pass; power and multiplier are read from the
  // buff's properties at each tick.
  void Tick(double factor) { DamageOverTime(Num("CasterAttackPower"), Num("DOTMulAtkPower"), factor); }
};
BUFF(Poison, PowerTicks) {};
BUFF(Burning, PowerTicks) {};
BUFF(Stigmata, PowerTicks) {};
BUFF(HolyLight_Stigmata, PowerTicks) {
  bool OnUpdate(double) override {
    // The level is the whole factor, so level 3 hurts three times as much as level 1.
    Tick(lvl());
    return true;
  }
};
BUFF(Aspergillum_Exorcismus, PowerTicks) {
  bool OnUpdate(double) override {
    // The value is the whole factor here, with no 1 added: 5 gives 0.5. In
    // BreakingWheel_FireChariot the value comes on top of the normal tick, so 5 gives 1.05.
    Tick(Num("Aspergillum_Exorcismus") * 0.1);
    return true;
  }
};
BUFF(BreakingWheel_FireChariot, PowerTicks) {
  bool OnUpdate(double) override {
    Tick(1 + Num("FireChariot") * 0.01);
    return true;
  }
};

BUFF(Inquisitor_Burning) {
  bool OnUpdate(double) override {
    // This multiplier is kept in percent, so 150 becomes 1.5, while the DOTMulAtkPower of other
    // buffs is passed as it is.
    DamageOverTime(Num("CasterAttackPower"), Num("BurningMulAttackPower") * 0.01);
    return true;
  }
  // Hits by the buff's caster, or by an NPC that it summoned, are stronger.
  ON(TakeDamage)(HitMessage& m, FieldObject& attacker) {
    const int32_t caster = Int("Inquisitor_BurningCasterHandle");
    // The test for zero is needed: an attacker without a SkillCasterHandle may give zero as the
    // default, and would then match a buff that knows no caster.
    if (caster != 0 && (caster == attacker.Handle() || caster == attacker.GetIntOrDefault("SkillCasterHandle"))) m.DamageBoost_Buff += 0.2;
  }
};

BUFF(PlagueNormalAttack_Debuff) {
  bool OnUpdate(double) override {
    // The ability adds to the multiplier, not to the finished damage: with power 200 and 0.5, the
    // tick rises from 100 to 120.
    DamageOverTime(Num("CasterAttackPower") * (Num("DOTMulAtkPower") + (Is("Fellow_PlagueExpert") ? 0.1 : 0)), 1);
    return true;
  }
};

// Two diseases whose ticks are strengthened by abilities.
struct Disease : PowerTicks {
  // The owner may suffer from several buffs with ticks, and the handler can see the messages of
  // others, so the handle picks out this buff's own. Values of 20 and 10 add 0.3.
  void Boost(DOTMessage& m, const char* reinforce) {
    if (m.DOTBuffHandle == Self()->Handle()) m.DamageBoost_Buff += (Num("Pandemic_Reinforce") + Num(reinforce)) * 0.01;
  }
};
BUFF(Plague, Disease) {
  void OnInitialize(double level) override {
    // Set before the base's OnInitialize, so that it is in place when the lifetime is worked out.
    Set("MulLifeTime", Num("PlagueDoctor_DiseaseResearch"));
    BuffCommon::OnInitialize(level);
    // Read back and extended after the base has run, so the extra time is added to the finished
    // value: 10 and 5 make 15. Incineration instead hands its extra time to the base as a
    // property.
    LifeTime(LifeTime() + Num("PlagueVapor_Duration"));
  }
  ON(TakeDamage)(DOTMessage& m) { Boost(m, "PlagueVapor_Reinforce"); }
};
BUFF(Incineration, Disease) {
  void OnInitialize(double level) override {
    Set("AddDurationTime", Num("Incineration_Duration"));
    Set("MulLifeTime", Num("PlagueDoctor_DiseaseResearch"));
    BuffCommon::OnInitialize(level);
  }
  ON(TakeDamage)(DOTMessage& m) { Boost(m, "Incineration_Reinforce"); }
};

// The owner's hits are of the element Dark.
BUFF(Curse, HoldsMP) {
  bool OnUpdate(double) override {
    DamageOverTime(Num("CasterAttackPower"), Num("DOTMulAtkPower"));
    return true;
  }
  // Concerns the hits that the owner deals, not the ticks it suffers.
  ON(Attack)(HitMessage& m) { DamageMessageExtensions::ChangeAttribute(m, ESkillAttribute::Dark); }
};
BUFF(DarkLightningCurse, Curse) {};

// Wounds.

BUFF(Bleeding, HoldsHP) {
  void OnInitialize(double level) override {
    HoldsHP::OnInitialize(level);
    // Turned negative to slow the owner down: a value of 20 sets -20. It is read after HoldsHP has
    // been initialized.
    Set("MulMoveSpeed", -PropertyValue());
  }
  bool OnUpdate(double) override {
    // Without the property the factor is 1, and the tick is unchanged.
    DamageOverTime(Num("CasterAttackPower") * Num("DOTMulAtkPower"), Self()->GetOrDefault("MulDOTDamageBoost", 1));
    return true;
  }
};
BUFF(PiercingHeart_Bleeding, Bleeding) {};
BUFF(RogueNormalAttack_Debuff, HoldsHP) {
  bool OnUpdate(double) override {
    DamageOverTime(Num("CasterAttackPower") * Num("DOTMulAtkPower"), 1);
    return true;
  }
};
BUFF(BroadHeadBleeding, HoldsHP) {
  bool OnUpdate(double) override {
    // A fixed amount, independent of the caster's attack power; the ability doubles it.
    DamageOverTime(Num("FixedDamage") * (Is("BroadHead_ExcessiveBleeding") ? 2 : 1), 1);
    return true;
  }
};
BUFF(Bleeding_Incision, HoldsHP) {
  // Set when a plague arrives and not cleared again, so the bonus outlasts the plague.
  bool plagueActivated = false;
  void OnInitialize(double level) override {
    Set("AddDurationTime", Num("Incision_Duration"));
    Set("MulLifeTime", Num("PlagueDoctor_DiseaseResearch"));
    HoldsHP::OnInitialize(level);
  }
  bool OnUpdate(double) override {
    const double plague = plagueActivated ? Num("Incision_PlagueVapor") : 0;
    // The two percentages are added before they are applied: 20 for the plague and 10 for the
    // reinforcement give 1.3, and without the plague 1.1.
    DamageOverTime(Num("CasterAttackPower"), Num("DOTMulAtkPower"), 1 + (plague + Num("Incision_Reinforce")) * 0.01);
    return true;
  }
  ON(ReceiveBuff)(AddBuffMessage& m) {
    // Multiplies the chance instead of adding to it: with a value of 20, a chance of 50 becomes
    // 60. Buffs that aren't debuffs are left alone.
    if (m.IsDebuff) m.applyChance *= 1 + Num("Incision_Infection") * 0.01;
  }
  // Reacts to a plague that takes hold while the wound is open; one that was there before sets
  // nothing off here. With PlagueVaporActive on this buff, the bonus stays off.
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& m) {
    if ((m.buffName == "Plague" || m.buffName == "Plague_Rank3") && !Is("PlagueVaporActive")) plagueActivated = true;
  }
};

BUFF(HeadButtAttached_Debuff) {
  bool OnUpdate(double) override {
    // Depends on an ability: when its value is zero there is no tick, though the boost for other
    // hits below still applies.
    const double damage = Num("CasterAttackPower") * Num("HeadButt_BearHug") * 0.01;
    if (damage > 0) DamageOverTime(damage, 1);
    return true;
  }
  ON(TakeDamage)(DamageMessage& m) { m.DamageBoost_Ability += Num("HeadButt_Attach") * 0.01; }
  void OnRemove() override {
    // The caster holds a matching buff for as long as it is attached, so the two have to end
    // together.
    if (const auto caster = Caster()) BuffHelper::TryRemove(caster, "HeadButtAttach_Buff");
  }
};

// The longer the owner is inside the iron maiden, the more it hurts.

struct IronMaidenTicks : BuffCommon {
  // False once the caster has left.
  bool Tick(double factor) {
    // Checked before the damage, so nothing hurts once the caster is missing. Both buffs return
    // this result from OnUpdate, which ends them.
    if (!Caster()) {
      Logger::Log::Debug("IronMaidenDOT", "Cannot Find Caster In CurrentMap");
      return false;
    }
    DamageOverTime(Num("CasterAttackPower"), Num("CasterMulAttackPower") * factor);
    return true;
  }
};
BUFF(IronMaidenDOT, IronMaidenTicks) {
  // Time for which the ticks have run. It drives the growing damage and later sets how long the
  // after-effect lasts.
  double timeAfterCreated = 0;
  bool OnUpdate(double) override {
    // The two bonuses multiply each other. With a reinforcement of 5 and thorns of 10, after a
    // time of 20, the factor is 1.5 times 3, so 4.5.
    if (!Tick((1 + Int("IronMaiden_Reinforce") * 0.1) * (1 + timeAfterCreated * Int("IronMaiden_Thorns") * 0.01))) return false;
    // Added after the tick, so the first one gets no bonus from the thorns.
    timeAfterCreated += Num("UpdateInterval");
    return true;
  }
  void OnRemove() override {
    const auto caster = Caster();
    // No after-effect without the caster or the ability, or if no tick was done.
    if (!caster || Int("IronMaiden_AfterEffect") <= 0 || timeAfterCreated <= 0) return;
    // The after-effect ticks through the same base, so it needs the same power properties; they
    // are copied because this buff is going away. Its lifetime equals the time spent inside.
    BuffHelper::AddWithApply(caster, Owner(), "IronMaidenDOT_AfterEffect",
                             {.casterLevel = Owner()->Level(),
                              .overrideProps = {{"SkillCasterHandle", CasterHandle()},
                                                {"CasterAttackPower", Int("CasterAttackPower")},
                                                {"CasterMulAttackPower", Num("CasterMulAttackPower")},
                                                {"LifeTime", timeAfterCreated}}});
  }
};
BUFF(IronMaidenDOT_AfterEffect, IronMaidenTicks) {
  // Constant damage, without reinforcement or thorns.
  bool OnUpdate(double) override { return Tick(1); }
};

// May shorten the cooldown of the skill "Marking".
BUFF(Marking_Debuff) {
  STATS({"MulCriticalResist", -20})
  bool reapplyWhenRemoved = false;

  bool OnUpdate(double) override {
    const int32_t damage = Int("FixedDamage");
    // A tenth in whole numbers: 57 gives 5. The minimum of 1 keeps amounts below 10 from becoming
    // nothing.
    if (Is("Marking_DeepWound") && damage > 0)
      DOTHelper::SendMessage(Owner(), std::max(1, damage / 10), CasterHandle(), EDamageType::Melee, HitType::NONE,
                             ESkillAttribute::None);
    return true;
  }
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // The skill is looked up on the target that dodged, and its remaining cooldown drops by 2.
    if (m.IsDodge) Shorten(target, [](double rest) { return rest - 2; });
  }
  // Just noted here; the cooldown is changed when the buff is removed.
  ON(TakeDamage_Death)() { reapplyWhenRemoved |= Is("Marking_Regain"); }
  void OnRemove() override {
    const auto caster = Caster();
    // Leaves 0.1 of the cooldown. The remaining time must be above zero, so a buff that has run
    // out shortens nothing.
    if (caster && reapplyWhenRemoved && DurationTime() > 0) Shorten(*caster, [](double) { return 0.1; });
  }

 private:
  // Gives the skill a new remaining time, worked out from the old one: 5 becomes 3 for a dodge.
  // The caster must exist because its clock is used. A skill that isn't cooling down is left
  // alone. The parameter is a plain function pointer, so the lambdas passed in can't capture
  // anything.
  void Shorten(FieldObject& fc, double (*newRest)(double)) {
    const auto caster = Caster();
    const auto skill = caster ? fc.FindSkill("Marking") : nullptr;
    if (!skill) return;
    const double now = caster->Time_Total(), rest = skill->GetRestCooldown(now);
    if (rest > 0) skill->SetCooldownStamp(now, newRest(rest));
  }
};

// The owner's magic attacks hurt itself, too.
BUFF(PearofAnguish) {
  void OnInitialize(double level) override {
    Set("MulLifeTime", Num("PlagueDoctor_DiseaseResearch"));
    BuffCommon::OnInitialize(level);
  }
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    const auto owner = Owner();
    // Hits on the owner itself don't count: the one below would bring another.
    if (m.damageType == EDamageType::Melee || m.damageType == EDamageType::Shoot || target.Handle() == owner->Handle()) return;
    // The caster's power and the damage just dealt are added first, then raised together: 100 and
    // 200 with a reinforcement of 10 give 330.
    HitMessage hit =
        HitHelper::ScriptHit((Num("CasterAttackPower") + m.damage) * (1 + Int("PearofAnguish_Reinforce") * 0.01), EDamageType::Melee);
    hit.ReduceDefenseRatio = Less(Num("PearofAnguish_Implosion"));
    // The hit counts as the caster's, although the owner's own attack brought it about.
    hit.AttackerHandle = CasterHandle();
    HitHelper::Hit(owner, hit);
  }
  void OnRemove() override {
    // The property is both the switch and the duration: if it exists, its value becomes the length
    // of the after-effect.
    if (Self()->ContainsKey("PearofAnguish_AfterEffect"))
      BuffHelper::AddWithApply(Owner(), "PearofAnguish_AfterEffect",
                               {.overrideProps = {{"DurationTime", Int("PearofAnguish_AfterEffect")}}});
  }
};
BUFF(PearofAnguish_AfterEffect) {
  KEEPS_LIFETIME
  STATS({"MulMoveSpeed", -20})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Taken from the property that PearofAnguish passed along, and set after the base has run so
    // that it isn't overwritten.
    LifeTime(Num("DurationTime"));
  }
};

// Healing.

BUFF(Healing) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // The first heal comes at once, without waiting for an update.
    Heal();
  }
  bool OnUpdate(double) override {
    Heal();
    return true;
  }
  void Heal() { FieldBattleMessage::HpHeal(Owner(), Owner()->MaxHP() * 0.1, ""); }
};

BUFF(RegenerateResource) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // The class name selects the resource, so the same code serves several buffs. OnUpdate acts on
    // RegenerateHP and RegenerateMP.
    Set("RegenType", Self()->ClassName());
  }
  bool OnUpdate(double) override {
    FieldObject& owner = *Owner();
    const Str type = Self()->GetStringOrDefault("RegenType");
    const double part = lvl() * 0.01;
    // Capped at what is missing: at level 5 with a maximum of 1000 the heal is 50, but an owner
    // with 980 gets 20.
    if (type == "RegenerateHP" && owner.HP() < owner.MaxHP())
      FieldBattleMessage::HpHeal(&owner, std::min(owner.MaxHP() * part, owner.MaxHP() - owner.HP()), "");
    // Unlike the heal above, the full share is passed on even when less is missing.
    if (type == "RegenerateMP" && owner.GetInt("MP") < owner.Get("MaxMP"))
      FieldBattleMessage::MpHeal(&owner, owner.Get("MaxMP") * part, false);
    return true;
  }
};

}  // namespace ZoneServerLib::Scripting::Buff

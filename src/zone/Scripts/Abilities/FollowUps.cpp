// Abilities whose hits are followed by another skill object: an explosion, a trap, more shots.
//
// The objects of a use are numbered from 0. Follow-ups get a number, or a skill, to which the ability doesn't react: else they
// would bring further ones without end.
#include <algorithm>

#include "base/Format.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Answers a hit with a further skill object. In the abilities built on
// AdditionalSkillObjectAbility, AdditionalSkillObjectCondition decides whether a hit qualifies and
// CreateCustomAdditionalSkillObject then launches the object: at a position with UseAt, on a
// target with UseOn, or from one object to another with Shoot. A condition may have effects of its
// own, such as spending a stack, so it must not be asked just to look. Some abilities also handle
// the hits of their own follow-up, known by its SkillObjectName. ShieldLob_Receive works from the
// hit messages directly. This helper finds enemies near a target, without the target itself.
static Seq<Ptr<FieldObject>> EnemiesAround(FieldObject& owner, FieldObject& target, double range) {
  return owner.EnumerateFieldCharByRelation(target.Position(), range, "Enemy",
                                            [handle = target.Handle()](FieldObject& fc) { return fc.Handle() != handle; });
}

// Follow-ups that are always the same object, around the owner or on the target.

ABILITY(KazetonNoJutsu_Deadly, AdditionalSkillObjectAbility) {
  void CreateCustomAdditionalSkillObject(FieldObject&, const HitMessage& m) override {
    // Runs under a common skill name instead of m.SkillName, so it needs no CreateIndex to tell it
    // from the skill's own objects. The hit's multiplier is handed on unchanged.
    UseAt(Owner()->Position(), "CommonGroundSkill", "KazetonNoJutsu_Deadly", {.MulAttackPower = m.mulAtkPower, .SplashCount = 3});
  }
};
ABILITY(MultipleShot_LightningRod, AdditionalSkillObjectAbility) {
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) override {
    UseOn(target, "CommonTargetSkill", "MultipleShot_LightningRod", {.MulAttackPower = m.mulAtkPower});
  }
};
ABILITY(SpiralArrow_Shockwave, AdditionalSkillObjectAbility) {
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) override {
    UseAt(target.Position(), "CommonGroundSkill", "SpiralArrow_Shockwave", {.MulAttackPower = m.mulAtkPower, .SplashCount = 3});
  }
};
ABILITY(Backstab_BloodBurst, AdditionalSkillObjectAbility) {
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) override {
    // A bleeding target turns the single hit into an area one with half as much power again: a
    // multiplier of 2 becomes 3 in the explosion and stays 2 otherwise.
    if (target.HasBuffTag("Bleeding")) {
      UseAt(target.Position(), "CommonGroundSkill", "Backstab_BloodBurst_Explosion",
            {.MulAttackPower = m.mulAtkPower * 1.5, .SplashCount = 3});
    } else {
      UseOn(target, "CommonTargetSkill", "Backstab_BloodBurst", {.MulAttackPower = m.mulAtkPower});
    }
  }
};
// The level chooses the arrow's effect.
ABILITY(HighAnchoring_ElectricArrow, AdditionalSkillObjectAbility) {
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) override {
    // Half the hit's power for each level: a multiplier of 2 gives 1 at level 1 and 3 at level 3.
    UseOn(target, "CommonTargetSkill", "HighAnchoring_ElectricArrow", {.MulAttackPower = m.mulAtkPower * 0.5 * lvl()});
  }
  ON(Attack)(HitMessage& m) {
    // This handler gets the owner's other hits too; only those of the arrow launched above may
    // take the event.
    if (m.SkillObjectName != "HighAnchoring_ElectricArrow") return;
    const auto events = GetStringArray(*Self(), "ChangeEventNameList");
    // Level 1 picks the first event. At level 0 the -1 turns into a huge unsigned number, so the
    // bounds check below covers that case as well as levels beyond the list.
    const auto i = static_cast<size_t>(lvl() - 1);
    if (i < events.size()) UseEvent(m, events[i]);
  }
};

// Follow-ups of one certain object of the use, by its CreateIndex.

ABILITY(ElementalStrife_Earthquake, AdditionalSkillObjectAbility) {
  // Counting from 0, this is the sixteenth object of the use.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 15; }
  void CreateCustomAdditionalSkillObject(FieldObject&, const HitMessage&) override {
    // The power is fixed at 8, whatever the multiplier of the hit that set it off.
    UseAt(Owner()->Position(), "ElementalistNormalAttack", "ElementalStrife_Earthquake", {.MulAttackPower = 8, .SplashCount = 5});
  }
};
ABILITY(SurpriseAttack_BladeTrap, AdditionalSkillObjectAbility) {
  // The second object of the use, as the count starts at 0.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 1; }
  void CreateCustomAdditionalSkillObject(FieldObject&, const HitMessage&) override {
    UseAt(Owner()->Position(), "CommonGroundSkill", "SurpriseAttack_BladeTrap", {.MulAttackPower = 2, .SplashCount = 5});
  }
};
ABILITY(Thrust_SwordAura, AdditionalSkillObjectAbility) {
  // Only the first object qualifies. The aura reuses m.SkillName, so its CreateIndex of 1 is all
  // that keeps it from bringing another aura.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 0; }
  void CreateCustomAdditionalSkillObject(FieldObject&, const HitMessage& m) override {
    UseAt(Owner()->Position(), m.SkillName, "Thrust_SwordAura",
          {.MulAttackPower = m.mulAtkPower * 0.7, .SplashCount = 5, .CreateIndex = 1});
  }
};
// At most once a second, by the count of updates.
ABILITY(ShieldTrain_Lightning, AdditionalSkillObjectAbility) {
  // Set by a launch and cleared by OnUpdate; while it is set, the condition refuses.
  bool skillUsedRecently = false;
  // Despite its name this is no point in time but the seconds counted since the launch.
  double lastUsedTime = 0;

  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 0 && !skillUsedRecently; }
  void CreateCustomAdditionalSkillObject(FieldObject&, const HitMessage& m) override {
    // Set before the launch, so that a hit handled during UseAt already finds the ability closed.
    skillUsedRecently = true;
    UseAt(Owner()->Position(), m.SkillName, "ShieldTrain_Lightning", {.SplashCount = 3, .CreateIndex = 1});
  }
  void OnUpdate(double) override {
    // Time runs only after a launch. With an UpdateInterval of 0.25, the fourth update reaches 1
    // and opens the ability again.
    if (skillUsedRecently) lastUsedTime += Self()->Get("UpdateInterval");
    if (lastUsedTime < 1) return;
    lastUsedTime = 0;
    skillUsedRecently = false;
  }
};

// Follow-ups for certain targets.

ABILITY(SwashBucking_NoiseBomb, AdditionalSkillObjectAbility) {
  // Stun is looked up when the hit is handled, so it may come from any source, not just this
  // skill.
  bool AdditionalSkillObjectCondition(FieldObject& target, const HitMessage&) override { return target.HasBuffTag("Stun"); }
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage&) override {
    UseOn(target, "SwordAttack", "SwashBucking_NoiseBomb", {.MulAttackPower = 5});
  }
};
// Only for hits on the owner's ChaseTarget.
struct OnChaseTarget : AdditionalSkillObjectAbility {
  bool AdditionalSkillObjectCondition(FieldObject& target, const HitMessage&) override {
    // Without a ChaseTarget no hit qualifies. Handles are compared, which identifies the object
    // rather than its address.
    const auto chased = Owner()->ChaseTarget();
    return chased && chased->Handle() == target.Handle();
  }
};
ABILITY(Incineration_FlameThrower, OnChaseTarget) {
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage&) override {
    // The object's name ends in the level, as in Incineration_FlameThrower2, so a level below 1
    // would ask for a name outside that series.
    if (lvl() < 1) return;
    // A vector of length 1 from the owner towards the target; it serves both as offset and as
    // StartDir.
    const Vec2 from = Owner()->Position(), ahead = (target.Position() - from).Normalize();
    // Starts just in front of the owner and burns towards the target, instead of being centred on
    // it.
    UseAt(from + ahead * 0.1, "CommonGroundSkill", Format("Incineration_FlameThrower{0}", lvl()),
          {.MulAttackPower = 3, .SplashCount = 5, .StartDir = ahead});
  }
};
ABILITY(PlagueVapor_PollutedArea, OnChaseTarget) {
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage&) override {
    UseAt(target.Position(), "CommonGroundSkill", "PlagueVapor_PollutedArea", {.MulAttackPower = 0.5, .SplashCount = 3});
  }
};

// Follow-ups on others around the target.

ABILITY(DoubleSlash_WindCutter, AdditionalSkillObjectAbility) {
  // The gusts run under a common skill name, so this test only limits which of the skill's own
  // objects may send them.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 0; }
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) override {
    // The radius matches the MaxTargetRange of 7 given to the shots below; change both together.
    auto enemies = EnemiesAround(*Owner(), target, 7);
    // One gust for each level, as long as enemies remain: at level 3 with two enemies nearby, two
    // are sent. The emptiness test also guards the dereference of what TakeAny returns.
    for (int32_t i = 0; i < lvl() && !enemies.empty(); ++i)
      Shoot(target, *TakeAny(enemies), "CommonTargetSkill", "DoubleSlash_WindCutter",
            {.MulAttackPower = m.mulAtkPower, .MaxTargetRange = 7});
  }
  ON(Attack)(HitMessage& m) {
    // Concerns the gusts alone, and only while the owner has the buff; hits of the slash itself
    // keep their values.
    if (m.SkillObjectName == "DoubleSlash_WindCutter" && Owner()->HasBuff("Endurance_Spirit_Buff"))
      m.AddCriticalTrueDamage = m.CriticalTrueDamage;
  }
};
ABILITY(BounceShot_Bounce, AdditionalSkillObjectAbility) {
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override {
    // The bounced arrow has the same skill and object name as the first, so the number 99 is the
    // only mark that stops it from bouncing on for ever.
    return m.SkillName == "BounceShot" && m.SkillObjectName == "BounceShotArrow" && m.CreateIndex != 99;
  }
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) override {
    auto enemies = EnemiesAround(*Owner(), target, 5);
    // With nobody else within range there is no bounce.
    if (const auto next = TakeAny(enemies)) Shoot(target, *next, m.SkillName, "BounceShotArrow", {.CreateIndex = 99});
  }
};

// Follow-ups that spend a full stack of a buff.

struct StackedFollowUp : AdditionalSkillObjectAbility {
  // Empties the stack if it has `wanted` or, by default, its maximum.
  bool Spend(std::string_view buffName, int32_t wanted = 0) const {
    const auto buff = Owner()->FindBuff(buffName);
    // Zero stands for the buff's own maximum. More than `wanted` also passes: with 12 stacks and
    // 10 wanted the call succeeds, and the two left over are lost as well.
    if (!buff || buff->StackCount() < (wanted ? wanted : buff->MaxStackCount())) return false;
    // The buff itself stays, with an empty stack, ready for AddStack.
    buff->StackCount(0);
    return true;
  }
  // Adds the buff if the owner lacks it and stops at its maximum, so surplus stacks are lost
  // rather than saved up.
  void AddStack(std::string_view buffName) const {
    const auto buff = FindOrAddBuff(Owner(), buffName);
    if (buff && buff->StackCount() < buff->MaxStackCount()) buff->StackCount(buff->StackCount() + 1);
  }
};
ABILITY(Demolition_PhysicalExorcism, StackedFollowUp) {
  static constexpr std::string_view kStacks = "Demolition_PhysicalExorcismStack";

  // The index must be tested first. Spend empties the stack, so in the other order a hit by
  // another object would use it up and bring no follow-up.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 2 && Spend(kStacks); }
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage&) override {
    UseAt(target.Position(), "CommonGroundSkill", "Demolition_PhysicalExorcism", {.MulAttackPower = 3, .SplashCount = 5});
  }
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    // Stacks come from using Smite, not from hits, so a use that misses still counts.
    if (m.SkillName == "Smite") AddStack(kStacks);
  }
};
ABILITY(Zenith_SandStorm, StackedFollowUp) {
  static constexpr std::string_view kStacks = "Zenith_SandStormStack";

  // Needs 10 stacks, whatever the buff's maximum is. Asking already spends them.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage&) override { return Spend(kStacks, 10); }
  void CreateCustomAdditionalSkillObject(FieldObject&, const HitMessage&) override {
    // Each level widens the storm by one target: a SplashCount of 3 at level 1, 5 at level 3.
    UseAt(Owner()->Position(), "CommonGroundSkill", "Zenith_SandStorm", {.SplashCount = lvl() + 2});
  }
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // This handler takes the place of the inherited one, which must therefore be called by hand,
    // or no storm would come. As it runs before the stack grows, the hit that adds the tenth stack
    // doesn't spend it; a later one does.
    StackedFollowUp::Attack_AfterCalc(m, target);
    if (m.SkillType == ESkillType::NormalAttack && m.CreateIndex == 1) AddStack(kStacks);
  }
};
// The buff's script counts the stack.
ABILITY(Mutilate_Cruelty, AdditionalSkillObjectAbility) {
  static constexpr std::string_view kStacks = "Mutilate_CrueltyStack";

  void OnChanged() override {
    AdditionalSkillObjectAbility::OnChanged();
    // Removed first in any case: a new level needs a buff with the new property, and a deactivated
    // ability must not leave its buff behind. A change of level therefore also restarts the stack.
    BuffHelper::TryRemove(Owner(), kStacks);
    if (IsActivated()) TryBuff(*Owner(), kStacks, 100, lvl(), {{"Mutilate_Cruelty_Level", lvl()}});
  }
  // The eighth object of the use, counted from 0.
  bool AdditionalSkillObjectCondition(FieldObject&, const HitMessage& m) override { return m.CreateIndex == 7; }
  void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage&) override {
    const auto buff = Owner()->FindBuff(kStacks);
    if (!buff) return;
    // The power comes from the stack alone: 6 stacks give a multiplier of 0.6.
    UseOn(target, "CommonTargetSkill", "Mutilate_Cruelty", {.MulAttackPower = buff->StackCount() * 0.1});
    // Emptied only after the power has been read from it. The buff stays, so counting can go on.
    buff->StackCount(0);
  }
};

// The shield flies on to the owner's fellow and from there back to the owner. Where it turns, it explodes along its new way, but spares
// the target just hit.
ABILITY(ShieldLob_Receive) {
  // Both outcomes of a hit lead to Receive, since the shield flies on whether or not it did
  // damage.
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) { Receive(m, target); }
  ON(Attack_NoDamage)(HitMessage& m, FieldObject& target) { Receive(m, target); }

  void Receive(const HitMessage& m, FieldObject& target) {
    const auto owner = Owner();
    // Index 0 is the owner's throw and 1 the flight to the fellow. The flight back has 2 and the
    // explosions have 99, so neither goes any further. Without a fellow the shield ends at its
    // target.
    const auto fellow = Serves(m.SkillName) && m.CreateIndex <= 1 ? Fellow() : nullptr;
    if (!fellow) return;
    const bool isBack = m.CreateIndex == 1;
    // First leg: from the target to the fellow. Second leg: from the fellow to the owner.
    FieldObject &from = isBack ? *fellow : target, &to = isBack ? *owner : *fellow;
    SkillUseInfo use;
    // Moves the shield on to its next leg; this number is what ends the journey after two turns.
    use.CreateIndex = m.CreateIndex + 1;
    // On the way back the user is the fellow.
    UseProjectileSkillOnTarget(isBack ? fellow : owner, &from, &to, "ShieldLob", "ShieldLob_Receive", {.Use = &use});
    // The new way gives the explosion its length as well as its direction, so it reaches from the
    // turning point to the next receiver. At level 2 it has the full power of the hit, at level 1
    // half of it.
    const Vec2 way = to.Position() - from.Position();
    UseAt(from.Position(), "ShieldLob", "ShieldLob_Receive_Attack",
          {.MulAttackPower = m.mulAtkPower * lvl() * 0.5,
           .AddAreaMax = way.magnitude(),
           .SplashCount = 0,
           .CreateIndex = 99,
           .StartDir = way.Normalize(),
           .HitExclusionList = {target.Handle()}});
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

// Abilities that create skill objects of their own at an event: a skill is used, a hit lands, a buff is given, an
// enemy dies, time passes.
#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// On the use of a skill.

// For every skill except normal attacks.
ABILITY(DivineProtect_HolyLight) {
  // The message is named only as a type, because the handler reads nothing from it. It still
  // matters: without a body of that class the handler isn't called.
  ON(UseActiveSkill)(ActiveSkillPropertyMessage&) {
    // Power grows by half for each level: level 3 gives 3 * 0.5 + 0.5 = 2.
    UseAt(Owner()->Position(), "CommonGroundSkill", "DivineProtect_HolyLight_Attack",
          {.MulAttackPower = lvl() * 0.5 + 0.5, .SplashCount = 3});
  }
};
ABILITY(SeismicVolcano_Eruption) {
  ON(UseActiveSkill)() {
    // The eruption starts 2 units ahead of the owner, the way it looks. At level 1 its power is
    // (15 + 164) * 0.01 = 1.79.
    UseAt(Owner()->Position() + Owner()->LookDirection() * 2, "SeismicVolcano_Eruption", "SeismicVolcano_Eruption",
          {.MulAttackPower = (lvl() * 15 + 164) * 0.01});
  }
};
// Throws two grenades for each use: at UseActiveSkill and at CreateSkillObj.
ABILITY(SmokeBomb_Grenade) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) { Throw(m); }
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) { Throw(m); }

  // Both events pass through this one filter, so a skill that the ability doesn't serve throws
  // nothing at either. The level has no part in the grenade's power.
  void Throw(const ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName)) UseAt(Owner()->Position(), "CommonGroundSkill", "SmokeBomb_Grenade", {.MulAttackPower = 2, .SplashCount = 5});
  }
};
ABILITY(EarthQuake_FallenRock) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    // The rock falls where the new skill object is, not where the owner stands. Level 5 gives (5 +
    // 5) * 0.01 = 0.1.
    if (Serves(m.SkillName)) UseAt(m.Position, "EarthQuake_FallenRock", "EarthQuake_FallenRock", {.MulAttackPower = (lvl() + 5) * 0.01});
  }
};
ABILITY(Catastroke_Crevice) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    if (!Serves(m.SkillName)) return;
    // Two crevices open in a line, 2 and 4 units beyond the new object along the owner's look
    // direction. Both take over the power of the skill that made it.
    for (const double ahead : {2, 4})
      UseAt(m.Position + Owner()->LookDirection() * ahead, "Catastroke_Crevice", "Catastroke_Crevice",
            {.MulAttackPower = m.MulAttackPower});
  }
};
ABILITY(Catastroke_Lava) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName)) UseAt(m.Position, "Catastroke_Lava", "Catastroke_Lava", {.MulAttackPower = m.MulAttackPower});
  }
};
// PlagueVapor, Incineration and Pandemic also release a healing vapour, stronger for each dodge before, up to five.
ABILITY(PlagueDoctor_VaporResearch) {
  // Lasts from one use to the next and is spent by the next of the three skills, whatever the time
  // between them.
  int32_t vaporResearchDodgeCount = 0;

  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (m.IsDodge) vaporResearchDodgeCount = std::min(vaporResearchDodgeCount + 1, 5);
  }
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (m.SkillName != "PlagueVapor" && m.SkillName != "Incineration" && m.SkillName != "Pandemic") return;
    // At level 2 with 3 dodges the healing power is (0.3 + 0.05) * (1.2 + 1) = 0.77. Without a
    // dodge the second factor is 1, so the vapour still heals.
    UseAt(Owner()->Position(), "VaporResearch", "VaporResearch",
          {.MulHealPower = (0.15 * lvl() + 0.05) * (0.4 * vaporResearchDodgeCount + 1)});
    vaporResearchDodgeCount = 0;
  }
};

// On a hit.

// Hits enemies around the target with the same skill, except those that the first hit's own object has hit.
struct Shockwave : AbilityBase {
  // Uses the hit's own skill name, so hits of the burst carry it, too. Callers must therefore
  // compare SkillObjectName before they call this, or each burst would set off another. An empty
  // mulAttackPower sets no power here.
  void Burst(const HitMessage& m, FieldObject& target, std::string_view skillObject, std::optional<double> mulAttackPower) const {
    const auto map = Owner()->CurrentMap();
    // The object that made the hit may be gone, or the owner may be on no map. Each step then
    // yields null and the burst starts without an exclusion list.
    const auto source = map ? map->GetFieldObject(m.FieldSkillHandle) : nullptr;
    const auto skill = source ? source->FieldSkill() : nullptr;
    UseAt(target.Position(), m.SkillName, skillObject,
          {.MulAttackPower = mulAttackPower, .HitExclusionList = skill ? skill->GetHitTargetExclusionList() : nullptr});
  }
};
ABILITY(EnergyBolt_ShockWave, Shockwave) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    constexpr std::string_view kObject = "EnergyBolt_ShockWave";
    // Hits of the burst itself are told apart by their object name. At level 2 a hit with power
    // 1.5 bursts with 1.5 * 30 * 0.01 = 0.45.
    if (Serves(m.SkillName) && m.SkillObjectName != kObject) Burst(m, target, kObject, m.mulAtkPower * (lvl() * 10 + 10) * 0.01);
  }
};
ABILITY(FullDraw_ShockWave, Shockwave) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    constexpr std::string_view kObject = "FullDraw_ShockWave";
    // The burst has a fifth of the hit's power for each level, so level 3 gives 0.6 of it.
    if (Serves(m.SkillName) && m.SkillObjectName != kObject) Burst(m, target, kObject, m.mulAtkPower * lvl() * 20 * 0.01);
  }
};
ABILITY(HeadButt_Splash, Shockwave) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    constexpr std::string_view kObject = "HeadButt_Splash";
    // UpTo comes last, so it is asked only about hits that may burst at all; at level 3 it gets
    // 30.
    if (Serves(m.SkillName) && m.SkillObjectName != kObject && UpTo(lvl() * 10)) Burst(m, target, kObject, {});
  }
};

ABILITY(ElementalStrife_Lightning) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // The skill must be served and the hit itself must be of Electro. Level 4 adds a strike with
    // power 0.2.
    if (Serves(m.SkillName) && m.SkillAttribute == ESkillAttribute::Electro)
      UseOn(target, "ElementalStrife_Lightning", "ElementalStrife_Lightning", {.MulAttackPower = lvl() * 5 * 0.01});
  }
};
ABILITY(ShieldLob_Resonance) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (Serves(m.SkillName)) UseAt(target.Position(), "ShieldLob_Resonance", "ShieldLob_Resonance");
  }
};
ABILITY(Intensive_CleanShot) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // The strike below is a CommonTargetSkill itself, so leaving out that name keeps it from
    // setting off another. Every(1) stands last and is asked only when all else fits.
    if (m.SkillType == ESkillType::ActiveSkillAttack && !m.IsCritical && m.SkillName != "CommonTargetSkill" &&
        Owner()->HasBuff("Intensive") && Every(1))
      UseOn(target, "CommonTargetSkill", "Intensive_CleanShot_Attack", {.MulAttackPower = m.mulAtkPower * 0.1 * lvl()});
  }
};
// Also for hits that will be dodged. The skill object gets only these numbers, none of a row.
ABILITY(GodSmash_Punishment) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // At level 2 UpTo gets 30.
    if (!Serves(m.SkillName) || !UpTo(lvl() * 5 + 20)) return;
    const auto numbers = Ref<SkillPropertyInfo>::New();
    numbers->Level = 1;
    // Level 2 gives (14 + 30) * 0.01 * 4.6 = 2.024.
    numbers->MulAttackPower = (lvl() * 7 + 30) * 0.01 * 4.6;
    const auto use = Ref<SkillUseInfo>::New();
    use->StartPos = target.Position();
    use->MainTargetHandle = target.Handle();
    use->CreateIndex = 1;
    AddFieldSkill(Owner(), "GodSmash_Punishment", numbers, "GodSmash_Punishment", use);
  }
};
// Shoots one missile at each other enemy near the owner's ChaseTarget.
ABILITY(MagicMissile_AddMissiles) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    const auto owner = Owner();
    // The chased object needn't be the one that was hit. Enemies are sought around the chased one,
    // but the missiles start from the one hit.
    const auto chased = Serves(m.SkillName) ? owner->ChaseTarget() : nullptr;
    const auto map = chased ? owner->CurrentMap() : nullptr;
    if (!map) return;
    // Searches within 5 units for living characters that are enemies to the owner. The chased
    // object is left out by its handle.
    const auto others = map->GetAliveFieldObjects(chased->Position(), 5, [&](FieldObject& fo) {
      return fo.HasTag(EFOTag::FieldChar) && fo.Handle() != chased->Handle() && owner->IsEffectiveByRelation(&fo, "Enemy");
    });
    for (const auto& other : others)
      Shoot(target, *other, "MagicMissile_AddMissiles", "MagicMissileMinion", {.MulAttackPower = m.mulAtkPower * lvl() * 10 * 0.01});
  }
};
// Powder gathers on the target, which explodes when it has enough.
ABILITY(Singigeon_RemainingPowder) {
  // Plants and other objects that are no characters gather no powder.
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    const auto powder = Serves(m.SkillName) ? FindOrAddBuff(&target, "Singigeon_RemainingPowder_Buff") : nullptr;
    if (!powder) return;
    powder->StackCount(powder->StackCount() + 1);
    // Higher levels need fewer hits: 5 at level 1, 3 at level 3.
    if (powder->StackCount() < 6 - lvl()) return;
    // Emptied before the strike, so gathering starts again from nothing whatever that strike sets
    // off.
    powder->StackCount(0);
    UseOn(target, "CommonTargetSkill", "Singigeon_RemainingPowder_Attack", {.MulAttackPower = 5});
  }
};
ABILITY(CassisCrista_Veteran) {
  int32_t blockCount = 0;

  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // Tests the object name, not the skill name. The new attack keeps the skill name but has
    // another object name, so it doesn't set off itself.
    if (m.SkillObjectName == "HeadButt" && Owner()->HasBuff("CassisCrista"))
      UseAt(target.Position(), m.SkillName, "CassisCrista_Veteran_Attack", {.MulAttackPower = m.mulAtkPower * 3, .SplashCount = 3});
  }
  // Consecutive blocks fill FullScaleFightStack, which CassisCrista needs.
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // While the buff lasts, blocks neither add to the count nor clear it.
    if (Owner()->HasBuff("CassisCrista")) return;
    blockCount = m.IsBlocking ? blockCount + 1 : 0;
    // Level 1 needs 4 blocks in a row, level 3 needs 2, and from level 4 on a single one is
    // enough. A hit that isn't blocked has set the count to 0 above.
    if (blockCount < std::max(5 - lvl(), 1)) return;
    blockCount = 0;
    if (const auto stacks = Owner()->FindBuff("FullScaleFightStack")) stacks->StackCount(stacks->MaxStackCount());
  }
};

// On a kill.

// Each kill saves a missile, up to the level. A buff of the owner's shows their number.
ABILITY(MagicMissile_SubMissile) {
  // Goes up in Attack_Kill and falls to 0 at once when the missiles are shot.
  int32_t subMissileCount = 0;

  static Str BuffOf(int32_t count) { return Format("MagicMissile_SubMissile_Buff{0}", count); }

  ON(Attack_Kill)() {
    if (subMissileCount >= lvl()) return;
    ++subMissileCount;
    // Only counts from 1 to 3 have a buff. Beyond that missiles are still saved, while the third
    // buff stays.
    if (subMissileCount > 3) return;
    // The buff of the previous count goes first, so that a single one shows the number.
    if (subMissileCount > 1) BuffHelper::TryRemove(Owner(), BuffOf(subMissileCount - 1));
    BuffOwner(BuffOf(subMissileCount));
  }
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (!Serves(m.SkillName) || m.CreateIndex != 2 || subMissileCount < 1) return;
    // Set to 0 before the first shot, so a hit of these missiles finds none left to shoot.
    const int32_t count = std::exchange(subMissileCount, 0);
    for (int32_t i = 1; i <= count; ++i)
      Shoot(*Owner(), target, "MagicMissile_SubMissile", Format("MagicMissile_SubMissile{0}", i), {.MulAttackPower = m.mulAtkPower * 0.5});
    // With 5 missiles saved the owner has the third buff, as no higher one is given.
    BuffHelper::TryRemove(Owner(), BuffOf(std::min(count, 3)));
  }
};
ABILITY(PyromancerDefaultAbility2) {
  ON(Attack_Kill)(FieldObject& victim) {
    // A job level of 0 gives no explosion; level 10 gives (30 + 60) * 0.01 = 0.9.
    if (const int32_t level = PlayerJobLevel("Pyromancer"))
      UseAt(victim.Position(), "FireExplosion", "FireExplosion", {.MulAttackPower = (3 * level + 60) * 0.01});
  }
};

// On buffs and updates.

ABILITY(Hiding_SandTrap) {
  ON(AddBuff)(AddBuffMessage& m) {
    // The same buff cast by somebody else lays no trap. The level picks the skill object by name
    // instead of changing a number.
    if (m.buffName == "Hiding_Buff" && m.casterHandle == Owner()->Handle())
      UseAt(Owner()->Position(), "CommonGroundSkill", Format("Hiding_SandTrap{0}", lvl()), {.SplashCount = 5});
  }
};
ABILITY(FlameIncarnation_FireArrow) {
  void OnUpdate(double) override {
    if (!IsActivated() || !Owner()->HasBuff("FlameIncarnation")) return;
    auto enemies = Owner()->EnumerateFieldCharByRelation(5, "Enemy");
    const auto enemy = TakeAny(enemies);
    if (!enemy) return;
    const int32_t power = IES::IESTableManager::GetClass("Skill", "FireArrow")->GetInt("BaseMulAttackPower");
    // Adds 10 points for each level to the skill's base from its row: a base of 100 at level 3
    // gives 1.3.
    Shoot(*Owner(), *enemy, "FireArrow", "FireArrow", {.MulAttackPower = (power + lvl() * 10) * 0.01});
  }
};

// When the arrow is ready, the next normal attack also shoots it. Hits of skills shorten the time until then.
ABILITY(Ranger_TechnicalArrow) {
  static constexpr std::string_view kReady = "Ranger_TechnicalArrow_Buff", kArrow = "Ranger_TechnicalArrow_Attack";
  // Runs down to 0 in OnUpdate and by skill hits, and starts again at 30 after a shot.
  double remainTime = 30;
  // While it is set, OnUpdate does nothing; only the shot clears it.
  bool isBuffOn = false;

  void OnUpdate(double) override {
    if (isBuffOn) return;
    if (remainTime > 0) remainTime -= Self()->Get("UpdateInterval");
    if (remainTime > 0) return;
    remainTime = 0;
    BuffHelper::TryRemove(Owner(), kReady);
    // An inactive ability still finishes its wait. The buff then comes with the first update after
    // it is activated.
    if (!IsActivated()) return;
    TryBuff(*Owner(), kReady, 100, lvl());
    isBuffOn = true;
  }
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (m.SkillType == ESkillType::ActiveSkillAttack) {
      // The arrow's own hits don't shorten the wait. At level 2 a hit takes off 20, so 25 becomes
      // 5 and 15 becomes 0.
      if (!isBuffOn && m.SkillObjectName != kArrow) remainTime = std::max(0.0, remainTime - 10 * lvl());
    } else if (m.SkillType == ESkillType::NormalAttack && remainTime <= 0) {
      UseOn(target, "CommonTargetSkill", kArrow, {.MulAttackPower = 2});
      remainTime = 30;
      // Lets OnUpdate count down again; without it the arrow would never become ready a second
      // time.
      isBuffOn = false;
      BuffHelper::TryRemove(Owner(), kReady);
    }
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

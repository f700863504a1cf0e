// Abilities of scouts and their advanced jobs: rogue, assassin, shinobi, singigeon.
#include <algorithm>
#include <cmath>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Both of these abilities take their whole behaviour from ReinforcedSplash and add nothing to it.
ABILITY(ImpaleDagger_DeepStab, ReinforcedSplash) {};
ABILITY(DaggerSlash_GreatBrandish, ReinforcedSplash) {};

// Attacks.

ABILITY(Rogue_AmbushExpert) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // A target that is already in combat gives nothing. Otherwise level 5 adds 0.1.
    if (!target.IsInCombat()) m.DamageBoost_Ability += lvl() * 0.02;
  }
};
ABILITY(Rogue_ContemptForTheWeak) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // The gap must be at least five levels: an owner of level 30 gets the bonus against level 25,
    // but not against 26.
    if (Owner()->Level() - 5 >= target.Level()) m.AccuracyRatio += 30;
    // Independent of the level gap above, so both bonuses can fall on one hit. With 200 Accuracy
    // it adds 60.
    if (m.IsBackAttack) m.addDamage += Owner()->GetOrDefault("Accuracy") * 0.3;
  }
};
ABILITY(Rogue_Irreversible) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (m.SkillName == "DaggerSlash" || m.SkillName == "ImpaleDagger") TryBuff(target, "Stun", lvl() * 15);
  }
};
ABILITY(Assassin_AssassinationSkillResearch) {
  ON_CHARACTER(Attack_IsCritical)(HitMessage& m, FieldObject& target) {
    // No skill is checked, so a hit of any skill gains the bonus, 0.3 at level 3.
    if (target.HasBuffTag("Bleeding")) m.CriticalTrueDamageRatio += 0.1 * lvl();
  }
};
ABILITY(Assassin_Cruelty) {
  ON(Attack_Kill)() {
    // A kill while the buff is running neither renews nor raises it.
    if (!Owner()->HasBuff("Assassin_Cruelty_Buff")) BuffOwner("Assassin_Cruelty_Buff", lvl());
  }
};
ABILITY(Assassin_Hasisas) {
  ON(Attack)(HitMessage& m) {
    // The level sets a ceiling on the HP ratio: 0.3 at level 3, with that value still counting.
    // The bonus itself stays at 20 on all levels.
    if (BattleFunc::GetHPRatio(*Owner()) <= lvl() * 10 * 0.01) m.AddCriticalRate += 20;
  }
};
ABILITY(DaggerMastery_Accuracy) {
  ON(Attack)(HitMessage& m) {
    // The fraction is dropped: 100 Accuracy adds 6, and less than 15 adds nothing.
    if (m.SkillType == ESkillType::NormalAttack) m.addDamage += std::trunc(Owner()->GetOrDefault("Accuracy") / 15);
  }
};
ABILITY(Shinobi_Kotpou) {
  ON(Attack)(HitMessage& m) {
    // Scales what the message already carries, by a tenth per level: 20 becomes 26 at level 3.
    // Zero stays zero, and amounts added by later handlers are not scaled.
    if (m.SkillType == ESkillType::NormalAttack) m.RegenSPPerHit = (lvl() + 10) * m.RegenSPPerHit / 10;
  }
};
ABILITY(Shinobi_Taijutsu) {
  ON(Attack)(HitMessage& m) {
    if (m.SkillType == ESkillType::ActiveSkillAttack && BattleFunc::GetHPRatio(*Owner()) >= 0.8) m.DamageBoost_Ability += lvl() * 0.02;
  }
};
// Counts dodges in a buff. When it is full, the next normal attack is five times as strong.
ABILITY(Shinobi_ShadowAssassination) {
  static constexpr std::string_view kBuff = "ShadowAssassination_Buff";
  // Both the cap for counting dodges and the threshold for spending them, so the two cannot drift
  // apart.
  static constexpr int32_t kFull = 20;

  ON(Attack)(DamageMessage& m) {
    // Stands before the return below so that skills get it too, not only the charged normal
    // attack. Level 3 leaves 0.7 of the ratio.
    m.ReduceHateRatio *= 1 - lvl() * 0.1;
    if (m.SkillType != ESkillType::NormalAttack || Owner()->BuffLevel(kBuff) < kFull) return;
    // The charge is spent before the outcome of the hit is known, so a miss uses it up as well,
    // and counting starts afresh.
    BuffHelper::TryRemove(Owner(), kBuff);
    m.mulAtkPower *= 5;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // The level of the buff is the counter: a dodge at 7 applies it again with 8, and at 20 it is
    // applied again with 20. The dodge is read after the calculation because handlers of
    // TakeDamage can still change DodgeRatio.
    if (m.IsDodge) BuffOwner(kBuff, std::min(Owner()->BuffLevel(kBuff) + 1, kFull));
  }
};
ABILITY(DaggerFinish_FinishingBlow, ChangeSkillObjectEventAbility) {
  // Ties the condition of the base class to the same skill list that both handlers below test.
  bool ValidateSkillObjectEventChangeCondition(const HitMessage& m) override { return Serves(m.SkillName); }

  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    if (!Serves(m.SkillName)) return;
    // This handler takes the place of the one in the base class, so without the explicit call the
    // base class's own part would be lost.
    ChangeSkillObjectEventAbility::Attack(m);
    m.AddCriticalRate += 20 * lvl();
    // One of the two tags is enough, and having both does not double the bonus.
    if (target.HasBuffTag("Stun") || target.HasBuffTag("HoldMove")) m.DamageBoost_Ability += 2;
  }
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // Needs the event after the calculation, since only then is it settled whether the hit is
    // critical.
    if (Serves(m.SkillName) && m.IsCritical) TryBuff(target, "Stun");
  }
};

// Defence.

ABILITY(Rogue_SurvivalStrategy) {
  ON(TakeDamage)(HitMessage& m, FieldObject& attacker) {
    // An attacker of the same level counts too. Level 3 adds 30.
    if (attacker.Level() >= Owner()->Level()) m.DodgeRatio += lvl() * 10;
  }
};
ABILITY(Scout_FleeStep) {
  ON(TakeDamage)(HitMessage& m) {
    if (m.damageType == EDamageType::Shoot) m.DodgeRatio += 10;
  }
};
ABILITY(Assassin_AssassinStep) {
  ON(TakeDamage)(HitMessage& m) {
    if (Owner()->CurrentAction() == ACTIONFSMSTATE::MOVE) m.DodgeRatio += lvl();
  }
};
ABILITY(Assassin_VeteranAssassin) {
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    // Anything but a debuff yields null without a lookup, so the check below covers both that case
    // and a failed lookup.
    const auto buff = m.IsDebuff ? IES::IESTableManager::GetClass("Buff", m.buffName) : nullptr;
    if (!buff) return;
    // Level 4 multiplies the value by 0.8. The loop does not stop at the first match, so a tag
    // listed twice would count twice.
    for (const Str& tag : GetStringArray(*buff, "BuffTag"))
      if (tag == "Bleeding") m.applyResist *= 1 - 0.05 * lvl();
  }
};
ABILITY(KnifeThrowing_AttackInstinct) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    constexpr std::string_view kBuff = "KnifeThrowing_AttackInstinct_Buff";
    // The buff's level counts dodges up to 10. No handler of this ability spends it.
    if (m.IsDodge) BuffOwner(kBuff, std::min(Owner()->BuffLevel(kBuff) + 1, 10));
  }
};
// Without effect: no event is raised in which it could halve a dodged hit.
ABILITY(Hiding_Endure) {};

// Stats.

ABILITY(Rogue_DynamicVisualAcuity) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Writes both states, so that switching the ability off takes the flag back. Setting instead
    // of adding keeps repeated calls from piling up.
    Owner()->Set("AddDodgePenaltyCount", IsActivated() ? 1 : 0);
  }
};
ABILITY(Rogue_KnifeFighting) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    SetStatus("MulAttackSpeed", lvl() * 3 + 1);
  }
};
ABILITY(Shinobi_SurvivalAbility) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    SetStatus("MulRegenHP", lvl() * 10);
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Every is asked only after a dodge, so hits that land never reach it. The level is the amount
    // restored.
    if (m.IsDodge && Every(1)) FieldBattleMessage::MpHeal(Owner(), lvl(), false);
  }
};
ABILITY(Scout_ReconnoiteringDuties) {
  void OnUpdate(double) override {
    constexpr std::string_view kBuff = "Scout_ReconnoiteringDuties_Buff";
    // Runs at each update because the buff can end at any time; the HasBuff test keeps it from
    // being applied anew while it lasts. The level is passed twice, as the buff's level and as its
    // added duration.
    if (IsActivated() && !Owner()->HasBuff(kBuff)) BuffOwner(kBuff, lvl(), {{"AddDurationTime", lvl()}});
  }
};

// Skills.

ABILITY(Singigeon_Service) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName) && Below(lvl() * 10 + 10)) m.ConsumeMP = 0;
  }
};
ABILITY(DaggerFinish_PrepareToFinish) {
  ON(Attack)(HitMessage& m) {
    // DaggerSlash also has hits of an object named DaggerSlashSecond; checking the object keeps
    // those from cutting the cooldown again.
    if (m.SkillName == "DaggerSlash" && m.SkillObjectName == "DaggerSlash") CutCooldown("DaggerFinish", lvl(), 0.1);
  }
};
ABILITY(Mutilate_BladeFocus) {
  ON(Attack)(HitMessage& m) {
    if (Serves(m.SkillName)) m.ReduceDefenseRatio *= 1 - 0.04 * lvl();
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (m.IsDodge) CutCooldown("Mutilate", 0.1 * lvl());
  }
};
ABILITY(Mutilate_Cowardice) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Works per hit, so several hits on stunned targets each cut the cooldown, by 6 at level 3.
    if (Serves(m.SkillName) && target.HasBuffTag("Stun")) CutCooldown("Mutilate", 2 * lvl());
  }
};
ABILITY(BunshinNoJutsu_PhantomSyuriken) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    constexpr std::string_view kBuff = "BunshinNoJutsu_PhantomSyuriken_Buff";
    if (!Serves(m.SkillName)) return;
    TryBuff(*Owner(), kBuff, 100, lvl());
    // The fellow is optional; without one only the owner gets the buff.
    if (const auto fellow = Fellow()) TryBuff(*fellow, kBuff, 100, lvl());
  }
};
ABILITY(BunshinNoJutsu_QuickReturn) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    for (const Str& skill : SkillNames()) SetOwnerSkillProp(skill, "AddSkillCooldownTime");
    // Comes once, after the loop, so that the recalculation sees the changed property on all
    // listed skills.
    Recalc(ScriptMsg::recalcSkillBase);
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Null stands for two cases here, a hit that was not dodged and an owner without the skill.
    const auto skill = m.IsDodge ? FindOwnerSkill("BunshinNoJutsu") : nullptr;
    if (!skill) return;
    const double left = skill->GetRestCooldown(Now()) - 0.1 * lvl();
    // At level 5 a remaining 3 becomes 2.5, while 0.3 would fall to -0.2 and is set to 0.1
    // instead.
    skill->SetCooldownStamp(Now(), left < 0 ? 0.1 : left);
  }
};
ABILITY(BunshinNoJutsu_ShadowClone) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Must precede Recalc, so that the recalculation finds the new flag.
    Owner()->Set("BunshinNoJutsu_ShadowClone", IsActivated() ? 1 : 0);
    Recalc(ScriptMsg::recalcSkillBase);
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

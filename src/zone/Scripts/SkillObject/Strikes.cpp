// Strikes that throw or stun their target, or reward their user.
#include <algorithm>
#include <cmath>

#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(ShieldBash) {};
SKILL_OBJECT(Smite) {};
SKILL_OBJECT(SuitonNoJutsu) {};
SKILL_OBJECT(TargeSmash) {};
SKILL_OBJECT(Thrust) {};
SKILL_OBJECT(VerticalSlash) {};

// If the target evades it, its cooldown ends, at most every 40 seconds; if the target dies, other skills' cooldowns are shortened.
SKILL_OBJECT(PiercingHeart) {
  FromAbility piercingHeartRevenge{this, "PiercingHeart_Revenge", FromAbility::Heard};
  FromAbility piercingHeartMissionCompleted{this, "PiercingHeart_MissionCompleted"};

  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.ReduceDefenseRatio *= 0.5; }
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // The time is kept on the user and not in this object, because each use makes a new object and
    // the 40 seconds must hold across them.
    static const Sym lastRevenge{"PiercingHeart_Revenge_CoolTime"};
    const auto user = User();
    const double now = user->Time_Total();
    // After a refund at time 100, the next one needs a time later than 140. Blocked hits count
    // here as well as dodged ones.
    if (piercingHeartRevenge > 0 && (hit.IsBlocking() || hit.IsDodge()) && now > user->GetOrDefault(lastRevenge) + 40) {
      if (!user->FindSkill("PiercingHeart")) return;
      // The time is stored only if the cooldown really was shortened, so a failed attempt doesn't
      // start the 40 seconds.
      if (ShortenCooldown("PiercingHeart")) user->Set(lastRevenge, now);
    }
    // Separate from the part above: this ability works on a kill, and its value is the amount
    // taken off each of the listed skills.
    if (piercingHeartMissionCompleted <= 0 || !hit.IsDEAD()) return;
    for (const char* skill : {"DaggerSlash", "InstantaneousAcceleration", "ImpaleDagger", "Hiding", "SurpriseAttack", "Annihilation"})
      ShortenCooldown(skill, piercingHeartMissionCompleted);
  }
};

// The first hit adds a buff to the user, whose level is the number of characters that the object hits.
SKILL_OBJECT(Provoke_SwordMan) {
  bool applyProvokeBuff = false;

  void ChangeHit(HitMessage&, FieldObject&) override {
    const int32_t count = HitCount();
    // Called for each character hit, but only the first call gets past the flag. The count already
    // covers the whole group by then, so one buff with the full level is enough.
    if (!std::exchange(applyProvokeBuff, true) && count > 0) AddBuffToUser("Provoke_Blocking_Buff", count);
  }
};

SKILL_OBJECT(RuneOfJustice) {
  void ChangeHit(HitMessage&, FieldObject& target) override {
    // The place is drawn anew for each target, so that they are gathered near the object without
    // being stacked on one point.
    Pull(target, BattleFunc::GetRandomPosition(*Self->CurrentMap(), Self->Position(), 1), 2.5);
  }
};

SKILL_OBJECT(ScutumHit) {
  int32_t hitTargetCount = 0;
  FromAbility scutumHitBlocking{this, "ScutumHit_Blocking", FromAbility::ActivateValue};

  // The comparison adds 1 or 0, so without the ability the count stays 0 and no buff is given at
  // the end.
  void ChangeHit(HitMessage&, FieldObject&) override { hitTargetCount += scutumHitBlocking > 0; }
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    const auto user = User();
    // The buff waits for the despawn because the count is complete only then. With an ability
    // value of 4 and three hits it has level 3 and the property 12.
    if (user && hitTargetCount > 0)
      AddBuff(*user, "ScutumHit_Blocking",
              {.buffLevel = hitTargetCount,
               .applyType = "Force",
               .overrideProps = {{"ScutumHit_Blocking", scutumHitBlocking * hitTargetCount}}});
  }
};

SKILL_OBJECT(ShieldTrain) {
  void ChangeHit(HitMessage& hit, FieldObject& target) override {
    // Both properties are optional: a row without them keeps the damage type and power that the
    // hit came with.
    if (Self->ContainsKey("DamageType")) hit.damageType = BattleFunc::GetDamageTypeToString(Self->GetString("DamageType"));
    if (Self->ContainsKey("MulAttackPowerFix")) hit.mulAtkPower *= Self->Get("MulAttackPowerFix");
    // The target is pushed along the user's line of sight, to a random point near the spot 2 ahead
    // of where it stands.
    const Vec2 ahead = target.Position() + User()->LookDirection() * 2;
    Pull(target, BattleFunc::GetRandomPosition(*Self->CurrentMap(), ahead, 1), 0.5, 0.5);
  }
  ON_CHARACTER(Attack)(FieldObject& victim) {
    // Bosses are spared the stun, but not the push in ChangeHit.
    if (victim.GetStringOrDefault("ObjectAttribute") != "mon_boss") AddBuff(victim, "Stun");
  }
};

// A hit that isn't blocked sets the skill's cooldown to 5 seconds; SkyLiner_NoCooldown may end it at once.
SKILL_OBJECT(Skyliner) {
  FromAbility skyLinerNoCooldown{this, "SkyLiner_NoCooldown", FromAbility::ActivateValue};

  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    const auto skill = User()->FindSkill("Skyliner");
    if (!skill) return;
    const double now = User()->Time_Total();
    // The ability is tried first and doesn't ask about blocking, so it can shorten the cooldown
    // after a blocked hit too. If it fails, a blocked hit leaves the cooldown as it was.
    if (skyLinerNoCooldown > 0 && Below(skyLinerNoCooldown)) {
      skill->SetCooldownStamp(now, 0.1);
    } else if (!hit.IsBlocking()) {
      skill->SetCooldownStamp(now, 5);
    }
  }
};

SKILL_OBJECT(SpiralArrow) {
  void ChangeHit(HitMessage& hit, FieldObject&) override {
    // With an AttackPower of 335 the usual part is 16.75, rounded down to 16 extra damage; the
    // fellow's skill gives 33.
    const double part = SkillInfo().ClassName() == "Fellow_SpiralArrowAmalija" ? 0.1 : 0.05;
    hit.addDamage += std::floor(part * User()->GetIntOrDefault("AttackPower"));
  }
};
SKILL_OBJECT(SpiralArrow_Shockwave) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& victim) {
    // The exact name is compared, so hits that other objects make don't stun.
    if (m.SkillObjectName == "SpiralArrow_Shockwave") AddBuff(victim, "Stun");
  }
};

// May throw its targets into the air.
SKILL_OBJECT(StormDust) {
  FromAbility stormDustFlinch{this, "StormDust_Flinch", FromAbility::ActivateValue};

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // Each ability arrives as its own message, so the two tests are independent. Level 5 adds 1 to
    // the lifetime, or takes 0.05 off the time between updates.
    if (msg.AbilityName == "StormDust_DurationTime") AddLifeTime(0.2 * msg.AbilityLevel);
    if (msg.AbilityName == "StormDust_Accelaration") SetUpdateInterval(Self->GetOrDefault("UpdateInterval") - 0.01 * msg.AbilityLevel);
  }
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    if (!Below(stormDustFlinch)) return;
    KnockbackMessage_Direction message;
    message.CasterHandle = User()->Handle();
    message.KbForce = {0, 8, 0.1};
    message.KbDuration = 1;
    message.KbBuffTime = 1.25;
    message.EasingType = Util::EasingType::Quad;
    message.EasingFlag = Util::EasingFlag::In;
    // The result carries the target's handle, so the character has to be looked up on the map.
    FieldBattleMessage::KnockbackDirection(Self, Self->CurrentMap()->GetFieldObject(hit.targetHandle), message);
  }
};

SKILL_OBJECT(SurpriseAttack) {
  void ChangeHit(HitMessage&, FieldObject& target) override {
    // The test is by tag and not by name, so a stun from another buff with that tag also keeps
    // this one from being added.
    if (!target.HasBuffTag("Stun")) AddBuff(target, "Stun");
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

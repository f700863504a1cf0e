// Objects that shoot others, and effects after a hit.
#include <algorithm>

#include "base/Format.h"
#include "foundation/Util/Collections.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(FullDraw) {};
SKILL_OBJECT(MultipleShot) {};

// Five arrows: one at the target, the others at its neighbours as long as there are any, then at random.
SKILL_OBJECT(HomingArrow) {
  // While the user or the main target can't be found, an update does nothing and the object stays.
  // The first update that finds both shoots the whole volley and removes the object, so there is
  // one volley.
  void OnUpdate(double) override {
    const auto user = User();
    const auto target = MainTarget();
    if (!user || !target) return;
    // The slot is part of the row's name, so slot 3 spawns "HomingArrowHit3". The arrows differ by
    // slot only: they start at the user and share this object's CreateIndex.
    const auto shoot = [&](int32_t slot, Ptr<FieldObject> at) {
      Spawn(Format("HomingArrowHit{0}", slot), {.StartPos = user->Position(), .At = at, .CreateIndex = CreateIndex()});
    };
    shoot(1, target);
    const auto enemies = EnemiesAround(target->Position(), 4);
    int32_t slot = 2;
    // The search isn't told to leave out the target, so it is skipped by handle here; it already
    // has slot 1.
    for (const auto enemy : enemies)
      if (slot <= 5 && enemy->Handle() != target->Handle()) shoot(slot++, enemy);
    // Fills the slots that are left, and here the target may be drawn again. With the target and
    // one neighbour in the list, the neighbour gets slot 2 and slots 3 to 5 are drawn from both.
    // An empty list leaves just the first arrow.
    for (; slot <= 5 && !enemies.empty(); ++slot) shoot(slot, Util::RandomSelect(enemies));
    Remove();
  }
};

SKILL_OBJECT(HomingArrowHit) {
  FromAbility homingArrowBouncingArrow{this, "HomingArrow_BouncingArrow"};

  void OnRecv_arrived() override {
    // Level 4 of the ability gives 3 * 4 + 20 = 32. Level 0 must be ruled out first, because the
    // formula would still give 20.
    if (homingArrowBouncingArrow == 0 || !Below(3 * homingArrowBouncingArrow + 20)) return;
    const auto target = MainTarget();
    if (!target) return;
    // The struck target is excluded, so the arrow has to go on to another enemy; with none around,
    // nothing is spawned.
    if (const auto others = EnemiesAround(target->Position(), 4, target); !others.empty())
      Spawn(Self->GetStringOrDefault("CreateSkillObjectName"),
            {.StartPos = target->Position(), .At = Util::RandomSelect(others), .CreateIndex = CreateIndex()});
  }
};

SKILL_OBJECT(MultipleShotLast) {
  int32_t hitCount = 0;
  FromAbility multipleShotAdditionalArrow{this, "MultipleShot_AdditionalArrow", FromAbility::Additional};

  void OnUpdate(double) override {
    // One arrow per update: with an ability value of 2, updates 1 to 3 shoot and the fourth
    // removes the object. Updates without a user or target count too, so the object still comes to
    // its end.
    if (++hitCount > multipleShotAdditionalArrow + 1) return Remove();
    const auto user = User();
    const auto target = MainTarget();
    if (user && target)
      Spawn(Self->GetStringOrDefault("CreateSkillObjectName"),
            {.StartPos = user->Position(), .At = target, .CreateIndex = CreateIndex(), .LevelOfCharge = UseInfo().LevelOfCharge});
  }
};

// Throws ten knives to all sides.
SKILL_OBJECT(FatalRoulette) {
  int32_t hitCount = 0;

  void OnUpdate(double) override {
    // Ten updates throw one knife each, every time in a new random direction, and the eleventh
    // removes the object.
    if (++hitCount > 10) return Remove();
    if (const auto user = User())
      Spawn(Self->GetStringOrDefault("CreateSkillObjectName"), {.StartPos = user->Position(),
                                                                .GroundPos = user->Position(),
                                                                .StartDir = Util::RAND::RandomVec2(),
                                                                .CreateIndex = CreateIndex()});
  }
};
// Each knife that hits lengthens the cooldown of FatalRoulette.
SKILL_OBJECT(FatalRouletteKnife) {
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    if (hit.Damage < 1 || hit.IsDodge()) return;
    const double now = User()->Time_Total();
    // The new cooldown starts from what is left, so knives add up: with 7 seconds left, two hits
    // make it 9 and then 11.
    if (const auto skill = User()->FindSkill("FatalRoulette"))
      skill->SetCooldownStamp(now, skill->GetRestCooldown(now) + 2);
  }
};

// Shoots an arrow at each character that it touches; the more there are, the weaker.
SKILL_OBJECT(MergenNormalAttack, NoHit) {
  int32_t createIndex = 0;

  void InsteadOfHit(FieldObject& target) override {
    const auto user = User();
    const auto numbers = OwnNumbers();
    // One character gets the full power, two get 0.8 of it each, three or more 0.6. The lower
    // bound of the clamp keeps a count of 0 from raising the power.
    numbers->MulAttackPower = SkillInfo().MulAttackPower() * (1 - std::clamp((HitCount() - 1) * 0.2, 0.0, 0.4));
    const bool isMainTarget = UseInfo().MainTargetHandle.Value() == target.Handle();
    // Only the main target gives SP back, so touching a crowd doesn't multiply the gain.
    if (isMainTarget) FieldBattleMessage::MpHeal(Self, user, SkillInfo().RegenSPPerHit(), false);
    // The main target gets a different object from the others, and each arrow has its own index,
    // counted from 0.
    Spawn(isMainTarget ? "BowAttack" : "MergenNormalAttackSubArrow",
          {.StartPos = user->Position(), .At = &target, .StartDir = user->LookDirection(), .CreateIndex = createIndex++}, "BowWalkAttack",
          numbers);
  }
};

SKILL_OBJECT(FletcherNormalAttack) {
  bool applyRegenSPPerHit = false;

  void ChangeHit(HitMessage& hit, FieldObject&) override {
    if (HitCount() > 1) hit.mulAtkPower *= 0.5;
    // The exchange returns the old flag, so the first hit keeps its SP gain and later ones lose
    // it. With the buff, the first hit loses it as well, and the flag is set all the same.
    if (std::exchange(applyRegenSPPerHit, true) || User()->HasBuff("SpecialArrowTargetPoint")) hit.RegenSPPerHit = 0;
  }
};

SKILL_OBJECT(InstantaneousAcceleration) {
  FromAbility instantaneousAccelerationShootAgain{this, "InstantaneousAcceleration_ShootAgain", FromAbility::Heard};
  bool isShootAgain = false;

  void ChangeHit(HitMessage& hit, FieldObject& target) override {
    // The multipliers below apply to humans alone, and by skill class; a class that isn't named
    // keeps its power.
    if (!BattleFunc::IsCharTagCheck(target, "Human")) return;
    const Str skill = SkillInfo().ClassName();
    if (skill == "Fellow_InstantaneousAccelerationRashid") hit.mulAtkPower *= 3;
    if (skill == "Fellow_InstantaneousAcceleration") hit.mulAtkPower *= 2;
  }
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    if (!hit.IsCRITICAL() || instantaneousAccelerationShootAgain == 0 || isShootAgain || !MainTarget()) return;
    // Set before the spawn, so that one object shoots again at most once, however many critical
    // hits it lands.
    isShootAgain = true;
    SpawnAlike(Self->GetStringOrDefault("CreateSkillObjectName"));
  }
};

SKILL_OBJECT(Granata) {
  int32_t granataTargetHitCount = 0;

  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // Dodged and harmless hits aren't counted. The test is for exactly 3, so a fourth or fifth hit
    // doesn't add the buff again.
    if (hit.Damage >= 1 && !hit.IsDodge() && ++granataTargetHitCount == 3) AddBuffToUser("AvailableTreGranata_Buff");
  }
};

SKILL_OBJECT(Marking) {
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    const auto target = MainTarget();
    // The damage of this hit is stored in the debuff. While the debuff lasts, later hits leave the
    // stored number as it is.
    if (target && !target->HasBuff("Marking_Debuff"))
      AddBuff(*target, "Marking_Debuff", {.overrideProps = {{"FixedDamage", hit.Damage}}});
  }
};

SKILL_OBJECT(JaguarNormalAttack) {
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    if (!hit.IsCRITICAL()) return;
    // The user turns first, so that the forced skill starts with the user facing the character
    // that was hit.
    User()->LookTarget(hit.targetHandle);
    User()->ForcedUseSkill("JaguarNormalAttack_Spin");
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

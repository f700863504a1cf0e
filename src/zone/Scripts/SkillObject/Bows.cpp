// Arrows that split, bounce and rain, and rocks.
#include "foundation/Util/Collections.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// The arrow that the user shot has CreateIndex 0 and may bring up to two more when it arrives.
// Those get CreateIndex 1, for which this script halves the hit and skips the arrival step, so an
// extra arrow can't split again.
SKILL_OBJECT(BowAttack) {
  double archer_ObliqueShot = 0;
  FromAbility ranger_TwinArrow{this, "Ranger_TwinArrow"};

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // Level 3 gives 15 for the draw. Both abilities write the same field, so the later answer
    // replaces the earlier one.
    if (msg.AbilityName == "Archer_ObliqueShot") archer_ObliqueShot = msg.AbilityLevel * 5;
    if (msg.AbilityName == "Fellow_ObliqueShot") archer_ObliqueShot = 25;
  }
  void ChangeHit(HitMessage& hit, FieldObject&) override {
    if (CreateIndex() > 0) hit.mulAtkPower *= 0.5;
  }
  void OnRecv_arrived() override {
    if (CreateIndex() != 0) return;
    const bool isOblique = archer_ObliqueShot > 0 && Below(archer_ObliqueShot);
    const bool isTwin = ranger_TwinArrow > 0 && Below(ranger_TwinArrow * 5);
    // The two draws are independent, so both extra arrows can come from one arrival. If neither
    // succeeds, the target isn't even looked up.
    const auto target = isOblique || isTwin ? MainTarget() : nullptr;
    if (!target) return;
    const Str skill = SkillInfo().ClassName();
    const auto others = EnemiesAround(target->Position(), 3, target);
    if (isOblique && !others.empty()) {
      // The oblique arrow flies from the struck target to a random other enemy within 3. It gets
      // its own set of numbers, so halving the power leaves those of this arrow as they are.
      const auto numbers = OwnNumbers();
      numbers->MulAttackPower = SkillInfo().MulAttackPower() * 0.5;
      Spawn("BowAttackSplit", {.StartPos = target->Position(), .At = Util::RandomSelect(others), .CreateIndex = 1}, skill, numbers);
    }
    // The twin arrow starts at the user again and flies at the same target, so it needs no other
    // enemy nearby.
    if (isTwin) Spawn("BowAttackSplit", {.StartPos = User()->Position(), .At = target, .CreateIndex = 1}, skill, OwnNumbers());
  }
};

SKILL_OBJECT(Barrage) {
  FromAbility barrageBouncingArrow{this, "Barrage_BouncingArrow"};

  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // Without the ability the draw is still made against 30; level 5 raises it to 50. A hit that
    // did less than 1 damage never bounces.
    const auto target = hit.Damage >= 1 && Below(barrageBouncingArrow * 4 + 30) ? MainTarget() : nullptr;
    if (!target) return;
    // Enemies are looked for around the arrow itself, but the new arrows start at the struck
    // target. BarrageSplit only scales its hit, so the bouncing ends there.
    for (const auto enemy : EnemiesAround(Self->Position(), 3, target))
      Spawn("BarrageSplit", {.StartPos = target->Position(), .At = enemy, .CreateIndex = CreateIndex()});
  }
};

// Hits with this percentage of the power.
template <int32_t percent>
struct PartHit : CommonSkillObject {
  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.mulAtkPower *= percent * 0.01; }
};
SKILL_OBJECT(BarrageSplit, PartHit<50>) {};
SKILL_OBJECT(BounceShotArrow, PartHit<75>) {};
SKILL_OBJECT(HomingArrowSplit, PartHit<50>) {};
SKILL_OBJECT(StoneShower1, PartHit<70>) {};
SKILL_OBJECT(StoneShower2, PartHit<20>) {};
SKILL_OBJECT(StoneShower3, PartHit<10>) {};

SKILL_OBJECT(BounceShot) {
  int32_t additional = 0;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // One more than the reinforcement: 0 already brings one additional arrow, 2 brings three.
    if (msg.AbilityName == "BounceShot_AdditionalArrow") additional = msg.AbilityReinforce + 1;
  }
  void OnRecv_arrived() override {
    const auto target = MainTarget();
    if (!target) return;
    int32_t count = Self->GetIntOrDefault("SplitCount") + additional;
    for (const auto enemy : EnemiesAround(target->Position(), 5, target)) {
      // Each enemy gets at most one arrow. A SplitCount of 2 with one additional arrow serves
      // three enemies, and a count of 0 none.
      if (count-- <= 0) break;
      Spawn(Self->GetStringOrDefault("CreateSkillObjectName"), {.StartPos = target->Position(), .At = enemy, .CreateIndex = CreateIndex()});
    }
  }
};

SKILL_OBJECT(BroadHead) {
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    if (const auto target = MainTarget())
      AddBuff(*target, "BroadHeadBleeding", {.applyType = "Force", .overrideProps = {{"FixedDamage", hit.Damage}}});
  }
};

SKILL_OBJECT(CriticalShot) {
  FromAbility criticalShotOneMoreTime{this, "CriticalShot_OneMoreTime"};

  ON(Attack)(HitMessage& m) {
    if (m.SkillName == "CriticalShot") m.AddCriticalRate += 50;
  }
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // Only a critical hit makes the draw. No time is given, so the whole rest of the cooldown
    // goes, down to the 0.1 seconds that ShortenCooldown leaves.
    if (hit.IsCRITICAL() && Below(criticalShotOneMoreTime * 5)) ShortenCooldown("CriticalShot");
  }
};

// Arrows keep falling on the target after the first second.
SKILL_OBJECT(DownFall) {
  double elapsedTime = 0, updateInterval = 1;
  int32_t hitCount = 0;
  FromAbility downFallAdditionalArrow{this, "DownFall_AdditionalArrow", FromAbility::Additional};

  void OnInitialize() override {
    CommonSkillObject::OnInitialize();
    updateInterval = Self->GetOrDefault("UpdateInterval");
  }
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // A base interval of 0.4 becomes 0.2 at level 1. At level 2 the product is 0, which
    // SetUpdateInterval raises to 0.1. The returned value is kept because OnUpdate counts time
    // with it.
    if (msg.AbilityName == "DownFall_RapidFire")
      updateInterval = SetUpdateInterval(Self->GetOrDefault("UpdateInterval") * (1 - 0.5 * msg.AbilityLevel));
  }
  void OnUpdate(double) override {
    // Time is counted in intervals, not in the passed duration: with 0.3 the fourth update is the
    // first to reach 1 second.
    elapsedTime += updateInterval;
    if (elapsedTime < 1) return;
    // Seven arrows without the ability; the eighth counted update removes the object. Updates with
    // a dead or absent target use up the count too.
    if (++hitCount > 7 + downFallAdditionalArrow) return Remove();
    const auto target = MainTarget();
    if (!target || !target->IsAlive()) return;
    const Vec2 place = target->Position();
    // The arrow starts exactly on its target, so no direction could be derived from the two
    // places; hence StartDir is given.
    Spawn(Self->GetStringOrDefault("CreateSkillObjectName"),
          {.StartPos = place, .At = target, .StartDir = place.Normalize(), .CreateIndex = CreateIndex()});
  }
};

// Hits nobody on its way. At its end it becomes another object, which flies at the nearest character that it touched.
SKILL_OBJECT(CannonRock, NoHit) {
  // Handles rather than pointers, since a character may leave the map before the rock ends. A
  // handle that finds nothing is skipped.
  std::vector<int32_t> targetList;

  void InsteadOfHit(FieldObject& target) override { targetList.push_back(target.Handle()); }
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    const auto user = User();
    const auto map = user ? user->CurrentMap() : nullptr;
    if (!map) return;
    Ptr<FieldObject> nearest;
    // Nearest to the user, not to the rock. A handle listed twice changes nothing, because an
    // equal distance doesn't replace the first.
    for (const int32_t handle : targetList) {
      const auto fo = map->GetFieldObject(handle);
      if (fo && (!nearest || fo->Position().SqrDistanceTo(user->Position()) < nearest->Position().SqrDistanceTo(user->Position())))
        nearest = fo;
    }
    const auto numbers = NewNumbers(0);
    numbers->SplashCount = Self->GetIntOrDefault("SplashCount", 1);
    // If nobody is left to fly at, the object goes where the user looks. With a target the empty
    // StartDir makes MakeUse work out the direction.
    Spawn(Self->GetStringOrDefault("CreateSkillObjectName"),
          {.StartPos = user->Position(), .At = nearest, .StartDir = nearest ? Vec2() : user->LookDirection()}, SkillInfo().ClassName(),
          numbers);
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

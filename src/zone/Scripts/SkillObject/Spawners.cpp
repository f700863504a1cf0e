// Objects that create others: goddess rings, falling stones, snowballs, icy roads, minions.
#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// Each area that it creates is stronger than the one before.
SKILL_OBJECT(Saule) {
  int32_t updateCount = 10;

  // The prefix of the created rows' names. SauleSR replaces it with its own class name and shares
  // all the rest.
  virtual Str GroundName() const { return SkillInfo().SkillClassName(); }
  void OnUpdate(double) override {
    if (!User()) return;
    SkillPropertyInfo numbers;
    // The counter runs down from 10 and is also the suffix of the row's name. The first area is
    // "_Ground10" with nothing added, and "_Ground7" comes with 3 * 0.2 = 0.6 added.
    numbers.MulAttackPower = SkillInfo().MulAttackPower() + (10 - updateCount) * 0.2;
    UseSkillGroundPos(Self->Position(), SkillInfo().ClassName(), Format("{0}_Ground{1}", GroundName(), updateCount), {.Numbers = &numbers});
    --updateCount;
  }
};
SKILL_OBJECT(SauleSR, Saule) {
  Str GroundName() const override { return Self->ClassName(); }
};

SKILL_OBJECT(PhantomEradication, NoHit) {
  int32_t updateCount = 0;

  void OnUpdate(double) override {
    if (!User()) return;
    // The area is created once, in the first update that has a user. The object then stays until
    // the tenth such update; updates without a user return before the count.
    if (updateCount == 0) UseSkillGroundPos(Self->Position(), SkillInfo().ClassName(), Self->GetStringOrDefault("CreateSkillObjectName"));
    if (++updateCount == 10) Remove();
  }
};

SKILL_OBJECT(StoneShower, NoHit) {
  int32_t updateCount = 0;

  void OnUpdate(double) override {
    if (++updateCount == 4) Remove();
    // Updates 1 to 3 drop "StoneShower1" to "StoneShower3", and the fourth only removes the
    // object. An update without a user still uses up its number, so that stone is left out and not
    // delayed.
    if (updateCount < 4 && User()) UseSkillGroundPos(Self->Position(), SkillInfo().ClassName(), Format("StoneShower{0}", updateCount));
  }
};

// Throws ice bolts while it rolls, and small balls when it melts, but not at the enemies that it carries along.
SKILL_OBJECT(SnowRolling) {
  int32_t snowRollingUpdateCount = 0;
  FromAbility snowRollingIceBolt{this, "SnowRolling_IceBolt"}, snowRollingSmallBall{this, "SnowRolling_SmallBall"};

  // Needs a user, which both callers check before they call it.
  Seq<Ptr<FieldObject>> FreeEnemies() const {
    return User()->EnumerateFieldCharByRelation(5, "Enemy", [](FieldObject& enemy) { return !enemy.HasBuff("SnowRollingAttached_Debuff"); });
  }
  void OnUpdate(double) override {
    if (!User()) return;
    // The count is raised after this test, so the third, fifth and seventh updates, with counts 2,
    // 4 and 6, throw a bolt. If no free enemy is near at that moment, the turn passes.
    if (snowRollingUpdateCount > 0 && snowRollingUpdateCount % 2 == 0 && snowRollingIceBolt > 0)
      if (const auto enemies = FreeEnemies(); !enemies.empty()) ThrowIceBolt(*enemies[0]);
    ++snowRollingUpdateCount;
  }
  void ThrowIceBolt(FieldObject& enemy) const {
    const auto row = IES::IESTableManager::GetClass("Skill", "IceBolt");
    // A missing row or property gives 0, so the numbers below need no checks of their own.
    const auto number = [&](const char* name) { return row ? row->GetIntOrDefault(name) : 0; };
    const auto numbers = Ref<SkillPropertyInfo>::New();
    numbers->Level = 1;
    // With a base of 150 and ability level 3 this is 0.01 * 150 * 0.1 * 3 = 0.45, so each ability
    // level is worth a tenth of the normal bolt.
    numbers->MulAttackPower = 0.01 * number("BaseMulAttackPower") * 0.1 * snowRollingIceBolt;
    numbers->SplashCount = 1;
    numbers->MaxTargetRange = number("BaseMaxTargetRange");
    numbers->LoopInterval = number("BaseLoopInterval");
    numbers->ChannelingDurationTime = number("BaseChannelingDurationTime");
    numbers->ChannelingLoopCount = number("BaseChannelingLoopCount");
    numbers->MaxAttachCount = number("BaseMaxAttachCount");
    Spawn("IceBolt",
          {.StartPos = Self->Position(), .At = &enemy, .StartDir = (enemy.Position() - User()->Position()).Normalize(), .CreateIndex = 1},
          "IceBolt_SnowRolling", numbers);
  }
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    if (!User() || snowRollingSmallBall <= 0) return;
    // Level 1 allows one ball, level 2 three and level 3 five. Each enemy gets one ball at most,
    // so fewer enemies mean fewer balls.
    const double limit = (snowRollingSmallBall - 1) * 2 + 1;
    SkillPropertyInfo numbers;
    numbers.MulAttackPower = 3;
    int32_t count = 0;
    for (const auto enemy : FreeEnemies()) {
      if (count >= limit) return;
      // Written to the shared use info before each throw, so that the balls are numbered 0, 1, 2
      // and so on.
      UseInfo().CreateIndex = count++;
      UseProjectileSkillOnTarget(User(), enemy, "CryomancerNormalAttack", "SnowRolling_SmallBall", {.Numbers = &numbers});
    }
  }
};

// Arrows that leave icy roads.
SKILL_OBJECT(SpreadShot) {
  // The index that is given to a road. An object that bears it leaves no road of its own, so roads
  // can't go on creating roads.
  static constexpr int32_t kRoad = 99;
  FromAbility icyRoad{this, "SpreadShot_IcyRoad", FromAbility::Active};

  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    const auto user = User();
    const int32_t index = CreateIndex();
    // The conditions are folded into one pointer: no user, no ability, a road's index or a missing
    // row all end in null, and the method stops at the next line.
    const auto row =
        user && icyRoad > 0 && index != kRoad ? IES::IESTableManager::GetClass("Skill", SkillInfo().SkillClassName()) : nullptr;
    if (!row) return;
    const auto angles = GetIntArrayOrDefault(*row, "CreateSkillObjectDirection");
    // The arrow's index picks its angle from the row's list, so an index outside the list must
    // leave before the lookup.
    if (index < 0 || static_cast<size_t>(index) >= angles.size()) return;
    SkillPropertyInfo numbers;
    numbers.MulAttackPower = 0.5 * SkillInfo().MulAttackPower();
    SkillUseInfo use;
    use.CreateIndex = kRoad;
    // The road starts at the user and points to where the arrow ended, turned by the angle of its
    // index. Index 0 uses the first angle and the row "SpreadShot_IcyRoad1".
    use.StartDir = (Self->Position() - user->Position()).RotateAngle(angles[index]);
    UseSkillGroundPos(user->Position(), "SpreadShot", Format("SpreadShot_IcyRoad{0}", index + 1), {.Numbers = &numbers, .Use = &use});
  }
};
SKILL_OBJECT(SpreadShot_IcyRoad) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& victim) {
    // A search and not a comparison, because the roads' names go on with a number, as in
    // "SpreadShot_IcyRoad2".
    if (std::string_view(m.SkillObjectName).find("SpreadShot_IcyRoad") != std::string_view::npos) AddBuff(victim, "Freeze");
  }
};

// Summons minions for each character that it touches, up to "MaxMinionCount".
SKILL_OBJECT(SummonMinion, NoHit) {
  void InsteadOfHit(FieldObject&) override {
    const auto user = User();
    const auto map = user->CurrentMap();
    // Counts just the summons within 20 that carry this user's handle, so those of other players
    // don't use up the limit. It is counted anew for each character touched, so minions made a
    // moment ago are taken into account.
    const int32_t present = user->EnumerateFieldCharByRelationCount(20, "Summon", [&](FieldObject& minion) {
      return minion.ContainsKey("OwnerHandle") && minion.GetInt("OwnerHandle") == user->Handle();
    });
    // With a MinionCount of 2, a MaxMinionCount of 5 and 4 present, one is made. At or over the
    // limit the result is zero or negative, and the loop doesn't run.
    const int32_t wanted = std::min(Self->GetIntOrDefault("MinionCount"), Self->GetIntOrDefault("MaxMinionCount") - present);
    for (int32_t i = 0; i < wanted; ++i) {
      // Worked out again for each minion, so that they don't all stand on one spot.
      const Vec2 near = user->Position() + map->IsInCollisionArea(user, Self);
      const Vec2 place = BattleFunc::GetRandomPosition(*map, near, Self->GetIntOrDefault("MaxRangeOnSummoner"));
      ScriptLib::Util::CreateMinionNPC(*user, Self->GetString("MinionName"), place, 0, user->Level());
    }
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

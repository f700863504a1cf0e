// Ice, fire, lightning and meteors.
#include <algorithm>

#include "base/Format.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

using GameCommon::EDamageType;
using GameCommon::ESkillAttribute;

// For rows whose objects have no script of their own.
SKILL_OBJECT(EnergyBlast) {};
SKILL_OBJECT(EnergyBolt) {};
SKILL_OBJECT(FlameGround_FlameWalk) {};
SKILL_OBJECT(Incineration) {};
SKILL_OBJECT(MagicMissile) {};

// Hits with this attribute instead of the skill's.

template <ESkillAttribute attribute, bool isMagic = true>
struct AttributeHit : CommonSkillObject {
  // With isMagic false the damage type of the skill stays and only the attribute is replaced. The
  // Freeze and Sclerosis bursts below use that form.
  void ChangeHit(HitMessage& hit, FieldObject&) override {
    if (isMagic) hit.damageType = EDamageType::Magic;
    hit.SkillAttribute = attribute;
  }
};
SKILL_OBJECT(ElementalistNormalAttack_Burning, AttributeHit<ESkillAttribute::Fire>) {};
SKILL_OBJECT(ElementalistNormalAttack_Shock, AttributeHit<ESkillAttribute::Electro>) {};
SKILL_OBJECT(ElementalistNormalAttack_Freeze, AttributeHit<ESkillAttribute::Ice, false>) {};
SKILL_OBJECT(ElementalistNormalAttack_Sclerosis, AttributeHit<ESkillAttribute::Earth, false>) {};
SKILL_OBJECT(ElementalStrife_Electro, AttributeHit<ESkillAttribute::Electro>) {};
SKILL_OBJECT(ElementalStrife_Ice, AttributeHit<ESkillAttribute::Ice>) {};
SKILL_OBJECT(ElementalStrife_Meteor, AttributeHit<ESkillAttribute::Fire>) {
  void ChangeHit(HitMessage& hit, FieldObject& target) override {
    // The base sets magic damage and the Fire attribute; without this call the override would lose
    // both. The 4 then replaces the multiplier in the message instead of scaling it.
    AttributeHit::ChangeHit(hit, target);
    hit.mulAtkPower = 4;
  }
};

// On a target that burns, freezes ... it bursts: another skill object takes its place.
SKILL_OBJECT(ElementalistNormalAttack) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    const auto user = User();
    // The order of the tags decides: a target that both burns and is frozen gets the Burning
    // burst, and only that one, since the first match returns.
    for (const char* tag : {"Burning", "Shock", "Freeze", "Sclerosis"}) {
      // Without a user each tag is skipped, and the hit goes on to the base method below.
      if (!user || !target->HasBuffTag(tag)) continue;
      const auto numbers = Ref<SkillPropertyInfo>::New();
      numbers->Level = 1;
      // The burst has twice the skill's multiplier: 1.5 becomes 3.
      numbers->MulAttackPower = 2 * SkillInfo().MulAttackPower();
      // The tag completes the name of the object, so "Freeze" leads to
      // ElementalistNormalAttack_Freeze above. A new tag in the list needs an object with the
      // matching name.
      Spawn(Format("ElementalistNormalAttack_{0}", tag), {.StartPos = target->Position(), .At = target, .StartDir = user->LookDirection()},
            "ElementalistNormalAttack", numbers);
      return false;
    }
    return CommonSkillObject::CreateCustomMessage(target, msg);
  }
};

// The attribute that is strong against the target's.
static ESkillAttribute CounterAttribute(FieldObject& target) {
  // The four form a ring: Ice beats Fire, Fire beats Earth, Earth beats Electro, Electro beats
  // Ice. Any other value gives None, which callers have to expect.
  const Str attribute = target.GetStringOrDefault("DefenderAttribute");
  if (attribute == "Fire") return ESkillAttribute::Ice;
  if (attribute == "Earth") return ESkillAttribute::Fire;
  if (attribute == "Electro") return ESkillAttribute::Earth;
  if (attribute == "Ice") return ESkillAttribute::Electro;
  return ESkillAttribute::None;
}
struct CounterHit : CommonSkillObject {
  // The result is written even when it is None, so against a target without one of the four
  // attributes the skill's own attribute is lost as well.
  void ChangeHit(HitMessage& hit, FieldObject& target) override { hit.SkillAttribute = CounterAttribute(target); }
};
SKILL_OBJECT(ElementalDropDown, CounterHit) {};
SKILL_OBJECT(Fellow_ElementalBolt, CounterHit) {};
SKILL_OBJECT(Fellow_ElementalBolt_UR) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    // The attribute picks the object that takes over: a target of Ice yields Electro, whose enum
    // name ends the object's name. Renaming an enumerator would therefore change what is spawned.
    // With None this bolt makes its ordinary hit.
    const ESkillAttribute attribute = CounterAttribute(*target);
    if (attribute == ESkillAttribute::None) return CommonSkillObject::CreateCustomMessage(target, msg);
    SpawnAlike(Format("Fellow_ElementalBolt_UR_{0}", EnumName(attribute)), "Fellow_UR_ElementalBolt", OwnNumbers());
    return false;
  }
};

// Ice.

SKILL_OBJECT(IceBolt) {
  // Drawn once when the ability is applied and read on arrival, so the ability message has to come
  // before the arrival to have an effect.
  bool iceBoltColdExplosion = false;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // The value to draw against grows by 6 per level: level 5 draws against 30.
    if (msg.AbilityName == "IceBolt_ColdExplosion") iceBoltColdExplosion = Below(6 * msg.AbilityLevel);
  }
  void OnRecv_arrived() override {
    if (!iceBoltColdExplosion || !MainTarget()) return;
    const auto numbers = OwnNumbers();
    numbers->SplashCount = 5;
    // The new object starts where the bolt arrived and takes over the exclusion list, so the
    // characters listed there stay excluded. Its index is one above this bolt's.
    Spawn(Self->GetStringOrDefault("CreateSkillObjectName"),
          {.StartPos = Self->Position(), .CreateIndex = CreateIndex() + 1, .HitExclusionList = HitExclusionList()},
          "IceBolt", numbers);
  }
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // The freeze belongs to one fellow's skill. Other skills that use this script leave here, as
    // do hits that were dodged or killed.
    if (hit.IsDodge() || hit.IsDEAD() || SkillInfo().ClassName() != "Fellow_IceBoltAleister") return;
    if (const auto target = MainTarget(); target && !target->HasBuffTag("Freeze"))
      AddBuff(*target, "Freeze", {.applyChance = 20});
  }
};

// Slows enemies around it. At its end it may create a pike on either side; those create no others.
SKILL_OBJECT(IcePike) {
  // An index that is neither 1 nor 2. The test in OnRecv_despawned lets only those two through, so
  // a side pike ends without creating more.
  static constexpr int32_t kSidePike = 99;
  // icePikeIceWall is the budget of slows and iceWallCount what has been spent over all updates.
  // Without the ability both are 0, and OnUpdate returns at once.
  int32_t icePikeIceWall = 0, iceWallCount = 0;
  bool isSeveral = false;

  void OnInitialize() override {
    CommonSkillObject::OnInitialize();
    isSeveral = User()->GetBoolOrDefault("IcePike_Several");
  }
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName != "IcePike_IceWall") return;
    AddLifeTime(3);
    // Level 2 gives a budget of 3 * 2 + 1 = 7. The longer life granted above leaves more time to
    // spend it.
    icePikeIceWall = 3 * msg.AbilityLevel + 1;
  }
  void OnUpdate(double) override {
    // The budget is compared once per update, before the loop, so an update that has begun slows
    // all enemies in the area. An enemy slowed in two updates counts twice.
    if (iceWallCount >= icePikeIceWall) return;
    for (const auto enemy : EnemiesAround(Self->Position(), Self->GetOrDefault("AreaMax"))) {
      AddBuff(*enemy, "Slow");
      ++iceWallCount;
    }
  }
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    const auto user = User();
    if (!user || !isSeveral || (CreateIndex() != 1 && CreateIndex() != 2)) return;
    SkillUseInfo use;
    use.CreateIndex = kSidePike;
    // way runs from the user to this pike. Turning it by 45 degrees to either side keeps its
    // length, so the side pikes stand as far from the user as this one: (4, 0) turns into about
    // (2.8, 2.8) and (2.8, -2.8).
    const Vec2 from = user->Position(), way = Self->Position() - from;
    for (const double angle : {45, -45}) UseSkillGroundPos(from + way.RotateAngle(angle), "IcePike", "IcePike", {.Use = &use});
  }
};

SKILL_OBJECT(FreezingSphere) {
  FromAbility freezingSphereFreezingReinforce{this, "FreezingSphere_FreezingReinforce", FromAbility::ActivateValue};

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName == "FreezingSphere_DurationTime") AddLifeTime(0.4 * msg.AbilityLevel);
  }
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& victim) {
    // Only victims that are already frozen raise the rate. An ability value of 5 adds 2 * 5 + 10 =
    // 20; the cast drops any fraction of the value first.
    if (freezingSphereFreezingReinforce > 0 && victim.HasBuffTag("Freeze"))
      m.buffRate += 2 * static_cast<int32_t>(freezingSphereFreezingReinforce) + 10;
  }
};
SKILL_OBJECT(FrostPillar) {
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName == "FrostPillar_LifeTime") AddLifeTime(msg.AbilityLevel);
  }
};
SKILL_OBJECT(MagicMissile_SubMissile) {
  // Runs after the calculation, since only then does m.damage tell whether the missile really
  // hurt. A hit that ends at 0 does not slow.
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& victim) {
    if (m.damage > 0) AddBuff(victim, "Slow");
  }
};

// Fire.

SKILL_OBJECT(FireBall) {
  FromAbility fireBallClaymore{this, "FireBall_Claymore", FromAbility::ActivateValue};

  // Two blasts land 2 away from the point of arrival, 30 degrees to either side of the flight
  // direction. Their power is a percentage of the fireball's: a multiplier of 2 and an ability
  // value of 50 give 1.
  void OnRecv_arrived() override {
    if (fireBallClaymore == 0) return;
    const Vec2 place = Self->Position();
    const double look = Util::MATH::VecToDegree(Self->LookDirection());
    SkillPropertyInfo numbers;
    numbers.MulAttackPower = SkillInfo().MulAttackPower() * fireBallClaymore * 0.01;
    // Only the object differs for the blue fireball; both variants use the skill
    // FireBall_Claymore.
    const char* blast = Self->ClassName() == "FireBall_Blue" ? "FireBall_Claymore_Blue" : "FireBall_Claymore";
    for (const double side : {30, -30})
      UseSkillGroundPos(place + Util::MATH::AngleToVec(look + side).Normalize() * 2, "FireBall_Claymore", blast, {.Numbers = &numbers});
  }
};

// Burns enemies. A party member that leaves the area gets a buff, once.
SKILL_OBJECT(FlameGround) {
  FromAbility flameWalk{this, "FlameGround_FlameWalk", FromAbility::Heard};
  // Handles of those that already got the buff. The list lives in this object, so another
  // FlameGround starts with its own empty list.
  std::vector<int32_t> FlameWalkList;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName != "FlameGround_Accelaration") return;
    // The ability's value is taken off the interval: 1 with a value of 0.25 asks for 0.75, so the
    // ground burns more often.
    const double interval = SetUpdateInterval(Self->GetOrDefault("UpdateInterval") - msg.AbilityActivateValue);
    Logger::Log::Debug("", "UpdateInterval - {0}", interval);
  }
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    // Others may touch the ground without being hit. Party mates do, and OnCollisionLeave handles
    // them when they step out.
    return IsEnemy(*target) && CommonSkillObject::CreateCustomMessage(target, msg);
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override {
    const int32_t handle = target->Handle();
    // Without the ability, or for a handle already in the list, nothing happens. The handle is
    // stored only after the buff was given, so someone who leaves before joining the party can
    // still get it later.
    if (flameWalk == 0 || std::count(FlameWalkList.begin(), FlameWalkList.end(), handle) || !Is("PartyMate", *target)) return;
    AddBuff(*target, "FlameGround_FlameWalk_Buff", {.applyType = "Force"});
    FlameWalkList.push_back(handle);
  }
};

SKILL_OBJECT(Flare) {
  int32_t flareBurningRatio = 0;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // Level 1 gives 6 and level 5 gives 34. This is the value for keeping the Burning buff, not
    // for causing it.
    if (msg.AbilityName == "Flare_Burning") flareBurningRatio = 7 * msg.AbilityLevel - 1;
  }
  ON_CHARACTER(Attack)(FieldObject& victim) {
    if (!victim.HasBuffTag("Burning")) return;
    // A successful draw keeps Burning on the victim, so a later flare can stun it again. Otherwise
    // it is used up. The stun follows in both cases.
    if (!Below(flareBurningRatio)) BuffHelper::TryRemoveBuffTag(&victim, "Burning");
    AddBuff(victim, "Stun");
  }
};

// Half of the meteors fall at random, half on the nearest enemy, whose handle is kept at the user for the next hit.

static const Sym kMeteorTarget{"MeteorNearestTargetHandle"};

SKILL_OBJECT(Meteor, NoHit) {
  // Spread of the random meteors around burning ground, where 0 means that the ability is absent.
  // A higher level narrows it: level 10 gives 5 - 2 = 3.
  double fallenPosition = 0;
  int32_t meteorEnlarge = 0;

  void OnInitialize() override {
    CommonSkillObject::OnInitialize();
    // The handle lives at the user and outlasts this object, so a leftover from an earlier cast is
    // cleared before the first meteor.
    User()->Set(kMeteorTarget, 0);
  }
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName == "Meteor_FallenPosition") fallenPosition = 5 - 0.2 * msg.AbilityLevel;
    if (msg.AbilityName == "Meteor_Enlarge") meteorEnlarge = 3 * msg.AbilityLevel;
  }
  void OnUpdate(double) override {
    const auto user = User();
    const auto map = user ? user->CurrentMap() : nullptr;
    if (!map) return;
    // Drawn anew on each update, so large and ordinary meteors can mix within one cast.
    const bool isLarge = Below(meteorEnlarge);
    Vec2 place;
    if (Util::RAND::Range(0, 100) >= 50) {
      const auto enemy = user->FindNearestAliveFieldCharByRelation(6, "Enemy");
      // With no living enemy within 6 this update drops no meteor; it does not fall back to a
      // random place.
      if (!enemy) return;
      // Stored before the skill is used, so that Meteor_Attack finds it when the hit result comes
      // in. A random meteor leaves the stored handle as it is.
      user->Set(kMeteorTarget, enemy->Handle());
      place = enemy->Position();
    } else {
      place = RandomPlace(*map);
    }
    UseSkillGroundPos(place, SkillInfo().ClassName(), isLarge ? "Meteor_Enlarge" : "Meteor");
  }
  // On burning ground, if there is some and the ability asks for it.
  Vec2 RandomPlace(FieldMap& map) const {
    // The first FlameGround found within 10 is taken, not the nearest. Without one the meteor
    // falls within the usual 6 around this object.
    if (fallenPosition > 0)
      for (const auto fo : map.EnumerateObjectsInRange(Self->Position(), 10))
        if (fo->ClassName() == "FlameGround") return BattleFunc::GetRandomPosition(map, fo->Position(), fallenPosition);
    return BattleFunc::GetRandomPosition(map, Self->Position(), 6);
  }
};
SKILL_OBJECT(Meteor_Attack) {
  void OnRecv_HitMessageResult(const HitMessageResult&) override {
    // 0 stands for no target. The handle is looked up on the map again, because the enemy may have
    // gone since it was stored.
    const int32_t handle = User()->GetIntOrDefault(kMeteorTarget);
    const auto target = handle != 0 ? Self->CurrentMap()->GetFieldObject(handle) : nullptr;
    if (!target || !target->HasBuffTag("Burning")) return;
    UseSkillGroundPos(target->Position(), SkillInfo().ClassName(), "Meteor_AdditionalAttack");
    // Cleared only after the additional attack, so one stored handle gives at most one of them. If
    // the target does not burn yet, the handle stays for a later hit.
    User()->Set(kMeteorTarget, 0);
  }
};
SKILL_OBJECT(Meteor_AdditionalAttack) {
  ON(Attack)(HitMessage& m) { m.mulAtkPower *= Self->GetOrDefault("MulAttackPowerFix"); }
};

// Creates one meteor, and up to three more.
SKILL_OBJECT(ElementalStrife_Fire) {
  FromAbility addMeteorRate{this, "ElementalStrife_Meteor", FromAbility::ActivateValue};
  FromAbility elementalStrifeOverwhelming{this, "ElementalStrife_Overwhelming", FromAbility::Active};
  // Counts tries, not meteors: it goes down before the draw, so a failed draw uses one up too.
  int32_t addMeteorCount = 3;
  bool meteorActive = false;

  void OnUpdate(double) override {
    const auto user = User();
    if (!user) return;
    // exchange returns the old value: false on the first update, which skips the draw and makes
    // the first meteor certain. Each later update needs the ability and a remaining try.
    if (std::exchange(meteorActive, true)) {
      if (addMeteorRate <= 0 || addMeteorCount <= 0) return;
      --addMeteorCount;
      if (!UpTo(addMeteorRate)) return;
    }
    // If no enemy is within 6, nothing is spawned, yet the first turn or the try is spent.
    if (const auto enemy = user->FindNearestAliveFieldCharByRelation(6, "Enemy"))
      Spawn("ElementalStrife_Meteor", {.StartPos = enemy->Position(), .CreateIndex = 1}, "ElementalStrife_Meteor", OwnNumbers());
  }
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    if (elementalStrifeOverwhelming > 0) AddBuffToUser("OverWhelming");
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

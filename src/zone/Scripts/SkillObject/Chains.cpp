// Hits that go on to the next target: lightning, knives and shields that leap from enemy to enemy, strokes that bring others.
// The SkillUseInfo carries the chain's length so far and the targets that it has hit from object to object.
#include "data/IES/IESTableManager.h"
#include "foundation/Util/Collections.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(Incision) {};
SKILL_OBJECT(KatonNoJutsu) {};
SKILL_OBJECT(KazetonNoJutsu) {};

// At most four links. With an ability each one draws its target to where the chain began.
SKILL_OBJECT(Electrocute) {
  FromAbility electrocuteChainReinforce{this, "Electrocute_ChainReinforce", FromAbility::ActivateValue};
  FromAbility electrocuteMagnetic{this, "Electrocute_Magnetic", FromAbility::ActivateValue};

  // The hit itself stays unchanged; making it is only the occasion to create the next link.
  void ChangeHit(HitMessage&, FieldObject&) override { Create(); }
  void Create() {
    static const Sym firstX{"FirstTargetPosX"}, firstY{"FirstTargetPosY"};
    const auto target = MainTarget();
    // Links with CreateIndex 0, 1 and 2 may go on, and the one with 3 ends the chain.
    if (!target || CreateIndex() + 1 > 3) return;
    const auto others = NotHitAround(*target, 4);
    if (others.empty()) return;
    // Only the first link knows the starting place from its own target. The later ones read it
    // from the properties that the link before set on them.
    const Vec2 first = CreateIndex() == 0 ? target->Position() : Vec2(Self->GetOrDefault(firstX), Self->GetOrDefault(firstY));
    // Without reinforcement a link passes on 70% of its power, so 100 becomes 70 and then 49. Each
    // point of the ability's value adds 6%: a value of 2 gives 82%.
    const auto numbers = NewNumbers(SkillInfo().MulAttackPower() * (1 - 0.01 * (30 - 6 * electrocuteChainReinforce)));
    if (const auto link = Spawn("Electrocute", Onward(*target, *Util::RandomSelect(others)), "Electrocute", numbers)) {
      // NewUse has no room for the starting place, so it is set on the new object, if there is
      // one.
      link->Set(firstX, first.X);
      link->Set(firstY, first.Y);
    }
    if (electrocuteMagnetic != 0) Pull(*target, BattleFunc::GetRandomPosition(*Self->CurrentMap(), first, 1), 0.5);
  }
};

// Each leap is weaker than the one before, by this percentage.
struct Leaping : CommonSkillObject {
  // `count` limits this object, while `countOfNext` goes into the numbers for the following one.
  // With a count of 3, the objects with CreateIndex 0, 1 and 2 leap.
  void Leap(int32_t count, int32_t countOfNext, int32_t reducedBy) {
    const auto target = MainTarget();
    if (!target || CreateIndex() >= count) return;
    const auto others = NotHitAround(*target, Self->GetIntOrDefault("RicochetRange"));
    if (others.empty()) return;
    // The reduction applies to the power of this object, not of the first: with 20, a power of 100
    // becomes 80 and then 64.
    const auto numbers = NewNumbers(SkillInfo().MulAttackPower() * (1 - 0.01 * reducedBy));
    numbers->RicochetMaxCount = countOfNext;
    numbers->RicochetDamageReduceRatio = reducedBy;
    Spawn(Self->GetStringOrDefault("RicochetSkillObjectName"), Onward(*target, *Util::RandomSelect(others)), SkillInfo().ClassName(),
          numbers);
  }
};
SKILL_OBJECT(Ricochet, Leaping) {
  void ChangeHit(HitMessage&, FieldObject&) override {
    // Leap writes both values into the numbers of the next object, so reading them from there
    // keeps them the same along the whole chain.
    const int32_t count = SkillInfo().RicochetMaxCount();
    Leap(count, count, SkillInfo().RicochetDamageReduceRatio());
  }
};
SKILL_OBJECT(KnifeThrowing, Leaping) {
  bool knifeThrowingThrowingTrick = false;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // Drawn once, when the ability answers, so all hits of this knife share the outcome. Level 3
    // draws against 60.
    if (msg.AbilityName == "KnifeThrowing_ThrowingTrick") knifeThrowingThrowingTrick = Below(20 * msg.AbilityLevel);
  }
  void ChangeHit(HitMessage&, FieldObject&) override {
    const int32_t count = Self->GetIntOrDefault("RicochetCount");
    // The trick counts as 1 and lengthens only the limit handed to the next object: a
    // RicochetCount of 2 becomes 3 there, while this knife still checks against 2.
    Leap(count, count + knifeThrowingThrowingTrick, Self->GetIntOrDefault("RicochetDamageReduceRatio"));
  }
};

// The first bolt gives the others a part of its power, and they pass it on.
SKILL_OBJECT(RaitonNoJutsuChain) {
  FromAbility raitonNoJutsuChain{this, "RaitonNoJutsu_Chain"};

  // The factor on the power handed on. Here it is 1, so the links after the first all keep the
  // same power.
  virtual double Part() const { return 1; }
  void OnRecv_HitMessageResult(const HitMessageResult&) override {
    const auto target = raitonNoJutsuChain > 0 ? MainTarget() : nullptr;
    if (!target || CreateIndex() >= Self->GetIntOrDefault("RicochetCount")) return;
    // Only the first suitable enemy gets a bolt, as the loop returns after one Spawn. The main
    // target is skipped in case the list still holds it.
    for (const auto other : NotHitAround(*target, Self->GetIntOrDefault("RicochetRange"))) {
      if (other->Handle() == target->Handle()) continue;
      Spawn(Self->GetStringOrDefault("RicochetSkillObjectName"), Onward(*target, *other), SkillInfo().ClassName(),
            NewNumbers(SkillInfo().MulAttackPower() * Part()));
      return;
    }
  }
};
SKILL_OBJECT(RaitonNoJutsu, RaitonNoJutsuChain) {
  // At level 4 the next bolt gets 0.2 of the power: 100 becomes 20 and stays 20 from there on.
  double Part() const override { return 0.05 * raitonNoJutsuChain; }
  void ChangeHit(HitMessage& hit, FieldObject&) override {
    if (SkillInfo().ClassName() == "Fellow_RaitonNoJutsuJura") hit.AddCriticalRate += 20;
  }
};

SKILL_OBJECT(ShinobiNormalAttack) {
  FromAbility shinobi_IrregularKunai{this, "Shinobi_IrregularKunai"};

  void OnRecv_arrived() override {
    const auto target = shinobi_IrregularKunai > 0 ? MainTarget() : nullptr;
    if (!target) return;
    const auto others = EnemiesAround(Self->Position(), 3, target);
    if (others.empty()) return;
    const auto numbers = OwnNumbers();
    // Level 5 gives 0.75 of the power: half, and 0.05 for each level.
    numbers->MulAttackPower = SkillInfo().MulAttackPower() * (0.5 + 0.05 * shinobi_IrregularKunai);
    auto use = Onward(*target, *Util::RandomSelect(others));
    // Replaces the index that Onward counted up, so the split kunai always has 1.
    use.CreateIndex = 1;
    Spawn("ShinobiNormalAttackSplit", use, SkillInfo().SkillClassName(), numbers);
  }
};

// One throw in three stuns up to three enemies around each target that it hits.
SKILL_OBJECT(ShieldLob) {
  int32_t shieldLobStunRate = 0;
  FromAbility shieldLobBounce{this, "ShieldLob_Bounce", FromAbility::ActivateValue};

  void ChangeHit(HitMessage&, FieldObject& target) override {
    // 0 means not drawn yet. Adding 1 keeps a drawn 0 from looking like that, so the object draws
    // once and all its targets share the result.
    if (shieldLobStunRate == 0) shieldLobStunRate = Util::RAND::RangeInt(0, 100) + 1;
    // Settled before Create, which changes the use that CreateIndex reads from.
    const bool stuns = shieldLobStunRate <= 33 && CreateIndex() == 0;
    if (shieldLobBounce > 0 && UpTo(shieldLobBounce)) Create();
    int32_t left = stuns ? 3 : 0;
    // No one is excepted, so the struck target can be one of the three that are stunned.
    for (const auto enemy : EnemiesAround(target.Position(), 2))
      if (left-- > 0) AddBuff(*enemy, "Stun");
  }
  // Sends a bounce from the main target to the nearest enemy within 5 that was not hit yet.
  // UseProjectileSkillOnTarget writes into this object's own use, so afterwards MainTarget() is
  // the new target; ChangeHit therefore goes on with its parameter.
  void Create() {
    const auto target = MainTarget();
    if (!target) return;
    const auto distance = [&](FieldObject& fo) { return fo.Position().SqrDistanceTo(target->Position()); };
    Ptr<FieldObject> nearest;
    for (const auto other : NotHitAround(*target, 5))
      if (other->Handle() != target->Handle() && (!nearest || distance(*other) < distance(*nearest))) nearest = other;
    SkillUseInfo use;
    // Handed on so that the bounce doesn't choose or hit the earlier targets again. With no enemy
    // left, the call below does nothing.
    use.HitExclusionList = HitExclusionList();
    UseProjectileSkillOnTarget(target, nearest, "ShieldLob_Bounce", "ShieldLob_Bounce", {.Use = &use});
  }
};
SKILL_OBJECT(ShieldLob_Receive) {
  // The hit does no damage in two ways: it is marked here, and the damage is set to 0 again after
  // the calculation.
  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.NoDamage = true; }
  ON(Attack_AfterCalc)(HitMessage& m) { m.damage = 0; }
};

SKILL_OBJECT(PearofAnguish, NoHit) {
  void InsteadOfHit(FieldObject& target) override {
    // Both properties must name existing rows, as the rows are used without a check.
    const Str skill = Self->GetString("UseSkillName"), skillObject = Self->GetString("CreateSkillObjectName");
    // A copy, all of whose values replace those of the rows.
    const SkillPropertyInfo numbers = *BattleFunc::SetBaseSkillPropInfo(*IES::IESTableManager::GetClass("Skill", skill),
                                                                        *IES::IESTableManager::GetClass("SkillObject", skillObject));
    SkillUseInfo use;
    use.CreateIndex = 1;
    UseProjectileSkillOnTarget(User(), &target, skill, skillObject, {.Numbers = &numbers, .Use = &use});
  }
};

SKILL_OBJECT(WagonWheel) {
  void ChangeHit(HitMessage&, FieldObject&) override {
    static const Sym again{"IsCrossGuard_DoubleAttack"};
    if (!User()->GetBoolOrDefault(again)) return;
    // Cleared before the second wheel is created. That one runs this same script, and with the
    // flag still set it would create another, and so on.
    User()->Set(again, false);
    if (MainTarget()) SpawnAlike("WagonWheel", SkillInfo().SkillClassName(), OwnNumbers());
  }
};

// Spawns a shot at each player of the map, which is hard to dodge or block.
SKILL_OBJECT(lithorex_shot5, NoHit) {
  // The touched character only sets this off; it gets a shot only if it is one of the players.
  void InsteadOfHit(FieldObject&) override {
    for (const auto pc : Self->CurrentMap()->GetFieldPlayer()) Spawn("lithorex_shot6", {.StartPos = pc->Position(), .At = pc});
  }
};
SKILL_OBJECT(lithorex_shot6) {
  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.Accuracy = hit.BlockingIgnore = 3400; }
};

// Strokes that bring other ones.

SKILL_OBJECT(ImpaleDagger) {
  bool impaleDaggerStabbing = false;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // Drawn once for all hits of the object; level 3 draws against 35.
    if (msg.AbilityName == "ImpaleDagger_Stabbing") impaleDaggerStabbing = Below(10 * msg.AbilityLevel + 5);
  }
  void OnRecv_HitMessageResult(const HitMessageResult&) override {
    if (impaleDaggerStabbing && MainTarget()) SpawnAlike("ImpaleDaggerAddAttack");
  }
};

// With the ability DaggerSlash_ReverseGrip, a second stroke follows.
template <const char* skill>
struct ReverseGrip : CommonSkillObject {
  FromAbility daggerSlashReverseGrip{this, "DaggerSlash_ReverseGrip"};

  void OnRecv_HitMessageResult(const HitMessageResult&) override {
    if (daggerSlashReverseGrip <= 0 || !MainTarget()) return;
    // A new set of numbers instead of a copy of the own ones, so only the level, the splash count
    // and the power carry over.
    const auto numbers = Ref<SkillPropertyInfo>::New();
    numbers->Level = 1;
    numbers->SplashCount = SkillInfo().SplashCount();
    // Level 3 gives 0.6 of the power, level 5 all of it.
    numbers->MulAttackPower = SkillInfo().MulAttackPower() * daggerSlashReverseGrip * 0.2;
    SpawnAlike("DaggerSlashReverseGrip", skill, numbers);
  }
};
// Named arrays, because a string literal can't be a template argument.
constexpr char kDaggerSlash[] = "DaggerSlash", kKazetonNoJutsu[] = "KazetonNoJutsu";
SKILL_OBJECT(DaggerSlashSecond, ReverseGrip<kDaggerSlash>) {};
SKILL_OBJECT(KazetonNoJutsuSecond, ReverseGrip<kKazetonNoJutsu>) {};

SKILL_OBJECT(FrenziedSlash) {
  FromAbility frenziedSlashRepeat{this, "FrenziedSlash_Repeat", FromAbility::ActivateValue};

  void OnRecv_HitMessageResult(const HitMessageResult&) override {
    // No time is given, so a successful draw leaves just 0.1 seconds of the cooldown.
    if (MainTarget() && Below(frenziedSlashRepeat)) ShortenCooldown("FrenziedSlash");
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

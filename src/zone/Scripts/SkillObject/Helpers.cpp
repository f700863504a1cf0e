// Skill objects of fellows and monsters, and of trials and gathering.
#include <algorithm>
#include <cmath>

#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(Lamia) {};

// Fellows.

SKILL_OBJECT(Fellow_AnkleSlingShot_WireRing, NoHit) {
  void InsteadOfHit(FieldObject& target) override { AddBuff(target, "Fellow_UR_AnkleSlingShot_HoldMove", {.applyType = "Force"}); }
};
SKILL_OBJECT(Fellow_Sleep, NoHit) {
  // The buff's name, type and chance come from the skill's row, so several skills can share this
  // script. trunc drops the fraction of the chance: 33.7 becomes 33.
  void InsteadOfHit(FieldObject& target) override {
    const Str name = SkillInfo().BuffName(), type = SkillInfo().BuffType();
    AddBuff(target, name, {.applyType = type, .applyChance = std::trunc(SkillInfo().BuffRate())});
  }
};
SKILL_OBJECT(Fellow_FencerNormalAttack) {
  // Both are flat shifts on what the message already holds: a BlockingIgnore of 50 becomes 20, an
  // AddCriticalRate of 10 becomes 40.
  void ChangeHit(HitMessage& hit, FieldObject&) override {
    hit.BlockingIgnore -= 30;
    hit.AddCriticalRate += 30;
  }
};
SKILL_OBJECT(Fellow_Demolition_Paladin_Quest) {
  // A factor and not a flat bonus: 100 becomes 130, and 0 stays 0.
  ON(Attack)(HitMessage& m) { m.BlockingIgnore *= 1.3; }
};
SKILL_OBJECT(Fellow_Gohei) {
  ON_CHARACTER(Attack)(FieldObject& victim) {
    if (victim.GetStringOrDefault("DefenderAttribute") == "Dark") AddBuff(victim, "Daunt");
  }
};
// At its end, strikes at enemies around its user, up to "BaseSplashCount".
SKILL_OBJECT(Fellow_PearofAnguish) {
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    // The user may be gone when the object ends, so it is tested together with the row before
    // either is read.
    const auto user = User();
    const auto row = IES::IESTableManager::GetClass("Skill", "Fellow_PearofAnguish");
    if (!user || !row) return;
    // max keeps the limit at one or more, so a row with 0 still allows one strike.
    const int32_t limit = std::max(row->GetIntOrDefault("BaseSplashCount"), 1);
    int32_t count = 0;
    for (const auto enemy : user->EnumerateFieldCharByRelation(Self->GetOrDefault("TargetInAreaRange"), "Enemy")) {
      if (count == limit) return;
      // Fresh numbers for each strike, cut down to a SplashCount of 1: the spread over several
      // enemies comes from this loop, not from the single strike.
      const auto numbers = OwnNumbers();
      numbers->SplashCount = 1;
      auto use = Onward(*user, *enemy);
      // count serves as index and as tally: with a limit of 3 the strikes get 0, 1 and 2, and the
      // fourth enemy ends the loop.
      use.CreateIndex = count++;
      Spawn(Self->GetStringOrDefault("UseSkillName"), use, "Fellow_PearofAnguish", numbers);
    }
  }
};

// Trials: effects on all characters around the user.

struct Trial : CommonSkillObject {
  // The user is dereferenced here without a test, so a caller that may run after the user has gone
  // must check User() first.
  Seq<Ptr<FieldObject>> Circle(std::string_view relation) const { return User()->EnumerateFieldCharByRelation(20, relation); }
  Str BuffName() const { return Self->GetStringOrDefault("BuffName"); }
  void AddForced(FieldObject& target, std::string_view buffName) const { AddBuff(target, buffName, {.applyType = "Force"}); }
};
SKILL_OBJECT(JobDungeon_ApplyBuffToEnemy, Trial) {
  // Runs on updates, so enemies that step into the circle later are reached too. The group test
  // keeps those that already have the buff from getting it again.
  void OnUpdate(double) override {
    if (!User()) return;
    for (const auto enemy : Circle("Enemy"))
      if (!enemy->HasBuffGroup(BuffName())) AddForced(*enemy, BuffName());
  }
};
SKILL_OBJECT(JobDungeon_ApplyBuffToPC, Trial) {
  // Given once, on entering the map. Friends that are not player characters are passed over.
  void OnEnteredMap() override {
    for (const auto each : Circle("Friend"))
      if (ScriptLib::Kv7ScriptHelper::IsPC(*each)) AddForced(*each, BuffName());
  }
};
SKILL_OBJECT(JobDungeon_Cleric, Trial) {
  void OnEnteredMap() override {
    for (const auto each : Circle("Friend")) {
      // Heals a fifth of each friend's own maximum: 5000 MaxHP gives 1000.
      FieldBattleMessage::HpHeal(User(), each, 0.2 * each->MaxHP(), "");
      AddForced(*each, BuffName());
    }
  }
};
SKILL_OBJECT(JobDungeon_SwordMan, Trial) {
  void OnEnteredMap() override {
    for (const auto enemy : Circle("Enemy")) {
      DOTMessage message;
      message.AttackerHandle = User()->Handle();
      // The damage follows the target's MaxHP and not the user's attack: 1234 gives 185.1, cut to
      // 185. The message is sent before the stun is added.
      message.TrueDamage = std::trunc(0.15 * enemy->MaxHP());
      message.damageType = GameCommon::EDamageType::Melee;
      message.hitType = GameCommon::HitType::MELEE;
      DOTHelper::SendMessage(User(), enemy, message);
      AddForced(*enemy, "Stun_JobDungeon");
    }
  }
};

// Gathering: hits resources of one kind.
struct Gathering : CommonSkillObject {
  bool Gather(FieldObject& target, std::string_view kind) const {
    // The user comes first because its handle goes to Collect below. A target of another kind, or
    // one that is no resource, is left untouched and gives false.
    if (!User() || !ScriptLib::Kv7ScriptHelper::IsResource(target) || !target.HasTag(kind)) return false;
    target.Collect(User()->Handle(), 1);
    return true;
  }
};
SKILL_OBJECT(GatherPlant, Gathering) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) override { return Gather(*target, "Herb"); }
};
SKILL_OBJECT(Mining, Gathering) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) override { return Gather(*target, "Mine"); }
};

// Monsters.

SKILL_OBJECT(Nepenthers_FieldBoss) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) override {
    // Only friends are healed, by the skill's HealPower. The base method is not called for anyone,
    // so msg stays as it came in.
    if (Is("Friend", *target)) FieldBattleMessage::HpHeal(target, SkillInfo().HealPower(), "");
    return true;
  }
};
SKILL_OBJECT(Hiding_SandTrap) {
  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.NoDamage = true; }
  ON_CHARACTER(Attack_NoDamage)(HitMessage& m, FieldObject& victim) {
    // Looks for a part of the name, so objects whose longer names contain it pass as well. Hits of
    // other skill objects leave before the pull and keep their damage.
    if (std::string_view(m.SkillObjectName).find("Hiding_SandTrap") == std::string_view::npos) return;
    Pull(victim, User()->Position(), 1, 2);
    m.damage = 0;
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

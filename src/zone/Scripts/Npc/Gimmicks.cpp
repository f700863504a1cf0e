// NPCs that skills put on the ground for a while: wheels, maidens, phantoms, a burning onion.
#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcBase.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Npc {

using GameCommon::EDamageType;

// Spins until its time is over, and may end with a hit.
NPC(BreakingWheel) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    BreakingWheel_Hell = Self->GetIntOrDefault("Hell") != 0;
    offering = Self->GetIntOrDefault("GoddessOffering");
    // An offering of 3 gives "BreakingWheel_GoddessOffering3", the skill that Offer looks up.
    BreakingWheel_GoddessOffering = Format("BreakingWheel_GoddessOffering{0}", offering);
    duration = Self->GetOrDefault("DurationTime");
    // The floor of 0.1 keeps a fast spin from making the interval zero or negative: 0.5 less 0.2
    // gives 0.3, but 0.5 less 0.45 gives 0.1.
    updateIntervalByRapidSpin = std::max(0.1, Self->GetOrDefault("UpdateInterval") - Self->GetOrDefault("RapidlySpin"));
    Self->Set("UpdateInterval", updateIntervalByRapidSpin);
  }
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    // Runs before the duration is looked at, so a wheel whose summoner has gone ends at once,
    // whatever time it has left.
    if (needToSuicide || !Neighbour(*Self, Self->GetIntOrDefault("HandleOfSummoner"))) return Self->Suicide();
    if (duration <= 0) {
      if (offering > 0) Offer();
      // The wheel dies on its next update and not in this one, which is taken up by the final hit.
      needToSuicide = true;
      return;
    }
    duration -= elapsedTime;
    Self->ForcedUseSkill("breakingwheel_activeskill");
    if (!BreakingWheel_Hell) return;
    SkillPropertyInfo numbers;
    numbers.SplashCount = 5;
    UseSkillGroundPos(Self, Self->Position(), "CommonGroundSkill", "BreakingWheel_Hell", {.Numbers = &numbers});
  }
  bool OnPostDead() override {
    Offer();
    return true;
  }

 private:
  void Offer() {
    if (!IES::IESTableManager::GetClass("SkillObject", BreakingWheel_GoddessOffering)) return;  // not every wheel has one
    SkillPropertyInfo numbers;
    numbers.MulAttackPower = 3.0;
    numbers.SplashCount = 5;
    UseSkillGroundPos(Self, Self->Position(), "CommonGroundSkill", BreakingWheel_GoddessOffering, {.Numbers = &numbers});
  }

  bool BreakingWheel_Hell = false;
  int32_t offering = 0;
  Str BreakingWheel_GoddessOffering;
  bool needToSuicide = false;
  double duration = 0, updateIntervalByRapidSpin = 0;
};

// Leaves an item behind when it dies.
NPC(BurningOnion) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    createdTime = Self->Time_Total();
    BuffHelper::AddWithApply(Self, "FlameIncarnation_BurningOnion_Buff",
                             {.applyType = "Force", .overrideProps = {{"AbilityLevel", Self->GetIntOrDefault("AbilityLevel")}}});
    // Ranges that the onion already has are kept.
    for (const char* range : {"SummonerChaseRange", "SummonerChaseRangeWhenCombat"})
      if (!Self->ContainsKey(range)) Self->Set(range, 5);
  }
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    // Measured on the object's own clock and not by adding up elapsed times.
    if (Self->Time_Total() < createdTime + 30) return;
    LeaveItem();
    Self->Suicide();
  }
  float OnDead(Ptr<FieldObject> killer) override {
    LeaveItem();
    NpcBase::OnDead(killer);
    return 2;
  }

 private:
  void LeaveItem() { ScriptLib::Util::CreateFieldItem(Self->CurrentMap(), "Instant_BurningOnion", Self->Position()); }

  double createdTime = 0;
};

// Removed when its maker has gone, or after "DurationTime".
struct Summoned : NpcBase {
  // Subclasses name the property that holds their maker's handle. The pointer is kept as it is, so
  // it must stay valid for the NPC's life, as a literal does.
  explicit Summoned(const char* makerKey) : makerKey_(makerKey) {}
  void OnInitialize() override {
    NpcBase::OnInitialize();
    // Read once; changing the properties later has no effect on the handle or the time kept here.
    _handle = Self->GetIntOrDefault(makerKey_);
    _durationTime = Self->GetOrDefault("DurationTime");
  }
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    const auto maker = Neighbour(*Self, _handle);
    // Comes before the test of the time, so OnTimeOver is sure to get a maker that exists.
    if (!maker) return Self->Suicide();
    if (_durationTime <= 0) return OnTimeOver(maker);
    // Lowered after the test: a duration of 2 with updates of 0.5 gives four active updates, and
    // the fifth ends it.
    _durationTime -= elapsedTime;
    OnActive();
  }

 protected:
  virtual void OnTimeOver(Ptr<FieldObject> maker) { Self->Suicide(); }
  virtual void OnActive() {}

  int32_t _handle = 0;

 private:
  const char* const makerKey_;
  double _durationTime = 0;
};

// Draws the enemies' hate.
NPC(Hallucination, Summoned) {
  Hallucination() : Summoned("HallucinationOwnerHandle") {}

 private:
  // Used again on each active update, which keeps drawing the hate until the time is over.
  void OnActive() override { AddHarmlessSkill(*Self, "hallucination_hateskill"); }
};

NPC(IronMaiden, Summoned) {
  IronMaiden() : Summoned("HandleOfSummoner") {}

 private:
  void OnActive() override {
    constexpr std::string_view kSkill = "ironmaiden_activeskill";
    // The field skill is placed once, on the first active update; later ones must not stack
    // another on top.
    if (_skillActive) return;
    const auto use = BattleFunc::SetBaseSkillUseInfo(*Self);
    use->StartPos = Self->Position();
    const Ptr<SkillInstance> skill = Self->FindSkill(kSkill);
    Self->CurrentMap()->AddFieldSkill(Self, skill->GetUse(), kSkill, use);
    _skillActive = true;
  }

  bool _skillActive = false;
};

// Gives a buff to the one who destroys it. At the end of its time its caster does.
NPC(LaimaWheel, Summoned) {
  LaimaWheel() : Summoned("SkillCasterHandle") {}
  float OnDead(Ptr<FieldObject> killer) override {
    NpcBase::OnDead(killer);
    // One draw decides among four ranges: 0 to 34, 35 to 74, 75 to 84, and from 85 on. A draw of
    // 40 gives "LaimaMpRegen".
    const int32_t drawn = Util::RAND::RangeInt(0, 100);
    GiveBuff(Self, killer,
             drawn < 35   ? "LaimaHpRegen"
             : drawn < 75 ? "LaimaMpRegen"
             : drawn < 85 ? "LaimaBoostGameMoney"
                          : "LaimaSpeedBuff");
    return 1;
  }

 private:
  // Kills by a hit instead of Suicide, so that OnDead gets the caster as the killer and the buff
  // goes to it.
  void OnTimeOver(Ptr<FieldObject> maker) override {
    HitMessage hit;
    // Exactly the HP that are left, so that this single hit is enough.
    hit.TrueDamage = Self->HP();
    hit.AttackerHandle = _handle;
    hit.hitType = GameCommon::HitType::NODIGIT;
    HitHelper::Hit(maker, Self, hit);
  }
};

// Dies with its owner.
NPC(MinionCommon) {
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    // The owner is looked up anew on each update, so the minion follows its death with no message
    // between them.
    if (!Neighbour(*Self, Self->GetIntOrDefault("OwnerHandle"))) DOTHelper::Suicide(Self, EDamageType::Melee);
  }
};

NPC(MPCharge) {
  void OnEnteredMap() override {
    const auto map = Self->CurrentMap();
    if (map->ClassName() == "pvp_mine") Self->Faction("NeutralMine");
    // Comes second, so on a map that meets both conditions this faction is the one that stays.
    if (map->ContainsKey("SanctumWarZone")) Self->Faction("MonsterSanctum");
  }
  void OnUpdate(double) override {
    // Counts updates, not time: the 60th call brings the counter to 0 and ends the NPC. The flag
    // is tested first, so later updates don't kill it again.
    if (_dead || --_lifeTime > 0) return;
    _dead = true;
    DOTHelper::Suicide(Self, EDamageType::Melee);
  }

 private:
  int32_t _lifeTime = 60;  // updates
  bool _dead = false;
};

}  // namespace ZoneServerLib::Scripting::Npc

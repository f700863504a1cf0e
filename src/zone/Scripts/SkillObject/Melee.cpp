// Hits at close range, and the machines of torture that some leave behind.
#include <algorithm>

#include "foundation/Util/MATH.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(GodSmash) {};
SKILL_OBJECT(HeadButt) {};
SKILL_OBJECT(HighAnchoring) {};
SKILL_OBJECT(Moulinet) {};

SKILL_OBJECT(ArditiNormalAttack) {
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    static constexpr std::string_view buff = "ArditiNormalAttack_Buff";
    // Each hit that is not dodged raises the buff by one level, up to 10: level 9 becomes 10, and
    // 10 is given again as 10.
    if (!hit.IsDodge()) AddBuffToUser(buff, std::min(User()->BuffLevel(buff) + 1, 10));
  }
};

SKILL_OBJECT(Backstab) {
  bool backstabOneMore = false;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // Level 3 draws against 3 * 4 + 20 = 32. The result is kept, so it is settled before the first
    // hit and the same for all hits of this object.
    if (msg.AbilityName == "Backstab_OneMore") backstabOneMore = Below(msg.AbilityLevel * 4 + 20);
  }
  void OnRecv_HitMessageResult(const HitMessageResult&) override {
    if (backstabOneMore && MainTarget()) SpawnAlike(Self->GetStringOrDefault("CreateSkillObjectName"));
  }
};

// Takes its user behind the target, if there is room.
SKILL_OBJECT(BackstabSetPos) {
  void OnEnteredMap() override {
    const auto user = User();
    const auto target = MainTarget();
    if (!target || !user->Navigator()) return;
    // One look direction back from the target: at (5, 5) looking along (1, 0) the place is (4, 5).
    // If that cannot be walked on, the user lands on the target's own position.
    const Vec2 behind = target->Position() - target->LookDirection();
    user->SetPosition(user->CurrentMap()->IsWalkableAt(behind) ? behind : target->Position());
    // Turned only after the move, so that the user faces the target from its new place. The base
    // call comes last and is skipped if the move is not possible.
    user->LookTarget(target->Handle());
    CommonSkillObject::OnEnteredMap();
  }
};

// Abilities may turn it into two strikes, then three.
SKILL_OBJECT(DaggerAttack) {
  bool scoutDoubleAttack = false, rogueTripleAttack = false;

  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    // |= keeps an earlier success, so a failed second draw cannot undo it. Level 3 draws against
    // 50.
    if (msg.AbilityName == "Scout_DoubleAttack") scoutDoubleAttack |= Below(msg.AbilityLevel * 15 + 5);
    if (msg.AbilityName == "Fellow_DoubleAttack") scoutDoubleAttack |= Below(50);
    // A triple attack builds on a double one: the draw is made only if scoutDoubleAttack is
    // already true when this message arrives, so the order of the abilities matters.
    if (msg.AbilityName == "Rogue_TripleAttack" && scoutDoubleAttack) rogueTripleAttack |= Below(msg.AbilityLevel * 10);
  }
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    // Without a double attack this is an ordinary hit. Otherwise the object deals none itself and
    // spawned strikes take its place.
    if (!scoutDoubleAttack) return CommonSkillObject::CreateCustomMessage(target, msg);
    if (!User() || !MainTarget()) return false;
    // The first strike has one and a half times the skill's multiplier, so 2 becomes 3. The
    // further one gets a flat 1, whatever the skill has.
    Strike("DaggerAttackDoubleAttack", SkillInfo().MulAttackPower() * 1.5);
    FieldBattleMessage::MpHeal(User(), 10, false);
    if (rogueTripleAttack) Strike("DaggerAttackTripleAttack", 1);
    return false;
  }
  void Strike(std::string_view skillObjectName, double mulAttackPower) {
    // Own numbers for each strike, so the multiplier of one does not carry over to the next.
    const auto numbers = OwnNumbers();
    numbers->MulAttackPower = mulAttackPower;
    SpawnAlike(skillObjectName, SkillInfo().ClassName(), numbers);
  }
};

SKILL_OBJECT(Catastroke) {
  FromAbility catastrokePull{this, "Catastroke_Pull", FromAbility::ActivateValue};

  ON(Attack)(HitMessage& m) {
    // Only a charged strike gains from BlockingIgnore, by half of it: 60 adds 30 damage.
    if (m.LevelOfCharge > 1) m.addDamage += User()->GetIntOrDefault("BlockingIgnore") * 0.5;
  }
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // The stun goes to the main target and needs a charged hit that was neither blocked nor
    // dodged. The pull below asks only for its draw and moves the character that this result
    // names.
    if (const auto target = MainTarget(); target && UseInfo().LevelOfCharge > 1 && !hit.IsBlocking() && !hit.IsDodge())
      AddBuff(*target, "Stun");
    if (!Below(catastrokePull)) return;
    if (const auto target = Self->CurrentMap()->GetFieldObject(hit.targetHandle)) Pull(*target, User()->Position(), 0.5);
  }
};

// Throws a knife at each character that it touches; the more there are, the weaker.
SKILL_OBJECT(ClownNormalAttack, NoHit) {
  void InsteadOfHit(FieldObject& target) override {
    const auto user = User();
    const auto numbers = OwnNumbers();
    // The first character gets full power, the second 0.75, the third and all later ones 0.5.
    numbers->MulAttackPower = SkillInfo().MulAttackPower() * (1 - std::clamp((HitCount() - 1) * 0.25, 0.0, 0.5));
    Spawn("ClownNormalAttackKnife", {.StartPos = user->Position(), .At = &target, .StartDir = user->LookDirection()},
          "ClownNormalAttackKnife", numbers);
    // Only the main target gives the user its points back, so touching more characters does not
    // raise the gain.
    if (UseInfo().MainTargetHandle.Value() == target.Handle()) FieldBattleMessage::MpHeal(Self, user, SkillInfo().RegenSPPerHit(), false);
  }
};

SKILL_OBJECT(CryomancerNormalAttack) {
  void ChangeHit(HitMessage& hit, FieldObject& target) override {
    const double range = SkillInfo().MaxTargetRange();
    // Power falls with nearness: at a range of 10, a distance of 4 gives 0.4, and anything up to
    // 2.5 gives 0.25. Beyond the range it stays at 1. A range of 0 leaves the power as it is and
    // avoids the division.
    hit.mulAtkPower *= range > 0 ? std::clamp(BattleFunc::GetDistance(*User(), target) / range, 0.25, 1.0) : 1;
  }
};

SKILL_OBJECT(EarthQuake) {
  FromAbility lavaExtraction{this, "EarthQuake_LavaExtraction"};

  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    if (lavaExtraction <= 0 || !User()) return;
    SkillPropertyInfo numbers;
    // The lava left at the end has half the multiplier of the quake itself.
    numbers.MulAttackPower = SkillInfo().MulAttackPower() * 0.5;
    UseSkillGroundPos(Self->Position(), "EarthQuake_LavaExtraction", "EarthQuake_LavaExtraction", {.Numbers = &numbers});
  }
};

SKILL_OBJECT(HighlanderNormalAttack) {
  bool applyRegenSPPerHit = false;

  void ChangeHit(HitMessage& hit, FieldObject&) override {
    // Later hits grow stronger by addition: +0 for the first, +0.4 and +0.8 for the next two, +1
    // from the fourth on.
    hit.mulAtkPower += std::clamp((HitCount() - 1) * 0.4, 0.0, 1.0);
    // The first hit finds false and keeps its regeneration; the ones after it are set to 0, so the
    // user is paid once per object.
    if (std::exchange(applyRegenSPPerHit, true)) hit.RegenSPPerHit = 0;
  }
};
SKILL_OBJECT(MurmilloNormalAttack) {
  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.ReduceDefenseRatio *= 0.7; }
};

// Hits on targets with HeadButtAttached_Debuff lengthen the user's CassisCrista, up to five times.
SKILL_OBJECT(HelmButt) {
  ON_CHARACTER(Attack)(HitMessage&, FieldObject& victim) {
    const auto buff = User()->FindBuff("CassisCrista");
    // The count is stored in the buff and not in this object, so it carries on from one strike to
    // the next. Values 0 to 4 pass, which makes five extensions of 2 each.
    const int32_t count = buff ? buff->GetIntOrDefault("HitCount") : 0;
    if (!buff || !victim.HasBuff("HeadButtAttached_Debuff") || count > 4) return;
    buff->LifeTime(buff->LifeTime() + 2);
    buff->Set("HitCount", count + 1);
  }
  ON(Attack_BeforeKill)() {
    if (User()->HasBuffGroup("HeadButtAttach_Buff")) BuffHelper::TryRemoveBuffGroup(User(), "HeadButtAttach_Buff");
  }
};

// Machines: a thrown object becomes an NPC, whose skill has the numbers of its user.

static ScriptLib::Util::Properties OwnerNumbers(FieldObject& user, double mulAttackPower) {
  // Values are taken when the machine is created, so it keeps them if the user's own change later.
  // The machine's skills read them from their User() by these same names, and SkillCasterHandle
  // leads back to the user.
  return {{Sym("OwnerAttackPower"), user.GetOrDefault("AttackPower")},
          {Sym("OwnerMulAttackPower"), mulAttackPower},
          {Sym("OwnerDefense"), user.GetOrDefault("Defense")},
          {Sym("DurationTime"), 15},
          {Sym("SkillCasterHandle"), user.Handle()}};
}

SKILL_OBJECT(BreakingWheel) {
  // huge only picks between two NPCs. reinforce goes into the multiplier, and the others are
  // handed to the wheel as properties.
  FromAbility fireChariot{this, "BreakingWheel_FireChariot"}, rapidlySpin{this, "BreakingWheel_RapidlySpin"},
      huge{this, "BreakingWheel_Huge", FromAbility::Heard}, reinforce{this, "BreakingWheel_Reinforce"}, hell{this, "BreakingWheel_Hell"},
      goddessOffering{this, "BreakingWheel_GoddessOffering"};

  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    const auto user = User();
    // Without a user or its map there is nowhere to build the wheel, and the numbers could not be
    // read either.
    const auto map = user ? user->CurrentMap() : nullptr;
    if (!map) return;
    // Each point of reinforce adds 5 percent: 4 points turn a multiplier of 2 into 2.4.
    auto properties = OwnerNumbers(*user, SkillInfo().MulAttackPower() * (1 + reinforce * 0.05));
    properties.Add(Sym("OwnerMaxHP"), user->MaxHP());
    properties.Add(Sym("FireChariot"), fireChariot * 0.2);
    properties.Add(Sym("RapidlySpin"), rapidlySpin * 0.2);
    properties.Add(Sym("Hell"), double(hell));
    properties.Add(Sym("GoddessOffering"), double(goddessOffering));
    const auto wheel = ScriptLib::Util::CreateNPC(*user, *map, huge > 0 ? "breakingwheelhuge" : "breakingwheel", Self->Position(),
                                                  -Util::MATH::VecToDegree(user->LookDirection()), user->Level(), properties);
    // On maps with the key SanctumWarZone the wheel sides with its user; elsewhere it belongs to
    // LawObject. Creation may yield nothing, hence the test.
    if (wheel) wheel->Faction(map->ContainsKey("SanctumWarZone") ? user->Faction() : Str("LawObject"));
  }
};
SKILL_OBJECT(BreakingWheel_ActiveSkill) {
  void ChangeHit(HitMessage& hit, FieldObject&) override {
    // User() is the wheel here, not the character that threw it. The multiplier stored at its
    // creation replaces the one in the message.
    hit.mulAtkPower = User()->GetOrDefault("OwnerMulAttackPower");
    const double fireChariot = User()->GetOrDefault("FireChariot");
    if (fireChariot <= 0) return;
    hit.buffName = "BreakingWheel_FireChariot";
    hit.buffType = "Normal";
    hit.buffRate = 100;
    hit.buffActivate = true;
    // The strength travels with the hit to the buff: 3 points of the ability were stored as 0.6,
    // and this is what the buff receives. Without the ability the hit's own buff fields stay
    // untouched.
    hit.buffOverrideProps.Set("FireChariot", fireChariot);
  }
};
SKILL_OBJECT(BreakingWheel_Hell) {
  void ChangeHit(HitMessage& hit, FieldObject&) override { hit.NoDamage = true; }
  ON_CHARACTER(Attack_NoDamage)(HitMessage& m, FieldObject& victim) {
    // Other hits of the same wheel must not pull, so the name is compared in full.
    if (m.SkillObjectName != "BreakingWheel_Hell") return;
    Pull(victim, User()->Position(), 1, 1.1);
    m.damage = 0;
  }
};

SKILL_OBJECT(IronMaiden) {
  FromAbility ironMaidenThorns{this, "IronMaiden_Thorns"}, ironMaidenAfterEffect{this, "IronMaiden_AfterEffect"},
      ironMaidenReinforce{this, "IronMaiden_Reinforce"};

  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    const auto user = User();
    const auto map = user ? user->CurrentMap() : nullptr;
    if (!map) return;
    auto properties = OwnerNumbers(*user, SkillInfo().MulAttackPower());
    properties.Add(Sym("AddOwnerMaxHP"), Self->GetIntOrDefault("AddOwnerMaxHP"));
    // Thorns are stored doubled: 3 points give 6. The doubling is done here, so
    // IronMaiden_ActiveSkill passes the value on unchanged.
    properties.Add(Sym("IronMaiden_Thorns"), 2 * ironMaidenThorns);
    properties.Add(Sym("IronMaiden_AfterEffect"), double(ironMaidenAfterEffect));
    properties.Add(Sym("IronMaiden_Reinforce"), double(ironMaidenReinforce));
    // The direction runs from the maiden to its user, unlike the wheel, which takes the user's
    // look direction.
    const double angle = Util::MATH::VecToDegree((user->Position() - Self->Position()).Normalize());
    if (const auto maiden = ScriptLib::Util::CreateNPC(*user, *map, "ironmaiden", Self->Position(), -angle, user->Level(), properties))
      maiden->Faction(user->Faction());
  }
};
// Takes the target into the iron maiden.
SKILL_OBJECT(IronMaiden_ActiveSkill) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    const auto maiden = User();
    const auto map = maiden && target ? maiden->CurrentMap() : nullptr;
    // The maiden is the user of this skill, so its creator has to be found through the stored
    // handle. A missing maiden, target or map ends here too, before the target has been moved.
    const auto caster = map ? map->GetFieldObject(maiden->GetIntOrDefault("SkillCasterHandle")) : nullptr;
    if (!caster) return false;
    // Moves the target to the maiden and keeps its look direction. This comes before the base
    // call, so the hit is built with the target already inside.
    ScriptLib::Util::WarpDest(target, maiden->Position(), target->LookDirection());
    CommonSkillObject::CreateCustomMessage(target, msg);
    Dict<Str, IESProperty> properties{{"SkillCasterHandle", caster->Handle()},
                                      {"CasterAttackPower", maiden->GetIntOrDefault("OwnerAttackPower")},
                                      {"CasterMulAttackPower", maiden->GetOrDefault("OwnerMulAttackPower")}};
    // The names must match those that IronMaiden stored on the NPC. They are copied because the
    // buffs get their numbers from these properties.
    for (const char* name : {"IronMaiden_Thorns", "IronMaiden_AfterEffect", "IronMaiden_Reinforce"})
      properties.Set(name, maiden->GetIntOrDefault(name));
    for (const char* buff : {"IronMaidenDOT", "IronMaiden"})
      BuffHelper::AddWithApply(caster, target, buff,
                               {.applyType = "Force", .casterLevel = 1, .casterHandle = Self->Handle(), .overrideProps = properties});
    return true;
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

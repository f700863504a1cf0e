// FocFieldCharBattle: the start of a skill, and the hits of its skill objects.
#include <algorithm>
#include <limits>

#include "data/IES/IESTable.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/AnimEvents.h"
#include "rules/GameCommon/CombatNames.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace GameCommon;
using GameCommon::CasterState;

// Decides whether a skill may start, prepares its animation times and handles the messages that a
// skill's script creates. OnChangeSkill works in two stages: a refusal before the inventory is set
// leaves the old current skill in place, while a later refusal leaves the new one there without an
// attack. Once all checks pass, or are skipped by force, OverwriteAttackInstance fills in the
// times before the ATTACK state is triggered, so that the state finds them ready.
// SendScriptCustomMessage serves the hits and shares the combat clock with the target code.
bool FocFieldCharBattle::OnChangeSkill(FocSkillInventory& inv, Ptr<SkillInstance> skill, bool forced) {
  FieldObject& owner = *Parent();
  auto caster = owner.SkillCaster();
  if (!caster) {
    Logger::Log::Error("ZoneServerLib",
                       "{0}.{1} - FocSkillCaster 컴포넌트가 있어야 스킬 사용이 가능합니다. Who has no SkillCaster can't use skills.",
                       "FocFieldCharBattle", "OnChangeSkill");
    return false;
  }
  if (!skill) return false;
  const auto state = caster->CasterState();
  if (!forced) {
    if (state != CasterState::None && state != CasterState::Shot && state != CasterState::Walkshot) return false;
    if (!skill->CheckUseSkill()) return false;
  }
  // The skill stays the current one even if it is refused below.
  inv.CurrentSkillInstance(skill);
  if (!forced) {
    // From here on a false result no longer means that nothing changed, because the inventory
    // already holds the new skill.
    if (owner.IsInQuickMove() || owner.IsInKnockback()) return false;
    const Str stance = owner.CurrentStanceName();
    const auto stances = skill->UsableStance();
    // The stance only matters if the character has one and the skill has a list; an empty stance
    // or a null list passes.
    if (!stance.empty() && !stances.IsNull() && !stances.Contains(stance)) return false;
    if (!(skill->SkillType() == ESkillType::NormalAttack ? owner.IsAbleToToAttack() : owner.IsAbleToCastSkill())) return false;
    const auto map = owner.CurrentMap();
    if (map && map->GetBoolOrDefault("IsTown") && !skill->IsTownUsable()) return false;
    const auto target = map && skill->TargetHandle() != 0 ? map->GetFieldObject(skill->TargetHandle()) : nullptr;
    // The target's AI learns of its attacker as soon as the skill starts, before any hit lands. A
    // forced start skips this as well.
    if (auto mind = target ? target->BTHost() : nullptr) mind->StartBattle(owner.Handle());
  }
  OverwriteAttackInstance(*caster, *skill);
  // A skill that is not aimed at the ground takes effect from where its user stands now, so a
  // position left from an earlier use is overwritten.
  if (!IsAimedAtGround(skill->ActiveCondition())) skill->Position(owner.Position());
  // While the caster is channeling, the new skill gets its times and position, but the ATTACK
  // state is not triggered again.
  if (state != CasterState::Channeling) owner.SetStateTrigger(ACTIONFSMSTATE::ATTACK);
  return true;
}

void FocFieldCharBattle::OverwriteAttackInstance(FocSkillCaster& caster, SkillInstance& skill) {
  static const Sym type{"Type"};
  const std::pair<EAnimEventType, int32_t> kinds[] = {{EAnimEventType::Cast, skill.CastAnimCount()},
                                                      {EAnimEventType::Loop, skill.LoopAnimCount()},
                                                      {EAnimEventType::Channeling, skill.ChannelingAnimCount()},
                                                      {EAnimEventType::Shot, skill.ShotAnimCount()}};
  const bool isMonster = Parent()->GetStringOrDefault(type) == "Monster";
  const bool isNormalized = !isMonster && skill.SkillType() == ESkillType::NormalAttack;
  const bool holdsFully = isMonster || skill.SkillType() == ESkillType::Collecting;
  double speed = isMonster ? 1 : skill.BoostSkillSpeed();
  // Speed is a divisor below. The negated comparison also catches NaN, for which every comparison
  // is false, so zero and NaN both become 1.
  if (!(std::abs(speed) > std::numeric_limits<double>::min())) speed = 1;

  for (const auto& [kind, count] : kinds) {
    const Str name = skill.GetAnimEventName(kind, Util::RAND::RangeInt(0, count));
    // A kind without an animation keeps the event it had.
    if (name.empty()) continue;
    const auto animations = caster.AnimList();
    const double length = animations ? animations->GetOrDefault(Format("length_{0}", name)) : 1;
    // Normal attacks of non-monsters are stretched or squeezed to a length of 1 before the speed
    // applies. With a length of 0.8 the scale is 1.25 and AnimLength is 1; at speed 2 SkillLength
    // is 0.5, and ReadMoments gets the factor 0.625, which likewise turns 0.8 into 0.5.
    const double scale = isNormalized && length != 0 ? 1 / length : 1;
    AnimEvent event;
    event.AnimEventType = kind;
    event.AnimLength = scale * length;
    event.SkillLength = event.AnimLength / speed;
    if (const auto table = caster.AnimEventTable()) {
      event.AnimIdspace = table->Id;
      ReadMoments(*table, name, scale / speed, event);
    }
    // Monsters, collecting skills and the cast animation hold for the full length. For the others
    // SkillLength is only the upper limit: with 0.5, a hold of 0.7 becomes 0.5 and one of 0.3
    // stays.
    for (double* hold : {&event.AttackHoldDuration, &event.MoveHoldDuration})
      if (holdsFully || kind == EAnimEventType::Cast || *hold > event.SkillLength) *hold = event.SkillLength;
    skill.SetAnimEvent(kind, event);
  }
}

bool FocFieldCharBattle::CanBeCancelCurrentSkillWhenAI() {
  const auto state = Parent()->CasterState();
  return state != CasterState::Casting && state != CasterState::Charge && state != CasterState::Channeling;
}

void FocFieldCharBattle::SendScriptCustomMessage(FieldObject& targetObj, FocFieldSkill& fieldSkill, int32_t hitIndex, double hitDelay) {
  Ref<MessageBase> message;
  // False means that the script has nothing to do with this hit, so the combat clock runs on. True
  // without a message still restarts the clock, but sends nothing.
  if (!fieldSkill.CreateCustomMessage(&targetObj, message)) return;
  ResetCombatTime();
  if (!message) return;
  if (const auto hit = As<HitMessage>(message)) {
    // The skill's own data, the attacker's handle and the hit's index and delay must be in the
    // message before it goes out; a buff message is passed on as the script made it.
    HitMessageExtensions::OverrideSkillMessage(*hit, Parent()->Handle(), hitIndex, hitDelay, fieldSkill);
    Scripting::HitHelper::Hit(Parent(), &targetObj, *hit);
  } else if (const auto buff = As<AddBuffMessage>(message)) {
    Scripting::BuffHelper::Add(Parent(), &targetObj, *buff);
  } else {
    Logger::Log::Warn("FocFieldCharBattle", "SendScriptCustomMessage unknown messageType : {0}", fieldSkill.Self()->ClassName());
  }
}

}  // namespace ZoneServerLib::Components::Basic

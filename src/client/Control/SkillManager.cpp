/*
 * Keeps the skills that the player has learned, decides when one may replace another, and works
 * out which job slot is active on each button. A use passes the checks in SkillInventory and then
 * goes to the OnChangeSkill handler, which accepts or refuses it. SkillManager::Update must run
 * regularly: it ends the current skill, rebuilds outdated slots and raises OnChangedSlotActivate.
 * LastUsedSkillInstance links the two halves, since slots can depend on the skill used before.
 * Fellows have a simpler inventory of their own, filled once from their properties.
 */
#include "client/Control/SkillManager.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "base/Format.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/Targeting.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/SkillCond.h"

namespace ClientLib {

using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::SkillActivateInfo;
using GameCommon::SkillUsageMessageType;
using GameCommon::UseSkillResult;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

// The skills that the player has learned.

void SkillInventory::Add(const Ref<SkillInstance>& skill) {
  if (FindSkillByHandle(skill->Handle)) {
    Error("SkillInventory", "duplicated skill instance add. {0}", skill->Name());
    return;
  }
  skills_.push_back(skill);
  cooldowns_.Add(*skill);
}

bool SkillInventory::Remove(int32_t skillHandle) {
  return std::erase_if(skills_, [=](const auto& skill) { return skill->Handle == skillHandle; });
}

void SkillInventory::Reset() {
  // Cleared before the handler is called, which therefore finds no current skill; its answer is
  // ignored, as ending can't be refused.
  CurrentSkillInstance = nullptr;
  if (OnChangeSkill) OnChangeSkill(*this, nullptr);
}

void SkillInventory::Clear() {
  // Comes first, so that the handler still finds the learned skills in the inventory.
  Reset();
  LastUsedSkillInstance = nullptr;
  skills_.clear();
  cooldowns_.Clear();
}

// A higher priority interrupts at once. An equal or lower one waits until the attack hold is over:
// with an animation begun at 50 and a hold of 0.4, it is refused before 50.4.
bool SkillInventory::CanBeCancelCurrentSkill(const SkillInstance& nextSkill) const {
  if (!CurrentSkillInstance || nextSkill.Priority() > CurrentSkillInstance->Priority()) return true;
  const auto& player = client_.Player;
  return player && !(client_.Clock->Now() < player->LastAnimUsageTime + player->DelayedAnimEvent.AttackHoldDuration);
}

UseSkillResult SkillInventory::CanBeUseCurrentSkill(Ptr<SkillInstance> nextSkill) const {
  if (!nextSkill) return UseSkillResult::NoInstance;
  if (!CanBeCancelCurrentSkill(*nextSkill)) return UseSkillResult::NotCancelable;
  if (!NoCoolMode && nextSkill->GetRestCooldown(client_.Clock->Now()) > 0) return UseSkillResult::RestCooldown;
  return UseSkillResult::Success;
}

// Doesn't set CurrentSkillInstance itself; the switch is left to the handler. Without a handler
// the result of the check is returned and nothing else happens.
UseSkillResult SkillInventory::UseSkill(Ptr<SkillInstance> nextSkill) {
  const UseSkillResult result = CanBeUseCurrentSkill(nextSkill);
  if (result != UseSkillResult::Success || !OnChangeSkill) return result;
  return OnChangeSkill(*this, nextSkill) ? UseSkillResult::Success : UseSkillResult::NotChangeable;
}

void SkillInventory::UpdateTimer(const FieldObject& caster, double timeTotal, bool casterStateValid) {
  constexpr double kRemembered = 10;  // seconds
  // The last skill is forgotten only while none is current, so a long animation doesn't count
  // against its 10 seconds.
  if (CurrentSkillInstance) {
    // An animation that the tables don't know has no length: NaN, which is over at once.
    if (casterStateValid && !(timeTotal <= caster.LastAnimUsageTime + caster.DelayedAnimEvent.SkillLength)) Reset();
  } else if (LastUsedSkillInstance && timeTotal > LastUsedSkillInstance->LastUsageTime() + kRemembered) {
    LastUsedSkillInstance = nullptr;
  }
}

void SkillManager::Add(const Ref<SkillInstance>& skill) {
  SkillInven.Add(skill);
  areSlotsOutdated_ = true;
}

void SkillManager::Clear() {
  SkillInven.Clear();
  slots_.Reset({});
  OnChangedSlotActivate.Clear();
}

void SkillManager::ForcedUseSkill(std::string_view className) {
  const auto skill = FindSkillByClassName(className);
  // Goes straight to the handler, past the checks for priority and cooldown, and drops its answer.
  if (skill && SkillInven.OnChangeSkill) SkillInven.OnChangeSkill(SkillInven, skill);
}

void SkillManager::Update(double timeStamp, Ptr<FieldObject> player, Ptr<JobInstance> jobInst) {
  if (!player) return;
  const CasterState state = player->CasterState();
  // In other states, such as casting or channeling, the animation's length doesn't end the skill.
  // This runs before the job is looked at, so skills end even while the job is missing.
  SkillInven.UpdateTimer(*player, timeStamp, state == CasterState::Shot || state == CasterState::Walkshot || state == CasterState::None);

  if (!jobInst) return;  // it comes later
  // While the player has no job class the flag stays set, and the rebuild is tried again with the
  // next update.
  const bool isRefreshed = areSlotsOutdated_ && player->JobClass;
  if (isRefreshed) RefreshSkillSets(player->JobClass->ClassName());
  // Must follow the rebuild, so that the new slots are the ones checked. It also runs when a
  // rebuild alone would raise the event, which is then raised once for both.
  const bool isChanged =
      slots_.Update(jobInst->JobLevel(), [&](const SkillActivateInfo& slot) { return CheckSlotActivate(slot, *player); });
  if (isRefreshed || isChanged) OnChangedSlotActivate();
}

// Which skill is on which button.

void SkillManager::RefreshSkillSets(const Str& jobName) {
  if (jobName.empty()) throw ArgumentNullError("jobName");
  // Cleared only after the name was checked, so a throw leaves the slots marked as outdated.
  areSlotsOutdated_ = false;
  std::vector<SkillActivateInfo> slots;
  for (const auto row : IES::IESTableManager::GetByCategory("SkillSlot", jobName)) {
    SkillActivateInfo slot(*row);
    if (!slot.SkillClass) continue;
    const int32_t classId = slot.SkillClass->ClassId();
    SkillAutoCombatSetting& setting = settings_.SkillAutoSettings[classId];
    // Replaces what was in memory with a fresh setting before loading, so that nothing of the old
    // one remains.
    setting = SkillAutoCombatSetting(classId);
    setting.Load();
    // Slots of skills that aren't learned are kept too; only a learned skill gets its button
    // noted.
    if (const auto skill = FindSkillByClassID(classId)) skill->ButtonType = slot.KeyBinding;
    slots.push_back(std::move(slot));
  }
  slots_.Reset(std::move(slots));
}

bool SkillManager::CheckSlotActivate(const SkillActivateInfo& info, const FieldObject& player) const {
  // An unknown operator doesn't restrict.
  const auto holds = [](const std::pair<Str, double>& condition, double percent) {
    constexpr std::string_view kOperators[] = {"lt", "gt", "le", "ge", "eq", "nq"};
    return std::ranges::find(kOperators, condition.first.view()) == std::end(kOperators) ||
           GameCommon::SkillCondUtil::CompareCondition(condition.first, percent, condition.second);
  };
  if (const auto& [name, seconds] = info.PreActionCondition; !name.empty()) {
    const auto skill = FindSkillByClassName(name);
    const auto& last = SkillInven.LastUsedSkillInstance;
    // The named skill must be learned, used less than the given seconds ago, and not followed by
    // another. With a use at 100 and a window of 3, the slot is active at 102 but not at 103. A
    // forgotten last skill doesn't count against it. One never used has a stamp of -99999 and so
    // fails any ordinary window.
    if (!skill || (last && last->ClassName() != name) || !(std::abs(client_.Clock->Now() - skill->LastUsageTime()) < seconds)) return false;
  }
  if (!info.HpPercentageCondition.first.empty() && !holds(info.HpPercentageCondition, player.HP() * 100 / player.MaxHP())) return false;
  // Without an MP pool this condition is passed over, while SkillCondChecker takes such a player
  // as having 0 percent.
  if (!info.MpPercentageCondition.first.empty() && player.MaxMP() > 0 &&
      !holds(info.MpPercentageCondition, player.MP() * 100 / player.MaxMP()))
    return false;
  if (!info.HasBuff.empty() && !player.HasBuff(info.HasBuff)) return false;
  if (info.TargetHasBuff.empty()) return true;
  const auto target = client_.Targets->Main();
  // Without a target the slot stays active; only a target that lacks the buff turns it off.
  return !target || target->HasBuff(info.TargetHasBuff);
}

// The checks run in a fixed order and the first that fails is reported, so a skill that is both
// cooling down and too expensive reports the cooldown. The text names the buff concerned, or on
// success carries the skill's own message.
std::pair<SkillUsageMessageType, Str> SkillManager::IsSkillEnable(ButtonType button) const {
  using enum SkillUsageMessageType;
  const auto nameOf = [](const Str& buff) {
    const auto row = GetClass("Buff", buff);
    return row ? IES::GetName(*row) : Str("");
  };
  const auto skill = FindSkillByInputButton(button);
  if (!client_.Player || !skill) return {Unavaliable, ""};
  const FieldObject& player = *client_.Player;
  if (!SkillInven.NoCoolMode && skill->GetRestCooldown(client_.Clock->Now()) > 0) return {Cooldown, ""};

  // Can't be null here: the skill was found through this same slot.
  const SkillActivateInfo& slot = *slots_.Find(button);
  if (!player.HasStackBuff(slot.HasStackBuff))
    return {HasStackBuff, Format("{0} {1}", nameOf(slot.HasStackBuff.first), slot.HasStackBuff.second)};
  if (!slot.HasBuff.empty() && !player.HasBuff(slot.HasBuff)) return {HasBuff, nameOf(slot.HasBuff)};
  // The attack button and the skill buttons are blocked by different properties of a buff. A buff
  // may exempt single skills by class name, which the loop asks for each blocking buff.
  const auto isForbidden = button == ButtonType::Attack ? &BuffInstance::UnableToAttack : &BuffInstance::UnusableActiveSkill;
  for (const auto& buff : player.BuffList)
    if (((*buff).*isForbidden)() && !buff->CheckIgnoreUnusableActiveSkill(skill->ClassName()))
      return {UnableToAttackByBuff, nameOf(buff->ClassName())};
  if (!slot.TargetHasBuff.empty())
    if (const auto target = client_.Targets->Main(); target && !target->HasBuff(slot.TargetHasBuff))
      return {TargetHasBuff, nameOf(slot.TargetHasBuff)};
  const int32_t cost = skill->ConsumeMP();  // negative for all that the player can have
  // With a maximum of 200, a cost of -1 needs the full 200 MP.
  if (player.MP() < (cost < 0 ? player.MaxMP() : cost)) return {MP, ""};
  return {Success, skill->GetStringOrDefault("MessageWhenUsingSkill")};
}

// Null either if no slot is active on the button or if its skill isn't learned.
Ptr<SkillInstance> SkillManager::FindSkillByInputButton(ButtonType button) const {
  const auto slot = slots_.Find(button);
  return slot ? FindSkillByClassID(slot->SkillClass->ClassId()) : nullptr;
}

// Buttons without a slot are left out, so a position in the result isn't a button number: if
// Skill2 is empty, the second entry belongs to Skill3.
std::vector<int32_t> SkillManager::GetActiveSkillSlots() const {
  using enum ButtonType;
  std::vector<int32_t> classIds;
  for (const ButtonType button : {Skill1, Skill2, Skill3, Skill4, Skill5})
    if (const auto slot = slots_.Find(button)) classIds.push_back(slot->SkillClass->ClassId());
  return classIds;
}

std::vector<Ref<SkillInstance>> SkillManager::GetActiveSkills() const {
  std::vector<Ref<SkillInstance>> skills;
  for (const int32_t classId : GetActiveSkillSlots())
    if (const auto skill = FindSkillByClassID(classId)) skills.push_back(skill);
  return skills;
}

// The id comes from the slot alone, so the skill needn't be learned.
int32_t SkillManager::GetNormalAttackId() const {
  const auto slot = slots_.Find(ButtonType::Attack);
  return slot ? slot->SkillClass->ClassId() : 0;
}

// Fellows.

FellowSkillInventory::FellowSkillInventory(Client& client, FieldObject& owner) : client_(client), owner_(owner) {
  clock_.ClockTime(clock_.TickTime());  // looks with the next update
  // Only the names are used, not the levels. Names without a row are skipped.
  for (const auto& [name, level] : IES::GetStringIntDictionary(owner, "SkillSet")) {
    const auto row = GetClass("Skill", name);
    if (!row) continue;
    // All get the handle 0, so these skills can be told apart only by class id, the key of
    // skills_.
    const auto skill = Ref<SkillInstance>::New(row, 0);
    cooldowns_.Add(*skill);
    skills_[row->ClassId()] = skill;
    // CooldownTime() reads this property, which is filled here from the row's base value.
    skill->Set("CooldownTime", row->GetOrDefault("BaseCooldownTime"));
  }
}

Ptr<SkillInstance> FellowSkillInventory::FindSkillByClassID(int32_t classId) const {
  const auto* skill = skills_.Find(classId);
  return skill ? Ptr<SkillInstance>(*skill) : nullptr;
}

void FellowSkillInventory::Update(double deltaTime_s) {
  // The skills are examined only when the clock fires, not with each call.
  if (!clock_.Update(deltaTime_s)) return;
  const bool isAnyBoosted = std::ranges::any_of(skills_, [this](const auto& entry) { return IsBoosted(*entry.second); });
  owner_.Set("HeadEffectActive", isAnyBoosted ? "eff_exclamation" : "");
}

bool FellowSkillInventory::IsBoosted(const SkillInstance& skill) const {
  const auto& [relation, tag] = skill.BoostByBuffTag;
  if (relation.empty() || skill.GetRestCooldown(client_.Clock->Now()) > 1) return false;
  const auto row = GetClass("RelationGroup", relation);
  if (!row) {
    Error("FellowSkillInventory", "Invalid Data - Skill:{0}, Relation:{1}", skill.ClassName(), relation);
    return false;
  }
  if (!row->GetBoolOrDefault("Enemy")) return row->GetBoolOrDefault("Self") && owner_.HasBuffTag(tag);
  // Looked up by handle each time, as the target may be gone by now; then there is no boost.
  const auto target = client_.GetFieldObject(targetHandle_);
  return target && target->HasBuffTag(tag);
}

}  // namespace ClientLib

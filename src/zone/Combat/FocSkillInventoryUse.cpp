// FocSkillInventory: the use of skills, their end, and reports to the player's client and the
// service.
#include <cmath>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESClass.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace GameCommon;
using GameCommon::CasterState;

static const AnimEvent& PhaseOf(const FieldObject& owner) {
  static const AnimEvent none;
  const auto caster = owner.SkillCaster();
  return caster ? caster->DelayedAnimEvent : none;
}

// Uses.

UseSkillResult FocSkillInventory::UseSkill(Ptr<SkillInstance> skill) {
  if (!skill) return UseSkillResult::NoInstance;
  if (!CanBeCancelCurrentSkill(*skill)) return UseSkillResult::NotCancelable;
  if (HasCooldown(*skill)) return UseSkillResult::RestCooldown;
  if (!IsInSkillRange(*skill)) return UseSkillResult::NotInRange;
  auto battle = Parent()->Battle();
  return !battle || battle->OnChangeSkill(*this, skill, false) ? UseSkillResult::Success : UseSkillResult::NotChangeable;
}
UseSkillResult FocSkillInventory::UseSkillByClassID(int32_t classid) { return UseSkill(FindSkillByClassID(classid)); }
UseSkillResult FocSkillInventory::UseSkillByClassName(std::string_view className) { return UseSkill(FindSkillByClassName(className)); }
UseSkillResult FocSkillInventory::UseSkillByHandle(int32_t handle) { return UseSkill(FindSkillByHandle(handle)); }
UseSkillResult FocSkillInventory::UseSkillByButtonType(ButtonType buttonType) {
  const auto slot = slots_.Find(buttonType);
  if (!slot) return UseSkillResult::NoInstance;
  if (slot->Activated != SkillActivateInfo::Status::Activated) return UseSkillResult::NotSlot;
  return UseSkill(FindSkillByClassID(slot->SkillClass->ClassId()));
}
void FocSkillInventory::ForcedUseSkill(std::string_view className) {
  if (auto battle = Parent()->Battle()) battle->OnChangeSkill(*this, FindSkillByClassName(className), true);
}

bool FocSkillInventory::HasCooldown(SkillInstance& skill) {
  if (noCoolMode_) return false;
  const double now = Parent()->Time_Total();
  if (skill.CooldownActivateType() == ECooldownActivateType::End && Parent()->CurrentAction() == ACTIONFSMSTATE::ATTACK) {
    // The cooldown begins at the skill's end. Until then the skill is blocked, for its animation's time or without limit.
    double hold = 99999;
    if (skill.ActiveType() != CasterState::Channeling) {
      hold = skill.GetAnimEvent(EAnimEventType::Shot).AttackHoldDuration;
    } else if (const double duration = skill.ChannelingDurationTime(); duration > 0.1) {
      hold = duration;
    }
    if (hold + (skill.LastUsageTime() + skill.CooldownTime()) - now > 0) return true;
  }
  return skill.GetRestCooldown(timeTotal_) > 0;
}

bool FocSkillInventory::IsInSkillRange(SkillInstance& skill) {
  constexpr double kTolerance = 1;
  auto battle = Parent()->Battle();
  const auto target = battle ? battle->ChaseTarget() : nullptr;
  if (!target || EqualsIgnoreCase(skill.SkillTargetRelation(), "self")) return true;
  const double range = skill.MaxTargetRange() + kTolerance + target->Radius();
  return Parent()->Position().SqrDistanceTo(target->Position()) <= range * range;
}

// The current skill.

Ptr<SkillInstance> FocSkillInventory::CurrentSkillInstance() { return m_currentSkillInstance.get(); }
void FocSkillInventory::CurrentSkillInstance(Ptr<SkillInstance> value) {
  m_currentSkillInstance = value ? value->shared_from_this() : nullptr;
  if (value) lastUsedSkillInstance_ = m_currentSkillInstance;
}
Ptr<SkillInstance> FocSkillInventory::LastUsedSkillInstance() { return lastUsedSkillInstance_.get(); }
void FocSkillInventory::Reset() { m_currentSkillInstance = nullptr; }

bool FocSkillInventory::HasPassed(double hold) const {
  const auto caster = Parent()->SkillCaster();
  return timeTotal_ >= hold + (caster ? caster->LastAnimUsageTime : 0);
}
bool FocSkillInventory::CanBeCancelCurrentSkill(SkillInstance& next) {
  return !m_currentSkillInstance || next.Priority() > m_currentSkillInstance->Priority() ||
         HasPassed(PhaseOf(*Parent()).AttackHoldDuration);
}
bool FocSkillInventory::CanBeCancelCurrentSkillWhenAI(Ptr<SkillInstance> nextSkill) {
  return !m_currentSkillInstance || HasPassed(PhaseOf(*Parent()).SkillLength);
}
bool FocSkillInventory::MoveCanBeCancelCurrentSkill() { return HasPassed(PhaseOf(*Parent()).MoveHoldDuration); }
bool FocSkillInventory::CancelCurrentSkillByJump() { return HasPassed(PhaseOf(*Parent()).JumpHoldDuration); }
bool FocSkillInventory::CanSkillBeCasted(Ptr<SkillInstance> skillToCast) {
  return skillToCast && CanBeCancelCurrentSkill(*skillToCast) && skillToCast->GetRestCooldown(timeTotal_) <= 0;
}
bool FocSkillInventory::RequestCurrentSkillCancellation() {
  const auto state = Parent()->CasterState();
  if (!m_currentSkillInstance || (state != CasterState::Charge && state != CasterState::Casting) ||
      !m_currentSkillInstance->AllowMoveOnCast())
    return false;
  Reset();
  return true;
}

// Combos.

void FocSkillInventory::SetStartSkill(int32_t key, const Str& className) { m_startSkillClassNames[key] = className; }
Str FocSkillInventory::GetStartSkillName(int32_t key) {
  const Str* name = m_startSkillClassNames.Find(key);
  return name ? *name : Str();
}
int32_t FocSkillInventory::GetHighestTransitionKey() {
  int32_t highest = -1;
  for (const auto& [key, name] : m_startSkillClassNames)
    if (!name.IsNull()) highest = std::max(highest, key);
  return highest;
}
Ptr<SkillInstance> FocSkillInventory::GetNextSkill(int32_t transitionKey) {
  const Str next = m_currentSkillInstance ? m_currentSkillInstance->NextSkillClassName(transitionKey) : Str();
  return FindSkillByClassName(next.empty() ? GetStartSkillName(transitionKey) : next);
}
Str FocSkillInventory::FindNextSkillName(Ptr<SkillInstance> skillInst, int32_t transitionKeyCount) {
  for (int32_t key = 0; key <= transitionKeyCount; ++key)
    if (const Str name = skillInst->NextSkillClassName(key); !name.empty()) return name;
  return {};
}

// The frame.

double FocSkillInventory::TimeTotal() { return timeTotal_; }
bool FocSkillInventory::NoCoolMode() { return noCoolMode_; }
void FocSkillInventory::NoCoolMode(bool value) { noCoolMode_ = value; }

void FocSkillInventory::OnUpdate(double elapsedTime) {
  const auto caster = Parent()->SkillCaster();
  const auto state = Parent()->CasterState();
  if (caster) UpdateTimer(state == CasterState::None || state == CasterState::Shot || state == CasterState::Walkshot);
  // A copy of the pointer, because the script may replace the current skill.
  const auto current = m_currentSkillInstance;
  if (current && !current->OnUpdate(elapsedTime, state) && Parent()->CurrentAction() == ACTIONFSMSTATE::ATTACK) {
    Reset();
    Parent()->SetStateTrigger(ACTIONFSMSTATE::IDLE);
  }
  SendChanges();
  slotsAreUpdated_ = false;
  if (std::exchange(refreshSkillSets_, false)) RefreshSkillSets(m_lastSkillSlotCategoryName);
}

void FocSkillInventory::UpdateTimer(bool isPhaseOver) {
  timeTotal_ = Parent()->Time_Total();
  const auto& caster = *Parent()->SkillCaster();
  if (isPhaseOver && timeTotal_ > caster.DelayedAnimEvent.SkillLength + caster.LastAnimUsageTime) Reset();
}

void FocSkillInventory::SendChanges() {
  if (!Parent()->Client()) return;
  Packet::Message::PKS_ZC_IESOBJECT_UPDATE_LIST packet;
  for (const auto& skill : m_skillInstList)
    if (const auto changes = skill->GetUpdatePacket()) packet.objects.Add(*changes);
  if (packet.objects.empty()) return;
  packet.ownerHandle = Parent()->Handle();
  Parent()->SendPacket(packet);
}

// Saving.

Dict<int32_t, int32_t> FocSkillInventory::GetRemainCooldownSkillList(double time) {
  Dict<int32_t, int32_t> remaining{empty};
  for (const auto& skill : m_skillInstList) {
    // Leaving the zone ends the current skill.
    if (skill->CooldownActivateType() == ECooldownActivateType::End && skill == m_currentSkillInstance &&
        Parent()->CurrentAction() == ACTIONFSMSTATE::ATTACK)
      skill->SetCooldownStamp(Parent()->Time_Total());
    if (const int32_t seconds = ToInt(skill->GetRestCooldown(time)); seconds >= 1) remaining.Set(skill->ClassId(), seconds);
  }
  return remaining;
}

Promise<> FocSkillInventory::SaveData() {
  if (!Parent()) return Promise<>::Rejected(ArgumentNullError("m_parent"));
  const auto cooldowns = GetRemainCooldownSkillList(Parent()->Time_Total());
  const auto client = Parent()->Client();
  const auto service = client ? client->PersistencyClient() : nullptr;
  // Also saves an empty list, else the service would keep the old cooldowns.
  return service ? Promise<>(service->SendUnchecked(Web::QuerySaveSkillCooldown{cooldowns})) : nullptr;
}

}  // namespace ZoneServerLib::Components::Basic

/*
 * Gives buttons their skills as the level and the conditions change. Reset stores the slots,
 * Update judges them and assigns the buttons, and the Find functions search what Update assigned.
 * The buttons point into the stored slots, so these must stay where they are between resets.
 */
#include "rules/GameCommon/SkillSlots.h"

#include "data/IES/IESClass.h"

namespace GameCommon {

void SkillSlots::Reset(std::vector<SkillActivateInfo> slots) {
  // Cleared first, since the entries point at slots that the next line replaces.
  buttons_.clear();
  slots_ = std::move(slots);
}

bool SkillSlots::Update(int32_t jobLevel, const Func<bool(const SkillActivateInfo&)>& isActive) {
  using Status = SkillActivateInfo::Status;
  for (auto& slot : slots_)
    slot.Activated = jobLevel < slot.UnlockJobLevel ? Status::Locked : isActive(slot) ? Status::Activated : Status::Deactivated;

  bool isChanged = false;
  OrderedSet<ButtonType> filled;
  for (auto& slot : slots_) {
    // Add fails for a button that an earlier slot has filled in this pass, so of two active slots
    // on one button the first in order wins.
    if (slot.Activated != Status::Activated || !filled.Add(slot.KeyBinding)) continue;
    auto& onButton = buttons_[slot.KeyBinding];
    if (onButton && onButton->SkillClass == slot.SkillClass) continue;
    onButton = &slot;
    isChanged = true;
  }
  return isChanged;
}

template <class Match>
static Ptr<SkillActivateInfo> FindIn(const SkillSlots::ByButton& buttons, const Match& match) {
  for (const auto& [button, slot] : buttons)
    if (match(*slot->SkillClass)) return slot;
  return nullptr;
}

Ptr<SkillActivateInfo> SkillSlots::Find(ButtonType button) const {
  const auto* slot = buttons_.Find(button);
  return slot ? *slot : nullptr;
}
Ptr<SkillActivateInfo> SkillSlots::Find(int32_t skillId) const {
  return FindIn(buttons_, [&](const IES::IESClass& skill) { return skill.ClassId() == skillId; });
}
Ptr<SkillActivateInfo> SkillSlots::Find(std::string_view skillName) const {
  return FindIn(buttons_, [&](const IES::IESClass& skill) { return skill.ClassName() == skillName; });
}

}  // namespace GameCommon

// The skills on a character's buttons. Several slots may share a button: the first active one
// of them has it.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "rules/GameCommon/SkillData.h"

namespace GameCommon {

class SkillSlots {
 public:
  using ByButton = OrderedMap<ButtonType, Ptr<SkillActivateInfo>>;

  SkillSlots() = default;
  SkillSlots(const SkillSlots&) = delete;

  // Sets the slots of one job or character, in the order of the table. The next update fills the buttons.
  void Reset(std::vector<SkillActivateInfo> slots);
  // `isActive` answers for the conditions of a slot that the level unlocks. True if a button got another skill.
  bool Update(int32_t jobLevel, const Func<bool(const SkillActivateInfo&)>& isActive);

  const std::vector<SkillActivateInfo>& All() const { return slots_; }
  // A button without an active slot keeps the one that it had.
  const ByButton& Buttons() const { return buttons_; }
  // Among those on the buttons; null if there is none.
  Ptr<SkillActivateInfo> Find(ButtonType button) const;
  Ptr<SkillActivateInfo> Find(int32_t skillId) const;
  Ptr<SkillActivateInfo> Find(std::string_view skillName) const;

 private:
  std::vector<SkillActivateInfo> slots_;
  ByButton buttons_;
};

}  // namespace GameCommon

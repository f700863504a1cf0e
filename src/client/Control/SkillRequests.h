// How the player's skills are used: aims, chases, buttons that the automation presses, the range on the ground.
#pragma once

#include "client/Session/Client.h"
#include "client/Session/Subject.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

class SkillRequests final : public Subject {
 public:
  using Subject::Subject;

  // Skills that were asked for, by handle, until the zone answers.

  // Whether the same attack was just asked for, or its skill waits for the answer. If not, this one counts as asked for.
  bool IsDuplicate(int32_t attackId, int32_t attackHandle);
  bool IsWaiting() const { return !waiting_.empty(); }
  bool IsWaitingFor(int32_t skillHandle) const;
  void Await(int32_t skillHandle) { waiting_.push_back(skillHandle); }
  void EndWait(int32_t skillHandle);
  void EndWaits() { waiting_.clear(); }

  // Which skills' buttons are held, by class id.
  void Press(int32_t skillClassId, bool isHeld) { held_[skillClassId] = isHeld; }
  bool IsHeld(int32_t skillClassId) const;
  // The button that the automation used last.
  GameCommon::ButtonType LastButton() const { return lastButton_; }
  void LastButton(GameCommon::ButtonType value) { lastButton_ = value; }

  // Where the player looked when its last skill began: the stick chooses among the objects there.
  Util::Vec2 Direction() const { return direction_; }
  void Direction(Util::Vec2 value) { direction_ = value; }

  // The range on the ground, while the player walks to use a skill. The handle is that of the request to move.
  void ShowRange(int32_t reqHandle, int32_t skillClassId);
  void HideRange(int32_t skillClassId);
  void HideRangeOf(int32_t reqHandle);

  void Forget(Ended what) override;

 private:
  std::vector<int32_t> waiting_;
  int32_t lastAttack_ = 0;
  double lastAttackTime_ = 0;
  OrderedMap<int32_t, bool> held_;
  GameCommon::ButtonType lastButton_{};
  Util::Vec2 direction_;
  int32_t rangeRequest_ = 0, rangeSkill_ = 0;
};

// Asked by the skill inventory to switch to a skill: casts it, or has the player walk to its target first. Whether it was cast.
bool OnChangeSkillKv7(Client& client, Ptr<SkillInstance> skill);

// Presses the skill's button for the automation. While another skill runs it does nothing, unless it is forced to.
void BindBtnAndUseSkill(Client& client, FieldObject& player, SkillInstance& skill, bool forceToUse);
// A charge skill's button; None for all others.
GameCommon::ButtonType GetChargeSkillBindingButton(const Client& client, Ptr<SkillInstance> skill);
// The skill for automatic play: the reserved skill, else the first one of the job's "BT_SkillSet" that fits. Null if there is none.
Ptr<SkillInstance> FindAvailableSkillBySkillSet(const Client& client);
// Whether the automation may choose the skill.
bool CheckAvailableSkill(const Client& client, Ptr<SkillInstance> skill);

// In each frame: let go of charged and channelled skills when it is time.
void AutoCancelChargeSkill(Client& client);
void AutoCancelChannelingSkill(Client& client);
// Automatic play ends: what it has charged is used now.
void LetGoOfChargeSkills(Client& client);

}  // namespace ClientLib

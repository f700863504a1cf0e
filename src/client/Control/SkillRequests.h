// How the player's skills are used: chases, charging, the range on the ground.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Asked by the skill inventory to switch to a skill.
inline bool OnChangeSkillKv7(Client& client, Ptr<SkillInstance> skill) { return false; }
inline bool BindBtnAndUseSkill(Client& client, FieldObject& player, SkillInstance& skill, bool forceToUse) { return {}; }
inline bool CheckAvailableSkill(const Client& client, const SkillInstance& skill) { return {}; }
// Its class id.
inline int32_t GetNormalAttackSkill(const Client& client) { return {}; }
inline void ShowSkillRange(Client& client, int32_t reqHandle, int32_t skillClassId) {}
inline void HideSkillRange(Client& client, int32_t skillClassId) {}

// In each frame.
inline void AutoCancelChargeSkill(Client& client) {}
inline void AutoCancelChannelingSkill(Client& client) {}

}  // namespace ClientLib

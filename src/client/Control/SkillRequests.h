// How the player's skills are used: aims, chases, buttons that the automation presses, the range on the ground.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Asked by the skill inventory to switch to a skill: casts it, or has the player walk to its target first. Whether it was cast.
bool OnChangeSkillKv7(Client& client, Ptr<SkillInstance> skill);
// The player doesn't walk to a skill's target any more.
void EndSkillChase(Client& client);

// Presses the skill's button for the automation. While another skill runs it does nothing, unless it is forced to.
void BindBtnAndUseSkill(Client& client, FieldObject& player, SkillInstance& skill, bool forceToUse);
// A charge skill's button; None for all others.
GameCommon::ButtonType GetChargeSkillBindingButton(const Client& client, Ptr<SkillInstance> skill);
// What the automation uses next: the reserved skill, else the first one of the job's "BT_SkillSet" that fits. Null if there is none.
Ptr<SkillInstance> FindAvailableSkillBySkillSet(const Client& client);
// Whether the automation may choose the skill.
bool CheckAvailableSkill(const Client& client, Ptr<SkillInstance> skill);

// In each frame: let go of charged and channelled skills when it is time.
void AutoCancelChargeSkill(Client& client);
void AutoCancelChannelingSkill(Client& client);

// While the player walks to use a skill. The handle is that of the request to move.
void ShowSkillRange(Client& client, int32_t reqHandle, int32_t skillClassId);
void HideSkillRange(Client& client, int32_t skillClassId);

}  // namespace ClientLib

#include "zone/Combat/FocFieldCharBattle.h"

namespace ZoneServerLib::Components::Basic {

bool FocFieldCharBattle::OnChangeSkill(FocSkillInventory& inv, Ptr<SkillInstance> skill, bool forced) { return {}; }
void FocFieldCharBattle::OverwriteAttackInstance(FocSkillCaster& caster, SkillInstance& skill) {}
bool FocFieldCharBattle::CanBeCancelCurrentSkillWhenAI() { return {}; }
void FocFieldCharBattle::SendScriptCustomMessage(IFieldChar& targetObj, FocFieldSkill& fieldSkill, int32_t hitIndex, double hitDelay) {}

}  // namespace ZoneServerLib::Components::Basic

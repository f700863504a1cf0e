// The hits of skills: makes their messages and delivers them.
#pragma once

#include "base/Ref.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::HitHelper {

// All that the damage depends on, from the user, the skill and the target.
Ref<HitMessage> CreateCommonSkillMessage(FieldObject& user, FocFieldSkill& fieldSkill, FieldObject& target);
// Whether the character wears what the skill needs.
bool CheckUsableSkillEquipmentsCondition(FieldObject& fc, ISkillData& skillData);
// The buff that the hit brings, and those that attach the user to the target.
void SetAttackAddBuffMsgBody(FocFieldSkill& fieldSkill, HitMessage& msgBody);
void SetAttachSkillBuffName(FocFieldSkill& fieldSkill, HitMessage& msgBody);

// A hit that a script makes without a skill. It can't be dodged, blocked or critical.
HitMessage ScriptHit(double damage, GameCommon::EDamageType damageType, GameCommon::ESkillAttribute attribute = {});

// Without a sender or a target nothing happens. Hits that answer hits that answer hits ... end after a few.
void Hit(Ptr<FieldObject> sender, Ptr<FieldObject> target, HitMessage& message);
inline void Hit(Ptr<FieldObject> self, HitMessage& message) { Hit(self, self, message); }

}  // namespace ZoneServerLib::Scripting::HitHelper

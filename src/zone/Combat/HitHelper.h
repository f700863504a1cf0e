// The hits of skills: makes their messages and delivers them.
#pragma once

#include "base/Ref.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::HitHelper {

// The message with all values of the user, the skill and the target.
Ref<HitMessage> CreateCommonSkillMessage(FieldObject& user, FocFieldSkill& fieldSkill, FieldObject& target);
// Sets the buff that the hit brings, and the buffs that attach the user to the target.
void SetAttackAddBuffMsgBody(FocFieldSkill& fieldSkill, HitMessage& msgBody);
void SetAttachSkillBuffName(FocFieldSkill& fieldSkill, HitMessage& msgBody);

// A hit that a script makes without a skill. It can't be dodged, blocked or critical.
HitMessage ScriptHit(double damage, GameCommon::EDamageType damageType, GameCommon::ESkillAttribute attribute = {});

// Does nothing without a sender or a target. A chain of hits that answer each other ends after a few.
void Hit(Ptr<FieldObject> sender, Ptr<FieldObject> target, HitMessage& message);
inline void Hit(Ptr<FieldObject> self, HitMessage& message) { Hit(self, self, message); }

}  // namespace ZoneServerLib::Scripting::HitHelper

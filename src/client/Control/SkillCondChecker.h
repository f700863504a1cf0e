// Whether automatic combat may use a skill now, and when it ends a channelled one.
#pragma once

#include "client/Fwd.h"
#include "rules/GameCommon/SkillCond.h"

namespace ClientLib::SkillCondChecker {

// Of a skill that the player has learned.
bool SkillUseCondition(const Client& client, const GameCommon::SkillCond& cond);
bool ChannelingCancel(const Client& client, const GameCommon::SkillCond& cond);

}  // namespace ClientLib::SkillCondChecker

// Whether automatic combat may use a skill now, and when it ends a channelled one.
#pragma once

#include "client/Fwd.h"
#include "rules/GameCommon/SkillCond.h"

namespace ClientLib {

class SkillCondChecker {
 public:
  void Init(Ptr<FieldObject> owner) { owner_ = owner; }
  bool SkillUseCondition(const GameCommon::SkillCond& cond) { return false; }
  bool ChannelingCancel(const GameCommon::SkillCond& cond) { return false; }

 private:
  Ptr<FieldObject> owner_;
};

}  // namespace ClientLib

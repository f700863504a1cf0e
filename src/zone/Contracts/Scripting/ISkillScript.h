// The script of a skill.
#pragma once

#include "base/Ref.h"
#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class ISkillScript : public ScriptOf<SkillInstance> {
 public:
  using Interface = ISkillScript;
  static constexpr std::string_view Category = "skill";

  virtual void OnInitialize() {}
  virtual void OnRecalcCp() {}

  // A use, step by step.
  virtual bool CheckUseSkill() { return {}; }
  virtual void OnStart() {}
  virtual void OnCastingComplete() {}
  // False ends the skill.
  virtual bool OnUpdate(GameCommon::CasterState currentCasterState) { return {}; }
  virtual void UseSkillMsg(Ptr<SkillUseMessage> msgBody) {}
  virtual void OnEnd() {}
  // Skill objects that replace those of the row, or null.
  virtual Ref<CreateSkillObjects> CreateCustomSkillObjects() { return {}; }
};

}  // namespace ZoneServerLib::Scripting

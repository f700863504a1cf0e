// The base of all skills' scripts: the skill's numbers, the price of a use, and the events
// that tell buffs and abilities of it.
#pragma once

#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Scripting/ISkillScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"

namespace ZoneServerLib::Scripting::Skill {

class SkillBase : public ISkillScript {
 public:
  void OnInitialize() override;
  bool OnUpdate(GameCommon::CasterState currentCasterState) override { return true; }
  void OnRecalcCp() final;
  bool CheckUseSkill() override;
  void OnStart() override;
  // Takes the price of the use. Normal attacks cost nothing.
  void UseSkillMsg(Ptr<SkillUseMessage> msgBody) override;
  void OnEnd() override;

 protected:
  // The character that has and uses the skill.
  Ptr<FieldObject> User() const { return Self() ? Self()->User() : nullptr; }
  // Adds the buff to the user even if it resists.
  void AddBuff(std::string_view buffName, int32_t buffLevel = 1);
};

#define SKILL(Name, ...) SCRIPT_CLASS(SkillBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Skill

// The base of all abilities' scripts. Most answer battle events (see BattleScript.h) or
// change the skills that their row lists:
//
//   ABILITY(FullDraw_SharpAim) {
//     ON(Attack)(HitMessage& hit) { if (Serves(hit.SkillName)) hit.CriticalTrueDamageRatio += 0.15 * lvl() + 0.05; }
//   };
#pragma once

#include <vector>

#include "zone/Contracts/IAbilityInstance.h"
#include "zone/Contracts/ISkill.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/IAbilityScript.h"
#include "zone/Scripts/BattleScript.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Abilities {

class AbilityBase : public IAbilityScript, public BattleScript {
 public:
  void OnInitialize() override;
  void OnChangedLevel() override { OnChanged(); }
  void OnChangedActivate() override { OnChanged(); }
  void OnRemove() override;
  BattleEvents Events() const override { return AnsweredEvents(); }
  void OnApply(Ptr<IFieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) override { Answer(relation, msgId, msgBody); }

 protected:
  // The level, or whether it is active. The same may come again. The base sees to the buff that the row gives to an active ability's
  // owner, and to the MP that the listed skills cost.
  virtual void OnChanged();

  Ptr<IFieldChar> Owner() const;
  int32_t lvl() const { return Self()->Level(); }
  bool IsActivated() const { return Self()->IsActivated(); }
  // The owner's clock, in seconds.
  double Now() const { return Owner()->Time_Total(); }

  // The row's skills.
  const Seq<Str>& SkillNames();
  bool Serves(const Str& skillName) { return SkillNames().Contains(skillName); }
  // Null if the owner has no such skill.
  Ptr<ISkill> FindOwnerSkill(std::string_view skillName) const;
  // What an active ability adds to a number of one of its owner's skills; for 0 it is what the row says for the level. The skill has it
  // after the next "recalcSkillBase".
  void SetOwnerSkillProp(std::string_view skillName, std::string_view propName, double setValue = 0);
  void Recalc(std::string_view msgId) const;

  // On CreateSkillObj: tells the new skill object of the ability.
  void SendApplyAbilitySendMsgBody(const ActiveSkillPropertyMessage& msg, bool IsActivate = true) const;
  // Adds to that buff of the owner's what the row says for the skill of a use or a hit.
  void AddStackBySkills(Ptr<MessageBase> msgBody, std::string_view stackBuffName) const;

 private:
  struct Share {
    Sym name;
    double value;
  };

  Seq<Str> _skillNames;
  std::vector<Share> shares_;  // in its owner's properties, which other abilities change too
};

#define ABILITY(Name, ...) SCRIPT_CLASS(AbilityBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Abilities

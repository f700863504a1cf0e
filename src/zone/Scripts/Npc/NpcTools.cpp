/*
 * Looks up a player's family name and places skills without attack power on behalf of NPC scripts.
 */
#include "zone/Scripts/Npc/NpcTools.h"

#include "zone/Combat/BattleFunc.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/Client.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting {

Str FamilyNameOf(FieldObject& pc) { return pc.Client() ? pc.Client()->FamilyName() : Str(""); }

void AddHarmlessSkill(FieldObject& npc, std::string_view name) {
  const auto numbers = Ref<SkillPropertyInfo>::New();
  numbers->Level = 1;
  // A factor of 0 cancels the attack power however strong the NPC is, so its stats needn't be
  // touched.
  numbers->MulAttackPower = 0.0;
  const auto use = BattleFunc::SetBaseSkillUseInfo(npc);
  use->StartPos = npc.Position();
  use->CreateIndex = 1;
  AddFieldSkill(&npc, name, numbers, name, use);
}

}  // namespace ZoneServerLib::Scripting

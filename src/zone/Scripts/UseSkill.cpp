/*
 * Makes skill objects on the user's map from the rows of a skill and a skill object. The public
 * UseSkill functions differ only in the positions, direction and target that they fill in; they
 * leave quietly if an object they need is null. Use then works out the numbers, applies the
 * caller's changes and hands over to AddFieldSkill, which does nothing for a user without a map.
 */
#include "zone/Scripts/UseSkill.h"

#include "data/IES/IESTableManager.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting {

Ptr<FieldObject> AddFieldSkill(Ptr<FieldObject> owner, std::string_view skillName, const Ref<SkillPropertyInfo>& numbers,
                                std::string_view skillObjectName, const Ref<SkillUseInfo>& use) {
  const auto map = owner ? owner->CurrentMap() : nullptr;
  return map ? map->AddFieldSkill(owner, IES::IESTableManager::GetClass("Skill", skillName), numbers, skillObjectName, use) : nullptr;
}

static void Use(Ptr<FieldObject> user, std::string_view skillName, std::string_view skillObjectName, const Ref<SkillUseInfo>& use,
                const Changes& changes) {
  const auto skill = IES::IESTableManager::GetClass("Skill", skillName);
  const auto skillObject = IES::IESTableManager::GetClass("SkillObject", skillObjectName);
  // Both names must have a row in their tables, since the rows are dereferenced here.
  const auto numbers = BattleFunc::SetBaseSkillPropInfo(*skill, *skillObject);
  // The changes come last, so that they win over the numbers of the rows and over what the calling
  // function has put into use.
  if (changes.Numbers) numbers->Override(*changes.Numbers);
  if (changes.Use) use->Override(*changes.Use);
  AddFieldSkill(user, skillName, numbers, skillObjectName, use);
}

void UseSkillExistTarget(Ptr<FieldObject> user, Ptr<FieldObject> mainTarget, std::string_view skillName, std::string_view skillObjectName,
                         const Changes& changes) {
  if (!user || !mainTarget) return;
  const auto use = BattleFunc::SetBaseSkillUseInfo(*user);
  // Start and ground are the same point, so the object begins where it is to act.
  use->StartPos = mainTarget->Position();
  use->GroundPos = mainTarget->Position();
  use->MainTargetHandle = mainTarget->Handle();
  Use(user, skillName, skillObjectName, use, changes);
}

void UseProjectileSkillOnTarget(Ptr<FieldObject> user, Ptr<FieldObject> startObject, Ptr<FieldObject> target, std::string_view skillName,
                                std::string_view skillObjectName, const Changes& changes) {
  if (!user || !startObject || !target) return;
  const auto use = BattleFunc::SetBaseSkillUseInfo(*user);
  use->StartPos = startObject->Position();
  // Only the direction counts, not the distance: from (1, 2) to (4, 6) the difference (3, 4)
  // becomes (0.6, 0.8).
  use->StartDir = (target->Position() - startObject->Position()).Normalize();
  use->MainTargetHandle = target->Handle();
  // With a GroundPos the object would fly there first.
  use->GroundPos = std::nullopt;
  Use(user, skillName, skillObjectName, use, changes);
}

void UseSkillGroundPos(Ptr<FieldObject> user, Vec2 position, std::string_view skillName, std::string_view skillObjectName,
                       const Changes& changes) {
  if (!user) return;
  const auto use = BattleFunc::SetBaseSkillUseInfo(*user);
  // No target handle is set here; it stays as SetBaseSkillUseInfo left it.
  use->StartPos = position;
  use->GroundPos = position;
  Use(user, skillName, skillObjectName, use, changes);
}

}  // namespace ZoneServerLib::Scripting

// A copy of a skill at the time of its use. Skill objects and hits keep it, so later changes of
// the character's skill don't reach a shot on its way.
#pragma once

#include "base/Ref.h"
#include "zone/Contracts/SkillPropertyInfo.h"

namespace ZoneServerLib {

class SkillData final {
 public:
  // The row's columns, which copies share.
  struct Columns;

  // Shared, not copied.
  Ref<SkillPropertyInfo> Info;

  SkillData(const IESClass& row, const Ref<SkillPropertyInfo>& info);
  SkillData(const Ref<Columns>& columns, const Ref<SkillPropertyInfo>& info);
  SkillData(const SkillData&);
  SkillData& operator=(const SkillData&);
  ~SkillData();

  bool AbilitySkillObject() const { return Info->AbilitySkillObject; }
  int32_t ClassId() const;
  Str ClassName() const;
  Str Group() const;
#define SKILL_NUMBER(Type, Name) Type Name() const;
#include "zone/Contracts/SkillNumbers.def"

 private:
  Ref<Columns> columns_;
};

// Keys of the lists of properties that are sent to a player's client for objects that aren't on the map themselves.
namespace LookUpKey {
inline constexpr std::string_view FamilyProperty = "FamilyProperty", Ability = "Ability", Buff = "Buff", Companion = "Companion",
                                  Job = "Job", Vidaru = "Vidaru", Craft = "Craft", Quest = "Quest", CraftQuest = "CraftQuest";
Str Item(ItemTypes itemType);
// Channelled skills have a list of their own.
Str Skill(GameCommon::CasterState casterState);
}  // namespace LookUpKey

}  // namespace ZoneServerLib

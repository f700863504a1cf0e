/*
 * Reads the rows of a skill set into SkillCond values and provides the comparison for their
 * operators. GetSkillSet builds the conditions of a set on its first request and answers later
 * ones from its cache. Columns that pack pairs, lists or dictionaries into text are parsed in the
 * constructor, so checking a condition in combat needs no parsing.
 */
#include "rules/GameCommon/SkillCond.h"

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/TableNames.h"

namespace GameCommon {

SkillCond::SkillCond(const IES::IESClass& row)
    : ClassId(row.ClassId()),
      SkillName(row.GetStringOrDefault("SkillName")),
      HPPercentageCondition(GetStringStringDoublePairDictionary(row, "ActivateCondition_HP")),
      MPPercentageCondition(GetStringStringDoublePairDictionary(row, "ActivateCondition_MP")),
      RelationsAndNumbersNearbyChecklist(base::empty),
      RelationsAndBuffsNearbyChecklist(GetStringListDictionary(row, "RelationsAndBuffsNearbyChecklist")),
      RelationsAndNoBuffsNearbyChecklist(GetStringListDictionary(row, "RelationsAndNoBuffsNearbyChecklist")),
      TargetPropertyChecklist(GetStringDictionary(row, "TargetPropertyChecklist")),
      HasStackBuff(Util::StringParserNew::ToStringInt(row.GetStringOrDefault("ActivateCondition_HasStackBuff"))),
      IsTargetInRange(row.GetIntOrDefault("ActivateCondition_IsTargetInRange")),
      HitCondition(Util::StringParserNew::ToDoubleInt(row.GetStringOrDefault("HitCondition"))),
      TargetedAtMe_count(row.GetIntOrDefault("TargetedAtMe_count")),
      TargetedAtOwner_count(row.GetIntOrDefault("TargetedAtOwner_count")),
      CombinationSkillList(GetStringArray(row, "CombinationSkillList")),
      UnusedFirstAttack(row.GetBoolOrDefault("UnusedFirstAttack")),
      Channeling_MaxDuration(row.GetOrDefault("Channeling_MaxDuration")),
      Channeling_MaxCount(row.GetIntOrDefault("Channeling_MaxCount")),
      Channeling_CancelMP(Util::StringParserNew::ToStringInt(row.GetStringOrDefault("Channeling_CancelMP"))),
      Channeling_CancelHP(Util::StringParserNew::ToStringInt(row.GetStringOrDefault("Channeling_CancelHP"))) {
  for (const auto& [relation, text] : GetStringDictionary(row, "RelationsAndNumbersNearbyChecklist")) {
    // Entries whose text isn't a number, or is zero or less, demand nothing and are left out. From
    // Enemy with "3" and Friend with "0", only Enemy with 3 remains.
    if (int32_t number; TryParse(text, number) && number > 0) RelationsAndNumbersNearbyChecklist.Set(relation, number);
  }
}

namespace SkillCondUtil {

Seq<SkillCond> GetSkillSet(std::string_view btSkillSetName) {
  // Shared by all callers and not locked.
  static OrderedMap<Str, Seq<SkillCond>> sets;
  // The entry is made before the rows are read, so a name without rows is remembered as an empty
  // set and not searched again.
  const auto [set, isNew] = sets.TryAdd(btSkillSetName, Seq<SkillCond>(base::empty));
  if (isNew) {
    for (const auto row : IES::IESTableManager::GetByCategory(ServiceCommon::IESNames::TableNames::BT_SkillSet, btSkillSetName)) {
      set->Add(SkillCond(*row));
    }
  }
  return *set;
}

bool CompareCondition(std::string_view compareCondition, double currentValue, double compareValue) {
  // Only NaN differs from itself. It counts as 0, so "lt" against 30 holds for it. A compareValue
  // that is NaN isn't replaced.
  if (currentValue != currentValue) currentValue = 0;
  if (compareCondition == "lt") return currentValue < compareValue;
  if (compareCondition == "gt") return currentValue > compareValue;
  if (compareCondition == "le") return currentValue <= compareValue;
  if (compareCondition == "ge") return currentValue >= compareValue;
  if (compareCondition == "eq") return currentValue == compareValue;
  // Not the same as !=: if compareValue is NaN, both comparisons are false, so "nq" fails like the
  // other operators, while != would be true.
  if (compareCondition == "nq") return currentValue < compareValue || currentValue > compareValue;
  return false;
}

}  // namespace SkillCondUtil
}  // namespace GameCommon

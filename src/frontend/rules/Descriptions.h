// Descriptions of skills, buffs and items, whose texts name values and hold formulas:
//
//   "Deals {PlayerAttackPower} damage, [(ROUNDUP,1):{Ratio} * {Level}]% more at night."
//
// In braces stands a property of the row itself, "Level", "Rank", one of the player's status ("PlayerLevel", "PlayerAttackPower", "MaxHP",
// "RegenHP"), or a row of another table, whose name it becomes: "{Buff:Poison}".
#pragma once

#include "base/Dict.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

// Only the row's own properties, in a colour ("ffcb5d") if there is one.
Str GetDescriptionStringProperty(const IES::IPropertyView& row, std::string_view column = "Description1", std::string_view tagColor = {});
Str GetDescriptionStringFormat(const IES::IPropertyView& row, std::string_view description, std::string_view tagColor = {});

// With formulas, in a colour of their own if `isTagColor` is true. The status is that of the target, if there is one.
Str GetDescriptionCalcProperty(const IES::IPropertyView& row, std::string_view column = "Description1", int32_t level = 1,
                               bool isTagColor = false);
Str GetDescriptionCalcPropertyWithTarget(const IES::IPropertyView& row, std::string_view column = "Description1", int32_t level = 1,
                                         int32_t rank = 1, bool isTagColor = false, Ptr<const IES::IPropertyView> target = nullptr);
Str GetDescriptionValueFormat(const IES::IPropertyView& row, std::string_view description, int32_t level, int32_t rank, bool isTagColor,
                              Ptr<const IES::IPropertyView> target = nullptr);
// The effect of eating it.
Str GetBuffDescriptionForFamilyItem(const IES::IPropertyView& familyItem);
// All that there is to say of a skill or an ability, a line for each subject.
Str GetSkillDesc(const IES::IPropertyView& skill, int32_t level, int32_t rank, Ptr<const IES::IPropertyView> target = nullptr);

// The value as the stat sheet shows it: "1.50", "80%"
Str GetStatValue(std::string_view statName, double value);
// By its row of "Stat".
Str GetStatValue(Ptr<const IES::IESClass> stat, double value);

// "+5", "-3"
Str Signed(double value);
// Bonuses by their names in "CP": "(HP +20, Accuracy -3)"
Str GetCPDescriptionBracket(const Dict<Str, int32_t>& bonuses);
// A line each, with a line break behind it.
Str GetCPDescriptionAddLine(const Dict<Str, int32_t>& bonuses);

#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/Tables.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"

using namespace ZoneServerLib;

namespace {

std::string Changes(const Dict<Str, bool>& list) {
  std::string text;
  for (auto& [name, changed] : list) (text += changed ? "+" : "-") += std::string(name) + " ";
  return text;
}

}  // namespace

TEST(SkillPropertyInfo, CountsWhatChangesAValue) {
  SkillPropertyInfo info;
  EXPECT_EQ(Changes(info.ChangedList()), "");

  const std::optional<double> none;
  for (auto [value, changed] : {std::pair{std::optional(0.0), true}, {std::optional(0.0), false}, {none, true}}) {
    SkillPropertyInfo next(info);
    next.MulAttackPower.ForgetChange();
    next.MulAttackPower = value;
    EXPECT_EQ(next.MulAttackPower.IsChanged(), changed) << value.value_or(-1);
    info = next;
  }

  SkillPropertyInfo texts;
  texts.BuffName = Str();
  EXPECT_FALSE(texts.BuffName.IsChanged());
  texts.BuffName = "";
  EXPECT_TRUE(texts.BuffName.IsChanged());
  texts.BuffName.ForgetChange();
  texts.BuffName = "";
  EXPECT_FALSE(texts.BuffName.IsChanged());
}

TEST(SkillPropertyInfo, TakesTheNumbersOfAUse) {
  const Tests::Tables tables{
      "<idspace id='Skill'><class ClassId='7' ClassName='Slash' ActiveCondition='target' ActiveType='Shot'/></idspace>"};
  const auto numbers = Ref<SkillPropertyInfo>::New();
  numbers->MulAttackPower = 150.0;
  numbers->BuffName = "Bleeding";
  const SkillPropertyInfo info(SkillData(*IES::IESTableManager::GetClass("Skill", 7), numbers));
  EXPECT_EQ(info.Level->value(), 1);
  EXPECT_EQ(info.MulAttackPower->value(), 150);
  // A 0 is a change to an unset value, but not to a plain one.
  EXPECT_TRUE(info.HealPower.IsChanged());
  EXPECT_TRUE(info.AutoUseTargetRange.IsChanged());
  EXPECT_FALSE(info.SkillAttribute.IsChanged());
  EXPECT_FALSE(info.CastingDuration.IsChanged());
  EXPECT_FALSE(info.AbilitySkillObject.IsChanged());

  SkillPropertyInfo other;
  other.Override(SkillPropertyInfo(info, true));
  EXPECT_EQ(Changes(other.ChangedList()), "");
  other.Override(info);
  EXPECT_EQ(other.BuffName.Value(), "Bleeding");
}

TEST(SkillPropertyInfo, OverridesOnlyWhatWasSetAndHasAValue) {
  SkillPropertyInfo base, changes;
  base.HealPower = 5.0;
  base.BuffName = "Haste";
  changes.MaxTargetRange = 8.0;
  changes.HealPower = 1.0;
  changes.HealPower = std::nullopt;
  base.Override(changes);
  EXPECT_EQ(base.MaxTargetRange->value(), 8);
  EXPECT_EQ(base.HealPower->value(), 5);
  EXPECT_EQ(Changes(base.ChangedList()), "+MaxTargetRange +BuffName +HealPower ");
}

TEST(SkillUseInfo, TellsListsApartByIdentity) {
  SkillUseInfo info;
  Seq<int32_t> handles{1, 2};
  info.HitExclusionList = handles;
  info.HitExclusionList.ForgetChange();
  info.HitExclusionList = handles;
  EXPECT_FALSE(info.HitExclusionList.IsChanged());
  info.HitExclusionList = handles.Copy();
  EXPECT_TRUE(info.HitExclusionList.IsChanged());
}

TEST(SkillUseInfo, CopiesHaveListsOfTheirOwn) {
  SkillUseInfo info;
  info.HitExclusionList = {1, 2};
  info.MainTargetHandle = 9;
  SkillUseInfo copy(info, true);
  EXPECT_EQ(Changes(copy.ChangedList()), "-MainTargetHandle -HitExclusionList ");

  Seq<int32_t> longer = copy.HitExclusionList;
  longer.Add(3);
  copy.HitExclusionList = longer;
  EXPECT_EQ(info.HitExclusionList->size(), 2u);
  EXPECT_EQ(Changes(copy.ChangedList()), "-MainTargetHandle +HitExclusionList ");
}

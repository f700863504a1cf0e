#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "frontend/hud/Recommendations.h"
#include "tests/support/Play.h"
#include "tests/support/Tables.h"

namespace {

// The hero is a recruit of level 1 with a sword of grade 1.
TEST(Recommendations, AreTheFirstOfEachGroupThatApply) {
  Tests::Play play;
  play.Enter();
  ClientLib::Client& client = play->Client;
  client.Character->Equip(0, client.ItemInventory->FindByClassName("ShortSword")->Handle);
  // In place of the game's own.
  constexpr IES::IESParseOptions kReplace{IES::IESParseOptions::ResolveAction::Replace, IES::IESParseOptions::ResolveAction::Replace,
                                          IES::IESParseOptions::ResolveAction::Replace};
  for (const char* name : {"RecommendLevelSheet", "RecommendCondition"})
    IES::IESTableManager::AddTable(Ref<IES::IESTable>::New(name), kReplace);
  const Tests::Tables tables{R"(<idspace id="RecommendLevelSheet">
      <class ClassId="1" ClassName="Level1" Away="Moon" Better="S:1" Same="N:1" Odd="X:9"/></idspace>)",
                             R"(<idspace id="RecommendCondition">
      <class ClassId="1" ClassName="OfOthers" GroupName="Field" StatusChecker="Field" LevelSheet="Away" ValidateJob="Mage"/>
      <class ClassId="2" ClassName="NotYet" GroupName="Field" StatusChecker="Field" LevelSheet="Nowhere"/>
      <class ClassId="3" ClassName="Unknown" GroupName="Field" StatusChecker="Sing" LevelSheet="Away"/>
      <class ClassId="4" ClassName="Field" GroupName="Field" StatusChecker="Field" LevelSheet="Away" RecommendTitle="Go to {0}"/>
      <class ClassId="5" ClassName="TooLate" GroupName="Field" StatusChecker="Field" LevelSheet="Away"/>
      <class ClassId="6" ClassName="Bare" GroupName="Items" StatusChecker="EquipBoots" LevelSheet="Better"/>
      <class ClassId="7" ClassName="Enough" GroupName="Items" StatusChecker="EquipWeapon" LevelSheet="Same"/>
      <class ClassId="8" ClassName="Odd" GroupName="Items" StatusChecker="EquipWeapon" LevelSheet="Odd"/>
      <class ClassId="9" ClassName="Weapon" GroupName="Items" StatusChecker="EquipWeapon" LevelSheet="Better" RecommendTitle="A better {0}"/>
      </idspace>)"};
  const auto titles = [] {
    std::string titles;
    for (const auto& each : RecommendContents::Recommend()) titles += Format("{0}: {1}. ", each.Group, each.TitleText);
    return titles;
  };
  EXPECT_EQ(titles(), "Field: Go to Moon. Items: A better Short sword. ");
  client.Character->Equip(0, 0);
  EXPECT_EQ(titles(), "Field: Go to Moon. ") << "what lies in the bag isn't improved";
}

}  // namespace

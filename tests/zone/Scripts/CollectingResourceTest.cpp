/*
 * Puts a herb on a test map, gives it a drop list and calls the reward handler of its script, then
 * compares the reward packets that the client gets, turned into text, with what is expected. The
 * engine's local switch decides which drop column counts. The cases share one herb and one player,
 * so columns and limits used by earlier cases still hold in later ones.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Contracts/DropGenerator.h"
#include "zone/Contracts/Scripting/ICollectingResourceScript.h"

using namespace ZoneServerLib;

namespace {

TEST(CollectingResource, LocalPlayHasItsOwnDropsAndLimits) {
  Tests::Owner owner;
  owner.Data.Add(
      R"(<idspace id="CollectingResource" partial="true"><class ClassId="101" ClassName="Bare" Script="Resource_Herb" Faction="Neutral" BaseMaxHP="1"/></idspace>)");
  owner.Rewards.Load({.StartTime = DateTime::UtcNow().Ticks()});
  DropGenerator::Inst() = Tests::Always(0.5);
  FieldObject& herb = owner.Add("CollectingResource", "Bare", {1, 0});
  EXPECT_EQ(herb.MaxHP(), 1);
  const auto collect = [&] {
    owner.Client.Received.clear();
    dynamic_cast<Scripting::ICollectingResourceScript&>(*herb.ScriptClass()).OnReward(&owner.Player);
    std::string text;
    for (const auto& reward : owner.Client.Take<Packet::Message::PKS_ZC_REWARD>())
      for (const auto& [item, count] : reward.rewardItems)
        text += Format("{0}:{1} ", IES::IESTableManager::GetClass("Item", item)->ClassName(), count);
    return text;
  };
  // With draws fixed at the middle, a rate of 5001 wins and 5000 loses. The entry Nothing adds no
  // item even at the full rate.
  const struct {
    bool isLocal;
    const char *column, *drops, *reward;
  } cases[] = {
      {true, "DropItem", "{Ore:10000}", ""},  // for zone servers only
      {true, "DropItem_Local", "{Ore:5001;Potion:10000;Nothing:10000}", "Ore:1 "},  // nothing is left of the potions' limit
      {true, "DropItem_Local", "{Ore:5000}", ""},
      {false, "DropItem", "{Potion:10000;Ore:0}", "Potion:1 "},
  };
  for (const auto& each : cases) {
    owner.Engine.IsLocal(each.isLocal);
    herb.Set(each.column, each.drops);
    EXPECT_EQ(collect(), each.reward) << each.column << each.drops;
  }
}

}  // namespace

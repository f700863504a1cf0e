/*
 * Checks how item stacks grow, merge, shrink and get used up in the zone while a service confirms
 * or refuses the changes later. The zone changes a count at once and asks the service to add the
 * difference; a refusal takes it back. Held before Settle therefore shows the zone's own view, and
 * after Settle it has to equal Stored. Both give names, with a count unless it is 1, and then the
 * money, as in "Ore:99 Sword 0$".
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/Idspace.h"
#include "services/LocalServices/Rules.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/DataObject.h"

using namespace Packet::Message;
using namespace ZoneServerLib;
using GameCommon::ItemUseResponse;

namespace {

struct ItemCountsTest : testing::Test {
  Tests::Owner owner;
  FocItemInventory& items = owner.Items;

  ItemCountsTest() { owner.Rewards.Load({.StartTime = DateTime::UtcNow().Ticks()}); }
  bool Win(std::string_view item, int32_t count, bool overstack = false) {
    return items.CreateItemByHuntAndCollect(item, {}, overstack, count);
  }
  template <class Command>
  void Refuse() {
    // A default-constructed response reports no success, so the service refuses each such command
    // from here on.
    owner.Service.On<Command>([](LocalServices::Account&, const Command&) { return typename Command::Response(); });
  }
};

TEST_F(ItemCountsTest, WhatIsWonAndUsedAddsUpUntilItIsStored) {
  int32_t asked = 0;
  owner.Give("Ore", 90);
  const ItemPtr potions = owner.Give("Potion", 3);
  owner.Service.On<Web::QueryAddCharacterItemCount>([&](LocalServices::Account&, const Web::QueryAddCharacterItemCount&) {
    ++asked;
    // Accepts the change without applying it to the account, so this test can't compare Held with
    // Stored.
    return Web::QueryAddCharacterItemCount::Response{{true}};
  });
  // Both gains fit, as 90 + 4 + 5 = 99 fills the stack. With no Settle between them they reach the
  // service as a single request.
  EXPECT_TRUE(Win("Ore", 4));
  EXPECT_TRUE(Win("Ore", 5));
  EXPECT_EQ(owner.Held(), "Ore:99 Potion:3 0$");
  owner.Settle();
  EXPECT_EQ(asked, 1);
  EXPECT_TRUE(Win("Ore", 1));  // no room in the stack
  EXPECT_EQ(owner.Held(), "Ore Ore:99 Potion:3 0$");
}

TEST_F(ItemCountsTest, ARefusedCountIsTakenBack) {
  LogLines log;
  const ItemPtr ore = owner.Give("Ore", 5);
  Refuse<Web::QueryAddCharacterItemCount>();
  Win("Ore", 4);
  // The gain shows before the service has answered: 5 + 4 = 9. Only the refusal brings it back to
  // 5.
  EXPECT_EQ(ore->StackCount(), 9);
  owner.Settle();
  EXPECT_EQ(owner.Held(), "Ore:5 0$");
}

TEST_F(ItemCountsTest, StacksMergeWithAllThatIsInThem) {
  owner.Give("Ore", 40);
  // The first stack has room for 59 of these 70, so a second stack arises and the two have to be
  // merged.
  Win("Ore", 70);
  // Items are won while the service merges the two stacks.
  for (int32_t i = 0; i < 30; ++i) {
    owner.Persistency.Update();
    owner.Frame(0.1);
    if (i % 5 == 0) Win("Ore", 1);
  }
  owner.Settle();
  // 40 + 70, and one more at i = 0, 5, 10, 15, 20 and 25, make 116: a full stack of 99 and one of
  // 17.
  EXPECT_EQ(items.GetItemStackCount("Ore"), 116);
  EXPECT_EQ(owner.Held(), "Ore:17 Ore:99 0$");
  EXPECT_EQ(owner.Stored(), owner.Held());
}

TEST_F(ItemCountsTest, TheClientHearsOfTheLargerStackBeforeTheOtherOneGoes) {
  owner.Give("Ore", 2);
  owner.Client.Received.clear();
  owner.Give("Ore", 3);
  std::string heard;
  // The order matters for what the player sees. Were the removal to come first, the client would
  // be short of the merged ores for a moment.
  for (const auto& packet : owner.Client.Received) {
    const auto* update = dynamic_cast<const PKS_ZC_IESOBJECT_UPDATE*>(packet.get());
    if (dynamic_cast<const PKS_ZC_IESOBJECT_REMOVE*>(packet.get())) heard += "removed ";
    if (update && update->obj->idspace == GameCommon::EIdspace::Item) heard += "changed ";
  }
  EXPECT_EQ(heard, "changed removed ");
}

TEST_F(ItemCountsTest, AFullBagTakesOnlyWhatFitsAStack) {
  // The old table goes first so that the one row added below decides. The player's
  // MaxInventorySlot 2 picks it and leaves two slots, which the ore and the sword fill.
  IES::IESTableManager::Drop("MaxInventorySlot");
  owner.Data.Add("<idspace id='MaxInventorySlot'><class ClassId='2' ClassName='Two' MaxSlotCount='2'/></idspace>");
  owner.Player.Set("MaxInventorySlot", 2);
  owner.Give("Ore", 98);
  owner.Give("Sword");
  // This ore brings 98 to 99 and needs no slot. The next one would need a new stack and fails.
  EXPECT_TRUE(Win("Ore", 1));
  EXPECT_FALSE(Win("Ore", 1));
  EXPECT_FALSE(Win("Sword", 2));
  EXPECT_FALSE(Win("Nothing", 1));
  // With overstack set the slot limit doesn't hold, so a third entry fits into a bag of two.
  EXPECT_TRUE(Win("Sword", 1, true));
  owner.Settle();
  EXPECT_EQ(owner.Held(), "Ore:99 Sword Sword 0$");
  EXPECT_EQ(owner.Stored(), owner.Held());
}

TEST_F(ItemCountsTest, InsideTheClientTheCapsCutWhatIsWon) {
  owner.Engine.IsLocal(true);
  EXPECT_TRUE(Win("Ore", 45));
  EXPECT_TRUE(Win("Ore", 10));
  EXPECT_TRUE(Win("Ore", 10));  // nothing is left up to the cap, which isn't a failure
  EXPECT_EQ(items.GetItemStackCount("Ore"), 50);
  // All seven wins report success, yet five swords remain, because what exceeds the cap is dropped
  // without a failure. The potion below isn't given at all and does report one.
  for (int32_t i = 0; i < 7; ++i) EXPECT_TRUE(Win("Sword", 1));
  EXPECT_EQ(items.GetItemStackCount("Sword"), 5);
  EXPECT_FALSE(Win("Potion", 1));
}

TEST_F(ItemCountsTest, PotionsHealAndAreUsedUp) {
  const ItemPtr potions = owner.Give("Potion", 2);
  const int32_t handle = potions->Handle();
  EXPECT_EQ(items.UseItem(handle), ItemUseResponse::FAILED_INVALID_STATE);  // in full health
  owner.Player.HP(10);
  EXPECT_EQ(items.UseItem(handle), ItemUseResponse::SUCCESS);
  // One potion heals 80, so 10 becomes 90.
  EXPECT_EQ(owner.Player.HP(), 90);
  // Starts the group's cooldown rather than clearing it: afterwards 10 are left and it hasn't
  // passed. The next UseItem succeeds all the same.
  items.ResetGroupItemCooldown(*potions);
  EXPECT_FALSE(items.IsItemCooldownPassed(*potions));
  EXPECT_EQ(items.GetGroupItemCooldown(*potions), 10);
  EXPECT_EQ(items.UseItem(handle), ItemUseResponse::SUCCESS);
  // Both potions are used up, so the handle fails before Settle has let the service catch up.
  EXPECT_EQ(items.UseItem(handle), ItemUseResponse::FAILED);
  owner.Settle();
  EXPECT_EQ(owner.Stored(), "0$");
  EXPECT_EQ(owner.Held(), "0$");
}

TEST_F(ItemCountsTest, SomeItemsAreNotUsed) {
  owner.Data.Add(R"(<idspace id="Item">
    <class ClassId="101" ClassName="ForTheYoung" Script="ItemBase" Group="Consume" UsableMaxLevel="2" ExpireTime="1"/>
    <class ClassId="102" ClassName="Old" Script="ItemBase" Group="Consume" ExpireTime="1"/></idspace>)");
  owner.Player.Set("Exp", 700);  // level 3
  // Each row names the check that stops the item. ForTheYoung has the same ExpireTime as Old but
  // fails for its level, so the level is checked before the expiry.
  const std::pair<const char*, ItemUseResponse> cases[] = {
      {"Ore", ItemUseResponse::FAILED},
      {"Box", ItemUseResponse::FAILED_USABLE},
      {"ForTheYoung", ItemUseResponse::ABOVE_USAGE_LEVEL},
      {"Old", ItemUseResponse::FAILED_TIME_EXPIRED},
  };
  for (const auto& [name, expected] : cases) EXPECT_EQ(items.UseItem(owner.Give(name)->Handle()), expected) << name;
  const ItemPtr crystal = owner.Give("Soul_Crystal");
  crystal->Set("UsableMaxLevel", 2);
  // The player is above this item's level limit too, but the crystal answers with an invalid state
  // instead of ABOVE_USAGE_LEVEL.
  EXPECT_EQ(items.UseItem(crystal->Handle()), ItemUseResponse::FAILED_INVALID_STATE);
  EXPECT_EQ(items.UseItemAll(owner.Give("Potion")->Handle()), ItemUseResponse::FAILED_INVALID_USEALL);
}

// Random gains, uses and removals, some of which the service refuses.
TEST_F(ItemCountsTest, ZoneAndServiceAgreeInTheEnd) {
  LogLines log;
  int32_t asked = 0;
  owner.Service.On<Web::QueryAddCharacterItemCount>([&](LocalServices::Account& account, const Web::QueryAddCharacterItemCount& command) {
    DbItemObject* item = LocalServices::FindItem(account, command.ItemGuid);
    Web::QueryAddCharacterItemCount::Response answer;
    // The order of the conditions matters: asked counts only changes the account could take, and
    // every fourth of those is refused. A change that would leave 0 or less, such as 5 and -5, is
    // refused without being counted.
    answer.Success = item && item->StackCount() + command.AddCount > 0 && ++asked % 4 != 0;
    if (answer.Success) item->StackCount(item->StackCount() + command.AddCount);
    return answer;
  });
  owner.Player.Set("BaseMaxHP", 1e6);
  // The fixed seed gives the same steps in each run, so a failure can be repeated.
  Util::Random random(1);
  const auto pick = [&] {
    std::vector<ItemPtr> all;
    for (const auto& [handle, item] : items.GetItems()) all.push_back(item);
    // Next leaves out its upper bound, so size() is never used as an index. An empty bag gives
    // null, which the cases below check for.
    return all.empty() ? nullptr : all[random.Next(0, static_cast<int32_t>(all.size()))];
  };
  constexpr const char* kNames[] = {"Ore", "Potion", "Sword", "Shield", "Greatsword"};
  for (int32_t step = 0; step < 1500; ++step) {
    const ItemPtr item = pick();
    switch (random.Next(0, 7)) {
      case 0:
      case 1:
      case 2:
        Win(kNames[random.Next(0, 5)], random.Next(1, 30));
        break;
      case 3:
        owner.Player.HP(1);
        if (item) items.UseItem(item->Handle());
        break;
      case 4:
        if (item) items.EquipItem(item->Handle(), random.Next(0, 2), true, true);
        break;
      case 5:
        if (item && step % 3 == 0) items.RemoveItem(item, true, true);
        break;
      default:
        items.UnEquipItem(random.Next(0, 2));
    }
    owner.Frame(0.1);
    // Three steps out of four advance the service by one update and may leave requests open for
    // later changes to overlap. On every fourth step the loop goes on until nothing is pending.
    do {
      owner.Persistency.Update();
    } while (step % 4 == 0 && !owner.Persistency.IsIdle());
  }
  owner.Settle();
  // With hardly any count changes sent, the comparison below would prove little.
  EXPECT_GT(asked, 50);
  EXPECT_EQ(owner.Held(), owner.Stored());
}

TEST_F(ItemCountsTest, LeavingStoresEverything) {
  const ItemPtr ore = owner.Give("Ore", 5);
  const ItemPtr potions = owner.Give("Potion", 5);
  Win("Ore", 3);
  owner.Player.HP(10);
  items.UseItem(potions->Handle());
  items.RemoveItem(owner.Give("Sword"), true, true);
  items.ResetGroupItemCooldown(*potions);
  owner.Cash.AddGameMoneyByZone(30);
  // Both saves start before either is waited for. The loop below has to keep updating Persistency,
  // since that is what brings the answers.
  const auto saved = Promise<>::All({items.SaveData(), owner.Cash.SaveData()});
  while (saved.IsPending()) owner.Persistency.Update();
  EXPECT_TRUE(saved.IsResolved());
  EXPECT_EQ(owner.Stored(), "Ore:8 Potion:4 30$");
  EXPECT_EQ(owner.Service.With("me", [](LocalServices::Account& account) { return account.Player().GroupItemCooldowns[0].Cooldown; }), 10);
}

}  // namespace

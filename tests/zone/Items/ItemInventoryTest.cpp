/*
 * Follows items between the inventory, the client and the service, above all through their guids.
 * A new item starts with a temporary guid and gets its lasting one with the service's answer; a
 * refused item goes again. Records that come from the service are matched by guid, so they either
 * become new items or update those already held. The tests check the packets, the log and both
 * inventories after such exchanges.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Contracts/IPersistencyClient.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct ItemInventoryTest : testing::Test {
  Tests::Owner owner;
  FocItemInventory& items = owner.Items;

  // An item as the service describes it.
  static DbItemObject Record(int32_t classId, uint64_t guid, int32_t count = 1) {
    DbItemObject item;
    item.ClassId = classId;
    item.Guid = guid;
    item.StackCount(count);
    return item;
  }
};

TEST_F(ItemInventoryTest, TheServiceGivesANewItemItsId) {
  const ItemPtr ore = ItemFactory::CreateInstance(owner.Engine, "Ore");
  ore->StackCount(5);
  const uint64_t temporary = ore->Guid();
  // The item is in the bag and known to the client before the service has answered. Its drop
  // position travels as extra properties, with dropY last.
  items.AddItem(ore, {.Position = {3.5, 0}});
  EXPECT_TRUE(ore->IsAwaitWebResponse());
  const auto added = owner.Client.Take<PKS_ZC_IESOBJECT_ADD>();
  ASSERT_EQ(added.size(), 1u);
  EXPECT_EQ(added[0].obj->properties.back().propId, GameCommon::EPropId::dropY);

  owner.Settle();
  EXPECT_FALSE(ore->HasTemporaryGuid);
  EXPECT_NE(ore->Guid(), temporary);
  // The inventory must find the item under its new guid, not just store the guid in the item.
  EXPECT_EQ(items.GetByGuid(ore->Guid()), ore);
  EXPECT_EQ(owner.Stored(), "Ore:5 0$");
  EXPECT_EQ(owner.Held(), owner.Stored());
}

TEST_F(ItemInventoryTest, WhatTheServiceRefusesIsTakenAway) {
  LogLines log;
  owner.Service.On<Web::QueryCreateCharacterItem>(
      [](LocalServices::Account&, const Web::QueryCreateCharacterItem&) { return Web::QueryCreateCharacterItem::Response{}; });
  const ItemPtr ore = owner.Give("Ore");
  EXPECT_TRUE(items.GetItems().empty());
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_REMOVE>().size(), 1u);
  // Guid 0 marks an item that has no record at the service any more.
  EXPECT_EQ(ore->Guid(), 0u);
  EXPECT_NE(log.Take().find("E FocItemInventory: CreateCharacterItem error - "), std::string::npos);
}

TEST_F(ItemInventoryTest, AnItemThatGoesBeforeItsIdComesIsDeletedAllTheSame) {
  LogLines log;
  const ItemPtr ore = ItemFactory::CreateInstance(owner.Engine, "Ore");
  items.AddItem(ore, {});
  // The service hasn't given a guid yet, so the deletion has to wait for it; otherwise the record
  // would stay in the account for good.
  items.RemoveItem(ore, true, true);
  owner.Settle();
  EXPECT_EQ(owner.Stored(), "0$");
  EXPECT_EQ(ore->Guid(), 0u);
}

TEST_F(ItemInventoryTest, RecordsOfTheServiceBecomeItemsOrCounts) {
  // Two new items go out as single packets, while the three new ones in the next call share one
  // list.
  items.AddItems({Record(40, 11, 5), Record(50, 12)}, false, false);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_ADD>().size(), 2u);
  // Item 13 is in the inventory already, and 999 has no row.
  LogLines log;
  // Guid 11 is held since the call above, so its record sets the count to 8 and doesn't add to the
  // 5. The other known classes become three new items.
  items.AddItems({Record(3, 13), Record(3, 14), Record(60, 15), Record(40, 11, 8), Record(999, 16)}, false, false);
  const auto lists = owner.Client.Take<PKS_ZC_IESOBJECT_ADD_LIST>();
  ASSERT_EQ(lists.size(), 1u);
  EXPECT_EQ(lists[0].objects.size(), 3u);
  EXPECT_TRUE(owner.Client.Take<PKS_ZC_IESOBJECT_ADD>().empty());
  EXPECT_EQ(owner.Held(), "Box Ore:8 Potion Sword Sword 0$");
  EXPECT_EQ(log.Take(), "E ItemFactory: LoadInstance - not found item : 999\n");

  // Guid 99 isn't held, so it is logged and creates nothing, while guid 11 goes from 8 to 2.
  items.ReflectionItems({}, {Record(40, 99), Record(40, 11, 2)}, false);
  EXPECT_EQ(log.Take(), "E FocItemInventory: ReflectionItems - not found handle, classId:40, guid:99\n");
  // The unknown 99 is skipped, so the client's list has only two entries.
  items.RemoveItems({13, 99, 15});
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_REMOVE_LIST>()[0].RemoveList[GameCommon::EIdspace::Item].size(), 2u);
  EXPECT_EQ(owner.Held(), "Ore:2 Potion Sword 0$");
}

TEST_F(ItemInventoryTest, AStoredItemComesBackAsItWas) {
  DbItemObject stored = Record(3, 31);
  // Level 0 is below the lowest level and comes back as 1.
  stored.Level = 0;
  stored.Reinforce = 4;
  stored.Props.Set("Durability", 3);
  stored.Props.Set("Strength", 99);  // a computed property
  stored.Cards.Add({5, 20, 2});
  stored.Cards.Add({6, 999, 2});
  stored.ExpireDateTime = DateTime::UtcNow() + TimeSpan::FromMinutes(1);
  LogLines log;
  const ItemPtr sword = ItemFactory::LoadInstance(owner.Engine, stored);
  EXPECT_EQ(log.Take(), "E ItemInstance: AddCardSlot error - not found BossCard in ItemTable : 999\n");
  // Computed properties aren't taken from the record, so the stored 99 is ignored.
  EXPECT_EQ(sword->GetIntOrDefault("Strength"), 0);
  EXPECT_FALSE(sword->IsExpired());
  const DbItemObject again = sword->ToDbItemObject();
  EXPECT_EQ(again.Guid, 31u);
  EXPECT_EQ(again.Level, 1);
  EXPECT_EQ(again.Reinforce, 4);
  EXPECT_EQ(again.Props["Durability"], 3);
  // The card of class 999 has no row in the item table and is dropped; the other one stays.
  EXPECT_EQ(again.Cards.size(), 1u);
}

TEST_F(ItemInventoryTest, ASecondInstanceLeavesTheFirstOneItsHandle) {
  // Makes a new instance with the same guid 21 at each call. Whether it is loaded or added, the
  // first one stays registered.
  const auto load = [&] { return ItemFactory::LoadInstance(owner.Engine, Record(40, 21)); };
  const ItemPtr ore = load();
  items.LoadItem(ore);
  items.LoadItem(load());
  items.AddItem(load(), {.Save = false});
  EXPECT_EQ(ore->Guid(), 21u);
  EXPECT_EQ(items.GetByGuid(21), ore);
}

}  // namespace

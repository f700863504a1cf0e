/*
 * Moves items between a player's inventory and the family storage and checks the refusals sent to
 * the client. The fixture starts with a sword and five ore; calls send requests, and Settle lets
 * them finish before results are read. After a test the destructor compares the zone's inventory
 * and storage with the service's account, so both sides have to agree however the test went.
 */
#include <gtest/gtest.h>

#include "services/LocalServices/Rules.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Items/FocFamilyStorage.h"
#include "zone/Items/StorageItemInstance.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct Storage : testing::Test {
  Tests::Owner owner;
  FocFamilyStorage& storage = *owner.Player.FamilyStorage();
  ItemPtr sword = owner.Give("Sword"), ore = owner.Give("Ore", 5);

  ~Storage() {
    owner.Settle();
    EXPECT_EQ(owner.Held(), owner.Stored());
    const auto stored = owner.Service.With("me", [](LocalServices::Account& account) {
      std::vector<std::pair<uint64_t, int32_t>> items;
      for (const auto& item : account.Family.FamilyStorage) items.emplace_back(item.Guid, item.StackCount());
      return items;
    });
    EXPECT_EQ(stored.size(), storage.GetItems().size());
    for (const auto& [guid, count] : stored) {
      const auto* item = storage.GetItems().Find(IES::GUIDGroup::GetHandle(guid));
      // An item that the zone lacks counts as 0, so a stack known to the service alone fails here.
      EXPECT_EQ(item ? (*item)->StackCount() : 0, count);
    }
  }

  std::string Refusals() {
    owner.Settle();
    std::string codes;
    for (const auto& packet : owner.Client.Take<PKS_ZC_FAMILY_STORAGE_STATUS_CODE>()) codes += Format("{0} ", packet.StatusCode);
    return codes;
  }
};

TEST_F(Storage, AWholeItemComesBackAsItWas) {
  const int32_t handle = sword->Handle();
  sword->Set("Durability", 3);
  storage.Store(sword, 1);
  storage.Store(ore, 5);  // one at a time
  EXPECT_EQ(Refusals(), "ManyRequest ");
  EXPECT_EQ(owner.Held(), "Ore:5 0$");

  storage.Take(handle, 1);
  EXPECT_EQ(Refusals(), "");
  const ItemPtr back = owner.Items.Get(handle);
  ASSERT_TRUE(back);
  EXPECT_EQ(back->GetIntOrDefault("Durability"), 3);
  EXPECT_FALSE(back->HasTemporaryGuid);
  EXPECT_TRUE(storage.GetItems().empty());
}

TEST_F(Storage, StacksAreDivided) {
  owner.Items.CreateItemByHuntAndCollect("Ore");  // the service hasn't been told of it yet
  storage.Store(ore, 4);
  EXPECT_EQ(Refusals(), "");
  // The zone holds 5 + 1 = 6 ore while the service knows of 5. Storing 4 leaves 2, and taking 1
  // back makes 3.
  EXPECT_EQ(owner.Held(), "Ore:2 Sword 0$");
  storage.Take(storage.GetItems().begin()->first, 1);
  EXPECT_EQ(Refusals(), "");
  EXPECT_EQ(owner.Held(), "Ore:3 Sword 0$");
  storage.Store(ore, 9);
  EXPECT_EQ(Refusals(), "Refresh ");
}

TEST_F(Storage, RefusesWhatMustStay) {
  storage.Store(sword, 2);
  owner.Items.EquipItem(sword->Handle(), 0, true, true);
  owner.Settle();
  storage.Store(sword, 1);
  sword->Set("BindOnChar", 1);
  // The sword is still worn, yet the answer is IsNotStash: binding is tested before wearing.
  storage.Store(sword, 1);
  IES::IESTableManager::Drop("FamilyStorage");
  owner.Data.Add(R"(<idspace id="FamilyStorage"><class ClassId="1" ClassName="DefaultMaxCount" Value="0"/></idspace>)");
  // A maximum of 0 leaves no room even for the first item.
  storage.Store(ore, 5);
  EXPECT_EQ(Refusals(), "IsNotStack Equipped IsNotStash ShortageStorage ");
}

TEST_F(Storage, WhatIsTakenIsNoLongerOnDisplay) {
  const int32_t handle = sword->Handle();
  storage.Store(sword, 1);
  owner.Settle();
  for (const int32_t slot : {1, 2, 0}) storage.DisplaySlotSet(slot, handle);
  storage.DisplaySlotSet(0, 999);
  owner.Settle();
  std::string codes;
  for (const auto& packet : owner.Client.Take<PKS_ZC_FAMILY_DISPLAY_SLOT_SET>()) codes += Format("{0} ", packet.Result);
  // Refusals are sent at once and Success after the service's answer, so the valid request for
  // slot 0 reports last although handle 999 was tried after it.
  EXPECT_EQ(codes, "Invalid_SlotIndex Invalid_SlotIndex Invalid_ItemHandle Success ");
  EXPECT_EQ(storage.GetDisplaySlots().size(), 1u);
  storage.Take(handle, 1);
  owner.Settle();
  EXPECT_TRUE(storage.GetDisplaySlots().empty());
}

}  // namespace

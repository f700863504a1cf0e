/*
 * Sells, recycles, opens and unbinds items and buys looks and room, and checks the answer codes,
 * the inventory and the money. Requests go through the zone's inventory to a local service, whose
 * handlers some tests replace with their own. Refusals that the zone decides by itself come before
 * the answers of requests still under way, which explains the order of many expected codes. At the
 * end the destructor wants the zone and the account to match and no item to be left waiting for an
 * answer.
 */
#include <gtest/gtest.h>

#include "services/LocalServices/Rules.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Items/FocFamilyStorage.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct Trade : testing::Test {
  Tests::Owner owner;
  FocItemInventory& items = owner.Items;
  ItemPtr sword = owner.Give("Sword"), ore = owner.Give("Ore", 5);

  ~Trade() {
    owner.Settle();
    EXPECT_EQ(owner.Held(), owner.Stored());
    for (const auto& [handle, item] : items.GetItems()) EXPECT_FALSE(item->IsAwaitWebResponse());
  }

  void Sell(int32_t handle, int32_t count) {
    PKS_CZ_ITEM_SELL request;
    request.itemHandle = handle;
    request.count = count;
    items.ItemSellByWeb(request);
  }
  // Collects the codes of one packet type in the order sent. The pointer to member lets one
  // function read fields of different names and types. Packets are taken out, so a second call
  // reports just what came since.
  template <class T>
  std::string Answers(auto member) {
    owner.Settle();
    std::string codes;
    for (const T& packet : owner.Client.Take<T>()) codes += Format("{0} ", packet.*member);
    return codes;
  }
  std::string Sales() { return Answers<PKS_ZC_ITEM_SELL_RESULT>(&PKS_ZC_ITEM_SELL_RESULT::result); }
};

TEST_F(Trade, SellsPartsOfStacksAndWhatIsWorn) {
  items.EquipItem(sword->Handle(), 0, true, true);
  owner.Settle();
  items.CreateItemByHuntAndCollect("Ore");  // the service hasn't been told of it yet
  Sell(ore->Handle(), 6);
  Sell(ore->Handle(), 1);
  // The second request meets the pending first one and is refused at once; the sale's answer
  // follows. Six ore are sold, though the service knew of five, at 4 each: 6 * 4 = 24.
  EXPECT_EQ(Sales(), "DUPLICATED_REQUEST SUCCESS ");
  EXPECT_EQ(owner.Held(), "Sword@0 24$");

  const double armed = owner.Player.GetOrDefault("AttackPower");
  Sell(sword->Handle(), 1);
  EXPECT_EQ(Sales(), "SUCCESS ");
  EXPECT_FALSE(items.GetEquipSlot(0));
  EXPECT_LT(owner.Player.GetOrDefault("AttackPower"), armed);

  Sell(0, 1);
  Sell(INT32_MAX, 1);
  const ItemPtr more = owner.Give("Ore", 2);
  // Too large a count isn't refused at once: the request goes out, and its answer comes back after
  // the next sale, of -1, was refused as a duplicate.
  Sell(more->Handle(), 3);
  Sell(more->Handle(), -1);
  EXPECT_EQ(Sales(), "FAILED_NULL_ITEM_HANDLE FAILED_NULL_ITEM DUPLICATED_REQUEST FAILED_OVER_STACK_COUNT ");
}

TEST_F(Trade, SellsSeveralAtOnce) {
  PKS_CZ_ITEMS_SELL request;
  request.itemHandles = {{0, 1}, {INT32_MAX, 1}, {sword->Handle(), 1}, {ore->Handle(), 2}};
  items.ItemsSellByWeb(request);
  owner.Settle();
  const auto answers = owner.Client.Take<PKS_ZC_ITEMS_SELL_RESULT>();
  ASSERT_EQ(answers.size(), 1u);
  // Two of the four handles name nothing, yet the sale as a whole succeeds. Two ore at 4 and the
  // sword at 10 make the 18 below.
  EXPECT_EQ(answers[0].Error, PKS_ZC_ITEMS_SELL_RESULT::RESULT::SUCCESS);
  EXPECT_EQ(answers[0].Results.size(), 3u);  // none for the unknown item
  EXPECT_EQ(owner.Held(), "Ore:3 18$");
}

TEST_F(Trade, AnUnknownItemInTheAnswerHoldsUpNothing) {
  owner.Service.On<Web::CharItemsSell>([](LocalServices::Account& account, const Web::CharItemsSell& request) {
    Web::CharItemsSell::Response answer;
    answer.Error = Web::CharItemsSell::Response::ErrorCode::Ok;
    // Guid 77 belongs to no item of the player; the sword's result in the same answer must still
    // be applied.
    answer.ItemResults.Set(77, {});
    Web::CharItemSellModel sold;
    sold.Removed = true;
    answer.ItemResults.Set(request.Items[0].Guid, sold);
    // The account has to change along with the answer, as the destructor compares the two sides.
    LocalServices::RemoveItem(account, request.Items[0].Guid);
    answer.GameMoney = account.Family.CurrentGameMoney = 30;
    return answer;
  });
  PKS_CZ_ITEMS_SELL request;
  request.itemHandles = {{sword->Handle(), 1}};
  items.ItemsSellByWeb(request);
  owner.Settle();
  EXPECT_EQ(owner.Held(), "Ore:5 30$");
}

TEST_F(Trade, RecyclesAllOrNothing) {
  const ItemPtr old = owner.Give("IronSword"), older = owner.Give("IronSword");
  const auto answers = [&] { return Answers<PKS_ZC_ITEM_RECYCLE>(&PKS_ZC_ITEM_RECYCLE::ErrorCode); };
  // The first item could be recycled but the ore can't, so the call as a whole is refused, and the
  // first item is still there for the later call.
  items.Recycle({{old->Handle(), 1}, {ore->Handle(), 1}});
  items.Recycle({{old->Handle(), 2}});
  items.Recycle({{INT32_MAX, 1}});
  EXPECT_EQ(answers(), "InvalidItem NotEnoughCount NotFoundItem ");

  items.Recycle({{old->Handle(), 1}, {older->Handle(), 1}});
  EXPECT_EQ(answers(), "Ok ");
  // The two swords bring two ore: 5 + 2 = 7.
  EXPECT_EQ(owner.Held(), "Ore:7 Sword 0$");
}

// Boxes.

// Each holds three coins and an ore.
struct Boxes : Trade {
  using Response = Web::CharItemUse::Response;
  ItemPtr box = owner.Give("Box", 2);
  std::string codes;

  // The answer arrives in a callback that writes to codes. As codes is destroyed before ~Trade
  // settles, a test has to call Opened after its last Open.
  void Open(int32_t handle) {
    items.UseItemBox(handle, {})
        .Then([this](const Response& answer) { codes += Format("{0} ", answer.Error); })
        .Catch([this](const std::exception&) { codes += "rejected "; });
  }
  std::string Opened() {
    owner.Settle();
    return std::exchange(codes, "");
  }
};

TEST_F(Boxes, OpenOneAfterTheOther) {
  Open(box->Handle());
  Open(box->Handle());  // it would give its contents twice
  EXPECT_EQ(Opened(), "FailedInvalidState Success ");
  EXPECT_EQ(owner.Held(), "Box Ore:6 Sword 3$");
  Open(box->Handle());
  Open(ore->Handle());
  Open(999);
  EXPECT_EQ(Opened(), "FailedUsable FailedNotFoundItem Success ");
  EXPECT_EQ(owner.Held(), "Ore:7 Sword 6$");

  items.UseItemBoxAll(owner.Give("Box", 3)->Handle());
  owner.Settle();
  // Three more boxes add 3 ore to the 7 and 3 * 3 = 9 coins to the 6.
  EXPECT_EQ(owner.Held(), "Ore:10 Sword 15$");
}

TEST_F(Boxes, LootBoxesCostMoney) {
  owner.Data.Add(R"(<idspace id="LootBox">
    <class ClassId="1" ClassName="Cheap" CostType="GameMoney" CostGameMoney="10"/>
    <class ClassId="2" ClassName="Dear" CostType="TP" CostTP="10"/>
    <class ClassId="3" ClassName="Free"/>
  </idspace>)");
  owner.Service.On<Web::LootBoxRequest>([](LocalServices::Account& account, const Web::LootBoxRequest&) {
    Web::LootBoxRequest::Response answer{.Created = empty, .Updated = empty};
    answer.Rewarded = empty;
    answer.Result = Web::LootBoxRequest::Response::ResultCode::Success;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney -= 10;
    return answer;
  });
  // With no money and no TP, boxes 1 and 2 are too dear; 3 has no CostType and 9 no row, and both
  // count as invalid requests.
  for (const int32_t id : {1, 2, 3, 9}) items.LootBoxOpenRequest(id);
  owner.Cash.AddGameMoneyByZone(25);  // not stored yet
  items.LootBoxOpenRequest(1);
  // Refused with FAILED while the first is pending, so the price is paid once: 25 - 10 = 15.
  items.LootBoxOpenRequest(1);
  EXPECT_EQ(Answers<PKS_ZC_LOOTBOX_RESULT>(&PKS_ZC_LOOTBOX_RESULT::result),
            "NOT_ENOUGHT_GAMEMONEY NOT_ENOUGHT_TP INVALID_REQUEST INVALID_REQUEST FAILED SUCCESS ");
  EXPECT_EQ(owner.Player.GameMoney(), 15);
}

TEST_F(Boxes, ABuffOpensOneADayForNothing) {
  owner.Data.Add(R"(<idspace id="LootBox">
    <class ClassId="1" ClassName="Dear" CostType="TP" CostTP="20" CheckFamilyBuffName="FreeFellowBox"/></idspace>)");
  const auto buff = IES::IESTableManager::GetClass("FamilyBuff", "FreeFellowBox")->ClassId();
  owner.Buffs.AddBuff({.ClassId = buff, .RemainTimeSec = 99});
  owner.Service.On<Web::LootBoxRequest>([](auto&, const Web::LootBoxRequest&) {
    return Web::LootBoxRequest::Response{.Rewarded = empty, .Created = empty, .Updated = empty};
  });
  items.LootBoxOpenRequest(1);
  // The first box must be finished here; a request made while it's pending would be refused for
  // that reason and not for the missing TP.
  owner.Settle();
  items.LootBoxOpenRequest(1);
  EXPECT_EQ(Answers<PKS_ZC_LOOTBOX_RESULT>(&PKS_ZC_LOOTBOX_RESULT::result), "SUCCESS NOT_ENOUGHT_TP ");
}

// Looks, bindings, room.

TEST_F(Trade, ACouponPaysForANewLook) {
  owner.Data.Add(R"(<idspace id="Item">
    <class ClassId="900" ClassName="Coupon" Group="Coupon" CouponTP="5" MaxStackPerSlot="99"/></idspace>)");
  const ItemPtr coupon = owner.Give("Coupon");
  owner.Service.On<Web::CustomizeChange>([&](LocalServices::Account& account, const Web::CustomizeChange& request) {
    Web::CustomizeChange::Response answer;
    answer.TotalError = Web::CustomizeChange::Response::ErrorCode::Ok;
    // The copy is taken while the coupon is still in the account; its count of 0 tells the zone
    // that the coupon is used up.
    answer.CouponItem = Ref<DbItemObject>::New(*LocalServices::FindItem(account, request.CouponItem));
    answer.CouponItem->StackCount(0);
    LocalServices::RemoveItem(account, request.CouponItem);
    DbItemObject wings;
    wings.ClassId = 7;
    wings.Idspace = "Item";
    wings.Guid = owner.Service.NextGuid();
    answer.Items = {account.Player().Items.Add(wings)};
    return answer;
  });
  PKS_CZ_CHANGE_CUSTOMIZE request;
  request.CouponItem = ore->Handle();
  items.ChangedCustomize(request);
  request.CouponItem = coupon->Handle();
  items.ChangedCustomize(request);
  items.ChangedCustomize(request);
  EXPECT_EQ(Answers<PKS_ZC_CHANGE_CUSTOMIZE>(&PKS_ZC_CHANGE_CUSTOMIZE::TotalError), "Failed_Coupon ManyRequest Ok ");
  EXPECT_EQ(owner.Held(), "Ore:5 Sword Wings@101 0$");
}

TEST_F(Trade, AnItemIsFreedFromItsOwner) {
  const auto answers = [&] { return Answers<PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE>(&PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE::StatusCode); };
  const ItemPtr key = owner.Give("Solvent");
  // Each call gets one step further: the target has to exist, then be bound, then suit the key.
  // The refused calls use up nothing; the accepted one takes the Solvent.
  items.BindUnlock(ore->Handle(), 999);
  items.BindUnlock(ore->Handle(), sword->Handle());
  sword->Set("BindOnChar", 1);
  items.BindUnlock(ore->Handle(), sword->Handle());
  EXPECT_EQ(answers(), "NotFoundItem AlreadyBindUnlock NotMatchItem ");
  items.BindUnlock(key->Handle(), sword->Handle());
  EXPECT_EQ(answers(), "Ok ");
  EXPECT_FALSE(sword->GetBoolOrDefault("BindOnChar"));
  EXPECT_EQ(owner.Held(), "Ore:5 Sword 0$");
}

TEST_F(Trade, MoreRoomCostsCash) {
  // Cash is set on both sides, since the account and the zone keep a number each.
  owner.Service.With("me", [](auto& account) { account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(15); });
  owner.Cash.LoadCash({.TP = 15});
  owner.Player.Set("MaxInventorySlot", 1);
  items.ExtendInventorySlotsByWeb(2, 1);
  items.ExtendInventorySlotsByWeb(1, 1000);
  items.ExtendInventorySlotsByWeb(1, 2);
  // The one accepted request takes 10 TP, 15 - 10 = 5, and adds a slot to the one there was.
  items.ExtendInventorySlotsByWeb(1, 1);
  EXPECT_EQ(Answers<PKS_ZC_EXTEND_INVEN_SLOTS>(&PKS_ZC_EXTEND_INVEN_SLOTS::result),
            "FAIL_INVALID_REQUEST FAIL_LAST_ID FAIL_NOT_ENOUGH_TP SUCCESS ");
  EXPECT_EQ(owner.Player.GetInt("MaxInventorySlot"), 2);
  EXPECT_EQ(owner.Player.Cash(), 5);

  // If the zone's tables have no price, the service decides.
  IES::IESTableManager::Drop("FamilyStorage");
  auto& storage = *owner.Player.FamilyStorage();
  storage.Extend(1);
  EXPECT_EQ(Answers<PKS_ZC_FAMILY_STORAGE_STATUS_CODE>(&PKS_ZC_FAMILY_STORAGE_STATUS_CODE::StatusCode), "Fail ");
  // Only the account gets more cash. The zone still counts 5, so success shows whose number
  // decides.
  owner.Service.With("me", [](auto& account) { account.Family.CurrentCash->TP = 25; });
  storage.Extend(2);
  EXPECT_EQ(Answers<PKS_ZC_FAMILY_STORAGE_STATUS_CODE>(&PKS_ZC_FAMILY_STORAGE_STATUS_CODE::StatusCode), "");
  EXPECT_EQ(owner.Family.IES()->GetIntOrDefault("StorageExtend"), 2);
  EXPECT_EQ(owner.Player.Cash(), 5);
}

}  // namespace

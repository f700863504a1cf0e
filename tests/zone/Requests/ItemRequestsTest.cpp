/*
 * Sends item requests through the dispatcher and compares the replies, mostly as short texts of
 * result, class id and cooldown. The inventory is a fake in its box openings only: those return
 * promises that a test resolves or rejects in place of the game service, while everything else is
 * the real inventory. A typical test gives the player an item, sends a request with its handle and
 * reads the reply, for boxes after settling the promise.
 */
#include <gtest/gtest.h>

#include "services/WebGameService/AllRecords.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Requests/ClientPacketDispatcher.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace WebGameService::Contracts;

namespace {

// Every opening replaces One or All with a new promise, so a test has to ask first and then
// resolve; what it resolves belongs to the latest request. Asked counts both kinds and shows
// whether a request got as far as the service.
struct FakeItems : FocItemInventory {
  Promise<CharItemUse::Response> One;
  Promise<CharItemUseAll::Response> All;
  int32_t Asked = 0;
  // The comma operator counts the call first, then stores the new promise and returns it.
  Promise<CharItemUse::Response> UseItemBox(int32_t, const Seq<int32_t>&) override { return ++Asked, One = {}; }
  Promise<CharItemUseAll::Response> UseItemBoxAll(int32_t) override { return ++Asked, All = {}; }
};

struct ItemRequestsTest : testing::Test {
  Tests::Fight stage;
  FieldObject& player = stage.Player;
  // Items have to be added through this reference, as the dispatcher looks them up in the replaced
  // inventory.
  FakeItems& items = Tests::Replace<FocItemInventory, FakeItems>(player);
  LogLines log;

  ItemRequestsTest() {
    // The crate may be opened all at once and has a cooldown group, which the box tests depend on.
    stage.Data.Add(R"(<idspace id="Item">
      <class ClassId="901" ClassName="Crate" Script="ItemBase" MaxStackPerSlot="9" BoxKind="All" EnableUseAll="true" CooldownGroup="Potion"/>
      </idspace>)");
  }
  template <class Request>
  void Ask(const Request& request) {
    stage.Client.Zone->PacketDispatchInst().OnPacketReceive(request);
  }
  // The count applies to stackable items only. Save is off, so that setting up an item does not
  // also store it.
  int32_t Give(const char* name, int32_t count = 2) {
    const ItemPtr item = ItemFactory::CreateInstance(stage.Engine, name);
    if (item->IsStackable()) item->StackCount(count);
    items.AddItem(item, {.Save = false});
    return item->Handle();
  }
  // The answer to that request about the item, as "SUCCESS 50 0"; empty if there is none.
  template <class Request, class Reply>
  std::string Use(int32_t handle) {
    Request request;
    request.itemHandle = handle;
    Ask(request);
    return Replies<Reply>();
  }
  // Takes the waiting replies, so that each call sees only new ones. They are joined without a
  // separator: a second reply would spoil the expected text and be noticed.
  template <class Reply>
  std::string Replies() {
    std::string text;
    for (const auto& reply : stage.Client.Take<Reply>()) text += Format("{0} {1} {2:0}", reply.result, reply.classId, reply.cooldown);
    return text;
  }
  // Items and boxes are answered with different packets, so each helper pairs a request with its
  // own kind of reply.
  std::string UseOne(int32_t handle) { return Use<PKS_CZ_ITEM_USE, PKS_ZC_ITEM_USE_RESULT>(handle); }
  std::string UseAll(int32_t handle) { return Use<PKS_CZ_ITEM_USE_ALL, PKS_ZC_ITEM_USE_RESULT>(handle); }
  std::string OpenOne(int32_t handle) { return Use<PKS_CZ_ITEMBOX_USE, PKS_ZC_ITEMBOX_USE_RESULT>(handle); }
  std::string OpenAll(int32_t handle) { return Use<PKS_CZ_ITEMBOX_USE_ALL, PKS_ZC_ITEMBOX_USE_RESULT>(handle); }
};

}  // namespace

TEST_F(ItemRequestsTest, AUsedItemCoolsDown) {
  const int32_t potion = Give("Potion"), box = Give("Box");
  player.HP(player.MaxHP() / 2);
  // For an unknown handle there is no item to name, so the class id is 0.
  EXPECT_EQ(UseOne(12345), "FAILED_NOTFOUND_ITEM 0 0");
  // Each item accepts only its own kind of request: the potion cannot be used all at once, and the
  // box cannot be used like an ordinary item.
  EXPECT_EQ(UseAll(potion), "FAILED_USABLE 50 0");
  EXPECT_EQ(UseOne(box), "FAILED_USABLE 60 0");
  EXPECT_EQ(UseOne(potion), "SUCCESS 50 0");
  EXPECT_EQ(UseOne(potion), "FAILED_COOLDOWN_ITEM 50 10");
  // One of the two potions is gone, so the attempt refused for cooldown cost nothing.
  EXPECT_EQ(items.Get(potion)->StackCount(), 1);
  player.HP(0);
  // The class id is 0 although the item exists: a dead player is refused without the item being
  // named.
  EXPECT_EQ(UseOne(potion), "FAILED_INVALID_STATE 0 0");

  // Without a player this request gets no reply at all, only a line in the log.
  stage.Client.Zone->Player(nullptr);
  log.Take();
  EXPECT_EQ(UseAll(potion), "");
  EXPECT_NE(log.Take().find("E Client: OnPacketReceive PKS_CZ_ITEM_USE_ALL Error. Player is null. enter state: "), std::string::npos);
}

TEST_F(ItemRequestsTest, BoxesOpenWhenTheServiceHasOpenedThem) {
  const int32_t crate = Give("Crate"), box = Give("Box");
  EXPECT_EQ(OpenAll(box), "FAILED_USABLE 60 0");
  // The refusal is decided here, before the service is asked.
  EXPECT_EQ(items.Asked, 0);

  // Error 1 stands at index 0, and so on up to 5. Of the rest, 6 has a result of its own only when
  // all are opened, and the others become a plain FAILED.
  const char* results[] = {"FAILED_NOTFOUND_ITEM", "FAILED_INVALID_STATE", "ABOVE_USAGE_LEVEL", "FAILED_TIME_EXPIRED", "FAILED_USABLE"};
  for (int32_t error = 1; error <= 8; ++error) {
    // Nothing is sent until the promise is settled. The same crate can be asked for again in every
    // round, so a failed opening starts no cooldown.
    EXPECT_EQ(OpenOne(crate), "");
    items.One.Resolve({.Error = static_cast<CharItemUse::Response::ErrorCode>(error)});
    EXPECT_EQ(Replies<PKS_ZC_ITEMBOX_USE_RESULT>(), Format("{0} 901 0", error <= 5 ? results[error - 1] : "FAILED"));
    OpenAll(crate);
    items.All.Resolve({.Error = static_cast<CharItemUseAll::Response::ErrorCode>(error)});
    EXPECT_EQ(Replies<PKS_ZC_ITEMBOX_USE_RESULT>(), Format("{0} 901 0", error <= 5   ? results[error - 1]
                                                                        : error == 6 ? "FAILED_INVALID_USEALL"
                                                                                     : "FAILED"));
  }
  OpenOne(crate);
  // A service that gives no answer leads to a reply without a class id, unlike an answer that
  // contains an error.
  items.One.Reject(Error("no service"));
  EXPECT_EQ(Replies<PKS_ZC_ITEMBOX_USE_RESULT>(), "FAILED 0 0");

  // The last box is removed before the reply is sent.
  OpenAll(crate);
  items.RemoveItemByHandle(crate);
  CharItemUseAll::Response answer;
  answer.RewardItemDic = {{"Ore", 3}};
  // The reply carries only the class ids of these records, in the order of the answer.
  answer.FellowDataList = Seq<FellowData>{{.ClassId = 8}, {.ClassId = 7}};
  answer.CompanionDataList.Add({}).ClassId = 5;
  items.All.Resolve(answer);
  const auto replies = stage.Client.Take<PKS_ZC_ITEMBOX_USE_RESULT>();
  ASSERT_EQ(replies.size(), 1u);
  EXPECT_EQ(replies[0].result, PKS_ZC_ITEMBOX_USE_RESULT::RESULT::SUCCESS);
  EXPECT_EQ(replies[0].rewardCharItems, answer.RewardItemDic);
  EXPECT_EQ(replies[0].rewardFellow, (Seq<int32_t>{8, 7}));
  EXPECT_EQ(replies[0].rewardCompanion, Seq<int32_t>{5});
  // This is a new crate with a handle of its own, so the cooldown belongs to the kind of item or
  // its group and not to the single item.
  EXPECT_EQ(OpenOne(Give("Crate")), "FAILED_COOLDOWN_ITEM 901 10");
}

TEST_F(ItemRequestsTest, OnlyRefusalsToEquipAreAnsweredHere) {
  // Clears the packets first, since giving an item may have sent some. The text shows the result,
  // whether the handle came back unchanged, and the slot.
  const auto equip = [&](int32_t handle, int32_t slot) {
    stage.Client.Received.clear();
    PKS_CZ_ITEM_EQUIP request;
    request.itemHandle = handle;
    request.equipslot_id = slot;
    Ask(request);
    std::string text;
    for (const auto& reply : stage.Client.Take<PKS_ZC_ITEM_EQUIP>())
      text += Format("{0} {1} {2} ", reply.result, reply.itemHandle == handle, reply.equipSlotId);
    return text;
  };
  EXPECT_EQ(equip(12345, 0), "ITEM_NULL True 0 ");
  EXPECT_EQ(equip(Give("Ore"), 0), "INVALID_SLOT True 0 ");
  // Here a missing player is still answered, with FAILED and the handle and slot of the request.
  stage.Client.Zone->Player(nullptr);
  EXPECT_EQ(equip(12345, 3), "FAILED True 3 ");
}

TEST_F(ItemRequestsTest, TheStorageTakesWhatThePlayerHas) {
  PKS_CZ_FAMILY_STORAGE_UPDATE request;
  // The type is left at its default, so the request gets as far as looking for the item.
  request.ItemHandle = 12345;
  log.Take();
  Ask(request);
  EXPECT_EQ(log.Take(), "E ClientPacketDispatcher: PKS_CZ_FAMILY_STORAGE_UPDATE - not found item : 12345\n");
  // 3 is no known type, and the handle is still the unknown one. Only the type is reported, so the
  // item is not looked up in that case.
  request.Type = static_cast<PKS_CZ_FAMILY_STORAGE_UPDATE::EType>(3);
  Ask(request);
  EXPECT_EQ(log.Take(), "E ClientPacketDispatcher: PKS_CZ_FAMILY_STORAGE_UPDATE error - unknown type : 3\n");
}

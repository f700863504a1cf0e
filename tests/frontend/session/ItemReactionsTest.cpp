// What the player sees of the zone's answers about items.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "frontend/items/ItemState.h"
#include "frontend/session/Events.h"
#include "frontend/session/SessionState.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "tests/support/LogLines.h"
#include "tests/support/Screens.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"

namespace {

using namespace Packet::Message;

struct ItemReactionsTest : Tests::Screens {
  LogLines log;
  const ZelkorNetworkHandler handler{client};

  ItemReactionsTest() {
    std::string texts = R"(<idspace id="TextDictionary">)";
    for (const int32_t id : {51, 93, 121, 427, 429, 430, 1121, 1151, 1179, 1228, 1688})
      texts += Format(R"(<class ClassId="{0}" Text="{0}"/>)", id);
    tables.Add(texts + "</idspace>");
    for (const char* table :
         {R"(<idspace id="Item"><class ClassId="1" ClassName="Ore"/><class ClassId="2" ClassName="Leaf"/></idspace>)",
          R"(<idspace id="FamilyItem"><class ClassId="7" ClassName="Ration"/></idspace>)",
          R"(<idspace id="Vidaru"><class ClassId="3" ClassName="Lyla"/><class ClassId="4" ClassName="Mira"/></idspace>)",
          R"(<idspace id="Craft"><class ClassId="9" ClassName="Knot" CraftResult="Knots" RewardItem="Leaf:2"/></idspace>)",
          R"(<idspace id="CraftResult"/>)"})
      tables.Add(table);
    client.Init();
    Settle();
    log.Take();
  }
  ~ItemReactionsTest() override {
    client.FamilyData->FamilyItems->Clear();
    ResetSession();
  }

  template <class P>
  std::string After(const P& packet) {
    client.ReceiveVirtualPacket(packet);
    client.Update(0.1);
    return popups.Take() + log.TakeErrors();
  }
};

// The numbers of packet and screens differ.
TEST_F(ItemReactionsTest, WhoWaitsForAnItemsUseIsTold) {
  PKS_ZC_ITEM_USE_RESULT used;
  used.result = PKS_ZC_ITEM_USE_RESULT::RESULT::FAILED_COOLDOWN_ITEM;
  EXPECT_EQ(After(used), "430\n");
  EXPECT_TRUE(std::exchange(itemState().IsSucceedUsedItem, false));
  EXPECT_EQ(itemState().ItemUseResponse, ITEM_USE_RESULT::FAILED_COOLDOWN_ITEM);

  PKS_ZC_ITEMBOX_USE_RESULT box;
  box.classId = 1;
  box.rewardGameMoney = 50;
  box.rewardCharItems = {{"Ore", 2}};
  box.rewardVidaru = {3, 4};
  EXPECT_EQ(After(box), "1688 GameMoney:50 Ore:2 Lyla:1 Mira:1\n");
  EXPECT_TRUE(itemState().IsSucceedUsedItem);
  EXPECT_EQ(itemState().ItemUseResponse, ITEM_USE_RESULT::SUCCESS);
}

TEST_F(ItemReactionsTest, TheFamilysGainsAreAnnounced) {
  PKS_ZC_FAMILY_ITEMS items;
  items.loaded = true;
  items.classIdCount = {{7, 5}};
  After(items);
  EXPECT_TRUE(itemState().NewItemList.empty());
  items.loaded = false;
  items.classIdCount = {{7, 8}};
  After(items);
  ASSERT_EQ(itemState().NewItemList.size(), 1);
  EXPECT_EQ(itemState().NewItemList[0].Count, 3);
  items.classIdCount = {{7, 2}};
  After(items);
  EXPECT_EQ(itemState().NewItemList.size(), 1);
}

TEST_F(ItemReactionsTest, UpgradesLeaveAVerdict) {
  PKS_ZC_ITEM_REINFORCE_RESULT refined;
  using enum PKS_ZC_ITEM_REINFORCE_RESULT::EError;
  for (const auto& [error, verdict, isShown, told] : {std::tuple(SUCCESS, RewardPopUpUI::SUCCESS, true, ""),
                                                      {FAILED_RATE, RewardPopUpUI::SUCCES_RATE_FAIL, true, ""},
                                                      {FAILED_NOT_ENOUGH_GAME_MONEY, RewardPopUpUI::FAIL, false, "51\n"},
                                                      {DISASSEMBLE, RewardPopUpUI::DISASSEMBLE, false, ""}}) {
    refined.Error = error;
    refined.DisassembleItemId = 2;
    EXPECT_EQ(After(refined), told);
    EXPECT_EQ(itemState().rewardPopUpUI, verdict);
    EXPECT_EQ(itemState().succesCheck, isShown);
  }
  EXPECT_EQ(itemState().DisassembledItemInfo.classId, 2) << "whether or not the hero is seen";

  PKS_ZC_ITEM_ENCHANT_RESULT enchanted;
  enchanted.result = PKS_ZC_ITEM_ENCHANT_RESULT::RESULT::FAILED_NULL_ITEM;
  EXPECT_EQ(After(enchanted), "1179\nE Answer: RESULT FAILED_NULL_ITEM\n");
}

// Otherwise things just stay as they are.
TEST_F(ItemReactionsTest, WhatTheServiceCouldntDoIsTold) {
  PKS_ZC_ITEMS_SELL_RESULT sold;
  sold.Error = PKS_ZC_ITEMS_SELL_RESULT::RESULT::FAILED_SELL_ITEM;
  EXPECT_EQ(After(sold), "121 [OK]\n");
  EXPECT_EQ(After(PKS_ZC_ITEM_RECYCLE{}), "1121 [OK]\n");
  EXPECT_EQ(After(PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE{}), "1121 [OK]\n");
  EXPECT_EQ(After(PKS_ZC_CARD_ITEM_EQUIP_RESULT{}), "1121 [OK]\n");
}

TEST_F(ItemReactionsTest, WhatWasCraftedIsSummedUp) {
  PKS_ZC_ITEM_CRAFT_RESULT crafted;
  crafted.CraftId = 9;
  for (const int32_t item : {1, 1, 1}) crafted.itemList.Add({}).classId = item;
  EXPECT_EQ(After(crafted), "");
  EXPECT_EQ(Find("CraftRewardPopup").Look(), "( 3) [Close]");
  crafted.FirstReward = true;
  crafted.FirstRewardJobExp = 10;
  EXPECT_EQ(After(crafted), "");
  EXPECT_EQ(Find("CraftRewardPopup").Look(), "( 3) ( 2) (icp_jexp 10) [Close]");
}

// Cards may come before their item, and also if that never comes.
TEST_F(ItemReactionsTest, CardsWaitForTheirItem) {
  int32_t told = 0;
  const auto listening =
      InventoryChangedEventHandler.Subscribe([&](const InventoryChangedEventArgs& change) { told = change.TargetHandle; });
  PKS_ZC_CARD_SLOT cards;
  cards.ItemHandle = 5;
  After(cards);
  for (int32_t i = 0; i < 98; ++i) client.Update(0.1);
  EXPECT_EQ(told, 0);
  for (int32_t i = 0; i < 4; ++i) client.Update(0.1);
  EXPECT_EQ(told, 5);
}

}  // namespace

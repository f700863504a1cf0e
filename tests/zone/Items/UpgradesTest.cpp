/*
 * Puts the upgrades of equipment and cards through their successes and refusals. Requests go
 * through the zone's inventory to the service; Answers waits for them and returns the codes in the
 * order sent, refusals by the zone before answers still under way. A test begins with 25 money and
 * a sixth ore that the service hasn't been told of, so upgrades can run while the two sides still
 * differ. The destructor wants them equal again, with no item left waiting for an answer.
 */
#include <gtest/gtest.h>

#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Items/CardInstance.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct UpgradesTest : testing::Test {
  Tests::Owner owner;
  FocItemInventory& items = owner.Items;
  ItemPtr sword = owner.Give("Sword"), ore = owner.Give("Ore", 5);

  UpgradesTest() {
    // Neither this money nor this ore is stored yet.
    owner.Cash.AddGameMoneyByZone(25);
    items.CreateItemByHuntAndCollect("Ore");
  }
  ~UpgradesTest() {
    owner.Settle();
    EXPECT_EQ(owner.Held(), owner.Stored());
    for (const auto& [handle, item] : items.GetItems()) EXPECT_FALSE(item->IsAwaitWebResponse());
  }

  // Answer packets name their code either result or Error. The requires test picks the one that
  // exists at compile time; the other branch is discarded, which works because T is a template
  // parameter.
  template <class T>
  auto Answers() {
    owner.Settle();
    std::string codes;
    for (const T& packet : owner.Client.Take<T>()) {
      if constexpr (requires { packet.result; }) {
        codes += Format("{0} ", packet.result);
      } else {
        codes += Format("{0} ", packet.Error);
      }
    }
    return codes;
  }

  PKS_CZ_ITEM_ENCHANT Enchant(int32_t count) {
    PKS_CZ_ITEM_ENCHANT request;
    request.itemHandle = sword->Handle();
    request.enchantMaterials = {{ore->Handle(), count}};
    return request;
  }
  PKS_CZ_ITEM_REINFORCE Reinforce(int32_t count) {
    PKS_CZ_ITEM_REINFORCE request;
    request.MainItemHandle = sword->Handle();
    request.materialHandleCounts = {{ore->Handle(), count}};
    return request;
  }
  PKS_CZ_ITEM_TRANSCENDENCE Transcend(const ItemPtr& target, const ItemPtr& material) {
    PKS_CZ_ITEM_TRANSCENDENCE request;
    request.mainItemHandle = sword->Handle();
    request.targetItemHandle = target->Handle();
    request.materialHandleCounts = {{material->Handle(), 2}};
    return request;
  }
};

TEST_F(UpgradesTest, EnchantingGivesNewOptions) {
  // The sword is worn so that its new option shows in the player's Strength.
  items.EquipItem(sword->Handle(), 0, true, true);
  owner.Settle();
  const double before = owner.Player.GetOrDefault("Strength");
  items.EnchantItemByWeb(Enchant(3));
  items.EnchantItemByWeb(Enchant(3));  // one at a time
  EXPECT_EQ(Answers<PKS_ZC_ITEM_ENCHANT_RESULT>(), "DUPLICATED_REQUEST SUCCESS ");
  EXPECT_EQ(owner.Player.GetOrDefault("Strength"), before + 5);
  // 3 of 6 ore and 10 of 25 money are spent.
  EXPECT_EQ(owner.Held(), "Ore:3 Sword@0 15$");

  // The second time costs more, and keeping the option twice as much, and more ore.
  auto request = Enchant(3);
  request.FixedOptionSlot = {0};
  items.EnchantItemByWeb(request);
  owner.Cash.AddGameMoneyByZone(15);
  // With 15 + 15 = 30 the money suffices, but the kept option wants ore of its own, and none is
  // named.
  items.EnchantItemByWeb(request);
  // 3 for the enchantment and 1 for the kept option make 4, while the stack has 3 left.
  request.fixedOptionMaterials = {{ore->Handle(), 1}};
  items.EnchantItemByWeb(request);  // the one stack isn't large enough for both
  // The sword has its one option in slot 0, so neither 1 nor 7 can be kept.
  request.FixedOptionSlot = {1};
  items.EnchantItemByWeb(request);
  request.FixedOptionSlot = {7};
  items.EnchantItemByWeb(request);
  EXPECT_EQ(Answers<PKS_ZC_ITEM_ENCHANT_RESULT>(),
            "FAILED_NOTENOUGH_GAMEMONEY FAILED_NOTENOUGH_MATERIAL FAILED_NOTENOUGH_MATERIAL FAILED_NOT_EXISTING_OPTION_CLASSID "
            "FAILED_NOT_EXISTING_OPTION_CLASSID ");
}

TEST_F(UpgradesTest, EnchantingWantsExactlyItsMaterials) {
  // The price is 3 ore: fewer and more are refused alike, and 7 is more than the 6 there are.
  items.EnchantItemByWeb(Enchant(2));
  items.EnchantItemByWeb(Enchant(4));
  items.EnchantItemByWeb(Enchant(7));
  auto request = Enchant(3);
  request.itemHandle = ore->Handle();
  items.EnchantItemByWeb(request);
  request.itemHandle = 0;
  items.EnchantItemByWeb(request);
  EXPECT_EQ(Answers<PKS_ZC_ITEM_ENCHANT_RESULT>(),
            "FAILED_NOTENOUGH_MATERIAL FAILED_NOTENOUGH_MATERIAL FAILED_NOTENOUGH_MATERIAL FAILED_NOT_ENCHANTITEM FAILED_NULL_ITEM ");
}

TEST_F(UpgradesTest, ReinforcingRaisesAndMayDestroy) {
  items.ItemReinforceByWeb(Reinforce(2));  // of six, one of which isn't stored yet
  EXPECT_EQ(Answers<PKS_ZC_ITEM_REINFORCE_RESULT>(), "SUCCESS ");
  EXPECT_EQ(sword->GetIntOrDefault("Reinforce"), 1);
  EXPECT_EQ(owner.Held(), "Ore:4 Sword 15$");
  sword->SetReinforce(99);  // there is no further step
  items.ItemReinforceByWeb(Reinforce(2));
  EXPECT_EQ(Answers<PKS_ZC_ITEM_REINFORCE_RESULT>(), "FAILED_NULL_ITEM ");

  sword->SetReinforce(0);
  owner.Service.On<Web::CharEquipItemReinforce>([](LocalServices::Account& account, const Web::CharEquipItemReinforce& request) {
    Web::CharEquipItemReinforce::Response answer;
    // Disassemble means that the sword is lost. The handler removes it from the account and leaves
    // ore and money alone, so 4 ore and 15 money remain on both sides.
    answer.Error = Web::CharEquipItemReinforce::Response::ErrorCode::Disassemble;
    answer.DisassembleItemCount = 3;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    auto& stored = account.Player().Items;
    // Counts down because removing an item moves the later ones forward. The decrement within the
    // test ends the loop at 0, as size_t can't go negative.
    for (size_t i = stored.size(); i-- > 0;)
      if (stored[i].Guid == request.ItemGuid) stored.RemoveAt(i);
    return answer;
  });
  items.ItemReinforceByWeb(Reinforce(2));
  EXPECT_EQ(Answers<PKS_ZC_ITEM_REINFORCE_RESULT>(), "DISASSEMBLE ");
  EXPECT_EQ(owner.Held(), "Ore:4 15$");
}

TEST_F(UpgradesTest, TranscendenceTakesASecondItem) {
  const ItemPtr other = owner.Give("Sword");
  // Refused for the level of the main sword. Raising that one to 10 is enough for the success
  // below; the other sword keeps its level.
  items.ItemTranscendenceByWeb(Transcend(other, ore));
  sword->SetLevel(10, 0);
  // The target may not be the main item, has to be of its type and may not serve as material as
  // well.
  items.ItemTranscendenceByWeb(Transcend(sword, ore));
  items.ItemTranscendenceByWeb(Transcend(ore, ore));
  items.ItemTranscendenceByWeb(Transcend(other, other));
  EXPECT_EQ(Answers<PKS_ZC_ITEM_TRANSCENDENCE_RESULT>(),
            "FAILED_NOT_ENOUGH_ITEM_LEVEL FAILED_NULL_TARGETITEM FAILED_NOT_EQUALITY_ITEM_TYPE FAILED_NULL_MATERIAL ");
  items.ItemTranscendenceByWeb(Transcend(other, ore));
  EXPECT_EQ(Answers<PKS_ZC_ITEM_TRANSCENDENCE_RESULT>(), "SUCCESS ");
  EXPECT_EQ(sword->GetIntOrDefault("TranscendenceValue"), 1);
  EXPECT_EQ(owner.Held(), "Ore:4 Sword 15$");
}

TEST_F(UpgradesTest, LevelsComeFromOtherEquipment) {
  PKS_CZ_ITEM_LEVEL_UP request;
  request.itemHandle = sword->Handle();
  const auto ask = [&](const ItemPtr& material, int32_t count = 1) {
    request.materialHandleCounts = {{material ? material->Handle() : 0, count}};
    items.LevelUpItemByWeb(request);
  };
  const ItemPtr food = owner.Give("Sword"), worn = owner.Give("Sword");
  items.EquipItem(worn->Handle(), 0, false, false);
  // The empty pointer is sent as handle 0, and the sword as its own material is answered like a
  // missing item.
  for (const ItemPtr& material : {ItemPtr(), sword, worn, ore}) ask(material);
  ask(food, 2);
  EXPECT_EQ(Answers<PKS_ZC_ITEM_LEVEL_UP_RESULT>(),
            "FAILED_NULL_ITEM FAILED_NULL_ITEM FAILED_ITEM_EQUIPED FAILED_BAD_ITEM FAILED_ITEM_STACKCOUNT ");
  ask(food);
  EXPECT_EQ(Answers<PKS_ZC_ITEM_LEVEL_UP_RESULT>(), "SUCCESS ");
  EXPECT_EQ(sword->GetIntOrDefault("Level"), 2);
  EXPECT_EQ(owner.Player.GameMoney(), 15);
  // Takes the worn sword off again, so the destructor compares an inventory with nothing worn.
  items.UnEquipItem(0);
}

TEST_F(UpgradesTest, FusionMakesOneOfTwo) {
  const ItemPtr other = owner.Give("Sword");
  items.FusionItemByWeb(sword->Handle(), sword->Handle());
  items.FusionItemByWeb(sword->Handle(), other->Handle());
  sword->SetLevel(10, 0);
  other->SetLevel(10, 0);
  items.FusionItemByWeb(sword->Handle(), other->Handle());
  EXPECT_EQ(Answers<PKS_ZC_EQUIP_ITEM_FUSION_RESULT>(), "NULL_TARGET_ITEM FAILED_NOT_ENOUGH_ITEM_LEVEL SUCCESS ");
  EXPECT_EQ(owner.Held(), "AlderSword Ore:6 15$");
}

TEST_F(UpgradesTest, CardsGrowByOtherCards) {
  const ItemPtr card = owner.Give("Card"), second = owner.Give("Card"), third = owner.Give("Card");
  PKS_CZ_CARD_ITEM_FUSION request;
  request.MainCardHandle = card->Handle();
  const auto ask = [&](std::initializer_list<ItemPtr> cards) {
    // The request is used again, so the cards of the last call have to go first.
    request.TargetCardHandles = empty;
    for (const ItemPtr& each : cards) request.TargetCardHandles.Add(each->Handle());
    items.FusionCardItemByWeb(request);
  };
  ask({});
  ask({second, second});
  ask({second, card});
  ask({ore});
  // Six ore are wrong in kind and in number. The number is answered, so it's tested first.
  ask({ore, ore, ore, ore, ore, ore});
  ask({second, third});
  EXPECT_EQ(Answers<PKS_ZC_CARD_ITEM_FUSION_RESULT>(),
            "NULL_TARGET_ITEM NULL_TARGET_ITEM NULL_TARGET_ITEM INVALID_ITEM_TYPE FAILED_OVER_COUNT SUCCESS ");
  EXPECT_EQ(card->GetIntOrDefault("Level"), 2);
  EXPECT_EQ(owner.Held(), "Card Ore:6 Sword 15$");
}

TEST_F(UpgradesTest, CardsGoIntoCostumesAndComeBack) {
  const ItemPtr coat = owner.Give("Cloak"), card = owner.Give("Card");
  PKS_CZ_CARD_ITEM_EQUIP put;
  put.MainHandle = sword->Handle();
  put.CardHandle = card->Handle();
  items.EquipCardByWeb(put);
  put.MainHandle = coat->Handle();
  items.EquipCardByWeb(put);
  // Refused while the first request is pending. The card leaves the inventory for the coat, and no
  // money is taken.
  items.EquipCardByWeb(put);
  EXPECT_EQ(Answers<PKS_ZC_CARD_ITEM_EQUIP_RESULT>(), "CAN_NOT_EQUIP MANY_REQUEST SUCCESS ");
  ASSERT_EQ(coat->Cards().size(), 1u);
  EXPECT_EQ(owner.Held(), "Cloak Ore:6 Sword 25$");

  PKS_CZ_CARD_ITEM_UNEQUIP take;
  take.MainHandle = coat->Handle();
  // No card is named yet, which gives INVALID_DATA. The Guid has to be read while the card is
  // still in the coat.
  items.UnequipCardByWeb(take);
  take.CardGuid = coat->Cards()[0]->Guid();
  items.UnequipCardByWeb(take);
  EXPECT_EQ(Answers<PKS_ZC_CARD_ITEM_EQUIP_RESULT>(), "INVALID_DATA SUCCESS ");
  EXPECT_TRUE(coat->Cards().empty());
  EXPECT_EQ(owner.Held(), "Card Cloak Ore:6 Sword 25$");
}

TEST_F(UpgradesTest, WhatTheServiceDoesntAnswerIsAnsweredAllTheSame) {
  LogLines log;
  // The constructor's money and ore have to reach the service before its address is replaced by
  // one where no answer is expected.
  owner.Settle();
  owner.Persistency.SetWebClient("local-me", "http://127.0.0.1:1", "", "world");
  items.EnchantItemByWeb(Enchant(3));
  items.ItemReinforceByWeb(Reinforce(2));  // waits for the enchantment
  while (!owner.Persistency.IsIdle()) owner.Persistency.Update();
  // With the enchantment over, the same request goes out and fails by itself: the failed call has
  // released the sword.
  items.ItemReinforceByWeb(Reinforce(2));
  while (!owner.Persistency.IsIdle()) owner.Persistency.Update();
  EXPECT_NE(log.Take().find("EnchantItemByWeb Error"), std::string::npos);
  // Answers and the destructor settle with the service, so the right address must be back by then.
  owner.Persistency.SetWebClient("local-me", owner.Service.Url(), "", "world");
  EXPECT_EQ(Answers<PKS_ZC_ITEM_ENCHANT_RESULT>(), "FAILED_ENCHANT ");
  EXPECT_EQ(Answers<PKS_ZC_ITEM_REINFORCE_RESULT>(), "WAIT_WEB_RESPONSE FAILED ");
}

}  // namespace

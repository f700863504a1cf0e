/*
 * These tests sell, recycle and update the items that a family holds, and add up the bonuses of
 * its furniture. Use() checks a request in the zone and passes it to the service, and the answer
 * sets the new count and, for a sale, the money. What the zone refuses by itself produces no
 * packet, while a refusal by the service reaches the client as a failure. The helpers settle
 * before they read, so that the answers are in.
 */
#include <gtest/gtest.h>

#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocFamilyFurnitures.h"
#include "zone/Items/FocFamilyItems.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

using enum Web::EFamilyItemContents;

// The classes must be in the data before items are loaded, and the service starts with the same
// counts as the zone. A test that wants the two to disagree changes the account afterwards.
struct FamilyItems : testing::Test {
  Tests::Owner owner;
  FocFamilyItems& items = *owner.Player.FamilyItems();

  FamilyItems() {
    owner.Data.Add(R"(<idspace id="FamilyItem">
      <class ClassId="1" ClassName="Ticket" EnableSell="true"/>
      <class ClassId="2" ClassName="Treat" EnableSell="false" Consume="true"/>
    </idspace>)");
    // The last entry repeats class 1 with a count of 0. It must not disturb the first: the client
    // is still told 1:5.
    const Seq<DbFamilyItem> held{{1, 5}, {2, 3}, {1, 0}};
    owner.Service.With("me", [](LocalServices::Account& account) { account.Family.FamilyItems = {{1, 5}, {2, 3}}; });
    // These items are known to the zone alone. Each sells for 10.
    owner.Service.On<Web::FamilyItemContents>([](LocalServices::Account& account, const Web::FamilyItemContents& request) {
      using enum Web::FamilyItemContents::Response::ErrorCode;
      Web::FamilyItemContents::Response answer{.Error = NotEnoughCount};
      for (DbFamilyItem& item : account.Family.FamilyItems.Edit()) {
        // An entry of another class or with too few items is passed over. If none fits, the answer
        // keeps the error it started with.
        if (item.ClassId != request.FamilyItemId || item.StackCount < request.Count) continue;
        // The count is lowered before the entry is added to the answer, so the zone receives what
        // is left: 5 - 3 = 2.
        item.StackCount -= request.Count;
        answer.Error = Ok;
        answer.FamilyItems.Add(item);
        // Only a sale touches the money, here 10 * 3 = 30.
        if (request.Type == Sell) answer.CurrentGameMoney = account.Family.CurrentGameMoney += 10 * request.Count;
      }
      return answer;
    });
    items.Load(held);
  }

  // "1:5 2:3": the counts that the client was sent, with a "+" before a complete list.
  std::string Told() {
    owner.Settle();
    std::string text;
    // Only packets of this type are taken, so the results that Answers() reads stay in place, and
    // the other way round.
    for (const auto& packet : owner.Client.Take<PKS_ZC_FAMILY_ITEMS>()) {
      if (packet.loaded) text += '+';
      for (const auto& [id, count] : packet.classIdCount) text += Format("{0}:{1} ", id, count);
    }
    return text;
  }
  std::string Answers() {
    owner.Settle();
    std::string text;
    for (const auto& packet : owner.Client.Take<PKS_ZC_FAMILY_ITEM_CONTENTS>())
      text += Format("{0} {1} ", packet.Error, packet.ContentType);
    return text;
  }
};

TEST_F(FamilyItems, AreSoldOneRequestAtATime) {
  EXPECT_EQ(Told(), "+1:5 2:3 ");
  items.Use(Sell, 1, 3);
  // Sent before the first sale is answered, so it is dropped without a packet. The count ends at
  // 2, not 1.
  items.Use(Sell, 1, 1);
  EXPECT_EQ(Answers(), "Ok Sell ");
  EXPECT_EQ(Told(), "1:2 ");
  EXPECT_EQ(owner.Held(), "30$");
  EXPECT_EQ(owner.Held(), owner.Stored());

  items.Use(Sell, 1, 2);
  EXPECT_EQ(Answers(), "Ok Sell ");
  // At zero the item is gone from the zone, but the client still gets the 0, without which it
  // would go on showing two.
  EXPECT_FALSE(items.FindFamilyItem("Ticket"));
  EXPECT_EQ(Told(), "1:0 ");
}

TEST_F(FamilyItems, RefuseWhatTheyDontAllow) {
  items.Use(Sell, 2, 1);                           // not for sale
  items.Use(Sell, 1, 6);                           // too many
  items.Use(Recycle, 9, 1);                        // none held
  items.Use(Web::EFamilyItemContents::Use, 2, 1);  // its script has no use for it
  EXPECT_EQ(Answers(), "");
  // A count of 0 is treated as one: three treats become two.
  items.Use(Recycle, 2, 0);
  EXPECT_EQ(Answers(), "Ok Recycle ");
  EXPECT_EQ(items.FindFamilyItem(2)->StackCount(), 2);

  // Now the zone holds two treats and the service none. The zone's own check passes, the service
  // refuses, and the zone's count must stay as it was.
  owner.Service.With("me", [](LocalServices::Account& account) { account.Family.FamilyItems = {}; });
  items.Use(Recycle, 2, 1);
  EXPECT_EQ(Answers(), "Fail Sell ");
  EXPECT_EQ(items.FindFamilyItem(2)->StackCount(), 2);
}

TEST_F(FamilyItems, KeepWhatAnAnswerGetsRight) {
  LogLines log;
  // The entries are handled one by one: the two bad ones are logged and skipped, and the third
  // still applies. It sets the count to 7 and doesn't add to the 5.
  items.Update({{0, 1}, {9, 1}, {1, 7}});
  EXPECT_EQ(log.Take(),
            "E FocFamilyItems: Invalid Family Item Update Info. Id: 0, Count: 1\nE FocFamilyItems: not found family item : 9\n");
  EXPECT_EQ(items.FindFamilyItem(1)->StackCount(), 7);
}

TEST(Furniture, AddsUpByOption) {
  Tests::Owner owner;
  auto& furniture = *owner.Player.FamilyFurnitures();
  const double before = owner.Player.GetOrDefault("AttackPower");
  const auto gain = [&] { return owner.Player.GetOrDefault("AttackPower") - before; };
  // Pieces with the same option add up, 5 + 10 = 15; the third has no option and gives nothing.
  furniture.Load({{1, "AddAttackPower", 5}, {2, "AddAttackPower", 10}, {3, "", 1}});
  EXPECT_EQ(gain(), 15);
  furniture.Add({{4, "AddAttackPower", 1}});
  EXPECT_EQ(gain(), 16);
  furniture.Clear();
  EXPECT_EQ(gain(), 0);
}

}  // namespace

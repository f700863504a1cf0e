/*
 * Worn items are tested here: which slots take them, what they do to the owner's properties, and
 * how options and cards work. Equipping takes effect at once in the zone, but the item then waits
 * for the service until the owner settles, and until then it can't be swapped out for another. The
 * tests therefore look at responses and properties first and at the stored state after Settle(). A
 * card script reports what it hears through a text shared by the file.
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/SkillData.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/ICardScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Items/CardInstance.h"
#include "zone/Scripts/TrueDamage.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using GameCommon::EquipResponse;

namespace {

// The script objects are created by the zone, not by a test, so they can't be handed a place to
// write to. The fixture clears the text before each test.
std::string told;

// Each entry carries the level, which is how a test tells two cards of the same class apart.
struct CardProbe : Scripting::ICardScript {
  void OnEquip() override { told += Format("+{0} ", Self()->Level()); }
  void OnUnequip() override { told += Format("-{0} ", Self()->Level()); }
  void OnApply(Ptr<FieldObject>, std::string_view msgId, Ptr<MessageBase> msgBody) override {
    // The body is checked as well, so a kill that arrives without its damage message shows up as a
    // different text.
    if (msgId == "Attack_Kill") told += IES::As<DamageMessage>(msgBody) ? "killed " : "killed by nothing ";
  }
};
// Makes the class known by its name, which the SubScript of the card in the last test refers to.
SCRIPT(CardProbe);

struct EquipmentTest : testing::Test {
  Tests::Owner owner;
  FocItemInventory& items = owner.Items;

  EquipmentTest() { told.clear(); }
  EquipResponse Equip(const ItemPtr& item, int32_t slot) { return items.EquipItem(item->Handle(), slot, true, true); }
};

TEST_F(EquipmentTest, WhatIsWornCountsForItsOwner) {
  const ItemPtr sword = owner.Give("Sword");
  // The bare value is measured, not assumed, so the test holds for any base value and can check
  // that unequipping restores it exactly.
  const double bare = owner.Player.GetOrDefault("AttackPower");
  EXPECT_EQ(Equip(sword, 0), EquipResponse::SUCCESS);
  EXPECT_GT(owner.Player.GetOrDefault("AttackPower"), bare);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_ITEM_EQUIP>().size(), 1u);
  owner.Settle();
  EXPECT_EQ(owner.Stored(), "Sword@0 0$");
  EXPECT_EQ(items.CustomizeEquippedItems().size(), 1u);

  EXPECT_TRUE(items.UnEquipItem(0));
  EXPECT_EQ(owner.Player.GetOrDefault("AttackPower"), bare);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_ITEM_UNEQUIP>().size(), 1u);
  // The slot is empty by now, so there is nothing to take off.
  EXPECT_FALSE(items.UnEquipItem(0));
  owner.Settle();
  EXPECT_EQ(owner.Stored(), "Sword 0$");
}

TEST_F(EquipmentTest, SlotsTakeWhatFits) {
  LogLines log;
  const ItemPtr sword = owner.Give("Sword"), shield = owner.Give("Shield"), ore = owner.Give("Ore");
  const ItemPtr big = owner.Give("Greatsword");
  EXPECT_EQ(items.EquipItem(999'999, 0, true, true), EquipResponse::ITEM_NULL);
  EXPECT_EQ(Equip(sword, 1), EquipResponse::INVALID_SLOT);
  EXPECT_EQ(Equip(ore, 0), EquipResponse::INVALID_SLOT);
  // EquipItem stops at the slot and never gets to say that ore is a stack; Equip called directly
  // does.
  EXPECT_EQ(items.Equip(0, ore, true), EquipResponse::ITEM_IS_STACK);
  EXPECT_EQ(Equip(sword, 0), EquipResponse::SUCCESS);
  EXPECT_EQ(Equip(sword, 0), EquipResponse::ITEM_ALREADY_EQUIPPED);
  EXPECT_EQ(Equip(shield, 1), EquipResponse::SUCCESS);
  // The item needs both hands, and the items in them are still being stored.
  EXPECT_EQ(Equip(big, 0), EquipResponse::FAILED_UNEQUIP);
  owner.Settle();
  EXPECT_EQ(Equip(big, 0), EquipResponse::SUCCESS);
  owner.Settle();
  // The greatsword took slot 0 and sent both the sword and the shield back unworn, although the
  // shield was in slot 1.
  EXPECT_EQ(owner.Held(), "Greatsword@0 Ore Shield Sword 0$");
  EXPECT_EQ(owner.Stored(), owner.Held());

  // Two slots take a bracelet. The lower free one is offered first, and -1 means that both are
  // taken.
  const ItemPtr left = owner.Give("Bracelet"), right = owner.Give("Bracelet");
  EXPECT_EQ(items.FindEquipableSlotIndex(left), 6);
  Equip(left, 6);
  EXPECT_EQ(items.FindEquipableSlotIndex(right), 7);
  Equip(right, 7);
  EXPECT_EQ(items.FindEquipableSlotIndex(right), -1);
}

TEST_F(EquipmentTest, AnItemThatGoesLeavesNothingBehind) {
  const double bare = owner.Player.GetOrDefault("AttackPower");
  const ItemPtr sword = owner.Give("Sword");
  Equip(sword, 0);
  // Makes sure that the removal really happens while the equipping is unanswered. The late answer
  // must not bring the sword or its power back.
  ASSERT_TRUE(sword->IsAwaitWebResponse());
  items.RemoveItem(sword, true, true);
  EXPECT_EQ(owner.Player.GetOrDefault("AttackPower"), bare);
  EXPECT_TRUE(items.GetEquippedSlots().empty());
  owner.Settle();
  EXPECT_EQ(owner.Stored(), "0$");
}

TEST_F(EquipmentTest, OptionsAddUpAndGiveBuffs) {
  owner.Data.Add(
      R"(<idspace id="Item"><class ClassId="101" ClassName="Fine" ItemType="Equip" Group="Weapon" SubCategory="Sword" EquipSlot="[0]" MaxOptionCount="2" UseEquipBuff="true"
    FixedOption="{a,b}" FixedOptionSlot0="2" FixedOptionSlotValue0="3" FixedOptionSlot1="1" FixedOptionSlotValue1="4"/></idspace>)");
  const ItemPtr fine = owner.Give("Fine");
  fine->Set("OptionSlot1", 1);
  fine->Set("OptionSlotValue1", 5);
  const double bare = owner.Player.GetOrDefault("Strength");
  Equip(fine, 0);
  // Option 1 comes twice, fixed with 4 and on the item itself with 5, which makes 9. The 3 belongs
  // to option 2 and isn't part of the sum.
  EXPECT_EQ(owner.Player.GetOrDefault("Strength"), bare + 9);
  EXPECT_TRUE(owner.Player.HasBuff("Rage"));
  items.UnEquipItem(0);
  owner.Settle();
  // At the first call the equipping isn't stored yet; this one, after settling, makes sure that
  // the item is off.
  items.UnEquipItem(0);
  EXPECT_EQ(owner.Player.GetOrDefault("Strength"), bare);
  EXPECT_FALSE(owner.Player.HasBuff("Rage"));
}

TEST_F(EquipmentTest, TheBestCardOfAClassWorks) {
  owner.Data.Add(R"(<idspace id="Item"><class ClassId="101" ClassName="Coat" ItemType="Equip" Group="Costume_Body" EquipSlot="[20]"/>
    <class ClassId="102" ClassName="Hat" ItemType="Equip" Group="Costume_Head" EquipSlot="[21]"/>
    <class ClassId="103" ClassName="ProbeCard" ItemType="Card" Group="BossCard" SubScript="CardProbe"/></idspace>)");
  const ItemPtr coat = owner.Give("Coat"), hat = owner.Give("Hat");
  // The arguments are the card slot, the class of the card and its level, so the hat has the
  // better card of the same class.
  coat->AddCardSlot(1, 103, 3);
  const auto best = hat->AddCardSlot(2, 103, 5);
  Equip(coat, 20);
  // The cooldown is set on the weaker card before the better one comes, to see that changing cards
  // doesn't get rid of it.
  coat->GetCard(1)->CoolTime(7);
  Equip(hat, 21);
  // The coat's card starts alone. When the hat follows, its card is switched on before the weaker
  // one is switched off.
  EXPECT_EQ(std::exchange(told, ""), "+3 +5 -3 ");
  // The damage kills the wolf, and the script hears of it while the zone runs. A single entry
  // shows that only the better card is listening.
  Scripting::SendTrueDamage(owner.Player, owner.Wolf, 1e6, GameCommon::EDamageType::Magic);
  owner.Run(0.5);
  EXPECT_EQ(std::exchange(told, ""), "killed ");
  EXPECT_TRUE(coat->CanUnequipCard());  // the better one has taken the cooldown over
  EXPECT_FALSE(hat->CanUnequipCard());
  // With the equipping stored, the cooldown is the one reason left to refuse the unequipping.
  owner.Settle();
  EXPECT_FALSE(items.UnEquipItem(21));
  EXPECT_EQ(owner.Client.Take<PKS_ZC_CARD_ITEM_EQUIP_RESULT>()[0].Error, PKS_ZC_CARD_ITEM_EQUIP_RESULT::EError::NOT_YET_COOLDOWN);
  best->CoolTime(0);
  EXPECT_TRUE(items.UnEquipItem(21));
  // The coat is still worn, so its card takes over again once the better one is gone.
  EXPECT_EQ(told, "-5 +3 ");
}

}  // namespace

/*
 * Plays single frames against a fake zone and checks which potion the client asks for. The table's
 * two Heal potions and one Mana potion lie in the bag with handles 101 to 103, and the settings
 * hold the HP and MP shares in percent. drunk() sets both values, runs one frame and returns the
 * handle asked for. Settings and stack counts carry over from one check to the next, so their
 * order matters.
 */
#include <gtest/gtest.h>

#include "client/Account/ItemInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Session/Globals.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "foundation/Util/Time.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {
namespace {

using Packet::Message::PKS_CZ_ITEM_USE;

double now;

TEST(Potions, AreDrunkBelowTheChosenShare) {
  Tests::Meadow field{
      R"(<idspace id="Item"><category name="Heal"><class ClassId="1" ClassName="Red"/><class ClassId="2" ClassName="Cherry"/>
      </category><category name="Mana"><class ClassId="3" ClassName="Blue"/></category></idspace>)"};
  now = 1000;
  Util::Time::BootTimeSource = [] { return now; };
  FieldObject& player = field.Player();
  AutoCombatSetting& setting = *field.client.PlayerAutoCombatSetting;
  for (int32_t id = 1; id <= 3; ++id) field.client.ItemInventory->Add(ItemFactory::CreateInstance(id, 100 + id));
  player.Set("HealingPotionCategory", "Heal");
  player.Set("MPPotionCategory", "Mana");
  player.Set("MaxHP", 100);
  player.Set("MaxMP", 10);
  // The handle of the potion that is asked for in a frame, or 0.
  const auto drunk = [&](int32_t hp, int32_t mp) {
    player.Set("HP", hp);
    player.Set("MP", mp);
    now += 1;
    // Without this a request from an earlier frame would be taken for this one's.
    field.zone.Last->Requests.clear();
    field.client.Update(0.01);
    int32_t handle = 0;
    for (const auto& request : field.zone.Last->Requests)
      if (const auto* use = dynamic_cast<const PKS_CZ_ITEM_USE*>(request.get())) handle = use->itemHandle;
    return handle;
  };
  setting.HpPotionUsageCondition_HpRatio = 0;
  setting.MpPotionUsageCondition_MpRatio = 25;
  field.zone.Take();
  field.client.Update(0.01);
  EXPECT_EQ(field.zone.Take(), "") << "the zone hasn't told yet how much mana he has";
  setting.MpPotionUsageCondition_MpRatio = 0;
  EXPECT_EQ(drunk(1, 1), 0);
  setting.HpPotionUsageCondition_HpRatio = 50;
  setting.MpPotionUsageCondition_MpRatio = 25;
  EXPECT_EQ(drunk(51, 3), 0);
  // 50 of 100 HP is exactly the chosen 50 percent and is enough, while 51 isn't. For mana, 3 of 10
  // is 30 percent and above 25, but 2 of 10 is 20.
  EXPECT_EQ(drunk(50, 3), 101);
  EXPECT_EQ(drunk(51, 2), 103);
  // With HP 0 nothing is asked for, though both shares are undercut.
  EXPECT_EQ(drunk(0, 0), 0);

  // Another one is only drunk once it is chosen.
  const auto red = field.client.ItemInventory->FindByHandle(101);
  red->Set("StackCount", 0);
  EXPECT_EQ(drunk(50, 3), 0);
  red->Set("StackCount", 1);

  // The one in the slot, with or without its table.
  for (const char* held : {"Item/Cherry", "Cherry"}) {
    Globals::Stowlet().Set(Stowlet::EKeyType::Object, "PotionSlotSave_0", held);
    EXPECT_EQ(drunk(50, 3), 102);
  }
  // Red still has a stack of 1, but it doesn't step in for the chosen Cherry.
  field.client.ItemInventory->FindByHandle(102)->Set("StackCount", 0);
  EXPECT_EQ(drunk(50, 3), 0);
  // The source is global, so the stopped clock would outlast this test.
  Util::Time::BootTimeSource = nullptr;
}

}  // namespace
}  // namespace ClientLib

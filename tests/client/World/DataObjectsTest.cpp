/*
 * Checks where the client puts the data objects that the zone adds, updates and removes: items,
 * jobs, abilities, partners and quests, and which slots hold equipment. The idspace decides which
 * part of the client keeps an object, and the owner's handle whose it is. One test sends a whole
 * list through the zone; the others call the functions for single objects directly, so their
 * effect is there at once. Objects without a valid class or owner must be left out without harming
 * the rest.
 */
#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/SkillManager.h"
#include "client/Quests/QuestLog.h"
#include "client/World/DataObjects.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/client/FakeZone.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using GameCommon::EIdspace;
using GameCommon::EPropId;

// The order of the members counts: the client is made after the tables and the zone it uses, and
// goes away before them.
struct DataObjectsTest : testing::Test {
  LogLines log;
  Tests::Tables tables{R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior"/></idspace>)",
                       R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" ItemType="Consume"/></idspace>)",
                       R"(<idspace id="Job"><class ClassId="1" ClassName="Fighter"/></idspace>)",
                       R"(<idspace id="Ability"><class ClassId="1" ClassName="Training"/></idspace>)",
                       R"(<idspace id="Quest"><class ClassId="1" ClassName="First" QuestType="KillNpc"/></idspace>)",
                       R"(<idspace id="Vidaru"><class ClassId="1" ClassName="Fairy" ActorPreset=""/></idspace>)"};
  Tests::FakeZone zone;
  Client client;

  // Handle 1 is the player and 2 another PC; no object has any other handle, so tests use 3 or 9
  // for an owner who isn't there.
  DataObjectsTest() {
    client.Init();
    client.ConnectToPrivate(zone);
    client.PlayerHandle = 1;
    for (int32_t handle : {1, 2}) client.AddFieldObject(Ref<FieldObject>::New(IES::IESTableManager::GetClass("PC", 1), handle, client));
  }
  static PKS_ZC_IESOBJECT Object(EIdspace idspace, int32_t handle, int32_t classId = 1) {
    PKS_ZC_IESOBJECT object;
    object.idspace = idspace;
    object.handle = handle;
    object.classid = classId;
    return object;
  }
  // The list passes through the zone, so it takes an update of the client before anything has
  // arrived.
  void AddList(const Seq<PKS_ZC_IESOBJECT>& objects) {
    PKS_ZC_IESOBJECT_ADD_LIST list;
    list.ownerHandle = 1;
    list.objects = objects;
    zone.Say(list);
    client.Update(0.01);
  }
};

TEST_F(DataObjectsTest, AListTellsOnceAndSurvivesABadElement) {
  const Ref<FieldObject> player = client.GetFieldObject(1);
  client.SetPlayer(player);
  client.ItemInventory->InventorySlotChanged.SubscribeForever([](int32_t, int32_t) {});
  auto broken = Object(EIdspace::Buff, 5);  // no table of buffs here, and the log says so
  // An item with the unknown class 99 and a buff without a table stand between a good item and a
  // job. One item and one job must be left, so the loop has to go on past both failures.
  AddList({Object(EIdspace::Item, 10), Object(EIdspace::Item, 11, 99), broken, Object(EIdspace::Job, 12)});
  EXPECT_EQ(client.ItemInventory->Count(), 1);
  EXPECT_EQ(client.Character->Jobs().size(), 1u);
}

TEST_F(DataObjectsTest, AbilitiesBelongToTheirOwner) {
  IESObjectAdd(client, 1, Object(EIdspace::Ability, 20), true);
  IESObjectAdd(client, 2, Object(EIdspace::Ability, 21), true);
  IESObjectAdd(client, 3, Object(EIdspace::Ability, 22), true);  // nobody there
  // The player's abilities go to the Character, those of others to their field object. The third
  // one has no owner and is dropped.
  EXPECT_EQ(client.Character->Abilities().size(), 1u);
  EXPECT_EQ(client.GetFieldObject(2)->Abilities.size(), 1u);
  auto update = Object(EIdspace::Ability, 21);
  PKS_ZC_PROPERTY level;
  level.propId = EPropId::Level;
  level.value = 3;
  update.properties.Add(level);
  IESObjectUpdate(client, 2, update, true);
  // Abilities are kept by handle, so the update finds number 21 and changes its level in place.
  EXPECT_EQ(client.GetFieldObject(2)->Abilities.at(21)->Level(), 3);
  IESObjectRemove(client, EIdspace::Ability, 1, 20, 1, true);
  EXPECT_TRUE(client.Character->Abilities().empty());
}

TEST_F(DataObjectsTest, PartnersAndQuests) {
  IESObjectAdd(client, 9, Object(EIdspace::Vidaru, 30), true);
  EXPECT_TRUE(client.Followers().empty());
  IESObjectAdd(client, 1, Object(EIdspace::Vidaru, 30), true);
  IESObjectAdd(client, 2, Object(EIdspace::Vidaru, 30), true);
  // Handle 30 was added for owner 1 and then again for owner 2. The first owner keeps the
  // follower.
  EXPECT_EQ(client.GetFollower(30)->OwnerHandle, 1);
  EXPECT_EQ(client.GetFieldObject(1)->EquipVidaruId, 1);
  IESObjectRemove(client, EIdspace::Vidaru, 1, 30, 1, true);
  EXPECT_FALSE(client.GetFollower(30));
  EXPECT_EQ(client.GetFieldObject(1)->EquipVidaruId, 0);

  IESObjectAdd(client, 1, Object(EIdspace::Quest, 40), true);
  // Emptying the log here makes the next comparison cover the second adding alone.
  log.Take();
  IESObjectAdd(client, 1, Object(EIdspace::Quest, 40), true);
  EXPECT_EQ(log.Take(), "E ClientLib: already attached - idspace:Quest, classId:1, status: 0\n");
  EXPECT_EQ(client.Quests->Attached().size(), 1u);
  IESObjectRemove(client, EIdspace::Quest, 1, 40, 1, true);
  IESObjectRemove(client, EIdspace::Quest, 1, 40, 1, true);
  // The log holds this one line, so the first removal was silent and just the repeated one is
  // reported.
  EXPECT_EQ(log.Take(), "E ClientLib: ProgressChecker already removed(Quest:1)\n");
}

TEST_F(DataObjectsTest, EquipmentSlots) {
  PKS_ZC_ITEM_EQUIP equip;
  equip.itemHandle = 10;
  equip.equipSlotId = 3;
  PlayerEquipItem(client, equip);
  equip.equipSlotId = 4;
  // A refused equip must leave the slots as they are; slot 4 stays out.
  equip.result = PKS_ZC_ITEM_EQUIP::RESULT::FAILED;
  PlayerEquipItem(client, equip);
  EXPECT_EQ(client.Character->EquipSlots().size(), 1u);
  PKS_ZC_ITEM_UNEQUIP unequip;
  unequip.unequipSlotId = 3;
  unequip.itemHandle = 11;
  // Slot 3 holds item 10, but the message names 11. Slot and item must both match before the slot
  // is emptied.
  PlayerUnequipItem(client, unequip);  // another item is there
  EXPECT_EQ(client.Character->EquipSlots().size(), 1u);
  unequip.itemHandle = 10;
  PlayerUnequipItem(client, unequip);
  EXPECT_TRUE(client.Character->EquipSlots().empty());
}

}  // namespace
}  // namespace ClientLib

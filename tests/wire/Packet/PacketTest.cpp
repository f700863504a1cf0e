// What packets do beside holding their fields: copies and texts for logs.
#include <gtest/gtest.h>

#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Result.h"
#include "wire/Packet/Message/Shop.h"

using namespace Packet;
using namespace Packet::Message;

namespace {

template <class T>
T& CloneOf(T& packet) {
  static Ref<PKS_BASE> copy;
  copy = packet.Clone();
  return dynamic_cast<T&>(*copy);
}

}  // namespace

TEST(Clone, CopiesEveryField) {
  PKS_ZC_PLAYER_DEAD dead;
  dead.soulCrystalCount = 1, dead.respawnWaitTime = 2, dead.dialogHandle = 3;
  EXPECT_EQ(CloneOf(dead).dialogHandle, 3);
  PKS_ZC_ITEM_CRAFT_RESULT craft;
  craft.CraftId = 4;
  EXPECT_EQ(CloneOf(craft).CraftId, 4);
}

TEST(Clone, RecordsAndListsOfItsOwn) {
  PKS_ZC_FIELDOBJECT_ACTIONFSM action;
  action.attack_info = Ref<PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK>::New();
  auto& actionCopy = CloneOf(action);
  actionCopy.attack_info->skillId = 5;
  EXPECT_EQ(action.attack_info->skillId, 0);
  EXPECT_TRUE(actionCopy.attached_info.IsNull());

  PKS_ZC_SANCTUMWAR_RESULT result;
  result.Demon = Ref<PKS_ZC_SANCTUMWAR_RESULT::SanctumWarTeam>::New();
  result.Demon->members.Set("Zoe", 2);
  result.Demon->members.Set("Adam", 1);
  auto& resultCopy = CloneOf(result);
  resultCopy.Demon->members.Set("New", 0);
  EXPECT_EQ(result.Demon->members.size(), 2u);
  EXPECT_EQ(resultCopy.Demon->members.begin()->first, "Zoe");
  EXPECT_TRUE(resultCopy.Human.IsNull());

  PKS_ZC_CARD_SLOT slot;
  slot.Cards.Add({.ClassId = 7, .Level = 1, .Guid = 9});
  auto& slotCopy = CloneOf(slot);
  slot.Cards.Clear();
  EXPECT_EQ(slotCopy.Cards[0].ClassId, 7);
}

TEST(Clone, ListsThatTheCopyShares) {
  PKS_ZC_FIELDOBJECT_DAMAGE damage;
  EXPECT_TRUE(CloneOf(damage).ExtraDamages.IsNull());
  damage.ExtraDamages.Add(1);
  CloneOf(damage).ExtraDamages.Add(2);
  EXPECT_EQ(damage.ExtraDamages.size(), 2u);

  PKS_ZC_FIELDACHIEVEMENT_REWARD reward;
  reward.Items.Set(1, 1);
  CloneOf(reward).Items.Set(2, 2);
  EXPECT_EQ(reward.Items.size(), 2u);
}

TEST(ToString, TextsForLogs) {
  EXPECT_EQ(PKS_ZC_ITEM_CRAFT_RESULT::CraftItem().ToString(), "PKS_ZC_ITEM_CRAFT_RESULT");
  PKS_ZC_DEBUGMSG_FSM states;
  states.actionState = "IDLE", states.casterState = "None";
  EXPECT_EQ(states.ToString(), "PKS_ZC_DEBUGMSG_FSM - IDLE : None");

  PKS_ZC_IESOBJECT_UPDATE update;
  EXPECT_EQ(update.ToString(), "PKS_ZC_IESOBJECT_UPDATE");  // nothing came with it
  update.obj = Ref<PKS_ZC_IESOBJECT>::New();
  update.obj->idspace = GameCommon::EIdspace::Item;
  update.obj->classid = 12, update.obj->handle = 34;
  PKS_ZC_PROPERTY level;
  level.propId = GameCommon::EPropId::Level, level.value = 2.5;
  update.obj->properties.Add(level);
  EXPECT_EQ(update.ToString(), "PKS_ZC_IESOBJECT_UPDATE = (Item, 12, 34)\n\t Level : 2.5");

  PKS_ZC_FIELDOBJECT_MOVE_INFO move;
  move.x = 1.005f, move.y = -2, move.moveType = true, move.timestamp = 3.25;
  EXPECT_EQ(move.ToString(), "PKS_ZC_FIELDOBJECT_MOVE_INFO - Pos(1.01, -2.00) True, ts:3.25");
}

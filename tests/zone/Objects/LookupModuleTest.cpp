/*
 * Checks the lookups that the engine works out from its data, and the caches that send changed
 * properties. The first tests ask which properties go to everyone and which to the owner, which
 * sub quests a message can start, and which objects no quest hides. The others change an object
 * attached to a cache and then ask for a packet: changes gather until one is requested, which also
 * clears them.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "data/IES/IESObject.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Objects/PacketSyncCache.h"
#include "zone/Quests/SubQuestEventChecker.h"

using namespace ZoneServerLib;
using GameCommon::EPropId;

namespace {

struct LookupTest : testing::Test {
  Tests::Tables tables{
      R"(<idspace id="Achievement"><category name="a">
           <class ClassId="1" ClassName="a" SourceType="CharProperty" SourceValue="Strength"/>
           <class ClassId="2" ClassName="b" SourceType="Kill"/></category></idspace>)",
      R"(<idspace id="Quest">
           <category name="Quest_Sub_1">
             <class ClassId="11" ClassName="Early" State_Level="3"/>
             <class ClassId="12" ClassName="Late" State_Level="9"/>
             <class ClassId="13" ClassName="Mages" State_Level="1" Job="{Mage}"/></category>
           <category name="Quest_Main"><class ClassId="14" ClassName="Main" State_Level="1"/></category></idspace>)",
      R"(<idspace id="Npc"><category name="Quest_Object">
           <class ClassId="21" ClassName="Stone"/>
           <class ClassId="22" ClassName="Ghost" DefaultVisibleState="{town:false}"/></category></idspace>)",
      R"(<idspace id="StaticNpc"/>)", R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior" Level="5"/></idspace>)"};
  GameEngine engine;
  // Bound before AfterInit has run; as a reference it sees what is filled in there. The tables
  // above must exist by then.
  const Modules::LookupModule& lookUp = engine.LookupModule();
  LookupTest() { engine.AfterInit(); }
};

}  // namespace

TEST_F(LookupTest, PropertiesHaveTheirAudience) {
  const Sym range("MaxTargetRange"), speed("MoveSpeed");
  const auto& seen = lookUp.GetBroadcastPacketProperties_FocSynchronize("PC");
  const auto& own = lookUp.GetClientSyncPacketProperties_FocSynchronize("PC");
  EXPECT_EQ(*seen.Find(speed), EPropId::MoveSpeed);
  // For a player the range is sent to the owner alone, while for an NPC it is broadcast; the NPC's
  // list for the owner is empty.
  EXPECT_FALSE(seen.Find(range));
  EXPECT_TRUE(own.Find(range));
  EXPECT_EQ(own.size(), 74u);
  EXPECT_TRUE(lookUp.GetBroadcastPacketProperties_FocSynchronize("Npc").Find(range));
  EXPECT_TRUE(lookUp.GetClientSyncPacketProperties_FocSynchronize("Npc").empty());
  EXPECT_TRUE(lookUp.GetBroadcastPacketProperties_FocSynchronize("").empty());
  for (const auto& [key, size] : {std::pair{"Skill.Channeling", 17u}, {"Skill", 16u}, {"Item.CARD", 5u}, {"Item.PLAYER_EQUIPMENT", 96u}})
    EXPECT_EQ(lookUp.GetSyncProperties(key)->size(), size) << key;
  // A bare Item has no list at all, so the result is null, not empty.
  EXPECT_FALSE(lookUp.GetSyncProperties("Item"));
  EXPECT_EQ(lookUp.GetCharProperties_FocAchievement(), Seq<Str>{"Strength"});
}

TEST_F(LookupTest, AMessageStartsTheQuestsWhoseConditionsAreMet) {
  const auto player = FieldObject::NewInstance(engine);
  player->IES()->SetBaseClass(IES::IESTableManager::GetClass("PC", "Warrior"));
  Components::Quest::SubQuestEventChecker checker(*player);
  // Filled beforehand to show that the call replaces the contents and doesn't append.
  Seq<int32_t> quests{99};
  lookUp.TryGetStartableSubQuests(checker, "NotifyLevelUp", {}, quests);
  // The player is level 5: Early needs 3 and passes, Late needs 9, Mages asks for a job, and Main
  // isn't a sub quest.
  EXPECT_EQ(quests, Seq<int32_t>{11});
  lookUp.TryGetStartableSubQuests(checker, "NotifyNpcDead", {}, quests);
  EXPECT_TRUE(quests.empty());
  EXPECT_EQ(lookUp.GetTriggerType("NotifyEscorNpct"), "Escort_Npc");
  EXPECT_TRUE(lookUp.GetTriggerType("NotifyEscortNpc").IsNull());
}

TEST_F(LookupTest, QuestsHideOnlyWhatSaysSo) {
  EXPECT_TRUE(lookUp.IsConstVisibleObject("Npc", "Quest_Object", 21));
  // Ghost's row has a DefaultVisibleState, so its visibility may vary; the same id in another
  // category isn't affected.
  EXPECT_FALSE(lookUp.IsConstVisibleObject("Npc", "Quest_Object", 22));
  EXPECT_TRUE(lookUp.IsConstVisibleObject("Npc", "Monster", 22));
}

TEST_F(LookupTest, ChangesOfAnItemAreSentOnce) {
  tables.Add(R"(<idspace id="Item"><class ClassId="1" ClassName="Sword" Level="4" Reinforce="0" Price="5"/></idspace>)");
  IESObject item(IES::IESTableManager::GetClass("Item", "Sword"));
  PacketSyncCache cache(lookUp, "Item.PLAYER_EQUIPMENT");
  cache.PostInit(item);
  const auto text = [](const Ref<PKS_ZC_IESOBJECT>& packet) {
    std::string text;
    if (packet)
      for (const auto& [id, value] : packet->properties) text += Format("{0}={1} ", id, value);
    return text;
  };
  item.Set("Durability", 10);
  item.Set("Price", 7);
  // Price isn't among the properties sent for equipment, and Reinforce, at 0, is left out as well.
  // Level comes from the base class.
  EXPECT_EQ(text(cache.GetAddPacket(item, 5, false)), "Level=4 Durability=10 ");
  item.Set("Durability", 7);
  item.Set("Durability", 9);
  const auto update = cache.GetUpdatePacket(item, 5);
  EXPECT_EQ(text(update), "Durability=9 ");
  EXPECT_EQ(update->idspace, GameCommon::EIdspace::Item);
  EXPECT_EQ(update->handle, 5);
  EXPECT_FALSE(cache.GetUpdatePacket(item, 5));

  LogLines log;
  // A difference of 0.000001 counts as the same value, and NaN can't be sent; both are logged and
  // leave nothing pending.
  item.Set("Durability", 9.000001);
  item.Set("Reinforce", NAN);
  EXPECT_EQ(log.Take(),
            "E PacketSyncCache: same prop value assigned. Durability : 9 -> 9.000001, packet sync skipped.\n"
            "E PacketSyncCache: float number error. Reinforce : NaN, packet sync skipped.\n");
  EXPECT_FALSE(cache.GetUpdatePacket(item, 5));

  // Another object takes the place of the first one.
  IESObject other(IES::IESTableManager::GetClass("Item", "Sword"));
  // The cache follows one object at a time: from here a change of the first item doesn't reach it.
  cache.PostInit(other);
  item.Set("Durability", 1);
  EXPECT_FALSE(cache.GetUpdatePacket(item, 5));
}

TEST_F(LookupTest, FamilyPropertiesAreSentAsWholeNumbers) {
  tables.Add(R"(<idspace id="SyncFamilyProperties"><class ClassId="1" ClassName="RestPoint"/></idspace>)");
  IESObject family;
  FamilyPropertiesSyncCache cache;
  family.Set("RestPoint", 3);
  cache.PostInit(family);
  // As a whole number 3.4 is still 3, so nothing has changed; Other has no row in
  // SyncFamilyProperties and is ignored.
  family.Set("RestPoint", 3.4);
  family.Set("Other", 3.4);
  EXPECT_FALSE(cache.GetUpdatePacket());
  family.Set("RestPoint", 5);
  EXPECT_EQ(cache.GetUpdatePacket()->Properties, (Dict<Str, int32_t>{{"RestPoint", 5}}));
  EXPECT_FALSE(cache.GetUpdatePacket());
}

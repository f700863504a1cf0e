#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "base/Json.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/ZoneConnections.h"
#include "client/Web/DungeonRequests.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "client/World/TaskManager.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/Time.h"
#include "services/LocalServices/WebGameServer.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;

double now;

// The packet's name, and the fields of the listed packets.
template <class... Packets>
std::string Describe(const Packet::PKS_BASE& request) {
  std::string text(request.ToString().view().substr(7));
  const auto add = [&](const auto* packet) {
    if (packet) text += Json::Encode(*packet);
  };
  (add(dynamic_cast<const Packets*>(&request)), ...);
  std::erase(text, '"');
  return text + ' ';
}

// The player stands in the zone "Field", is a "Fighter", and automatic play has just begun to look for objectives.
struct QuestAutoPlayTest : testing::Test, Tests::Meadow {
  Behaviors::QuestAutoPlayScript& script = *client.QuestAutoPlay;
  Family::FamilyInfo& family = *client.FamilyData;

  QuestAutoPlayTest()
      : Meadow{
            R"(<idspace id="Zone"><class ClassId="7" ClassName="Field"/><class ClassId="8" ClassName="Forest"/></idspace>)",
            R"(<idspace id="QuestType"><class ClassId="4" ClassName="HaveItem"/><class ClassId="5" ClassName="EquipVidaru"/></idspace>)",
            R"(<idspace id="Item"><class ClassId="1" ClassName="Axe" Group="Weapon" SubCategory="Axe" ItemType="Equip" EquipSlot="[0]" OverAllPoint="5" BaseMaxLevel="9"/>
               <class ClassId="2" ClassName="Ore"/><class ClassId="3" ClassName="Fur"/><class ClassId="8" ClassName="Berry"/>
               <class ClassId="4" ClassName="Potion_Healing_01_1"/><class ClassId="5" ClassName="BigAxe" Group="Weapon" SubCategory="Axe" ItemType="Equip"
                 EquipSlot="[0]" OverAllPoint="9" BaseMaxLevel="9"/>
               <class ClassId="6" ClassName="Shield" Group="SubWeapon" SubCategory="Shield" ItemType="Equip" EquipSlot="[1]" OverAllPoint="3"/>
               <class ClassId="7" ClassName="Pike" Group="Weapon" SubCategory="Pike" ItemType="Equip" EquipSlot="[0]" OverAllPoint="12"/>
               <category name="Material_LevelUp"><class ClassId="10" ClassName="Stone" Grade="1"/><class ClassId="11" ClassName="Gem" Grade="2"/></category>
               <category name="Box"><class ClassId="20" ClassName="Chest" Group="Box" ItemType="Consume" BoxKind="Choice" ItemBoxGroupChoice="any"
                 ItemBoxGroupChoiceCount="5"/></category></idspace>)",
            R"(<idspace id="ItemSubExtend"><category name="Weapon"><class ClassId="1" ClassName="Pike" THWeapon="true"/></category></idspace>)",
            R"(<idspace id="ItemBoxGroupChoice"><category name="any"><class ClassId="1" ClassName="x"/><class ClassId="2" ClassName="y"/></category></idspace>)",
            R"(<idspace id="ItemLevelUpReward"><category name="Material"><class ClassId="1" ClassName="m1" Condition="1" GameMoney_Grade1="100"
                 GameMoney_Grade2="150"/></category></idspace>)",
            R"(<idspace id="ItemInfo"><class ClassId="1" ClassName="Fur" DropMonsters="{Bear,Wolf}"/>
               <class ClassId="2" ClassName="Berry" DropCollecting="{Bush}"/></idspace>)",
            R"(<idspace id="MonsterInfo"><class ClassId="1" ClassName="Bear" Zone="{Forest}"/><class ClassId="2" ClassName="Wolf" Zone="{Field}"/></idspace>)",
            R"(<idspace id="CraftResult"><category name="axe"><class ClassId="1" ClassName="a" RewardClassName="Axe"/></category>
               <category name="jam"><class ClassId="2" ClassName="b" RewardClassName="Berry"/></category></idspace>)",
            R"(<idspace id="Craft"><class ClassId="31" ClassName="Craft_Axe" CraftResult="axe" Material1="Ore" Material1Count="2" Material2="Fur" Material2Count="3"/>
               <class ClassId="32" ClassName="Craft_Jam" CraftResult="jam" Material1="Berry" Material1Count="4"/></idspace>)",
            R"(<idspace id="DIALOG"><class ClassId="1" ClassName="offer" SelectDialog1="Yes" SelectDialog1Type="QUEST_START" SelectDialog2="No"/>
               <class ClassId="2" ClassName="talk"/></idspace>)",
            R"(<idspace id="Quest"><class ClassId="1" ClassName="craft" QuestType="Craft" trigger="Axe"/>
               <class ClassId="2" ClassName="group" QuestType="CraftGroup" trigger="None"/>
               <class ClassId="3" ClassName="level" QuestType="ItemLevel"/>
               <class ClassId="4" ClassName="potion" QuestType="HaveItem" trigger="Potion_Healing_01_1" trigger_count="3"/>
               <class ClassId="5" ClassName="vidaru" TriggerType="5" MainQuest="true" RewardQuestClear="{job}"/>
               <class ClassId="6" ClassName="job" QuestType="JobChange" trigger="Fighter"/>
               <class ClassId="7" ClassName="odd" QuestType="Odd" MainQuest="true"/>
               <class ClassId="8" ClassName="far" QuestType="Kill" trigger="Wolf" trigger_count="1" Zone="Forest" MainQuest="true"/>
               <class ClassId="9" ClassName="alone" QuestType="Kill" PrivateChannelOnly="true"/>
               <class ClassId="10" ClassName="potions" QuestType="HaveItem" trigger="Potion_Healing_01_1" trigger_count="3" QuestExtend="more"/>
               <class ClassId="11" ClassName="more" class_group="more" QuestType="HaveItem" trigger_count="8"/>
               <class ClassId="12" ClassName="house" QuestType="OpenUI" MainQuest="true"/>
               <class ClassId="15" ClassName="cook" QuestType="Craft" trigger="Jam"/>
               <class ClassId="17" ClassName="cave" QuestType="DungeonClear" trigger="Cave"/></idspace>)",
            R"(<idspace id="Dungeon"><class ClassId="1" ClassName="Cave"/></idspace>)"} {
    now = 1000;
    Util::RAND::Inst() = Util::Random(1);
    Util::Time::BootTimeSource = [] { return now; };
    client.ZoneId(7);
    client.CurrentFieldMap = Ref<FieldMap>::New(IES::IESTableManager::GetClass("Zone", 7), client);
    client.Character->Forget(Ended::Stay);
    client.Character->AddJob(JobFactory::CreateInstance(1, 77));
    for (const char* content :
         {"ItemLevelUp", "ItemSelling", "JobChange", "ItemEquip", "ItemConsume", "Resurrect", "VidaruEquip", "FellowSummon", "AbilityLearn",
          "RewardAchievements", "RewardFieldAchievements", "RewardDailyEvents", "RewardCharacterMails"}) {
      EXPECT_TRUE(script.IsContentEnabled(content));
      script.SetContentEnabled(content, false, 0);
    }
    script.IsQuestAutoPlay = true;
    After(0);
    After(3);
    log.Take();
  }
  ~QuestAutoPlayTest() override { Util::Time::BootTimeSource = nullptr; }

  // The requests of automatic play to the zone after so many seconds.
  std::string After(double seconds) {
    now += seconds;
    zone.Last->Requests.clear();
    script.Update(seconds);
    std::string text;
    for (const auto& request : zone.Last->Requests)
      text += Describe<PKS_CZ_CHAT, PKS_CZ_CREATE_CRAFT_QUEST, PKS_CZ_ITEM_CRAFT, PKS_CZ_ITEM_LEVEL_UP, PKS_CZ_JOB_CHANGE,
                       PKS_CZ_VIDARU_EQUIP, PKS_CZ_DIALOG_CHOICE, PKS_CZ_RESURRECT_CHOICE, PKS_CZ_ITEM_EQUIP, PKS_CZ_ITEMS_SELL,
                       PKS_CZ_ITEMBOX_USE, PKS_CZ_FELLOW_SUMMON>(*request);
    return text;
  }
  void Have(std::initializer_list<int32_t> quests) {
    for (const auto& old : std::vector(client.Quests->Attached())) client.Quests->Detach(old);
    for (const int32_t id : quests) client.Quests->Attach(ProgressCheckerFactory::CreateInstance("Quest", id, 100 + id, {}, client));
  }
  // Makes it the quest that the player follows.
  void Follow(int32_t quest) {
    Have({quest});
    client.Quests->Current(QuestInfo::CreateQuestInfo("Quest", quest));
  }
  void Hold(int32_t classId, int32_t handle, int32_t count = 1) {
    const auto item = ItemFactory::CreateInstance(classId, handle);
    item->Set("StackCount", count);
    client.ItemInventory->Add(item);
  }
};

TEST_F(QuestAutoPlayTest, Crafts) {
  Follow(1);
  EXPECT_EQ(After(1),
            "CHAT{group:0,message:@@createitem 2 2} "
            "CREATE_CRAFT_QUEST{craftClassId:31,craftQuestList:[{TriggerIdspace:5,TriggerId:3,TriggerCount:3,QuestTypeId:4,TargetNpcId:1,"
            "ZoneId:7,DungeonId:0}]} ");
  Hold(3, 53, 3);
  EXPECT_EQ(After(1), "CHAT{group:0,message:@@createitem 2 2} ITEM_CRAFT{craftId:31,Count:1} ");
  Hold(2, 52, 2);
  EXPECT_EQ(After(1), "ITEM_CRAFT{craftId:31,Count:1} ");
  Follow(2);
  EXPECT_EQ(After(1), "");
  EXPECT_EQ(log.Take(), "E QuestAutoPlayScript: No Recipe\n");
  Follow(15);
  EXPECT_EQ(After(1), "CHAT{group:0,message:@@createitem 8 4} ITEM_CRAFT{craftId:32,Count:1} ") << "no beast drops what grows";
}

TEST_F(QuestAutoPlayTest, LevelsItemsUp) {
  Follow(3);
  EXPECT_EQ(After(1), "");
  EXPECT_EQ(log.Take(), "E OnItemLevelUpQuest: not unlocked\n");
  family.Set("Unlock_ItemLevelUp", 1);
  Hold(1, 51);
  Hold(5, 55);
  client.Character->Equip(0, 51);
  // The better axe isn't fed to the other one.
  EXPECT_EQ(After(1), "CHAT{group:0,message:@@createitem 10 1} ");
  Hold(10, 60);
  family.GameMoney = 70;
  EXPECT_EQ(After(1), "CHAT{group:0,message:@@addgamemoney 30} ");
  family.GameMoney = 100;
  EXPECT_EQ(After(1), "ITEM_LEVEL_UP{itemHandle:51,materialHandleCounts:{60:1}} ");
}

TEST_F(QuestAutoPlayTest, ChoosesTheObjective) {
  family.FamilyVidarus = {{.ClassId = 3}};
  Have({5, 6, 8});
  script.IsQuestAutoPlayUseWarp = true;
  EXPECT_EQ(After(1), "CHAT{group:0,message:@@move_zone 8} ");
  Have({5, 6});
  EXPECT_EQ(After(1), "JOB_CHANGE{handle:77} ");
  Have({5});
  EXPECT_EQ(After(1), "VIDARU_EQUIP{vidaruId:3} ");
  Have({12});
  EXPECT_EQ(After(1), "QUEST_EVENT_CHECK ");
  Have({4});
  EXPECT_EQ(After(1), "");
  Follow(4);
  EXPECT_EQ(After(1), "CHAT{group:0,message:@@createitem 4} ");
  // A step that it can't play holds it up for one update only.
  Have({7});
  EXPECT_EQ(After(1), "");
  Have({5});
  EXPECT_EQ(After(0), "VIDARU_EQUIP{vidaruId:3} ");
  // The wait of an action that takes longer holds.
  script.AddWaitTime(5);
  script.AddWaitTime(1);
  EXPECT_EQ(After(4), "");

  // What the zone gives to game masters alone is asked for again and again.
  Follow(4);
  for (int32_t i = 0; i < 30; ++i) EXPECT_EQ(After(1), "CHAT{group:0,message:@@createitem 4} ") << i;
  EXPECT_TRUE(script.IsQuestAutoPlay);
}

TEST_F(QuestAutoPlayTest, PassesOverWhatHasRefusedHim) {
  constexpr char kPotions[] = "CHAT{group:0,message:@@createitem 4} ";
  const auto refuse = [this] { client.OnFailedMoveToDungeon({.Error = Events::FailedMoveToDungeonArgs::EErrorCode::NOT_YET_CHARACTER}); };
  const auto toCave = [this] {
    Have({17, 4});
    client.Quests->Current(QuestInfo::CreateQuestInfo("Quest", 17));
  };
  refuse();  // the player's own wish to go somewhere
  toCave();
  EXPECT_EQ(After(1), "") << "on the way into the cave";
  EXPECT_EQ(After(1), "");
  refuse();
  EXPECT_EQ(After(1), kPotions);

  client.End(Ended::Session);
  script.IsQuestAutoPlay = true;
  toCave();
  EXPECT_EQ(After(1), "") << "the next login tries again";
  log.Take();
}

TEST_F(QuestAutoPlayTest, LeavesWhatHasEnded) {
  using enum Models::DungeonPopUpType;
  client.CurrentMapType = GameCommon::FieldMapType::Dungeon;
  client.DungeonRun->TakeNews();
  const struct {
    Models::DungeonPopUpType Phase;
    bool IsLeft;
  } cases[] = {{StartInfo, false}, {EndInfo, true}, {Failed, true}, {Waiting, false}, {QuestClear, true}};
  for (const auto& [phase, isLeft] : cases) {
    client.DungeonRun->Phase(phase);
    EXPECT_EQ(After(1), isLeft ? "LEAVE_DUNGEON " : "") << static_cast<int32_t>(phase);
    EXPECT_EQ(After(1), "") << static_cast<int32_t>(phase);
  }
}

TEST_F(QuestAutoPlayTest, AnswersDialogues) {
  script.IsQuestAutoPlay = false;
  script.IsDialogAutoSkip = true;
  const auto answer = [&](const char* dialog) {
    client.TaskManager->Clear();
    client.TaskManager->AddDialog(9, dialog, "", 2, {});
    client.TaskManager->First()->Process();
    EXPECT_EQ(After(1), "");
    return After(0.1);
  };
  EXPECT_EQ(answer("offer"), "DIALOG_CHOICE{id:2,handle:9} ");
  script.AcceptAllSubQuests = true;
  EXPECT_EQ(answer("offer"), "DIALOG_CHOICE{id:1,handle:9} ");
  EXPECT_EQ(answer("talk"), "DIALOG_CANCEL ");
}

TEST_F(QuestAutoPlayTest, Resurrects) {
  client.PendingDeadDialog = Ref<Packet::Message::PKS_ZC_PLAYER_DEAD>::New();
  client.PendingDeadDialog->respawnWaitTime = 2;
  EXPECT_EQ(After(2), "");
  EXPECT_EQ(After(0.5), "");
  EXPECT_EQ(After(0.6), "RESURRECT_CHOICE{id:3,handle:0} ");
  EXPECT_FALSE(client.PendingDeadDialog);
  client.PendingDeadDialog = Ref<Packet::Message::PKS_ZC_PLAYER_DEAD>::New();
  client.PendingDeadDialog->soulCrystalCount = 1;
  EXPECT_EQ(After(1), "RESURRECT_CHOICE{id:1,handle:0} ");

  script.SetContentEnabled("Resurrect", true, 5);
  client.Player->Set("HP", 0);
  EXPECT_EQ(After(6), "CHAT{group:0,message:@@createitem 84001 20} ");
}

TEST_F(QuestAutoPlayTest, SeesToTheCharacter) {
  const auto check = [&](const char* content) {
    script.SetContentEnabled(content, true, 0.5);
    const std::string asked = After(1);
    script.SetContentEnabled(content, false, 0);
    return asked;
  };
  for (int32_t i = 0; i < 8; ++i) Hold(10, 100 + i);
  Hold(11, 110);
  Hold(11, 111);
  Hold(1, 51);
  Hold(5, 55);
  EXPECT_EQ(check("ItemEquip"), "ITEM_EQUIP{itemHandle:55,equipslot_id:0} ");
  family.Set("Unlock_ItemLevelUp", 1);
  family.GameMoney = 451;
  EXPECT_EQ(check("ItemLevelUp"), "ITEM_LEVEL_UP{itemHandle:55,materialHandleCounts:{100:1,101:1,102:1,103:1}} ");
  family.GameMoney = 100000;
  EXPECT_EQ(check("ItemLevelUp"), "ITEM_LEVEL_UP{itemHandle:55,materialHandleCounts:{100:1,101:1,102:1,103:1,104:1,105:1}} ");

  EXPECT_EQ(check("ItemSelling"), "");
  for (int32_t i = 0; i < 30; ++i) Hold(10, 200 + i);
  EXPECT_EQ(check("ItemSelling"), "ITEMS_SELL{itemHandles:{100:1,51:1}} ");

  // More choices than there are don't hold up the chest.
  Hold(20, 70);
  EXPECT_EQ(check("ItemConsume"), "ITEMBOX_USE{itemHandle:70,choices:[2,1]} ");

  client.Character->AddJob(JobFactory::CreateInstance(1, 78));
  EXPECT_EQ(check("JobChange"), "");
  family.FamilyVidarus = {{.ClassId = 3}, {.ClassId = 5}};
  EXPECT_EQ(check("VidaruEquip"), "VIDARU_EQUIP{vidaruId:5} ");

  Hold(6, 56);
  EXPECT_EQ(check("ItemEquip"), "ITEM_EQUIP{itemHandle:55,equipslot_id:0} ITEM_EQUIP{itemHandle:56,equipslot_id:1} ");
  Hold(7, 57);
  EXPECT_EQ(check("ItemEquip"), "ITEM_EQUIP{itemHandle:57,equipslot_id:0} ") << "no hand is left for the shield";
}

TEST_F(QuestAutoPlayTest, AsksTheWebGameService) {
  using namespace WebGameService::Contracts;
  tables.Add(R"(<idspace id="DailyEvents"><class ClassId="1" ClassName="a" Activate="true" EventType="Period"/>
                <class ClassId="2" ClassName="b" Activate="true" EventType="Period"/><class ClassId="3" ClassName="c" EventType="Period"/></idspace>)");
  LocalServices::WebGameServer server;
  std::atomic<int32_t> visits = 0;
  server.On<ShopOpen>([&](auto&, const ShopOpen&) {
    ShopOpen::Response answer;
    if (++visits == 1) return answer;
    ShopItem potion;
    potion.Idspace = "Item";
    potion.ClassId = 4;
    potion.ShopId = 9;
    potion.CostGameMoney = 10;
    answer.ItemList = {potion};
    return answer;
  });
  server.On<UserEventList>([](auto&, const UserEventList&) { return Seq<FamilyEventStatus>{{1, 1, 0}, {2, 1, -200000}, {3, 1, -200000}}; });
  client.InitWebClient(server.Url(), "");
  client.SetAccessToken("local-us");
  // The requests once the web game service has answered.
  const auto answered = [&] {
    zone.Last->Requests.clear();
    for (int i = 0; i < 100'000 && client.WebRequestQueueCount(); ++i) {
      client.Update(0.001);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    std::string text;
    for (const auto& request : zone.Last->Requests) text += Describe<PKS_CZ_CHECK_EVENT>(*request);
    return text;
  };
  family.Set("Unlock_Event", 1);
  script.SetContentEnabled("RewardDailyEvents", true, 0.5);
  After(1);
  EXPECT_NE(answered().find("CHECK_EVENT{eventId:2} "), std::string::npos);
  script.SetContentEnabled("RewardDailyEvents", false, 0);

  // A shop that had nothing is asked again after a minute.
  After(30);
  answered();
  EXPECT_EQ(visits, 1);
  After(31);
  answered();
  EXPECT_EQ(visits, 2);
  Follow(4);
  family.GameMoney = 30;
  EXPECT_EQ(After(2), "CHAT{group:0,message:@@addgamemoney 30} ");
  family.GameMoney = 31;
  EXPECT_EQ(After(2), "SHOP_TRADE ");
  // Another quest may stand for it, and say how many.
  Have({10, 11});
  client.Quests->Current(QuestInfo::CreateQuestInfo("Quest", 10));
  EXPECT_EQ(After(2), "CHAT{group:0,message:@@addgamemoney 80} ");

  // To the zone in this process for an objective that needs it, and back.
  server.On<GetChannelListOfZone>([](auto&, const auto&) {
    using enum ServiceCommon::ChannelStatus;
    return Seq<ServiceCommon::SimpleChannelInfo>{{"shut", Max_ClientCount}, {"open", Open}};
  });
  Follow(9);
  client.ConnectToPublic("zone", 1);
  EXPECT_EQ(After(2), "LEAVE_CHANNEL ");
  client.ConnectToPrivate(zone);
  client.ZoneLeave->End();
  client.Player->Name = "Ada";
  EXPECT_EQ(After(4), "");
  Follow(4);
  EXPECT_EQ(After(2), "");
  // The road back begins with a look at the server's version, which nobody tells here.
  bool isOnTheRoad = false;
  const auto version = client.OnFailedPacketVersion.Subscribe([&](bool) { isOnTheRoad = true; });
  answered();
  EXPECT_TRUE(isOnTheRoad);
  EXPECT_EQ(After(6), "SHOP_TRADE ");
}

TEST_F(QuestAutoPlayTest, SendsTheFittestFellow) {
  tables.Add(R"(<idspace id="Fellow"><class ClassId="1" ClassName="cat"/><class ClassId="2" ClassName="dog"/></idspace>)");
  tables.Add(R"(<idspace id="FamilyItem"><class ClassId="1" ClassName="hat"/>
                <category name="Fellow_Stamina"><class ClassId="2" ClassName="milk"/></category></idspace>)");
  family.FamilyItems->Load({{1, 5}, {2, 1}});
  WebGameService::Contracts::FellowData cat, dog;
  cat.ClassId = 1;
  cat.Stamina = 20;
  dog.ClassId = 2;
  dog.Stamina = 49;
  family.Fellows->Load({cat, dog});
  script.SetContentEnabled("FellowSummon", true, 0.5);
  EXPECT_EQ(After(1), "FELLOW_SUMMON{fellowId:2} FELLOW_STAMINA_RECOVERY_ITEM ");
  family.Fellows->GetFellowData(2)->Stamina(50);
  EXPECT_EQ(After(1), "FELLOW_SUMMON{fellowId:2} ");
}

}  // namespace
}  // namespace ClientLib

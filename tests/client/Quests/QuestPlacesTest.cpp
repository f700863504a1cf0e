#include <gtest/gtest.h>

#include "client/Quests/ClientMessages.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestEffects.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRegions.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;

struct QuestPlaces : Tests::Meadow {
  const std::vector<Ref<ProgressChecker>>& checkers = client.Quests->Attached();

  using Meadow::Meadow;
  ProgressChecker& Get(int32_t classId) {
    client.Quests->Attach(ProgressCheckerFactory::CreateInstance("Quest", classId, 0, {}, client));
    return *checkers.back();
  }
  // The messages to the front end, and the number of requests to the zone.
  template <class Evaluator>
  std::string Look(Evaluator& evaluator, Vec2 position) {
    zone.Last->Requests.clear();
    evaluator.QuestProcess(0.11, checkers, position, client);
    return Told();
  }
  std::string Told() {
    std::string text;
    for (const auto& message : std::exchange(client.MsgQueue, {})) {
      if (message->MsgType == std::string_view(Shared::ClientLibMsgType::Quest)) {
        const auto& quest = static_cast<const Shared::QuestMessage&>(*message);
        text += Format("{0}:{1}{2} ", quest.msgId, quest.classId, quest.data);
      } else {
        const auto& effect = static_cast<const Shared::EffectMessage&>(*message);
        text += Format("{0}:{1} ", effect.msgId, effect.effectName);
      }
    }
    if (!zone.Last->Requests.empty()) text += Format("zone x{0}", zone.Last->Requests.size());
    return text;
  }
};

TEST(QuestRegions, NearAwayAndInside) {
  QuestPlaces field{
      R"(<idspace id="Quest"><class ClassId="1" ClassName="a" QuestType="EnterRegion" Zone="Field" EventPosition="{(0,0,10),(60,0,10)}"/>
      <class ClassId="2" ClassName="b" QuestType="EnterRegion" Zone="Forest" EventPosition="{(0,0,10)}"/></idspace>)"};
  Quest::Quest_EnterRegion regions;
  regions.Init("Field");
  field.Get(1);
  field.Get(2);
  EXPECT_EQ(field.Look(regions, {25, 0}), "");
  EXPECT_EQ(field.Look(regions, {24, 0}), "ApproachQuestRegion:1(0, 0, 10) ");
  EXPECT_EQ(field.Look(regions, {24, 0}), "");  // away from the other one, but near to this
  EXPECT_EQ(field.Look(regions, {9, 0}), "zone x1");
  EXPECT_EQ(field.Look(regions, {9, 0}), "zone x1");
  EXPECT_EQ(field.Look(regions, {30, 0}), "AwayFromQuestRegion:1 ");
  field.Look(regions, {24, 0});
  field.client.Quests->Forget(Ended::Stay);
  EXPECT_EQ(field.Look(regions, {24, 0}), "ClearQuest:1 ");
}

TEST(QuestRegions, AnEscortsNextPlaceCounts) {
  QuestPlaces field{R"(<idspace id="Quest"><class ClassId="1" ClassName="a" QuestType="ProtectNpc" Zone="Field"
      EventPosition="{(0,0,3),(20,0,3)}"/></idspace>)"};
  Quest::Quest_EscortNpc escorts;
  escorts.Init("Field");
  ProgressChecker& escort = field.Get(1);
  escort.Set("Value", 1);
  EXPECT_EQ(field.Look(escorts, {0, 0}), "");
  EXPECT_EQ(field.Look(escorts, {18, 0}), "ApproachQuestRegion:1(20, 0, 3) zone x1");
  escort.Set("Value", 2);  // past the last one
  EXPECT_EQ(field.Look(escorts, {18, 0}), "AwayFromQuestRegion:1 ");
}

TEST(QuestEffects, ShownNearbyAndOnce) {
  QuestPlaces field{
      R"(<idspace id="Quest"><class ClassId="1" ClassName="a" QuestType="Kill" Zone="Field" StartEffect="{horn:(1,2):3;broken:(1,2)}"
      EndEffect="{flag:(1,2):0}" LoopEffect="{fire:(0,0):1;smoke:(60,0):1}" TouchEffect="{spark:Wolf:1}"/></idspace>)"};
  Quest::Common_QuestEffect effects;
  effects.Init("Field");
  ProgressChecker& quest = field.Get(1);
  field.zone.Last->Requests.clear();
  effects.StartQuest(field.client, "Quest", 1);
  EXPECT_EQ(field.Told(), "StartEffect:horn ");
  quest.Set("IsLoad", 1);  // the zone sends it once more
  effects.StartQuest(field.client, "Quest", 1);
  EXPECT_EQ(field.Told(), "");

  EXPECT_EQ(field.Look(effects, {24.9, 0}), "LoopEffect:fire ");
  EXPECT_EQ(field.Look(effects, {24.9, 0}), "");
  EXPECT_EQ(field.Look(effects, {25, 0}), "LoopEffectRemove: ");
  field.Look(effects, {0, 0});
  effects.OnFieldMapRemoved(field.client);
  EXPECT_EQ(field.Told(), "LoopEffectRemove: ");

  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2, 2));
  field.zone.Last->Requests.clear();
  effects.TouchObject(field.client, wolf);
  EXPECT_EQ(field.Told(), "TouchEffect:spark ");
  effects.Init("Forest");
  effects.TouchObject(field.client, wolf);
  effects.EndQuest(field.client, "Quest", 1);
  EXPECT_EQ(field.Told(), "");
  effects.Init("Field");
  effects.EndQuest(field.client, "Quest", 1);
  EXPECT_EQ(field.Told(), "EndEffect:flag ");
  field.client.Quests->Forget(Ended::Stay);
  effects.TouchObject(field.client, wolf);
  EXPECT_EQ(field.Told(), "");
}

}  // namespace
}  // namespace ClientLib

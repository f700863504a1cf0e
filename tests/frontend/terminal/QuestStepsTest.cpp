#include <gtest/gtest.h>

#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/Targeting.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "frontend/terminal/Evening.h"
#include "services/WebGameService/QuestNames.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"

namespace {

struct QuestStepsTest : testing::Test {
  LogLines log;
  Tests::Play play;

  // "10001:Completed 10002:Started " as the service has them.
  std::string Quests() {
    return play.Service->With("me", [](auto& account) {
      std::string text;
      for (const auto& quest : account.Player().QuestProgressCheckers)
        text += Format("{0}:{1} ", quest.ClassId,
                       WebGameService::Contracts::Models::Quest::ProgressCheckerState{quest.GetOrDefault("Status", -1)});
      return text;
    });
  }
  // In the bag, as service and client have it.
  void ExpectItems(const char* name, int32_t count) {
    SCOPED_TRACE(name);
    const int32_t classId = IES::IESTableManager::GetClass("Item", name)->ClassId();
    EXPECT_EQ(play.Service->With("me",
                                 [&](auto& account) {
                                   int32_t sum = 0;
                                   for (const auto& item : account.Player().Items)
                                     if (item.ClassId == classId) sum += item.StackCount();
                                   return sum;
                                 }),
              count);
    EXPECT_EQ(play->Client.ItemInventory->GetStackCountByClassName(name), count);
  }
  void ComeBack() {
    play->LeaveField();
    play->Logout();
    play->EnterField(play->LoginAgain());
  }
};

TEST_F(QuestStepsTest, TheMainQuestIsPlayedToItsEndAfterALogoutInItsMiddle) {
  play.Enter();
  EXPECT_TRUE(Terminal::FollowQuest(*play));
  ClientLib::Client& client = play->Client;
  const auto hunted = [&] { return client.Quests->Attached().empty() ? -1 : client.Quests->Attached()[0]->GetIntOrDefault("Value"); };
  play->WaitUntil("hunt", [&] { return hunted() == 0; });
  OnClickProgressChecker(client, "Quest", 10002, true);
  play->WaitUntil(
      "kill", [&] { return hunted() == 1; }, 60);
  ComeBack();
  EXPECT_EQ(hunted(), 1);
  EXPECT_EQ(Quests(), "10001:Completed 10002:Started ");

  Terminal::FollowMainQuest(*play);
  EXPECT_EQ(Quests(), "10001:Completed 10002:Completed 10003:Completed 10004:Completed 22001:Started 10000:NeverStarted ")
      << "the story goes on, and a wish waits";
  for (int visit = 0; visit < 2; ++visit) {
    ExpectItems("Sword", 1);
    ExpectItems("Card", 1);
    ComeBack();
  }
}

TEST_F(QuestStepsTest, OsricAsksOnceWhenOneTalksToHim) {
  play->EnterField(play->Login(play.Service->Url(), "operator", "Rovers", "Hero"));
  ClientLib::Client& client = play->Client;
  const auto order = [&](const Str& command) {
    ReqZoneChat(client, 0, Format("@@{0}", command));
    play->Run(.5);
    play->AwaitServices();
  };
  for (const char* command : {"changequest Clapper_Tobias", "questclearforce Clapper_Tobias"}) order(command);
  play->WaitUntil("his turn", [&] { return client.Quests->IsCompleted("Clapper_Tobias"); });
  order("move_zone 17003");
  play->WaitUntil("town",
                  [&] { return client.CurrentFieldMap && client.CurrentFieldMap->ClassName() == "c_dadidura" && play->IsPlayerReady(); });
  // All that is said after a touch, each time answered with "Another time".
  const auto touch = [&] {
    std::string heard;
    ClickOnTarget(client, play->Nearest([](const ClientLib::FieldObject& fo) { return fo.ClassName() == "Osric"; }));
    play->WaitUntil("words", [&] { return client.TaskManager->Any(); });
    while (client.TaskManager->Any()) {
      const auto words = client.TaskManager->First();
      heard += Format("{0} ", words->name);
      words->Process();
      ReqZoneDialogChoice(client, "2", words->handle);
      play->Run(2);
    }
    return heard;
  };
  const std::string first = touch(), second = touch();
  EXPECT_TRUE(first.starts_with("Osric_Talk") && first.ends_with(" Town_Recipe_Ask ")) << first;
  EXPECT_TRUE(second.starts_with("Osric_Talk") && second.find("_Ask") == std::string::npos) << second;
}

}  // namespace

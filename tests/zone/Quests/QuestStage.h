// A player with quests, and a service that answers when the test says so.
#pragma once

#include "base/Format.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/StandInClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace Tests {

// Notes each request as a short text and, for those that expect an answer, leaves a promise for
// the test to settle. The handlers hold this object's address, so it must stay where it is while
// they are in use.
struct QuestService : StandInClient {
  // "complete:1 " for each request since the last call.
  std::string Take() { return std::exchange(calls_, ""); }

  // The answer to the last request of each kind.
  Promise<> Count, Cancelled, Craft;
  Promise<ZoneServerLib::Web::QueryCompleteProgress::Response> Completed;
  Promise<ZoneServerLib::Web::QueryRestoreMainQuest::Response> Restored;
  Promise<ZoneServerLib::Web::QuerySubQuestStart::Response> Started;
  Promise<ZoneServerLib::Web::QuerySubQuestAdd::Response> Unlocked;
  // Whether counts are confirmed at once.
  bool TakesCounts = true;

  QuestService() {
    namespace Web = ZoneServerLib::Web;
    // Ask puts a new promise into Count first. It may then be resolved before it is returned, in
    // which case the zone receives an answer that is already there.
    On([this](const Web::QueryUpdateProgressCount& asked) {
      Ask("count:{0}:{1} ", Count, asked.ClassId, asked.AddCount);
      if (TakesCounts) Count.Resolve();
      return Count;
    });
    On([this](const Web::QueryCompleteProgress& asked) { return Ask("complete:{0} ", Completed, asked.ClassId); });
    On([this](const Web::QueryRestoreMainQuest&) { return Ask("restore ", Restored); });
    // Shares its promise with the craft cancellation below: the later of the two requests is the
    // one that can be answered.
    On([this](const Web::QueryCancelProgress& asked) { return Ask("cancel:{0}:{1} ", Cancelled, asked.ClassId, asked.SaveDB); });
    On([this](const Web::QuerySubQuestStart& asked) { return Ask("start:{0} ", Started, asked.QuestId); });
    // Quests 4 and 5 together would read "unlock:4:5 ".
    On([this](const Web::QuerySubQuestAdd& asked) {
      std::string text;
      for (const int32_t id : asked.Quests) text += Format(":{0}", id);
      return Ask("unlock{0} ", Unlocked, text);
    });
    On([this](const Web::QuestFailLogging& asked) { calls_ += Format("failed:{0} ", asked.QuestName); });
    On([this](const Web::QueryUpdateCraftProgress& asked) {
      // -1 shows that the request carried no value, as opposed to a value of 0.
      return Ask("craft:{0}:{1} ", Craft, asked.QuestProgress->ClassId, asked.QuestProgress->GetOrDefault("Value", -1));
    });
    On([this](const Web::QueryCancelCraftProgress& asked) { return Ask("drop:{0} ", Cancelled, asked.ClassId); });
  }

 private:
  // The returned promise and the member share their state, so settling the member reaches the one
  // who asked. The promise of the request before is replaced: a test that wants to answer it later
  // has to copy it first.
  template <class T, class... Args>
  Promise<T> Ask(std::string_view text, Promise<T>& answer, const Args&... args) {
    calls_ += Format(text, args...);
    return answer = Promise<T>();
  }
  std::string calls_;
};

// The zone reads at its start which messages start which quests.
struct QuestTables {
  Tables Quests;
  explicit QuestTables(std::string_view quests) { Quests.Add(Format("<idspace id='Quest'>{0}</idspace>", quests)); }
};

// Bases are built in the order listed, so the quests are in the tables before the zone of the
// fight starts.
struct QuestStage : QuestTables, Fight {
  QuestService Service;
  LogLines Log;
  ZoneServerLib::FocQuestMain& Main = *Player.QuestMain();
  ZoneServerLib::FocQuestSub& Sub = *Player.QuestSub();

  explicit QuestStage(std::string_view quests) : QuestTables(quests) { Client.Zone->PersistencyClient(&Service); }
  // The service is a member and is destroyed before the fight, which is a base, so the zone must
  // drop its pointer here.
  ~QuestStage() { Client.Zone->PersistencyClient(nullptr); }

  // Record(2, 2, 1) is quest 2 with status 2 and a count of 1.
  static ZoneServerLib::DbIESObject Record(int32_t id, int32_t status, int32_t value) {
    return {.ClassId = id, .Idspace = "Quest", .Props = {{"Status", status}, {"Value", value}}};
  }
  // Sends the notice of a kill without any NPC dying. A count of zero or less sends none.
  void Kill(std::string_view npc, int32_t times = 1) {
    ZoneServerLib::NotifyNpcKillMessage kill;
    kill.ClassNameOfTarget = npc;
    for (; times > 0; --times) Player.OnReceiveQuestMsg(&Player, ZoneServerLib::QuestMsg::NotifyNpcKill, &kill);
  }
  // "2/3 Started" of a quest under way, else "" .
  std::string Step(int32_t id) {
    // Main quests are looked up before sub-quests.
    auto step = Main.GetProgressChecker(id);
    if (!step) step = Sub.GetProgressChecker(id);
    return step ? Format("{0}/{1} {2}", step->Value(), step->CompleteValue, step->State()) : "";
  }
};

}  // namespace Tests

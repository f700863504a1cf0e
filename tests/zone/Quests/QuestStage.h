// A player with quests, and a service that answers when the test says so.
#pragma once

#include "base/Format.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace Tests {

struct QuestService : ZoneServerLib::IPersistencyClient {
  using DbIESObject = ZoneServerLib::DbIESObject;

  // "complete:1 " for each request since the last call.
  std::string Take() { return std::exchange(calls_, ""); }

  // The answer to the last request of each kind.
  Promise<> Count, Cancelled, Craft;
  Promise<ZoneServerLib::Web::QueryCompleteProgress::Response> Completed;
  Promise<ZoneServerLib::Web::QueryRestoreMainQuest::Response> Restored;
  Promise<ZoneServerLib::Web::QuerySubQuestStart::Response> Started;
  Promise<ZoneServerLib::Web::QuerySubQuestAdd::Response> Unlocked;
  // Counts are taken at once.
  bool TakesCounts = true;

  Promise<> UpdateQuestTriggerCount(int32_t id, int32_t change) override {
    Ask("count:{0}:{1} ", Count, id, change);
    if (TakesCounts) Count.Resolve();
    return Count;
  }
  Promise<ZoneServerLib::Web::QueryCompleteProgress::Response> CompleteQuest(int32_t id) override {
    return Ask("complete:{0} ", Completed, id);
  }
  Promise<ZoneServerLib::Web::QueryRestoreMainQuest::Response> RestoreMainQuest() override { return Ask("restore ", Restored); }
  Promise<> CancelQuest(int32_t id, bool saveDB, bool) override { return Ask("cancel:{0}:{1} ", Cancelled, id, saveDB); }
  Promise<ZoneServerLib::Web::QuerySubQuestStart::Response> StartSubQuest(int32_t id) override { return Ask("start:{0} ", Started, id); }
  Promise<ZoneServerLib::Web::QuerySubQuestAdd::Response> AddSubQuest(const Seq<int32_t>& ids) override {
    std::string text;
    for (const int32_t id : ids) text += Format(":{0}", id);
    return Ask("unlock{0} ", Unlocked, text);
  }
  Promise<> QuestFailLogging(const Str& quest) override {
    calls_ += Format("failed:{0} ", quest);
    return Promise<>::Resolved();
  }
  Promise<> InsertOrUpdateCraftProgress(int32_t id, const Str&, const DbIESObject& step) override {
    return Ask("craft:{0}:{1} ", Craft, id, step.GetOrDefault("Value", -1));
  }
  Promise<> CancelCraftQuest(int32_t id) override { return Ask("drop:{0} ", Cancelled, id); }

 private:
  template <class T, class... Args>
  Promise<T> Ask(std::string_view text, Promise<T>& answer, const Args&... args) {
    calls_ += Format(text, args...);
    return answer = Promise<T>();
  }
  std::string calls_;
};

// The zone reads which messages start which quests when it begins.
struct QuestTables {
  Tables Quests;
  explicit QuestTables(std::string_view quests) { Quests.Add(Format("<idspace id='Quest'>{0}</idspace>", quests)); }
};

struct QuestStage : QuestTables, Fight {
  QuestService Service;
  LogLines Log;
  ZoneServerLib::FocQuestMain& Main = *Player.QuestMainComponent();
  ZoneServerLib::FocQuestSub& Sub = *Player.QuestSubComponent();

  explicit QuestStage(std::string_view quests) : QuestTables(quests) {
    Client.Zone->PersistencyClient(&Service);
  }
  ~QuestStage() { Client.Zone->PersistencyClient(nullptr); }

  static ZoneServerLib::DbIESObject Record(int32_t id, int32_t status, int32_t value) {
    return {.ClassId = id, .Idspace = "Quest", .Props = {{"Status", status}, {"Value", value}}};
  }
  void Kill(std::string_view npc, int32_t times = 1) {
    ZoneServerLib::NotifyNpcKillMessage kill;
    kill.ClassNameOfTarget = npc;
    for (; times > 0; --times) Player.OnReceiveQuestMsg(&Player, ZoneServerLib::QuestMsg::NotifyNpcKill, &kill);
  }
  // "2/3 Started" of a quest under way, else "" .
  std::string Step(int32_t id) {
    auto step = Main.GetProgressChecker(id);
    if (!step) step = Sub.GetProgressChecker(id);
    return step ? Format("{0}/{1} {2}", step->Value(), step->CompleteValue, step->State()) : "";
  }
};

}  // namespace Tests

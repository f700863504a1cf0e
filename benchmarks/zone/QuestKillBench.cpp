// What a kill costs a player with many quests.
#include <benchmark/benchmark.h>

#include "tests/zone/Quests/QuestStage.h"

using namespace ZoneServerLib;

// 40 steps under way, and 500 sub-quests that begin with some kill.
static void KillWithManyQuests(benchmark::State& state) {
  std::string rows;
  for (int i = 1; i <= 540; ++i)
    rows += Format(
        "<class ClassId='{0}' ClassName='quest{0}' QuestType='Kill' trigger='boar{0}' trigger_count='1000' Event_NpcKill='boar{0}'/>", i);
  Tests::QuestStage stage("<category name='Quest_Sub'>" + rows + "</category>");
  Seq<DbIESObject> records{empty};
  for (int i = 1; i <= 40; ++i) records.Add(stage.Record(i, 2, 0));
  stage.Sub.LoadProgressChecker(records);
  stage.KeepPackets(false);
  stage.Run(5);
  NotifyNpcKillMessage kill;
  kill.ClassNameOfTarget = "boar0";
  for (auto _ : state) stage.Player.OnReceiveQuestMsg(&stage.Player, QuestMsg::NotifyNpcKill, &kill);
}
BENCHMARK(KillWithManyQuests);

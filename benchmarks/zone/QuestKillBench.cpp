// What a kill costs a player with many quests.
#include <benchmark/benchmark.h>

#include "tests/zone/Quests/QuestStage.h"
#include "zone/Quests/FocAchievement.h"

using namespace ZoneServerLib;

// 40 steps under way, 500 sub-quests that begin with some kill, and 400 achievements, two of which it counts for.
static void KillWithManyQuests(benchmark::State& state) {
  std::string rows;
  // The triggers run from boar1 to boar540, and the first 40 rows get a record below, which leaves
  // 500 to begin.
  for (int i = 1; i <= 540; ++i)
    rows += Format(
        "<class ClassId='{0}' ClassName='quest{0}' QuestType='Kill' trigger='boar{0}' trigger_count='1000' Event_NpcKill='boar{0}'/>", i);
  std::string achievements;
  // Every fourth row counts kills, 100 in all. Rows 200 and 400 are among them and ask for Boss
  // and Beast; the other 98 ask for Demon.
  for (int i = 1; i <= 400; ++i)
    achievements += Format("<class ClassId='1000{0}' ClassName='kills{0}' SourceType='{1}' SourceValue='Grade:{2}' CheckType='Sum'/>", i,
                           i % 4 ? "GetItem" : "KillCountOfNpc",
                           i == 200   ? "Boss"
                           : i == 400 ? "Beast"
                                      : "Demon");
  const Tests::Tables tables{"<idspace id='Achievement'>" + achievements + "</idspace>"};
  Tests::QuestStage stage("<category name='Quest_Sub'>" + rows + "</category>");
  Seq<DbIESObject> records{empty};
  for (int i = 1; i <= 40; ++i) records.Add(stage.Record(i, 2, 0));
  stage.Sub.LoadProgressChecker(records);
  stage.KeepPackets(false);
  stage.Run(5);
  NotifyNpcKillMessage kill;
  // No row has boar0 as its trigger, so the quests are searched in vain and no iteration changes
  // what the next one finds.
  kill.ClassNameOfTarget = "boar0";
  auto& counters = *stage.Player.Achievement();
  for (auto _ : state) {
    stage.Player.OnReceiveQuestMsg(&stage.Player, QuestMsg::NotifyNpcKill, &kill);
    // Each of the two calls names the grade of a single achievement.
    counters.UpdateKillOfNpcAchievement("Boss", 1);
    counters.UpdateKillOfNpcAchievement("Beast", 1);
  }
}
BENCHMARK(KillWithManyQuests);

// Commands that the services carry out, and commands for a field's boss.
#include "services/Market/MarketServiceClient.h"
#include "zone/Console/Cheats.h"
#include "zone/Console/CommandHandler.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::Cheats {

// No body follows these names, so nothing about their words is checked in this file.
PASSED_ON(familymailcheat);
PASSED_ON(familymailcheat_2);
PASSED_ON(charmailcheat);
PASSED_ON(marketmailcheat);
PASSED_ON(guildpenaltyreset);
PASSED_ON(guildattendancereset);
PASSED_ON(guildmastershoptime);
PASSED_ON(guildfamilyproperty);
PASSED_ON(guildproperty);
PASSED_ON(guildlevelupfree);
PASSED_ON(guild_donation_reset);
PASSED_ON(dungeon_reward_rate);
PASSED_ON(dungeon_reward_rate_serv);
PASSED_ON(dungeon_fee_reset);
PASSED_ON(dungeon_fee_clear);
PASSED_ON(battlepass_rm);
PASSED_ON(ranking_setoverallpoint);
PASSED_ON(ranking_setdungeonhighscorepoint);
PASSED_ON(ranking_setmasterachievementpoint);
PASSED_ON(ranking_setfieldbosspoint);
PASSED_ON(ranking_setrepeatquestpoint);
PASSED_ON(ranking_setdungeondailypoint);
PASSED_ON(ranking_setdungeonperiodpoint);
PASSED_ON(ranking_rewardoverallpoint);
PASSED_ON(ranking_rewardrepeatquestpoint);
PASSED_ON(ranking_rewarddungeonhighscorepoint);
PASSED_ON(ranking_rewarddungeondailypoint);
PASSED_ON(ranking_rewarddungeonperiodpoint);
PASSED_ON(ranking_rewardmasterachievementpoint);
PASSED_ON(ranking_rewardfieldbosspoint);

static void PassToMarket(FieldObject& fo, const CheatLine& line) {
  auto& market = fo.Client()->PersistencyClient()->Market();
  // Without a service address nothing is sent. A call that fails ends as false, which nobody
  // reads, so the operator sees no answer either way.
  if (!market.ServiceUrl().IsNull()) market.Cheat(line.Command, line.Words).Catch([](const std::exception&) { return false; });
}
// The identifier is also the command's text: TO_MARKET(marketexpire) registers "marketexpire"
// through a static object named marketexpire_Registration. Naming the same command twice here does
// not compile.
#define TO_MARKET(name) \
  static const Modules::CheatRegistration name##_Registration { #name, PassToMarket }
TO_MARKET(marketexposetime);
TO_MARKET(marketexpire);
TO_MARKET(marketcalculate);

// Runs the console's command of that name, if a module has added one.
CHEAT(mail_send) { fo.GetEngine()->CommandHandler().ProcessCommand(line.Words); }

// The field's boss.

CHEAT(fieldbosscooldown) {
  if (const auto map = fo.CurrentMap()) FieldMapExtensions::SetSPKLastKillTime(*map, map->FieldBossInfo()->WaitTime);
}
// Phases run from 1 to the boss's MaxPhase. If that is 3, then 0 and 4 change nothing and give no
// reply.
CHEAT(fieldbossevent) {
  const int32_t phase = line.MustInt(1);
  const auto map = fo.CurrentMap();
  if (map && phase >= 1 && phase <= map->FieldBossInfo()->MaxPhase) FieldMapExtensions::SetSPKPhase(*map, phase, true);
}
CHEAT(fieldbosspoint1) {
  const auto map = fo.CurrentMap();
  const auto boss = map ? map->FieldBossInfo() : nullptr;
  // One short of what the phase needs: 49 if it needs 50. GetMaxCount gives 0 for a phase out of
  // range, and max keeps that from becoming -1.
  if (boss) FieldMapExtensions::SetSPKCount(*map, std::max(0, boss->GetMaxCount(boss->SPKPhase) - 1));
}
CHEAT(fieldbossinit) {
  // This writes a property of the map, not a field of FieldBossData.
  if (const auto map = fo.CurrentMap()) map->Set("BossKillSuccess", true);
}
CHEAT(fieldbosspoint) {
  // A percentage, not a number of kills: 100 is the default and 200 stands for double.
  if (const auto map = fo.CurrentMap()) map->CheatData()->MulSPKCount = line.Int(1);
}

// Reads the object's own OverAllPoint and replies to that same object.
CHEAT(overallbroadcast) { Reply(fo, Format("현재 전투력 : {0}", fo.GetOrDefault("OverAllPoint"))); }

}  // namespace ZoneServerLib::Cheats

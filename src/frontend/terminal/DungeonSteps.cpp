// Dungeons and achievements.
#include <algorithm>

#include "base/Format.h"
#include "client/Account/Achievements.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/ZoneConnections.h"
#include "client/Session/ZoneRequests.h"
#include "client/ViewModels/ViewModel.h"
#include "client/Web/DungeonRequests.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"

namespace Terminal {

using namespace ClientLib;
using ClientLib::Models::DungeonPopUpType;

namespace {

// How the dungeon has ended; None while it goes on.
DungeonPopUpType EndOf(const ClientLib::Client& client) {
  const auto type = client.DungeonRun->Phase();
  return type == DungeonPopUpType::EndInfo || type == DungeonPopUpType::Failed ? type : DungeonPopUpType::None;
}

}  // namespace

bool EnterDungeon(Session& session, std::string_view className) {
  auto& client = session.Client;
  auto& model = Globals::ViewModel();
  model.InitDungeonModel();
  session.Await("news of the dungeons", model.InitDungeonData());
  model.SelectDirectDungeon(className);
  const auto dungeon = model.dungeonUI.CurDungeon();
  if (!dungeon || !dungeon->IsUnLock()) throw Failure(Format("The dungeon {0} isn't open.", className));
  const int32_t entries = model.dungeonUI.CurCategory()->CurFee();
  const bool isLimited = model.dungeonUI.CurCategory()->type != ViewModels::DungeonEnterType::NoLimit;
  if (isLimited) session.Tell(Format("{0}: {1} entries are left today.", dungeon->Name, entries));
  if (isLimited && entries == 0) return false;
  const bool isAsked =
      session.Await("way into the dungeon",
                    ZoneConnections::EnterDungeon(
                        client, {.CharName = client.Player->Name, .DungeonId = dungeon->ClassId, .IsHost = true, .Reason = "gateway"}));
  if (!isAsked) throw Failure("The dungeon can't be entered.");
  session.WaitUntil(
      "dungeon", [&] { return client.IsDungeon() && session.IsPlayerReady(); }, 60);
  session.WaitUntil("start of the dungeon", [&] { return client.CurrentFieldMap->DungeonClassId == dungeon->ClassId; });
  return true;
}

bool FightThroughDungeon(Session& session) {
  auto& client = session.Client;
  const auto isOver = [&] {
    if (session.IsPlayerReady() && !client.AutoPlay->IsOn()) client.AutoPlay->Mode(PlayerAutoMode::AutoDungeon);
    return EndOf(client) != DungeonPopUpType::None || !client.IsDungeon();  // who doesn't rise in time is led out
  };
  session.WaitUntil("end of the dungeon", isOver, 1200);
  client.AutoPlay->Stop();
  return EndOf(client) == DungeonPopUpType::EndInfo;
}

void LeaveDungeon(Session& session) {
  ReqLeaveDungeon(session.Client);
  session.WaitUntil(
      "way back to the field", [&] { return !session.Client.IsDungeon() && session.IsPlayerReady(); }, 60);
}

void ClearDungeon(Session& session) {
  auto& client = session.Client;
  bool isCleared = false;
  for (int32_t tries = 3; !isCleared && tries > 0; --tries) {
    if (!EnterDungeon(session, "WolfDen")) return;
    const int32_t before = client.FamilyData->GameMoney;  // with what the last fight has brought
    isCleared = FightThroughDungeon(session);
    if (isCleared) {
      session.Run(0.1);  // the reward follows
      const auto& result = Globals::ViewModel().dungeonInGameView.Result;
      if (!result) throw Failure("There was no reward.");
      session.Tell(Format("The dungeon is cleared in {0} seconds: rank {1}, {2} gold.", result->elapsedTimeSeconds, result->rank,
                          result->reward.GameMoney));
      session.Expect("Gold", before + result->reward.GameMoney, client.FamilyData->GameMoney);
    } else {
      session.Tell("The dungeon is lost.");
    }
    LeaveDungeon(session);
  }
  if (!isCleared) throw Failure("No dungeon was cleared.");
}

void CollectAchievement(Session& session) {
  auto& client = session.Client;
  const auto findDue = [&client]() -> std::optional<AchievementData> {
    for (const auto& [id, achievement] : client.Achievements->All())
      if (achievement.IsDue()) return achievement;
    return {};
  };
  if (!findDue()) WinFight(session);  // the first steps are small
  const auto due = findDue();
  if (!due) return session.Tell("No achievement is due.");
  const auto row = IES::IESTableManager::GetClass("Achievement", due->ClassId);
  const int32_t level = due->Level, before = client.FamilyData->BonusTp;
  const auto steps = IES::IESTableManager::GetByCategory("AchievementReward", row->ClassName());
  const auto step = std::ranges::find_if(steps, [&](const auto& each) { return each->GetIntOrDefault("Level") == level; });
  session.Tell(Format("{0}, step {1}, is done: {2} where {3} was asked for.", IES::GetName(*row), level, due->Value, due->MaxValue));
  ReqAchievementReward(client, {due->ClassId}, false);
  session.WaitUntil("reward of the achievement", [&] {
    const auto now = client.Achievements->Find(due->ClassId);
    return now->Level > level || now->IsComplete;
  });
  session.Run(0.1);  // the money follows
  session.Expect("Bonus TP", before + (*step)->GetIntOrDefault("RewardBonusTP"), client.FamilyData->BonusTp);
}

}  // namespace Terminal

// Commands for achievements, daily contents, the map's fog and the rewards of local play.
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Cheat.h"
#include "services/WebGameService/Progress.h"
#include "wire/Packet/Message/Achievement.h"
#include "zone/Console/Cheats.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocMapFog.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocPlayWikiChecker.h"

namespace ZoneServerLib::Cheats {

using Components::FocPlayWikiChecker;
using Components::Family::FamilyProperty;
using IES::IESTableManager::GetClass;
using Packet::Message::PKS_ZC_FIELDACHIEVEMENT_UPDATE;

namespace {

constexpr char kMapFog[] = "mapfog_complete";

// Asks the persistency side first and marks the fog on the live player only after a successful
// answer, so the two do not drift apart on a refusal. The object must have a client, as the
// request goes out through it.
void CompleteMapFog(FieldObject& fo, int32_t zoneId) {
  fo.Client()
      ->PersistencyClient()
      ->Send(Web::CheatCommand{kMapFog, {Format("{0}", zoneId)}})
      .Then([player = fo.weak_from_this(), zoneId](const CheatAnswer& answer) {
        // The answer can come after the player has left, so the callback holds a weak pointer and
        // does nothing when the object is gone.
        const auto owner = player.lock();
        auto fog = owner && answer.IsSuccess ? owner->MapFog() : nullptr;
        if (fog) fog->UpdateCompleteMapFog(zoneId, true);
      })
      .Catch([](const std::exception& error) { Logger::Log::Error("CheatHandler", "{0} error - {1}", kMapFog, error.what()); });
}

// Raises the events that the achievement counts.
void Replay(FieldObject& fo, const IESClass& achievement) {
  static const std::pair<std::string_view, std::string_view> kDiscoveries[] = {
      {"FindMonster", PlayWikiMsg::MonsterWiki},
      {"FindNpc", PlayWikiMsg::NpcWiki},
      {"FindDistrictObj", PlayWikiMsg::DistrictObjWiki},
      {"FindWarpStatue", PlayWikiMsg::WarpStatueWiki},
      {"FindCollectingResource", PlayWikiMsg::CollectingResourceWiki}};
  const Str type = achievement.GetStringOrDefault("Type");
  // Each name in "Value" raises its own event: a "FindNpc" achievement with two names sends two
  // wiki messages.
  for (const Str& name : IES::GetStringArray(achievement, "Value")) {
    if (type == "MainQuest" || type == "SubQuest") fo.CompleteQuest(name, {});
    // This type raises two events for each name: the quest message here and, through the table in
    // the loop below, a wiki message as well.
    if (type == "FindCollectingResource") {
      NotifyProgressMessage message;
      message.ClassNameOfTarget = name;
      fo.OnReceiveQuestMsg(&fo, QuestMsg::NotifyCollecting, &message);
    }
    // The types in the table differ, so at most one entry matches, and the wiki component is asked
    // for only on a match.
    for (const auto& [found, page] : kDiscoveries)
      if (auto wiki = type == found ? fo.PlayWiki() : nullptr) wiki->OnReceiveWikiMsg(page, name);
  }
  // Stands outside the loop because the zone comes from the achievement's category and not from
  // its values, so one request is enough.
  const auto zone = type == "MapFog" ? GetClass("Zone", achievement.Category()) : nullptr;
  if (zone) CompleteMapFog(fo, zone->ClassId());
}

// Null when the table is not loaded; the commands below then stop early.
Ptr<IES::IESTable> FieldAchievements() {
  return IES::IESTableManager::Contains("FieldAchievement") ? IES::IESTableManager::GetTable("FieldAchievement") : nullptr;
}

}  // namespace

// Field achievements.

CHEAT(field_achieve_complete) {
  PassOn(fo, line);
  // An id of 0 counts as no id, so no row is looked up and nothing is replayed.
  if (const auto row = line.Int(1) ? GetClass("FieldAchievement", line.Int(1)) : nullptr) Replay(fo, *row);
}
CHEAT(field_achievement_all_complete) {
  if (!FieldAchievements()) return;
  Ask<FocPlayWikiChecker>(fo, line, Always, [](FieldObject& owner, auto&, auto&) {
    // Every row is replayed on its own, so each "MapFog" row whose zone is found sends a separate
    // request.
    for (const auto& row : FieldAchievements()->Rows()) Replay(owner, *row);
  });
}
CHEAT(field_achievement_reset) {
  PassOn(fo, line);
  const auto table = FieldAchievements();
  if (!table) return;
  if (auto wiki = fo.PlayWiki()) wiki->ResetCheat();
  PKS_ZC_FIELDACHIEVEMENT_UPDATE update;
  update.faList = empty;
  // Builds one entry for each row of the table with only its id set. The other fields keep their
  // defaults, so the client receives blank progress for the whole table and not just for the rows
  // it had touched.
  for (const auto& row : table->Rows()) update.faList.Set(row->ClassId(), {.FieldAchievementId = row->ClassId()});
  fo.SendPacket(update);
}

// Achievements.

static void LoadAchievements(FieldObject&, FocAchievement& self, const CheatAnswer& answer) {
  // An empty answer leaves the loaded achievements as they are.
  if (!answer.Achievements.empty()) self.Load(answer.Achievements);
}
// These three commands handle the answer alike: whatever list comes back replaces local guesswork,
// so nothing is worked out here.
CHEAT(achievement_complete) { Ask<FocAchievement>(fo, line, Always, LoadAchievements); }
CHEAT(achievement_reset) { Ask<FocAchievement>(fo, line, Always, LoadAchievements); }
CHEAT(achievement_all_complete) { Ask<FocAchievement>(fo, line, Always, LoadAchievements); }

// The same pattern for master achievements: an empty answer changes nothing.
static void LoadMasterAchievements(FieldObject&, FocMasterAchievement& self, const CheatAnswer& answer) {
  if (!answer.MasterAchievements.empty()) self.UpdateMasterAchievement(answer.MasterAchievements, {});
}
CHEAT(master_achievement_complete) { Ask<FocMasterAchievement>(fo, line, Always, LoadMasterAchievements); }
CHEAT(master_achievement_complete_all) { Ask<FocMasterAchievement>(fo, line, Always, LoadMasterAchievements); }
CHEAT(master_achievement_reset) { Ask<FocMasterAchievement>(fo, line, Always, LoadMasterAchievements); }

// Daily contents, and others.

ANSWER(tutorial_reset, Always, FamilyProperty) {
  int32_t id;
  // A word that is not a number, or an id without a row, gives null, and no property is touched.
  const auto row = TryParse(line.Text(1), id) ? GetClass("SyncFamilyProperties", id) : nullptr;
  if (row) self.SetFamilyPropertyAsync(row->ClassName(), 0);
}
ANSWER(daily_quest_reset, IfSuccess, FocDailyQuest) { self.Load(empty); }
ANSWER(daily_quest_yesterday, IfSuccess, FocDailyQuest) { self.Cheat_DailyQuestYesterDay(); }
PASSED_ON(daily_event_yesterday);
CHEAT(mapfog_complete) {
  // Takes no zone argument: it completes the map on which the player stands, and does nothing
  // while the player has no map.
  if (const auto map = fo.CurrentMap()) CompleteMapFog(fo, map->ClassId());
}
CHEAT(resetlocalrewards) {
  Logger::Log::Debug("LocalRewards", "Cheat Reset, {0}", DateTime::Now());
  // Two steps in sequence: the reload is requested only from within the answer to the command, and
  // its response is then handed to the player's rewards component.
  Ask<FocLocalRewards>(fo, line, Always, [](FieldObject& owner, auto&, auto&) {
    owner.Client()
        ->PersistencyClient()
        ->Send(Web::LocalRewardsReload{})
        .Then([player = owner.weak_from_this()](const Web::LocalRewardsReload::Response& now) {
          // The player is looked up again after the second wait, since it may have left during it.
          const auto fo = player.lock();
          if (auto rewards = fo ? fo->LocalRewards() : nullptr) rewards->Sync("", now, 0);
        })
        .Catch([](const std::exception&) {});
  });
}

}  // namespace ZoneServerLib::Cheats

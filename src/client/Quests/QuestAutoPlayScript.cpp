/*
 * Drives automatic play one frame at a time. In Update a newly entered map, a dialogue just
 * answered or a resurrection just chosen ends the frame; otherwise it heals, tends the dungeon run
 * and runs the interval tasks that are due. Once waitUntil_ has passed it turns to objectives:
 * ChooseStep picks one, ChangeChannel may first switch the connection for it, and Play turns its
 * type into a request. Steps that acted lead to a wait, which spaces the requests out. A refused
 * dungeon comes back through entering_ and passedOver_ and changes the next choice.
 */
#include "client/Quests/QuestAutoPlayScript.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/Promise.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/Session/ZoneConnections.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/DungeonRequests.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "rules/ServiceCommon/Channel.h"

namespace ClientLib::Behaviors {

using IES::IESTableManager::GetClass;
using Logger::Log::Info;

namespace {

constexpr char kLog[] = "QuestAutoPlayScript";
constexpr double kMapRest = 3, kDialogTime = 1, kChannelWait = 5;

bool ClearsOthers(const ProgressChecker& step) { return !step.GetStringArray("RewardQuestClear").empty(); }
bool IsMain(const ProgressChecker& step) { return step.GetBoolOrDefault("MainQuest"); }

Str QuestTypeOf(const ProgressChecker& step) {
  if (!step.QuestType.empty()) return step.QuestType;
  const auto row = GetClass("QuestType", step.GetIntOrDefault("TriggerType"));
  return row ? row->ClassName() : Str("");
}

}  // namespace

// Check runs when the clock of that name is due and tells whether it did something. It may be
// null, as for AbilityLearn, whose clock runs without effect.
struct QuestAutoPlayScript::Content {
  const char* Name;
  float Interval;
  bool (QuestAutoPlayScript::*Check)();
};
// In the order in which they come in a frame.
const QuestAutoPlayScript::Content QuestAutoPlayScript::kContents[] = {
    {"ItemLevelUp", 10, &QuestAutoPlayScript::CheckAbleToItemLevelUp},
    {"ItemSelling", 60, &QuestAutoPlayScript::CheckUnusableItems},
    {"JobChange", 20, &QuestAutoPlayScript::CheckJobChange},
    {"ItemEquip", 10, &QuestAutoPlayScript::CheckAbleToItemEquipments},
    {"ItemConsume", 10, &QuestAutoPlayScript::CheckConsumeCategoryItems},
    {"Resurrect", 5, &QuestAutoPlayScript::CheckPlayerDead},
    {"VidaruEquip", 10, &QuestAutoPlayScript::CheckVidaruEquip},
    {"FellowSummon", 10, &QuestAutoPlayScript::CheckFellowSummon},
    {"AbilityLearn", 60, nullptr},
    {"RewardAchievements", 60, &QuestAutoPlayScript::CheckAchievementRewards},
    {"RewardFieldAchievements", 60, &QuestAutoPlayScript::CheckFieldAchievementRewards},
    {"RewardDailyEvents", 60, &QuestAutoPlayScript::CheckDailyEventRewards},
    {"RewardCharacterMails", 10, &QuestAutoPlayScript::CheckCharacterMails},
};

QuestAutoPlayScript::QuestAutoPlayScript(Client& client) : Subject(client) {
  for (const Content& content : kContents) SetContentEnabled(content.Name, true, content.Interval);
  refusals_ = client.OnFailedMoveToDungeon.Subscribe([this](const auto&) {
    // entering_ is taken and cleared in one step, so one refusal marks one quest. With 0 there, no
    // quest was noted and nothing is marked.
    if (const int32_t quest = std::exchange(entering_, 0)) passedOver_.Add(quest);
  });
}

// A change of zone leaves automatic play on, so it goes on in the next zone, but drops entering_
// so that a later refusal is not blamed on an old quest.
void QuestAutoPlayScript::Forget(Ended what) {
  entering_ = 0;
  if (what != Ended::Zone) IsQuestAutoPlay = false;
  if (what == Ended::Session) passedOver_.clear();
}

// At boot time 100 a wait of 5 holds until 105; a further wait of 1 gives 101 and changes nothing.
void QuestAutoPlayScript::AddWaitTime(double seconds) { waitUntil_ = std::max(waitUntil_, Util::Time::GetBootTime() + seconds); }

void QuestAutoPlayScript::SetContentEnabled(const Str& content, bool enabled, float updateInterval) {
  // To change an interval, disable the task first and then enable it: the constructor has already
  // added a clock for each row of kContents. Removal discards the time counted so far.
  if (!enabled)
    contentUpdateClocks_.Remove(content);
  else
    contentUpdateClocks_.Add(content, Util::Clock(updateInterval));
}

void QuestAutoPlayScript::Update(double elapsedTime) {
  // The checks and actions below use both pointers without asking again.
  if (!client_.Player || !client_.CurrentFieldMap) return;
  if (!IsQuestAutoPlay) {
    if (IsDialogAutoSkip && CheckDialogWindow(elapsedTime)) AddWaitTime(1);
    return;
  }
  // The first true ends the chain, so later checks do not count time: while a new map rests,
  // neither a dialogue's age nor a respawn wait advances.
  if (IsPaused || CheckFieldMapChanged(elapsedTime) || CheckDialogWindow(elapsedTime) || CheckDeadWindow(elapsedTime)) return;
  if (CheckPlayerLowHp()) AddWaitTime(0.5);
  if (UpdateDungeon()) AddWaitTime(1);
  for (const Content& content : kContents) {
    Util::Clock* clock = contentUpdateClocks_.Find(content.Name);
    // A disabled task has no clock. Due tasks run even during a wait, and several can run in one
    // frame; only objectives are held back by waitUntil_.
    if (clock && clock->Update(elapsedTime) && content.Check && (this->*content.Check)()) AddWaitTime(1);
  }
  QueryCashShop_Consume();
  if (Util::Time::GetBootTime() < waitUntil_) return;
  const Ref<ProgressChecker> step = ChooseStep();
  if (step && !ChangeChannel(*step) && Play(*step)) AddWaitTime(1);
}

// Checks that make the script wait in this frame.

bool QuestAutoPlayScript::CheckFieldMapChanged(double elapsedTime) {
  const Str name = client_.CurrentFieldMap->ClassName();
  if (name == fieldMapName_) {
    fieldMapPlayTime_ += elapsedTime;
  } else {
    fieldMapName_ = name;
    fieldMapPlayTime_ = 0;
  }
  return fieldMapPlayTime_ < kMapRest;
}

bool QuestAutoPlayScript::CheckDialogWindow(double elapsedTime) {
  if (!client_.TaskManager->IsFirstProcess()) {
    dialogOpenTime_ = 0;
    return false;
  }
  dialogOpenTime_ += elapsedTime;
  // Up to one second the frame goes on as usual. With frames of 0.25 seconds the fifth one acts,
  // at 1.25, and the count restarts, so that a dialogue still open is answered again only after
  // another second.
  if (dialogOpenTime_ <= kDialogTime) return false;
  dialogOpenTime_ = 0;
  const Ref<ITaskData> task = client_.TaskManager->First();
  if (task->type != TaskType::Dialog) {
    client_.TaskManager->ExitMovie(task->handle, task->name);
    return true;
  }
  const auto dialog = GetClass("DIALOG", task->name);
  if (dialog && dialog->ContainsKey("SelectDialog1")) {
    // The second answer refuses a quest.
    const bool isRefused =
        !AcceptAllSubQuests && dialog->GetStringOrDefault("SelectDialog1Type") == "QUEST_START" && dialog->ContainsKey("SelectDialog2");
    // The second answer needs all three conditions. A dialogue that starts no quest gets the first
    // one even when side quests are not accepted.
    ReqZoneDialogChoice(client_, isRefused ? "2" : "1", task->handle);
  } else {
    ReqZoneDialogCancel(client_, task->handle);
  }
  return true;
}

bool QuestAutoPlayScript::CheckDeadWindow(double elapsedTime) {
  const Ref<Packet::Message::PKS_ZC_PLAYER_DEAD> notice = client_.PendingDeadDialog;
  if (!notice) return false;
  const bool hasCrystal = notice->soulCrystalCount > 0;
  // With a crystal the choice goes out at once. Without one the count runs in the notice itself
  // and a second beyond zero: a wait of 10 is answered after just over 11.
  if (!hasCrystal) {
    notice->respawnWaitTime -= static_cast<float>(elapsedTime);
    if (notice->respawnWaitTime >= -1) return false;
  }
  ReqZoneResurrectChoice(client_, hasCrystal ? "1" : "3", true);
  // Dropped once answered, or the choice would be sent again in the next frame.
  client_.PendingDeadDialog = nullptr;
  return true;
}

bool QuestAutoPlayScript::CheckPlayerLowHp() {
  const FieldObject& player = *client_.Player;
  // 399 of 1000 is 39.9 and heals, 400 is 40 and does not. The negated comparison also turns away
  // 0 divided by 0, which is not a number.
  if (!player.IsAlive() || !(player.HP() / double{player.MaxHP()} * 100 < 40)) return false;
  for (const auto& item : *client_.ItemInventory) {
    if (item->Category() != "Potion") continue;
    client_.ItemInventory->UseConsumeItem(item.get());
    return true;
  }
  return false;
}

bool QuestAutoPlayScript::UpdateDungeon() {
  if (!client_.IsDungeon()) return false;
  if (!client_.AutoPlay->IsOn()) client_.AutoPlay->Mode(PlayerAutoMode::AutoDungeon);
  if (!client_.DungeonRun->TakeNews()) return false;
  const auto phase = client_.DungeonRun->Phase();
  using enum Models::DungeonPopUpType;
  // What has ended is left at once: the screen, which would do so in a while, hears nothing of it any more.
  if (phase == EndInfo || phase == Failed || phase == QuestClear) ReqLeaveDungeon(client_);
  return true;
}

// The objective.

Ref<ProgressChecker> QuestAutoPlayScript::ChooseStep() {
  std::vector<Ref<ProgressChecker>> steps;
  std::ranges::copy_if(client_.Quests->Attached(), std::back_inserter(steps),
                       [&](const auto& each) { return each->ClassId() == Preferred || !passedOver_.contains(each->ClassId()); });
  if (client_.IsDungeon())
    if (const auto step = First(steps, [](const auto& each) { return each.Category() == "Quest_Dungeon"; })) return step;
  if (const auto step = First(steps, [&](const auto& each) { return each.ClassId() == Preferred; })) return step;
  // Main quests that complete others wait. If main quest A has B in RewardQuestClear, B is taken
  // first through skipQuestNames_ and A only after it, as finishing A would complete B unplayed.
  if (const auto step = First(steps, [](const auto& each) { return IsMain(each) && !ClearsOthers(each); })) return step;
  if (skipQuestNames_.empty()) {
    if (const auto quests = IES::IESTableManager::GetTable("Quest"))
      for (const auto& quest : quests->Rows())
        for (const Str& name : IES::GetStringArray(*quest, "RewardQuestClear")) skipQuestNames_.Add(name);
  }
  if (const auto step = First(steps, [&](const auto& each) { return skipQuestNames_.contains(each.ClassName()); })) return step;
  if (const auto step = First(steps, IsMain)) return step;

  const int32_t current = client_.Quests->CurrentId();
  if (IsOptionalSubQuests) {
    const auto open = std::ranges::find_if(client_.Quests->Records(), [](const QuestRecord& record) { return record.state < 2; });
    // Asks for the first open side quest and plays nothing in this pass. One that is already
    // current is not asked for again but followed below.
    if (open != client_.Quests->Records().end() && open->questId != current) {
      ReqStartSubQuest(client_, open->questId);
      AddWaitTime(1);
      return nullptr;
    }
  }
  const Str idspace = client_.Quests->CurrentIdspace();
  // A current quest that was passed over is no longer in steps unless it is preferred, so a search
  // for it would find nothing; the choice is made among the rest.
  if (passedOver_.contains(current)) return MostImportant(client_, steps);
  return First(steps, [&](const auto& each) { return each.ClassId() == current && each.IdSpace() == idspace; });
}

// Some objectives need the zone in this process. Afterwards the player returns to a public channel.
bool QuestAutoPlayScript::ChangeChannel(const ProgressChecker& step) {
  if (client_.IsDungeon() || !client_.IsAuthorized()) return false;
  const bool needsLocal = step.GetBoolOrDefault("PrivateChannelOnly");
  if (needsLocal && client_.Connection() == ConnectType::ZoneServer) {
    Info(kLog, "PrivateChannelOnly Quest '{0}'", step.ClassName());
    // Remembered so that only a player whom this method took away is brought back. One who was in
    // a local zone for another reason stays there.
    isAwayFromPublic_ = true;
    PublicToLocal(client_);
  } else if (!needsLocal && client_.Connection() == ConnectType::LocalServer && isAwayFromPublic_) {
    isAwayFromPublic_ = false;
    WebRequestChannelListOfZone(client_, client_.CurrentFieldMap->ClassId())
        .Then([&client = client_](const Seq<ServiceCommon::SimpleChannelInfo>& channels) {
          const auto open = std::ranges::find(channels, ServiceCommon::ChannelStatus::Open, &ServiceCommon::SimpleChannelInfo::Status);
          // The answer comes later, when the player may be gone.
          if (client.Player) MoveToChannel(client, client.Player->Name, open == channels.end() ? Str("") : open->ChannelCode);
        })
        .Catch([](const std::exception& error) { Info(kLog, "CheckInLocalChannel - failed. {0}", error.what()); });
  } else {
    return false;
  }
  AddWaitTime(kChannelWait);
  return true;
}

bool QuestAutoPlayScript::Play(const ProgressChecker& step) {
  static const OrderedSet<Str> kTriggerTypes{
      "UseSkill",  "LevelChanged", "KillZone",        "HaveItemCraft", "GatherItem",      "Kill",         "QuestClear", "Fusion",
      "EnterZone", "KillGroup",    "GatherQuestItem", "Enchant",       "GatherEquipItem", "HaveItemShop", "WarpRegion", "Trigger",
      "HaveItem",  "EnterRegion",  "GatherStack",     "CollectStack",  "Transcendence"};
  const Str type = QuestTypeOf(step);
  if (type == "DialogShow" || (type == "EscortNpc" && client_.LocalServer())) {
    OnClickProgressChecker(client_, step.IdSpace(), step.ClassId(), true);
  } else if (type == "EscortNpc") {
    // This only starts the change. The click is left to a later pass, once LocalServer is there
    // and the branch above applies.
    if (client_.IsAuthorized()) PublicToLocal(client_);
  } else if (type == "OpenUI") {  // there is nobody to look at it
    ReqQuestClear_OpenUI(client_, step.ClassId());
  } else if (type == "JobChange") {
    OnJobChange(step);
  } else if (type == "Craft" || type == "CraftGroup" || type == "CraftGroupStart") {
    OnCraftQuest(step, type);
  } else if (type == "ItemLevelUp" || type == "ItemLevel") {
    OnItemLevelUpQuest();
  } else if (type == "EquipItem" || type == "UseItem") {
    UseItem(step.BaseClass->GetStringOrDefault("trigger"));
  } else if (type == "EquipVidaru") {
    EquipVidaru();
  } else if (type == "DungeonClear" && client_.IsDungeon()) {
    return false;  // it is on the way
  } else if (type == "DungeonClear") {
    const auto dungeon = GetClass("Dungeon", step.Trigger());
    // Set before the request, so that a refusal finds the quest to pass over.
    entering_ = step.ClassId();
    if (const Str name = CharacterName(); dungeon && !name.empty()) EnterDungeon(name, dungeon->ClassId(), "ProgressQuestManually");
  } else if (kTriggerTypes.contains(type)) {
    OnTriggerType(step, type);
  } else {
    return false;
  }
  return true;
}

}  // namespace ClientLib::Behaviors

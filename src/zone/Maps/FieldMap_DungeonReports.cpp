// FieldMap_Dungeon: reports to the service about the start, each member's result
// and failures, and the members' rewards. Answers may come when the map is gone.
#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "rules/GameCommon/FactionTable.h"
#include "services/WebGameService/Dungeon.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Result.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/ReportLogProvider.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib {

using namespace Packet::Message;
using Sequence = PKS_ZC_SEQUENCE_DUNGEON::Sequence;
using ServerConfig::Redis::UserChoiceData;
using WebGameService::Contracts::Models::Dungeon::DungeonPlayType;

namespace {

constexpr std::string_view kLogger = "FieldMap_Dungeon", kPhase = "DungeonPhase";

// The dungeon's data that the answer to a reward request needs.
struct Run {
  int32_t dungeonId, dungeonType;
  Str category;
  double age;
  int32_t rewardRank;
  Ptr<IESClass> rewards;  // the row of "DungeonRewards", null if there is none
  DateTime start;
  Seq<UserChoiceData> choices;
};

struct Partners {
  Ref<Web::EquipFellow> fellow;
  Ref<Web::EquipVidaru> vidaru;

  Partners(FieldObject& player, IESClass& dungeon) {
    auto fellows = dungeon.GetBoolOrDefault("UseFellow") ? player.FellowInventory() : nullptr;
    if (const auto fellowInst = fellows && fellows->Equipped() ? fellows->EquipFellowInst() : nullptr)
      fellow = Ref<Web::EquipFellow>::New(fellowInst->ClassId(), fellowInst->Level(), fellowInst->Rank());
    const auto vidarus = player.VidaruInventory();
    if (const auto equipped = vidarus ? vidarus->EquipVidaru() : nullptr)
      vidaru = Ref<Web::EquipVidaru>::New(equipped->ClassId(), equipped->Level(), equipped->Rank());
  }
};

Seq<Web::UserChoice> Convert(const Seq<UserChoiceData>& choices) {
  Seq<Web::UserChoice> converted{empty};
  for (const auto& choice : choices)
    converted.Add({choice.FamilyName, choice.CharacterName, choice.IsHost, choice.IsAdditionalReward, choice.ReEnter});
  return converted;
}

Ptr<IPersistencyClient> PersistencyOf(FieldObject& player) {
  const auto client = player.Client();
  return client ? client->PersistencyClient() : nullptr;
}

int32_t OverAllPoint(FieldObject& player) { return player.GetIntOrDefault("OverAllPoint"); }

Web::RegularlyDungeonEnd Clear(FieldObject& player, const Run& run, const Partners& partners, bool needLearnCraft) {
  return {.DungeonType = run.dungeonType,
          .DungeonClassId = run.dungeonId,
          .PlayTime = run.age,
          .Achieve = 1,
          .Result = 1,
          .RewardRank = run.rewardRank,
          .NeedLearnCraft = needLearnCraft,
          .OverAllPoint = OverAllPoint(player),
          .StartTime = run.start,
          .UserChoices = Convert(run.choices),
          .EquipFellow = partners.fellow,
          .EquipVidaru = partners.vidaru};
}

// The items that the dungeon may give, without repetitions.
Seq<Str> RewardItems(const Run& run) {
  OrderedSet<Str> names;
  if (run.rewards) {
    for (const auto& [name, count] : GetStringIntDictionary(*run.rewards, "HostItem")) names.Add(name);
    if (const auto table = IES::IESTableManager::GetTable("DungeonRewardsCategory"))
      for (const auto row : table->GetByCategory(run.rewards->GetStringOrDefault("RewardItemCategory")))
        if (row->GetStringOrDefault("RewardType") == "Item" && row->GetIntOrDefault("Rank") == run.rewardRank)
          for (const Str& name : GetStringArray(*row, "RewardClassName")) names.Add(name);
    for (const auto& [name, count] : GetStringIntDictionary(*run.rewards, "FirstClearRewardItem")) names.Add(name);
  }
  return Seq<Str>(std::vector<Str>(names.begin(), names.end()));
}

// Answers.

void SendSequence(FieldObject& player, const Run& run, Sequence sequence) {
  PKS_ZC_SEQUENCE_DUNGEON packet;
  packet.sequence = sequence;
  packet.dungeonClassId = run.dungeonId;
  packet.elapsedTime = run.age;
  player.SendPacket(packet);
}

template <class Answer>
bool IsSuccess(const Answer& answer, std::string_view what) {
  if (answer.Result == Answer::ResultCode::Success) return true;
  Logger::Log::Error(kLogger, "Fail to End {0} {1}", what, answer.Result);
  return false;
}

// Gives the player the stored reward, and counts the clear. Without a rank there is no reward.
template <class Answer>
bool Reward(FieldObject& player, const Run& run, const Answer& answer) {
  if (run.rewardRank != 0) {
    DungeonRewardMessage reward;
    reward.dungeonId = run.dungeonId;
    reward.updatedItemList = answer.UpdatedItemList;
    reward.createdItemList = answer.CreatedItemList;
    reward.familyItems = answer.UpdatedFamilyItems;
    reward.CurrentGameMoney = answer.CurrentGameMoney;
    reward.CurrentCharExp = answer.CurrentCharExp;
    reward.CurrentJobExp = answer.CurrentJobExp;
    player.SendDungeonRewardMessage(reward);
    if (auto achievements = player.Achievement()) achievements->UpdateDungeonAchievement(run.category, run.dungeonType);
    if (auto achievements = player.MasterAchievement()) achievements->DungeonCountCheck(run.category, 1, true);
    if (auto quests = player.DailyQuest()) quests->UpdateDailyQuestCount("DungeonClear", 1);
  }
  SendSequence(player, run, Sequence::END_INFO);
  return run.rewardRank != 0;
}

// The fields that both reward packets have.
template <class Packet, class Answer>
Packet RewardPacket(const Run& run, const Answer& answer) {
  Packet packet;
  packet.dungeonClassId = run.dungeonId;
  packet.elapsedTime = run.age;
  packet.rewardItem = answer.RewardItemNameCount;
  packet.rewardItemHost = answer.HostItemNameCount;
  packet.firstClear = answer.FirstClear;
  packet.usedFee = answer.UsedFee;
  packet.rewardRankValue = static_cast<int8_t>(run.rewardRank);
  return packet;
}

void OnEndDungeon(FieldObject& player, const Run& run, const Web::RegularlyDungeonEnd::Response& answer) {
  if (!IsSuccess(answer, "Dungeon")) {
    if (answer.Result == Web::RegularlyDungeonEnd::Response::ResultCode::NotEnoughEntranceTicket) player.SendPacket(PKS_ZC_DUNGEON_ALERT());
    return;
  }
  if (!Reward(player, run, answer)) return;
  auto packet = RewardPacket<PKS_ZC_DUNGEON_REWARD>(run, answer);
  packet.rewardGameMoney = answer.RewardGameMoney;
  packet.rewardExp = answer.RewardCharExp;
  packet.rewardJobExp = answer.RewardJobExp;
  player.SendPacket(packet);
}

void OnEndRankDungeon(FieldObject& player, const Run& run, const Web::RankingDungeonEnd::Response& answer, DungeonClearReason reason) {
  if (!IsSuccess(answer, "Dungeon") || !Reward(player, run, answer)) return;
  auto packet = RewardPacket<PKS_ZC_RANK_DUNGEON_REWARD>(run, answer);
  packet.RankPoint = answer.RankingPoint;
  packet.TotalPoint = answer.TotalPoint;
  packet.HighScorePoint = answer.HighScorePoint;
  packet.hasToWinPose = reason == DungeonClearReason::BossKill;
  player.SendPacket(packet);
}

Ref<PKS_ZC_SANCTUMWAR_RESULT::SanctumWarTeam> ResultOf(const Ref<SanctumWarTeam>& team) {
  const auto result = Ref<PKS_ZC_SANCTUMWAR_RESULT::SanctumWarTeam>::New();
  if (!team) return result;
  result->Win = team->won;
  result->Point = team->point;
  result->Kill = team->kill;
  result->Death = team->death;
  std::vector<std::pair<Str, int32_t>> members(team->members.begin(), team->members.end());
  std::stable_sort(members.begin(), members.end(), [](const auto& a, const auto& b) { return a.second > b.second; });
  result->members = empty;
  for (const auto& [name, points] : members) result->members.Add(name, points);
  return result;
}

void OnEndSanctumWar(FieldObject& player, const Run& run, const Web::RegularlyDungeonEnd::Response& answer,
                     const SanctumWarResultMessage& result) {
  if (!IsSuccess(answer, "SanctumWar") || !Reward(player, run, answer)) return;
  PKS_ZC_SANCTUMWAR_RESULT packet;
  packet.dungeonClassId = run.dungeonId;
  packet.Goddess = ResultOf(result.teams[0]);
  packet.Demon = ResultOf(result.teams[1]);
  packet.Human = ResultOf(result.teams[2]);
  packet.firstClearItemList = empty;
  packet.exp = answer.RewardCharExp;
  packet.jobExp = answer.RewardJobExp;
  packet.gameMoney = answer.RewardGameMoney;
  if (run.rewards && answer.FirstClear)
    for (const auto& [name, count] : GetStringIntDictionary(*run.rewards, "FirstClearRewardItem"))
      packet.firstClearItemList.Edit()[name] += count;
  packet.rewardItem = answer.RewardItemNameCount;
  packet.usedFee = answer.UsedFee;
  player.SendPacket(packet);
}

}  // namespace

bool FieldMap_Dungeon::MarkReported(FieldObject& player) { return reported_.Add(player.Handle()); }

void FieldMap_Dungeon::LogReport(std::string_view event) {
  if (const auto log = GetEngine()->ReportLogProvider())
    log->Log(event, Format("dungeonAge:{0}", dungeonAge_), Format("mapAge:{0}", mapAge_));
}

// The start.

void FieldMap_Dungeon::StartDungeon() {
  if (!script_) return;
  if (const Str quest = dungeon_.GetStringOrDefault("QuestName"); quest.view().find('-') == std::string_view::npos) AddTempQuest(quest);
  script_->OnStart(this);
  if (state_ == DungeonState::Failed) return;  // the dungeon's row doesn't suit the script
  if (const auto log = GetEngine()->ReportLogProvider()) log->Log("DungeonStart", dungeon_.ClassName(), "");
  if (dungeon_.ContainsKey("GenTable")) AddActionSequences();
  if (IsCategory("RankingDungeon"))
    ReportRankingStart();
  else if (!IsCategory("QuestDungeon"))
    ReportStart();
  state_ = DungeonState::Running;

  PKS_ZC_START_DUNGEON start;
  start.dungeonId = dungeon_.ClassId();
  BroadcastPacket(start);
  startTime_ = Util::Time::GetBootTime();
  startDate_ = DateTime::Now();
}

void FieldMap_Dungeon::AddTempQuest(std::string_view questName) {
  const auto quest = questName.empty() ? nullptr : IES::IESTableManager::GetClass("Quest", questName);
  if (!quest || quest->GetBoolOrDefault("MainQuest")) return;
  for (const auto& player : Members())
    if (auto quests = player->QuestSub()) quests->StartTempQuest(*quest);
}

void FieldMap_Dungeon::AddActionSequences() {
  if (const auto table = IES::IESTableManager::GetTable(dungeon_.GetString("GenTable")))
    for (const Str& category : table->GetCategoryList()) {
      if (!category.view().starts_with("Action_") || actionSequences_.contains(category)) continue;
      ActionSequence sequence;
      for (const auto row : table->GetByCategory(category)) sequence.actions.push_back(row->ClassId());
      if (sequence.actions.empty()) continue;
      AddPacketProperty(category);
      Set(Sym(category), sequence.actions[0]);
      actionSequences_.Add(category, std::move(sequence));
    }
  AddPacketProperty(kPhase);
}

void FieldMap_Dungeon::ReportStart() {
  const auto choices = Convert(userChoices_);
  for (const auto& player : Members()) {
    const auto persistency = PersistencyOf(*player);
    if (!persistency) continue;
    const Partners partners(*player, dungeon_);
    for (const auto& choice : userChoices_)
      if (choice.CharacterName == player->Name())
        persistency->Send(Web::RegularlyDungeonStart{.DungeonType = dungeonType_,
                                                     .DungeonClassId = dungeon_.ClassId(),
                                                     .IsHost = choice.IsHost,
                                                     .IsAdditionalReward = choice.IsAdditionalReward,
                                                     .ReEnter = choice.ReEnter,
                                                     .UserChoices = choices,
                                                     .EquipFellow = partners.fellow,
                                                     .EquipVidaru = partners.vidaru});
  }
}

void FieldMap_Dungeon::ReportRankingStart() {
  const auto found = hosts_.empty() ? nullptr : GetFieldObject(*hosts_.begin());
  const auto persistency = found ? PersistencyOf(*found) : nullptr;
  if (!persistency) return;
  const Player host = found->shared_from_this();
  bool reEnter = false;
  for (const auto& choice : userChoices_) {
    if (choice.CharacterName != host->Name()) continue;
    reEnter = choice.ReEnter;
    break;
  }
  const Partners partners(*host, dungeon_);
  persistency
      ->Send(Web::RankingDungeonStart{.DungeonType = dungeonType_,
                                      .DungeonClassId = dungeon_.ClassId(),
                                      .ReEnter = reEnter,
                                      .EquipFellow = partners.fellow,
                                      .EquipVidaru = partners.vidaru})
      .Then([host](const Web::RankingDungeonStart::Response& answer) {
        if (answer.Success && host->Handle() != InvalidHandle) host->Set("SeasonIndex", answer.SeasonIndex);
      });
}

// The end.

void FieldMap_Dungeon::BeginClear() {
  LogReport("DungeonEnd");
  isCleared_ = true;
  NotifyDungeonMessage cleared;
  cleared.DungeonClassName = dungeon_.ClassName();
  for (const auto& player : Members()) player->OnReceiveQuestMsg(this, QuestMsg::NotifyDungeonClear, &cleared);
}

void FieldMap_Dungeon::EndClear() {
  RemoveTempQuests();
  state_ = DungeonState::End;
}

void FieldMap_Dungeon::RemoveEnemies() {
  for (const auto& fo : std::vector(Objects()))
    if (!fo->HasTag(EFOTag::PC) && !fo->FieldSkill() && fo->HasFaction() && fo->IsAlive() &&
        GameCommon::FactionTable::IsHostile(fo->Faction(), "Law"))
      RemoveFieldObject(*fo, true);
}

void FieldMap_Dungeon::OnClearDungeon(DungeonClearReason reason, int32_t raidPoint) {
  BeginClear();
  if (Clients().AnyClient()) {
    OnReceiveMsg(this, FieldMapMsg::disableAllBT, {});
    for (const auto& fo : std::vector(Objects()))
      if (auto skill = fo->FieldSkill()) skill->Remove();
    if (reason == DungeonClearReason::Normal) RemoveEnemies();
  }
  if (IsCategory("QuestDungeon"))
    EndQuestDungeon();
  else if (playType_ == DungeonPlayType::Raid)
    RewardRaidMembers(raidPoint, reason);
  else
    RewardMembers();
  EndClear();
}

// `report` makes the request, `apply` takes its answer.
template <class Report, class Apply>
void FieldMap_Dungeon::ForEachReward(Report report, Apply apply) {
  const Run run{dungeon_.ClassId(),
                dungeonType_,
                dungeon_.Category(),
                dungeonAge_,
                GetIntOrDefault("RewardRank"),
                IES::IESTableManager::GetClass("DungeonRewards", dungeon_.GetStringOrDefault("DungeonReward")),
                startDate_,
                userChoices_};
  for (const Player& player : Members()) {
    if (!MarkReported(*player)) continue;
    Promise<>::Resolved()
        .Then([&] { return report(*player, run, Partners(*player, dungeon_)); })
        .Then([player, run, apply](const auto& answer) {
          if (player->Handle() != InvalidHandle) apply(*player, run, answer);
        })
        .Then([player, id = run.dungeonId]() -> Promise<> {
          const auto persistency = PersistencyOf(*player);
          return persistency ? Promise<>(persistency->Send(Web::QueryOnEndDungeonClearQuest{id})) : Promise<>::Resolved();
        })
        .Catch([](const std::exception& error) { Logger::Log::Error(kLogger, "DungeonEnd error - {0}", error.what()); });
  }
}

void FieldMap_Dungeon::RewardMembers() {
  ForEachReward(
      [](FieldObject& player, const Run& run, const Partners& partners) {
        auto crafts = player.CraftInventory();
        const Seq<Str> items = RewardItems(run);
        const bool needLearnCraft = crafts && crafts->NeedLearnFromItem(items);
        return PersistencyOf(player)
            ->Send(Clear(player, run, partners, needLearnCraft))
            .Then([=, player = player.shared_from_this()](const Web::RegularlyDungeonEnd::Response& answer) {
              auto learner = needLearnCraft ? player->CraftInventory() : nullptr;
              if (learner && answer.Result == Web::RegularlyDungeonEnd::Response::ResultCode::Success) learner->AddRecipeFromItem(items);
              return answer;
            });
      },
      OnEndDungeon);
}

void FieldMap_Dungeon::RewardRaidMembers(int32_t raidPoint, DungeonClearReason reason) {
  ForEachReward(
      [&](FieldObject& player, const Run& run, const Partners& partners) {
        return PersistencyOf(player)->Send(Web::RankingDungeonEnd{.DungeonType = dungeonType_,
                                                                  .DungeonClassId = run.dungeonId,
                                                                  .PlayTime = run.age,
                                                                  .Achieve = 1,
                                                                  .Result = 1,
                                                                  .RewardRank = run.rewardRank,
                                                                  .BossPoint = raidPoint,
                                                                  .OverAllPoint = OverAllPoint(player),
                                                                  .StartTime = startDate_,
                                                                  .EquipFellow = partners.fellow,
                                                                  .EquipVidaru = partners.vidaru,
                                                                  .SeasonIndex = player.GetIntOrDefault("SeasonIndex")});
      },
      [reason](FieldObject& player, const Run& run, const Web::RankingDungeonEnd::Response& answer) {
        OnEndRankDungeon(player, run, answer, reason);
      });
}

void FieldMap_Dungeon::EndQuestDungeon() {
  const Run run{.dungeonId = dungeon_.ClassId()};
  for (const Player& player : Members())
    Promise<>::Resolved()
        .Then([&] { return PersistencyOf(*player)->Send(Web::QueryOnEndDungeonClearQuest{run.dungeonId}); })
        .Then([player, run, isQuest = IsQuestDungeon()] {
          if (isQuest) SendSequence(*player, run, Sequence::END_QUEST);
        })
        .Catch([](const std::exception& error) { Logger::Log::Error(kLogger, "DungeonEnd error - {0}", error.what()); });
}

// Failures.

void FieldMap_Dungeon::ReportFailure(DungeonEndType type, int32_t exceptHandle) {
  for (const auto& player : Members())
    if (player->Handle() != exceptHandle) ReportFailure(*player, type);
}

void FieldMap_Dungeon::ReportFailure(FieldObject& player, DungeonEndType type) {
  const auto entrance = IES::IESTableManager::GetClass("DungeonEntranceInfo", dungeon_.ClassName());
  if (!entrance || !MarkReported(player)) return;
  const auto persistency = PersistencyOf(player);
  if (!persistency) return;
  const Partners partners(player, dungeon_);
  persistency->Send(Web::RegularlyDungeonFail{entrance->ClassId(), dungeonType_, OverAllPoint(player), startDate_, dungeonAge_,
                                              Convert(userChoices_), type, partners.fellow, partners.vidaru});
}

void FieldMap_Dungeon::ReportEscape(FieldObject& player) {
  if (!isCleared_) ReportFailure(player, DungeonEndType::Escape);
}

// The sanctum war.

void FieldMap_Dungeon::BroadcastSanctumWarStartInfo() {
  PKS_ZC_SANCTUM_WAR_START_INFO packet;
  packet.PlayerList = empty;
  for (const auto& entry : Clients().GetList()) {
    FieldObject& player = *entry.player;
    const auto job = player.CurrentJob();
    packet.PlayerList.Add(
        {player.Handle(), player.GetIntOrDefault("SanctumWar_PlayerIndex"), player.Name(), player.FactionId(), job ? job->ClassId() : 0});
  }
  BroadcastPacket(packet);
}

void FieldMap_Dungeon::OnSanctumWarShopBuy(Ptr<FieldObject> pc, int32_t classId) {
  if (script_) script_->SanctumWar_ShopBuy(this, pc, classId);
}

void FieldMap_Dungeon::OnClearSanctumWar(const SanctumWarResultMessage& result) {
  BeginClear();
  if (Clients().AnyClient()) RemoveEnemies();
  const auto report = [](FieldObject& player, const Run& run, const Partners& partners) {
    return PersistencyOf(player)->Send(Clear(player, run, partners, false));
  };
  ForEachReward(report, [result](FieldObject& player, const Run& run, const Web::RegularlyDungeonEnd::Response& answer) {
    OnEndSanctumWar(player, run, answer, result);
  });
  EndClear();
}

}  // namespace ZoneServerLib

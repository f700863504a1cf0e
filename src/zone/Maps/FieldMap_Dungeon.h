// A map for one group of players. It waits for them, runs the dungeon's script,
// reports each player's result, and sends them out.
//
// It updates once per "UpdateInterval" of the dungeon's row.
#pragma once

#include "services/ServerConfig/Redis.h"
#include "zone/Contracts/Enums.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

class FieldMap_Dungeon final : public FieldMap {
 public:
  ENUM(DungeonState, int32_t, None, Waiting, Ready, Running, Failed, End);

  // `userChoices` are those of the members, for whom the dungeon waits.
  FieldMap_Dungeon(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId, IESClass& dungeon,
                   const Seq<ServerConfig::Redis::UserChoiceData>& userChoices);
  ~FieldMap_Dungeon();

  Ptr<FieldMap_Dungeon> AsDungeonMap() override { return this; }
  Ptr<IESClass> DungeonClass() { return &dungeon_; }
  Ptr<Scripting::IDungeonMapScript> m_dungeonScript();
  DungeonState State() const { return state_; }
  bool IsRunningScript() override { return state_ > DungeonState::Waiting; }
  bool IsQuestDungeon() const;

  void Init() override;
  void InitScript() override;
  void Update(double elapsedTime) override;
  Ptr<IESTable> GetGenTable() override;
  Vec3 GetStartPosition(int32_t playerCount, int32_t classId, Ptr<FieldObject> fo) override;
  void OnPlayerEnter(FieldObject& fo) override;
  void OnPlayerLeave(FieldObject& fo) override;

  void NextAction(std::string_view actionName);
  void FailedDungeon(DungeonEndType type, bool sendMsg = true);
  void ClearDungeon(DungeonClearReason reason = DungeonClearReason::Normal, int32_t raidPoint = 0, bool sendMsg = true);
  void ExitDungeon();
  // For a player whose connection to the service is about to close: reports the dungeon as lost, unless it has been cleared.
  void ReportEscape(FieldObject& player);
  void ReqExitDungeonToUser(Ptr<FieldObject> player, DungeonLeaveMessage::LeaveType type);
  void BroadcastSanctumWarStartInfo();
  void OnSanctumWarShopBuy(Ptr<FieldObject> pc, int32_t classId);

 protected:
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  using Player = std::shared_ptr<FieldObject>;

  // Rows of a category in sequence: the first is active from the start, and 0 follows the last.
  struct ActionSequence {
    std::vector<int32_t> actions;
    size_t index = 0;
    int32_t Next();
  };

  // The players that aren't moving to another map.
  std::vector<Player> Members() const;
  bool IsCategory(std::string_view name) const;

  void DungeonSequenceUpdate(double elapsed);
  void UpdateWaiting();
  void UpdateRunning(double elapsed);
  void UpdateEnd(double elapsed);
  void EnableAllBT(bool enable);
  void ShowEmotions(bool celebrate);
  void RemoveTempQuests();

  // Start, results and failures: FieldMap_DungeonReports.cpp.
  void StartDungeon();
  void AddActionSequences();
  void AddTempQuest(std::string_view questName);
  void ReportStart();
  void ReportRankingStart();
  void OnClearDungeon(DungeonClearReason reason, int32_t raidPoint);
  void OnClearSanctumWar(const SanctumWarResultMessage& result);
  void BeginClear();
  void EndClear();
  void RemoveEnemies();
  void RewardMembers();
  void RewardRaidMembers(int32_t raidPoint, DungeonClearReason reason);
  void EndQuestDungeon();
  template <class Report, class Apply>
  void ForEachReward(Report report, Apply apply);
  void ReportFailure(DungeonEndType type, int32_t exceptHandle = InvalidHandle);
  void ReportFailure(FieldObject& player, DungeonEndType type);
  // False if the player's end or failure has been reported already.
  bool MarkReported(FieldObject& player);
  void LogReport(std::string_view event);

  IESClass& dungeon_;
  const Seq<ServerConfig::Redis::UserChoiceData> userChoices_;
  std::unique_ptr<Scripting::IDungeonMapScript> script_;
  DungeonState state_ = DungeonState::None;
  bool isCleared_ = false, isExitSet_ = false;
  WebGameService::Contracts::Models::Dungeon::DungeonPlayType playType_{};
  int32_t dungeonType_ = 0;  // for the service's requests
  int32_t playTime_ = 0;     // the limit, in seconds
  double readySince_ = 0;    // by the map's age
  double startTime_ = 0, dungeonAge_ = 0;
  DateTime startDate_;  // for reports
  double afterEndTime_ = 0;
  // Handles.
  OrderedSet<int32_t> waiting_, reported_, hosts_, guests_;
  OrderedMap<Str, ActionSequence> actionSequences_;
};

}  // namespace ZoneServerLib

// A map made for one group of players. It waits for them, runs the dungeon's script,
// reports how each of them did, and sends them out.
#pragma once

#include "services/ServerConfig/Redis.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

class FieldMap_Dungeon final : public FieldMap {
 public:
  ENUM(DungeonState, int32_t, None, Waiting, Ready, Running, Failed, End);

  // The choices are those of the members, who are waited for.
  FieldMap_Dungeon(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId, IESClass& dungeon,
                   const Seq<ServerConfig::Redis::UserChoiceData>& userChoices);
  ~FieldMap_Dungeon();

  Ptr<IDungeonMap> AsDungeonMap() override { return this; }
  Ptr<IESClass> DungeonClass() override { return &dungeon_; }
  Ptr<Scripting::IDungeonMapScript> m_dungeonScript() override;
  DungeonState State() const { return state_; }
  bool IsRunningScript() override { return state_ > DungeonState::Waiting; }

  void Init() override;
  void InitScript() override;
  void Update(double elapsedTime) override;
  Ptr<IESTable> GetGenTable() override;
  Vec3 GetStartPosition(int32_t playerCount, int32_t classId, Ptr<FieldObject> fo) override;
  void OnPlayerEnter(FieldObject& fo) override;
  void OnPlayerLeave(FieldObject& fo) override;

  void NextAction(std::string_view actionName) override;
  void FailedDungeon(DungeonEndType type, bool sendMsg = true) override;
  void ClearDungeon(DungeonClearReason reason = DungeonClearReason::Normal, int32_t raidPoint = 0, bool sendMsg = true) override;
  void ExitDungeon() override;
  void ReqExitDungeonToUser(Ptr<IFieldObject> player, DungeonLeaveMessage::LeaveType type);
  void BroadcastSanctumWarStartInfo() override;
  void OnSanctumWarShopBuy(Ptr<IPC> pc, int32_t classId) override;

 protected:
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  IESClass& dungeon_;
  DungeonState state_ = DungeonState::None;
};

}  // namespace ZoneServerLib

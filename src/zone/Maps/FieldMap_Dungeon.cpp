#include "zone/Maps/FieldMap_Dungeon.h"

#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"

namespace ZoneServerLib {

FieldMap_Dungeon::FieldMap_Dungeon(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId,
                                   IESClass& dungeon, const Seq<ServerConfig::Redis::UserChoiceData>& userChoices)
    : FieldMap(engine, navInfo, zone, channelId), dungeon_(dungeon) {
  FieldMapType = GameCommon::FieldMapType::Dungeon;
}
FieldMap_Dungeon::~FieldMap_Dungeon() {}
Ptr<Scripting::IDungeonMapScript> FieldMap_Dungeon::m_dungeonScript() { return {}; }
void FieldMap_Dungeon::Init() {}
void FieldMap_Dungeon::InitScript() {}
void FieldMap_Dungeon::Update(double elapsedTime) {}
Ptr<IESTable> FieldMap_Dungeon::GetGenTable() { return {}; }
Vec3 FieldMap_Dungeon::GetStartPosition(int32_t playerCount, int32_t classId, Ptr<FieldObject> fo) { return {}; }
void FieldMap_Dungeon::OnPlayerEnter(FieldObject& fo) {}
void FieldMap_Dungeon::OnPlayerLeave(FieldObject& fo) {}
void FieldMap_Dungeon::NextAction(std::string_view actionName) {}
void FieldMap_Dungeon::FailedDungeon(DungeonEndType type, bool sendMsg) {}
void FieldMap_Dungeon::ExitDungeon() {}
void FieldMap_Dungeon::ReqExitDungeonToUser(Ptr<IFieldObject> player, DungeonLeaveMessage::LeaveType type) {}
void FieldMap_Dungeon::BroadcastSanctumWarStartInfo() {}
void FieldMap_Dungeon::OnSanctumWarShopBuy(Ptr<IPC> pc, int32_t classId) {}
void FieldMap_Dungeon::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FieldMap_Dungeon::ClearDungeon(DungeonClearReason reason, int32_t raidPoint, bool sendMsg) {}

}  // namespace ZoneServerLib

#include "zone/Maps/FieldMap.h"

#include "foundation/Util/Vec3.h"
#include "wire/Packet/Message/FieldObject.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Maps/Mongen.h"

namespace ZoneServerLib {

FieldMap::FieldMap(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId)
    : engine_(engine), navInfo_(navInfo), channelId_(channelId) {}
FieldMap::~FieldMap() {}
void FieldMap::Init() {}
void FieldMap::Reset() {}
void FieldMap::InitScript() {}
void FieldMap::Exit() {}
void FieldMap::OnReloadXmlData(std::string_view fullPath) {}
Ptr<IESTable> FieldMap::GetGenTable() { return {}; }
Vec3 FieldMap::GetStartPosition(int32_t playerCount, int32_t classId, Ptr<FieldObject> fo) { return {}; }
Str FieldMap::ToString() const { return {}; }
Str FieldMap::Name() const { return {}; }
FieldMap::Descriptor FieldMap::Desc() const { return {}; }
bool FieldMap::IsInstanceZone() { return {}; }
Str FieldMap::Script() const { return {}; }
double FieldMap::ScriptUpdateTime() const { return {}; }
PathFinder::NavigationPoint FieldMap::BeginPos() { return {}; }
Vec2 FieldMap::LookPos() const { return {}; }
int32_t FieldMap::XBegin() const { return {}; }
int32_t FieldMap::YBegin() const { return {}; }
void FieldMap::GetSectorCoordinate(Vec2 position, int32_t& i, int32_t& j) {}
Ptr<Sector> FieldMap::GetSector(int32_t col, int32_t row) { return {}; }
Ptr<Sector> FieldMap::GetSector(Vec2 position) { return {}; }
void FieldMap::UpdateSector(FieldObject& fo) {}
int32_t FieldMap::GetSectorObjectCount(int32_t col, int32_t row) { return {}; }
int32_t FieldMap::GetSectorClientCount(int32_t col, int32_t row) { return {}; }
void FieldMap::Update(double elapsedTime) {}
void FieldMap::UpdateNavMesh(double elapsedTime) {}
void FieldMap::RemoveFieldObject(FieldObject& fo, bool returnPool) {}
void FieldMap::RemoveFieldObject(Ptr<IFieldObject> fo) {}
void FieldMap::Add(FieldObject& fo, Ptr<EnteredMapMessage> msg) {}
void FieldMap::Remove(FieldObject& fo, bool returnPool) {}
void FieldMap::MoveToOtherMapRequest(FieldObject& fo) {}
void FieldMap::AddPacketProperty(std::string_view name) {}
const Packet::Message::PKS_ZC_FIELDMAP_IES& FieldMap::Packet() {
  static Packet::Message::PKS_ZC_FIELDMAP_IES none;
  return none;
}
Ptr<IFieldObject> FieldMap::GetFieldObject(int32_t handle) { return {}; }
Ptr<IFieldObject> FieldMap::GetFieldObject(const Func<bool(IFieldObject&)>& predicate) { return {}; }
Ptr<FieldObject> FieldMap::FindFieldObject(int32_t handle) const { return {}; }
Seq<Ptr<IFieldObject>> FieldMap::GetFieldObjects() { return {}; }
Seq<Ptr<IFieldObject>> FieldMap::GetFieldObjects(const Func<bool(IFieldObject&)>& predicate) { return {}; }
int32_t FieldMap::GetFieldObjectsCount(const Func<bool(IFieldObject&)>& predicate) { return {}; }
void FieldMap::ForEachFieldObject(const Func<bool(IFieldObject&)>& visit) {}
Seq<Ptr<IPC>> FieldMap::GetFieldPlayer() { return {}; }
void FieldMap::RemoveReserveClient() {}
bool FieldMap::PlayerAcceptable() const { return {}; }
void FieldMap::OnPlayerEnter(FieldObject& fo) {}
void FieldMap::OnPlayerLeave(FieldObject& fo) {}
bool FieldMap::ContainsMapFogData(int32_t groupId) const { return {}; }
Seq<Ptr<IMapFogData>> FieldMap::FindMapFogData(int32_t groupId) const { return {}; }
void FieldMap::BroadcastPacket(const Packet::PKS_BASE& packet) {}
void FieldMap::BroadcastPacket_InRange(const Packet::PKS_BASE& packet, FieldObject& sender) {}
void FieldMap::BroadcastNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args) {}
void FieldMap::BroadcastNotice_InRange(Ptr<IFieldObject> fo, std::string_view noticeMsgName, const Seq<Str>& args) {}
void FieldMap::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
Ptr<IGameEngine> FieldMap::EngineView() { return {}; }
Seq<Ptr<IFieldObject>> FieldMap::GetAliveFieldObjects(Vec2 center, double range, const Func<bool(IFieldObject&)>& predicate) { return {}; }
void FieldMap::AddFieldObject(const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg) {}
void FieldMap::AddFieldObject(Ptr<IFieldObject> fo, Ptr<EnteredMapMessage> msg) {}

}  // namespace ZoneServerLib

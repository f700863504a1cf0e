#include "zone/Maps/FieldMapManager.h"

#include "rules/ServiceCommon/Channel.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

FieldMapManager::FieldMapManager(GameEngine& engine) : engine_(engine) {}
FieldMapManager::~FieldMapManager() {}
const Seq<ServiceCommon::ChannelInfo>& FieldMapManager::ReportDataList() const {
  static Seq<ServiceCommon::ChannelInfo> none;
  return none;
}
void FieldMapManager::Update(double elapsedTime) {}
void FieldMapManager::UpdateInOut() {}
FieldMapManager::MapPtr FieldMapManager::TryGetByChannel(int32_t zoneId, int32_t channel) const { return {}; }
FieldMapManager::MapPtr FieldMapManager::GetOrInit(int32_t zoneId, int32_t channel) { return {}; }
FieldMapManager::MapPtr FieldMapManager::GetOrInitFieldMap(int32_t zoneId) { return {}; }
FieldMapManager::MapPtr FieldMapManager::GetOrInitFieldMapForTest(int32_t zoneId) { return {}; }
Promise<FieldMapManager::MapPtr> FieldMapManager::GetOrWaitFieldMap(const Str& channelCode) { return {}; }
FieldMapManager::MapPtr FieldMapManager::CreateFieldMap(IESClass& zone) { return {}; }
void FieldMapManager::InitFieldMap(FieldMap& map) {}
FieldMapManager::MapPtr FieldMapManager::CreateAndInitFieldMap(IESClass& zone) { return {}; }
void FieldMapManager::AddDungeonInstance(const Str& dungeonName, const Str& channelCode, const Str& userCount,
                                         const std::any& userChoices) {}
bool FieldMapManager::Remove(const Str& channelCode) { return {}; }
bool FieldMapManager::Remove(int32_t zoneId, int32_t channel) { return {}; }
int32_t FieldMapManager::RemoveUnusedMaps(int32_t zoneIdToKeep) { return {}; }
void FieldMapManager::Clear() {}
void FieldMapManager::ForEach(const Func<void(FieldMap&)>& action) {}
void FieldMapManager::BroadcastPacket(const Packet::PKS_BASE& packet) {}
void FieldMapManager::OnReloadXmlData(std::string_view fullPath) {}
void FieldMapManager::EnterMap(int32_t zoneId, int32_t channel, const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg) {}
void FieldMapManager::ExitMap(int32_t zoneId, int32_t channel, FieldObject& fo, bool returnPool) {}

}  // namespace ZoneServerLib

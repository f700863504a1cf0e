#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

PacketSyncCache::PacketSyncCache(const Modules::LookupModule& lookUp, const Str& searchKey, const Str& logger)
    : lookUp_(lookUp), searchKey_(searchKey), logger_(logger) {}
void PacketSyncCache::PostInit(IESObject& ies) {}
Ref<PKS_ZC_IESOBJECT> PacketSyncCache::GetAddPacket(IESObject& ies, int32_t handle, bool clear) { return {}; }
Ref<PKS_ZC_IESOBJECT> PacketSyncCache::GetUpdatePacket(IESObject& ies, int32_t handle) { return {}; }
void PacketSyncCache::Dispose() {}

FamilyPropertiesSyncCache::FamilyPropertiesSyncCache() {}
void FamilyPropertiesSyncCache::PostInit(IESObject& ies) {}
Ref<Packet::Message::PKS_ZC_FAMILY_PROPERTY_UPDATE> FamilyPropertiesSyncCache::GetUpdatePacket() { return {}; }
void FamilyPropertiesSyncCache::Dispose() {}

}  // namespace ZoneServerLib

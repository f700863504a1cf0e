#include "zone/Objects/FocSynchronize.h"

#include "foundation/Util/Vec3.h"
#include "wire/Packet/Message/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

FocSynchronize::FocSynchronize() {}
FocSynchronize::~FocSynchronize() {}
void FocSynchronize::FOCreated() {}
Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO> FocSynchronize::CreatePacketInfo() { return {}; }
Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO> FocSynchronize::PacketInfo() { return {}; }
void FocSynchronize::PacketInfo(const Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO>& value) {}
void FocSynchronize::SetPacketPropertyCategory(std::string_view category) {}
void FocSynchronize::OnUpdate(double elapsedTime) {}
void FocSynchronize::OnLateUpdate(double elapsedTime) {}
void FocSynchronize::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
Str FocSynchronize::Name() { return {}; }
Str FocSynchronize::FamilyName() { return {}; }
Str FocSynchronize::Customize() { return {}; }
int32_t FocSynchronize::Gender() { return {}; }
void FocSynchronize::UpdatePcInfo(const PcLoadInfo& charInfo, const FamilyLoadInfo& familyInfo) {}
void FocSynchronize::UpdatePCInfo(const PcLoadInfo& charInfo) {}
void FocSynchronize::UpdateCharInfo(const CharLoadInfo& charInfo) {}
void FocSynchronize::UpdateFamilyInfo(const Str& familyName, const Str& guildName, int32_t guildEmblemIdx, const Str& worldName) {}
void FocSynchronize::UpdateGuildInfo(const Str& guildName, int32_t guildEmblemIdx, bool sync) {}
void FocSynchronize::UpdateEquipmentsInfo(FocItemInventory& items) {}
void FocSynchronize::SyncEquipmentsInfo(FocItemInventory& items) {}
void FocSynchronize::UpdateEquipmentCompanion(FocFamilyCompanions& companions) {}
void FocSynchronize::SyncEquipmentCompanion(FocFamilyCompanions& companions) {}
void FocSynchronize::UpdateCustomizeInfo(const Str& customize) {}

}  // namespace ZoneServerLib::Components::Basic

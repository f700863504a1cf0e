/*
 * Builds one info packet per object and keeps it up to date in place. FOCreated has to run first,
 * because the Update functions write into the parts it creates and do nothing while there is no
 * packet. Sync functions call their Update counterpart and then broadcast just the changed part to
 * the players in range. Messages about the map drive the rest: entering refreshes properties and
 * position, having entered sends the player's properties, and leaving clears the record of objects
 * shown to the client.
 */
#include "zone/Objects/FocSynchronize.h"

#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using GameCommon::EIdspace;

FocSynchronize::FocSynchronize() : posSyncTime_(Util::Time::GetAppTime()) {}
FocSynchronize::~FocSynchronize() = default;

double FocSynchronize::Timestamp() const { return GetEngine()->Timestamp(); }

void FocSynchronize::Broadcast(const Packet::PKS_BASE& packet) { Parent()->BroadcastPacket_InRange(packet); }

// The info packet.

void FocSynchronize::FOCreated() {
  FieldObject& fo = *Parent();
  CreatePacketInfo();
  const auto row = fo.IES()->GetBaseClass();
  // Without a row the defaults stay: 500 ms between position packets, and an object that no quest
  // hides.
  if (!row) return;
  // Players move more smoothly for others this way: at most ten position-only packets a second,
  // where the default of 500 ms allows two.
  if (row->Idspace() == "PC") MsMoveSyncInterval = 100;
  isConstVisible_ = GetEngine()->LookupModule().IsConstVisibleObject(row->Idspace(), row->Category(), row->ClassId());
}

void FocSynchronize::CreatePacketInfo() {
  FieldObject& fo = *Parent();
  EIdspace idspace{};
  TryParseEnum(fo.IES()->IdSpace(), idspace);
  // packetInfo_ stays null after this, which is one reason why the functions below test it before
  // they write.
  if (idspace == EIdspace::None) return Logger::Log::Error("CreatePacketInfo", "Parsing EIdspace is failed. - {0}", fo.IES()->IdSpace());

  const int32_t handle = fo.Handle();
  // Each part repeats the object's handle because it can also be broadcast alone, without the info
  // packet around it. PartnerInfo and EquipmentCompanion are filled by hand, since their handle
  // fields have other names.
  const auto part = [handle]<class T>(Ref<T>& place) {
    place = Ref<T>::New();
    place->handle = handle;
  };
  packetInfo_ = Ref<PKS_ZC_FIELDOBJECT_INFO>::New();
  auto& info = *packetInfo_;
  info.handle = handle;
  info.idspace = idspace;
  info.classid = fo.ClassId();
  part(info.action);
  info.action->timestamp = Timestamp();
  part(info.MoveInfo);
  part(info.lookInfo);
  UpdateLookPacket(static_cast<float>(fo.LookDirection().X), static_cast<float>(fo.LookDirection().Y));
  part(info.ies);
  part(info.stanceInfo);
  part(info.factionInfo);
  info.PartnerInfo = Ref<PKS_ZC_FIELDOBJECT_PARTNERID>::New();
  info.PartnerInfo->Handle = handle;

  if (idspace == EIdspace::PC) {
    part(info.playerInfo);
    info.playerInfo->EquipmentCompanion = Ref<PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION>::New();
    info.playerInfo->EquipmentCompanion->OwnerHandle = handle;
    // The inventory must be there before FOCreated runs. Otherwise this part isn't created, and
    // the functions that fill or send the equipment return without effect.
    if (fo.Items()) part(info.playerInfo->equipments);
  }
  // The stance and faction parts exist for every object, but objects without HP or a faction keep
  // them with little more than the handle.
  if (fo.HasHP()) UpdateStancePacketInfo();
  if (fo.HasFaction()) UpdateFactionPacketInfo();
}

Ref<PKS_ZC_FIELDOBJECT_INFO> FocSynchronize::PacketInfo() {
  // The look part is refreshed on demand: while the flag is false, whoever asks for the packet
  // gets the object's present direction.
  if (packetInfo_ && !IsDirPksUpdated) {
    const Vec2 look = Parent()->LookDirection();
    UpdateLookPacket(static_cast<float>(look.X), static_cast<float>(look.Y));
  }
  return packetInfo_;
}

// The frame.

void FocSynchronize::OnUpdate(double) {
  if (Parent()->CurrentMap()) SendChangedProperties();
}

void FocSynchronize::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  if (msgId == ServerMsg::enteringMap) {
    ForceUpdateIESPacketInfo();
    if (!packetInfo_) return;
    // CreatePacketInfo sets no position, so it is filled in here, before the object is on the new
    // map.
    packetInfo_->MoveInfo->x = static_cast<float>(Parent()->Position().X);
    packetInfo_->MoveInfo->y = static_cast<float>(Parent()->Position().Y);
  } else if (msgId == ServerMsg::leavedMap) {
    // The handles belong to objects of the map just left. Kept, they would count as already shown
    // to this client.
    fieldObjectViewSet_.clear();
  } else if (msgId == ServerMsg::enteredMap) {
    RefreshVisibleListByCurrQuest();
    SyncPlayerProperties(true);
  }
}

// Players.

Str FocSynchronize::Name() { return packetInfo_ && packetInfo_->playerInfo ? packetInfo_->playerInfo->name : Str(); }
Str FocSynchronize::FamilyName() { return packetInfo_ && packetInfo_->playerInfo ? packetInfo_->playerInfo->FamilyName : Str(); }
Str FocSynchronize::Customize() { return packetInfo_ && packetInfo_->playerInfo ? packetInfo_->playerInfo->customize : Str(); }
// 0 is also the answer for an object without a player part, so it doesn't prove that a gender was
// loaded.
int32_t FocSynchronize::Gender() { return packetInfo_ && packetInfo_->playerInfo ? packetInfo_->playerInfo->gender : 0; }

// Shared by both kinds of load info, which need the same field names. It creates the player part
// if there is none, and callers rely on that.
template <class Info>
void FocSynchronize::UpdateCharacter(const Info& info) {
  if (!packetInfo_) return;
  auto& player = packetInfo_->playerInfo;
  if (!player) player = Ref<PKS_ZC_FIELDOBJECT_INFO_PC>::New();
  player->name = info.Name;
  player->customize = info.Customize;
  player->gender = info.Gender;
  if (!player->equipments) return;
  for (const auto& item : info.Items) {
    if (!item.IsEquipped) continue;
    // Only slot and class are known from the stored items. UpdateEquipmentsInfo later replaces the
    // list with entries that also have handle, reinforcement, level and durability.
    PKS_ZC_FIELDOBJECT_EQUIPMENTS::SlotInfo slot;
    slot.slotId = item.Slot;
    slot.itemId = item.ClassId;
    player->equipments->slots.Add(slot);
  }
}

void FocSynchronize::UpdatePCInfo(const PcLoadInfo& charInfo) { UpdateCharacter(charInfo); }
void FocSynchronize::UpdateCharInfo(const CharLoadInfo& charInfo) { UpdateCharacter(charInfo); }

void FocSynchronize::UpdatePcInfo(const PcLoadInfo& charInfo, const FamilyLoadInfo& familyInfo) {
  if (!packetInfo_) return;
  // Must come first: it makes sure that playerInfo exists, which the next line dereferences and
  // without which UpdateFamilyInfo would return early.
  UpdatePCInfo(charInfo);
  packetInfo_->playerInfo->charTitleId = charInfo.CharTitleId;
  UpdateFamilyInfo(familyInfo.FamilyName, familyInfo.GuildName, familyInfo.GuildEmblemIndex, familyInfo.WorldName);
}

void FocSynchronize::UpdateFamilyInfo(const Str& familyName, const Str& guildName, int32_t guildEmblemIdx, const Str& worldName) {
  if (!packetInfo_ || !packetInfo_->playerInfo) return;
  packetInfo_->playerInfo->FamilyName = familyName;
  packetInfo_->playerInfo->WorldName = worldName;
  // No packet for the guild alone here; the values are just stored in the info packet.
  UpdateGuildInfo(guildName, guildEmblemIdx, false);
}

void FocSynchronize::UpdateGuildInfo(const Str& guildName, int32_t guildEmblemIdx, bool sync) {
  if (!packetInfo_ || !packetInfo_->playerInfo) return;
  packetInfo_->playerInfo->GuildName = guildName;
  packetInfo_->playerInfo->GuildEmblemIdx = guildEmblemIdx;
  if (!sync) return;
  PKS_ZC_FIELDOBJECT_GUILD_INFO guild;
  guild.Handle = Parent()->Handle();
  guild.GuildName = guildName;
  guild.GuildEmblemIdx = guildEmblemIdx;
  Broadcast(guild);
}

void FocSynchronize::UpdateEquipmentsInfo(FocItemInventory& items) {
  if (!packetInfo_ || !packetInfo_->playerInfo || !packetInfo_->playerInfo->equipments) return;
  auto& equipments = *packetInfo_->playerInfo->equipments;
  // The list is rebuilt from the inventory, so an item that was taken off disappears and repeated
  // calls add no duplicates.
  equipments.slots = empty;
  for (const auto& [number, item] : items.GetEquippedSlots()) {
    if (!item) continue;
    PKS_ZC_FIELDOBJECT_EQUIPMENTS::SlotInfo slot;
    slot.slotId = number;
    slot.itemId = item->ClassId();
    slot.itemHandle = item->Handle();
    slot.reinforce = item->GetIntOrDefault("Reinforce");
    slot.level = item->GetIntOrDefault("Level");
    // An item without this property is sent with 10, whereas the two values above fall back to the
    // function's own default.
    slot.durability = item->GetIntOrDefault("Durability", 10);
    equipments.slots.Add(slot);
  }
}

void FocSynchronize::SyncEquipmentsInfo(FocItemInventory& items) {
  UpdateEquipmentsInfo(items);
  // The same tests as in the update, which may have returned early and doesn't report it.
  if (packetInfo_ && packetInfo_->playerInfo && packetInfo_->playerInfo->equipments) Broadcast(*packetInfo_->playerInfo->equipments);
}

void FocSynchronize::UpdateEquipmentCompanion(FocFamilyCompanions& companions) {
  if (!packetInfo_ || !packetInfo_->playerInfo || !packetInfo_->playerInfo->EquipmentCompanion) return;
  const auto companion = companions.EquipCompanion();
  // Without a companion only obj becomes null. The part itself stays with its OwnerHandle, so
  // broadcasting it can also tell clients that the companion is gone.
  packetInfo_->playerInfo->EquipmentCompanion->obj = companion ? companion->GetAddPacket(false) : nullptr;
}

void FocSynchronize::SyncEquipmentCompanion(FocFamilyCompanions& companions) {
  UpdateEquipmentCompanion(companions);
  if (packetInfo_ && packetInfo_->playerInfo && packetInfo_->playerInfo->EquipmentCompanion)
    Broadcast(*packetInfo_->playerInfo->EquipmentCompanion);
}

// Unlike the other Update functions for players, this one always broadcasts. It uses a small
// packet of its own, so the whole player part needn't be sent again.
void FocSynchronize::UpdateCustomizeInfo(const Str& customize) {
  if (!packetInfo_ || !packetInfo_->playerInfo) return;
  packetInfo_->playerInfo->customize = customize;
  PKS_ZC_FIELDOBJECT_CUSTOMIZEINFO packet;
  packet.handle = Parent()->Handle();
  packet.rawString = customize;
  Broadcast(packet);
}

}  // namespace ZoneServerLib::Components::Basic

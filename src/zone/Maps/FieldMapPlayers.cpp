// Objects and players of a map, and packets to all its players.
#include "base/Ref.h"
#include "rules/ServiceCommon/Channel.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/FieldObject.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/SharedPacket.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/Sector.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib {

// Single objects.

Ptr<FieldObject> FieldMap::GetFieldObject(int32_t handle) const {
  const auto fo = handles_.GetFieldObject(handle);
  // An object on its way to another map can no longer be found by handle, though the searches by
  // predicate below still pass it on.
  return fo && !fo->MovesToOtherMap() ? fo : nullptr;
}

// Gives the first match in the order of objects_, or null.
Ptr<FieldObject> FieldMap::GetFieldObject(const Func<bool(FieldObject&)>& predicate) {
  for (const auto& fo : objects_)
    if (predicate(*fo)) return fo.get();
  return nullptr;
}

// Several objects.

Seq<Ptr<FieldObject>> FieldMap::GetFieldObjects() {
  return GetFieldObjects([](FieldObject&) { return true; });
}

Seq<Ptr<FieldObject>> FieldMap::GetFieldObjects(const Func<bool(FieldObject&)>& predicate) {
  Seq<Ptr<FieldObject>> objects{empty};
  for (const auto& fo : objects_)
    if (predicate(*fo)) objects.Add(fo.get());
  return objects;
}

int32_t FieldMap::GetFieldObjectsCount(const Func<bool(FieldObject&)>& predicate) {
  int32_t count = 0;
  for (const auto& fo : objects_) count += predicate(*fo);
  return count;
}

Seq<Ptr<FieldObject>> FieldMap::GetAliveFieldObjects(Vec2 center, double range, const Func<bool(FieldObject&)>& predicate) {
  Seq<Ptr<FieldObject>> alive{empty};
  // The predicate may be empty. It is asked before IsAlive, so it must cope with dead objects.
  for (const auto fo : EnumerateObjectsInRange(center, range))
    if ((!predicate || predicate(*fo)) && fo->IsAlive()) alive.Add(fo);
  return alive;
}

// Ends as soon as visit returns false. It walks objects_ itself, so visit must not add or remove
// objects.
void FieldMap::ForEachFieldObject(const Func<bool(FieldObject&)>& visit) {
  for (const auto& fo : objects_)
    if (!visit(*fo)) return;
}

Seq<Ptr<FieldObject>> FieldMap::GetFieldPlayer() {
  Seq<Ptr<FieldObject>> players{empty};
  for (const auto& entry : clients_.GetList()) players.Add(entry.player);
  return players;
}

// Clients.

void FieldMap::RemoveReserveClient() {
  int32_t count = reserveClientCount_;
  // A failed exchange loads the current value into count, so the check for zero is made anew on
  // each try. With a plain decrement, two threads giving back places at once could take the
  // counter below zero.
  while (count > 0 && !reserveClientCount_.compare_exchange_weak(count, count - 1)) {
  }
}

bool FieldMap::PlayerAcceptable() const {
  // A limit of 0 or less means no limit. Reserved places count like clients: with a limit of 50, a
  // map with 47 clients and 3 reserved places is full.
  if (ClientCountLimit > 0 && ReserveClientCount() + clients_.Count() >= ClientCountLimit) return false;
  return Status == ServiceCommon::ChannelStatus::Open;
}

void FieldMap::OnPlayerEnter(FieldObject& fo) {
  if (!fo.HasTag(EFOTag::PC)) return;
  // The script hears of the player before the client gets the map's packet. A player without a
  // client still reaches the script.
  if (script_) Step([&] { script_->OnEnter(this, &fo); });
  if (const auto client = fo.Client()) client->SendPacket(Packet());
}

void FieldMap::OnPlayerLeave(FieldObject& fo) {
  if (script_ && fo.HasTag(EFOTag::PC)) script_->OnLeave(this, &fo);
}

void FieldMap::UpdateSector(FieldObject& fo) {
  const auto sector = GetSector(fo.Position());
  const auto old = fo.Sector();
  // If no sector belongs to the new position, the object stays listed in its old one.
  if (!sector || sector == old) return;
  // A MongenTrigger is at no place.
  if (fo.GetStringOrDefault(ServiceCommon::IESNames::PropNames::Script) == "MongenTrigger") return;
  if (old) old->Remove(fo);
  sector->Add(fo);
  // BroadcastPacket_InRange reads the sector from the client entries and not from the player, so
  // the list must hear of each change.
  if (fo.Client()) clients_.SectorChanged(fo);
  // Told last, when the sectors and the client list already reflect the move. The old sector is
  // null for an object that had none.
  if (auto sync = fo.Synchronize()) sync->OnSectorChanged(old, sector);
}

// Broadcasts.

void FieldMap::BroadcastPacket(const Packet::PKS_BASE& packet) {
  SharedPacket shared(packet);
  for (const auto& entry : clients_.GetList())
    if (!entry.player->MovesToOtherMap()) shared.SendTo(entry.player->Client());
}

void FieldMap::BroadcastPacket_InRange(const Packet::PKS_BASE& packet, FieldObject& sender) {
  SharedPacket shared(packet);
  const int32_t x = sender.SectorX(), y = sender.SectorY();
  for (const auto& entry : clients_.GetList()) {
    // Nearness goes by sectors, not by distance: the sender's own and the eight around it. From
    // sector (4, 7) a player in (5, 6) is reached, one in (6, 7) is not.
    if (std::abs(entry.sectorX - x) > 1 || std::abs(entry.sectorY - y) > 1 || entry.player->MovesToOtherMap()) continue;
    auto sync = entry.player->Synchronize();
    // A player without a synchroniser can't be asked what it sees, and gets the packet.
    if (!sync || sync->GetVisibleStateByQuest(sender).isVisible) shared.SendTo(entry.player->Client());
  }
}

void FieldMap::BroadcastNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args) {
  // Without a notice for these arguments nothing is sent.
  if (const auto notice = NoticeHelper::GetNotice(handle, noticeMsgName, args)) BroadcastPacket(*notice);
}

// The object must not be null: it supplies the handle for the notice and is the sender whose
// sector and visibility decide who is reached.
void FieldMap::BroadcastNotice_InRange(Ptr<FieldObject> fo, std::string_view noticeMsgName, const Seq<Str>& args) {
  if (const auto notice = NoticeHelper::GetNotice(fo->Handle(), noticeMsgName, args)) BroadcastPacket_InRange(*notice, *fo);
}

}  // namespace ZoneServerLib

/*
 * Sets an object's partner ID when it enters a map and has it synchronized if it changed. A fellow
 * takes its owner's handle; a player takes its own handle, or in an instance zone the ID of its
 * faction.
 */
#include "zone/Combat/FocPartner.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

void FocPartner::PartnerID(int32_t value) {
  // An unchanged ID ends here, so entering another map with the same ID syncs nothing.
  if (value == partnerID_) return;
  partnerID_ = value;
  if (auto sync = Parent()->Synchronize()) sync->SyncPartnerID();
}

void FocPartner::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId != ServerMsg::enteredMap) return;
  FieldObject& self = *Parent();
  if (self.HasTag(EFOTag::Fellow)) {
    if (auto fellow = self.Fellow()) PartnerID(fellow->OwnerHandle());
  } else if (self.HasTag(EFOTag::PC)) {
    if (!self.CurrentMap()->IsInstanceZone()) return PartnerID(self.Handle());
    // The teams of a dungeon are factions.
    const auto faction = IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::Faction, self.Faction());
    // Without a row the ID from before stays in place.
    if (!faction) {
      Logger::Log::Error("FocPartner", "{0} FactionTable에 Faction({1}) 존재하지 않음. There is no such row in \"Faction\".", self.Name(),
                         self.Faction());
      return;
    }
    // Players of one faction share the row's ID; a row without one leaves each with its own
    // handle.
    PartnerID(faction->GetIntOrDefault("PartnerID", self.Handle()));
  }
}

}  // namespace ZoneServerLib::Components::Basic

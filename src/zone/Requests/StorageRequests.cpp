// Requests about the family's common possessions. The family's components check the requests and answer them.
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyStorage.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;

// Without a player, or without the family's item component, the request ends here with neither a
// reply nor a log line.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FAMILY_ITEM_CONTENTS& request) {
  const auto player = Player();
  if (auto items = player ? player->FamilyItems() : nullptr)
    items->Use(static_cast<WebGameService::Contracts::EFamilyItemContents>(request.ContentsType), request.FamilyItemId, request.Count);
}

// The type decides what the other fields mean. Add reads ItemHandle as a handle in the player's
// own inventory, Remove hands it straight to the storage, and Extend ignores it and passes
// StackCount as its amount.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FAMILY_STORAGE_UPDATE& request) {
  using enum PKS_CZ_FAMILY_STORAGE_UPDATE::EType;
  constexpr char kLogger[] = "ClientPacketDispatcher";
  const auto player = Player();
  auto storage = player ? player->FamilyStorage() : nullptr;
  if (!storage) return;
  switch (request.Type) {
    case Add: {
      const auto items = player->Items();
      if (!items) return;
      const ItemPtr item = items->Get(request.ItemHandle);
      // Returning the void call logs and leaves in one statement, so Store never gets a null item.
      if (!item) return Logger::Log::Error(kLogger, "PKS_CZ_FAMILY_STORAGE_UPDATE - not found item : {0}", request.ItemHandle);
      return storage->Store(item, request.StackCount);
    }
    case Remove:
      return storage->Take(request.ItemHandle, request.StackCount);
    case Extend:
      return storage->Extend(request.StackCount);
  }
  // Each case above returns, so only a type outside the three gets here.
  Logger::Log::Error(kLogger, "PKS_CZ_FAMILY_STORAGE_UPDATE error - unknown type : {0}", request.Type);
}

// The slot and the handle go on unchanged; without a storage nothing happens.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FAMILY_DISPLAY_SLOT_SET& request) {
  const auto player = Player();
  if (auto storage = player ? player->FamilyStorage() : nullptr) storage->DisplaySlotSet(request.SlotIndex, request.StorageItemHandle);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers

/*
 * Lists the family's stored items and moves one between storage and bag. A click on either side
 * goes through SetItem, which keeps the icon and the side it lies on; RequestAction later reads
 * both to choose the direction, checks what can be checked here and sends the request. Init fills
 * the list, and UpdateCount follows the storage's size and room.
 */
#include "frontend/items/Storage.h"

#include <algorithm>
#include <utility>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "wire/Packet/Message/Family.h"

namespace ViewModel {

void FamilyStorageViewModel::Init() {
  Seq<Ref<IconViewModel>> icons{empty};
  for (const auto& [handle, item] : client().FamilyData->Storage->Items()) {
    const auto& icon = icons.Add(IconOf(item));
    icon->ClickCommand = ViewModel::ClickCommand{[this](IconViewModel& clicked) {
                                                   SetItem(clicked, ELocation::Storage);
                                                   return false;
                                                 },
                                                 {}};
  }
  FamilyItemList(icons);
  UpdateCount();
}

void FamilyStorageViewModel::UpdateCount() {
  auto& storage = *client().FamilyData->Storage;
  const int32_t max = storage.MaxStorageCount(), before = std::exchange(maxCount_, max);
  if (max != before) {
    // The first call finds 0 as the old maximum and stays silent. Later a change from 40 to 45,
    // say, is shown to the player.
    if (before) Confirm(Format("{0} [ [09ff32]{1}[-] [ffffff]({2})[-] ]", Text(153), before, max));
    // maxCount_ is a plain field, so its change has to be told by hand.
    OnPropertyChanged("MaxCount");
  }
  Count(static_cast<int32_t>(storage.Items().size()));
}

void FamilyStorageViewModel::SetItem(IconViewModel& icon, ELocation location) {
  // Set before TargetIconView, whose change is what listeners hear of; they then find the matching
  // side.
  Location = location;
  TargetIconView(&icon);
}

void FamilyStorageViewModel::RequestAction(int32_t count) {
  using EType = Packet::Message::PKS_CZ_FAMILY_STORAGE_UPDATE::EType;
  if (!TargetIconView()) return;
  const int32_t handle = TargetIconView()->ItemInstanceHandle();
  const bool isTaken = Location == ELocation::Storage;
  // Only taking an item out needs room in the bag, so a full bag doesn't stop one from being
  // stored.
  if (isTaken && client().ItemInventory->InventoryCount() >= client().ItemInventory->ItemInventoryMaxSlots()) return Confirm(Text(643));
  const auto& stands = client().FamilyData->Storage->DisplaySlots();
  // An item shown on a display stand can't be moved; the stands hold the handles of their items.
  if (std::ranges::any_of(stands, [&](const auto& stand) { return stand.second == handle; })) return Warn(Text(2158));
  ReqZoneStorageAction(client(), isTaken ? EType::Remove : EType::Add, handle, count);
}

ClickCommand FamilyStorageCommandByInventory(InventoryViewModel& inventory) {
  // The command holds the inventory by reference and must not outlive it. An item that can't be
  // stored leaves the former choice in place.
  return {[&inventory](IconViewModel& clicked) {
            if (!clicked.ItemInstance || !ItemValidCheck::AbleToStorage(*clicked.ItemInstance)) {
              Toast(Text(1707));
            } else {
              inventory.FamilyStorageVm->SetItem(clicked, FamilyStorageViewModel::ELocation::Inven);
            }
            return false;
          },
          {}};
}

}  // namespace ViewModel

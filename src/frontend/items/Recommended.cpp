#include "frontend/items/Recommended.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "frontend/items/EquipPlaces.h"
#include "frontend/kit/Client.h"
#include "rules/PureFormula/ItemUtil.h"

using ClientLib::ItemInstance;

Seq<Ref<ItemInstance>> RecommendedItems() {
  constexpr int32_t kWeapon = 0, kSecondHand = 1;
  struct {
    int32_t Points = 0;
    Ref<ItemInstance> Item;
  } best[std::size(kEquipPlaces)];
  for (const auto& item : *client().ItemInventory) {
    const Str group = item->GetStringOrDefault("Group");
    const int32_t points = item->GetIntOrDefault("OverAllPoint");
    const auto* place = std::ranges::find(kEquipPlaces, group.view(), [](const EquipPlace& each) { return std::string_view(each.Group); });
    if (group.empty() || place == std::end(kEquipPlaces)) continue;
    auto& of = best[place - kEquipPlaces];
    if (points > of.Points && ClientLib::Behaviors::ItemHelper::IsAvailableEquip(item.get(), client().Character->Job().get()))
      of = {points, item};
  }
  Seq<Ref<ItemInstance>> items{empty};
  Ref<ItemInstance> weapon;  // that he would hold then
  for (int32_t slot = 0; slot < static_cast<int32_t>(std::size(best)); ++slot) {
    const auto& [points, item] = best[slot];
    const int32_t* handle = client().Character->EquipSlots().Find(slot);
    const bool isFree = !handle || !*handle;
    const auto worn = isFree ? nullptr : client().ItemInventory->FindByHandle(*handle);
    const bool isBetter = item && (isFree ? item->CanEquip() : worn && worn->GetIntOrDefault("OverAllPoint") < points);
    if (slot == kWeapon) weapon = isBetter ? item : worn;
    if (slot == kSecondHand && weapon && PureFormula::ItemUtil::IsTHWeapon(*weapon)) continue;
    if (isBetter) items.Add(item);
  }
  return items;
}

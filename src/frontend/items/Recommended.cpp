#include "frontend/items/Recommended.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/items/EquipPlaces.h"
#include "frontend/kit/Client.h"

Seq<Ref<ClientLib::ItemInstance>> RecommendedItems() {
  struct {
    int32_t Points = 0;
    Ref<ClientLib::ItemInstance> Item;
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
  Seq<Ref<ClientLib::ItemInstance>> items{empty};
  for (int32_t slot = 0; slot < static_cast<int32_t>(std::size(best)); ++slot) {
    const auto& [points, item] = best[slot];
    if (!item) continue;
    const int32_t* handle = client().Character->EquipSlots().Find(slot);
    const auto worn = handle && *handle ? client().ItemInventory->FindByHandle(*handle) : nullptr;
    if (handle && *handle ? worn && worn->GetIntOrDefault("OverAllPoint") < points : item->CanEquip()) items.Add(item);
  }
  return items;
}

#include "frontend/items/Recommended.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/items/EquipPlaces.h"
#include "frontend/items/ItemBox.h"
#include "frontend/kit/Client.h"
#include "rules/PureFormula/ItemUtil.h"

using ClientLib::ItemInstance, PureFormula::ItemUtil::IsTHWeapon;

namespace {

constexpr int32_t kHands = 2;  // the first places

int32_t PointsOf(const ItemInstance& item) { return item.GetIntOrDefault("OverAllPoint"); }
// Null if the place is free.
Ref<ItemInstance> WornAt(int32_t place) {
  const int32_t* handle = client().Character->EquipSlots().Find(place);
  return handle ? client().ItemInventory->FindByHandle(*handle) : nullptr;
}

struct Best {
  int32_t Points = 0;
  Ref<ItemInstance> Item;

  void Try(const Ref<ItemInstance>& item) {
    if (const int32_t points = PointsOf(*item); points > Points) *this = {points, item};
  }
};

bool IsForHim(const ItemInstance& item) {
  return ClientLib::Behaviors::ItemHelper::IsAvailableEquip(&item, client().Character->Job().get()) && IsPractised(*item.BaseClass);
}

}  // namespace

bool IsPractised(const IES::IESClass& weapon) {
  const auto& player = client().Player;
  if (!player || weapon.GetStringOrDefault("Group") != "Weapon") return true;
  const Str own = player->JobClass ? player->JobClass->GetStringOrDefault("StanceCategory") : Str("");
  const auto stances = IES::IESTableManager::GetByCategory("StanceSet", own.empty() ? player->GetStringOrDefault("StanceCategory") : own);
  const Str kind = weapon.GetStringOrDefault("SubCategory");
  return stances.empty() ||
         std::ranges::any_of(stances, [&](const auto& row) { return row->GetStringOrDefault("RHItemSubCategory") == kind; });
}

bool IsTrunk(const ItemInstance& item) { return item.GetStringOrDefault("Extend") == "Box_Choice" && WithoutChoice(item).IsNull(); }
Ref<ItemInstance> UnopenedTrunk() {
  for (const auto& item : *client().ItemInventory)
    if (IsTrunk(*item)) return item;
  return nullptr;
}

bool IsClothesToWear(const Ref<ItemInstance>& item) {
  return PureFormula::ItemUtil::IsCostume(*item) && client().Character->SlotOf(item) == -1 && IsForHim(*item);
}
bool HasClothesToWear() { return std::ranges::any_of(*client().ItemInventory, IsClothesToWear); }

int32_t PlaceFor(const ItemInstance& item) {
  const auto& places = item.EquipSlotRange;
  int32_t weakest = places.min;
  for (int32_t place = places.min; place <= places.max; ++place) {
    const auto worn = WornAt(place);
    if (!worn) return place;
    if (PointsOf(*worn) < PointsOf(*WornAt(weakest))) weakest = place;
  }
  return weakest;
}

bool IsHandTaken(int32_t place) {
  const auto weapon = place == 1 ? WornAt(0) : nullptr;
  return weapon && IsTHWeapon(*weapon);
}

int32_t BestPoints(int32_t place) {
  std::vector<int32_t> points;
  size_t last = 0;  // of those that he wears at once
  for (const auto& item : *client().ItemInventory) {
    const auto& places = item->EquipSlotRange;
    if (places.min != place || !IsForHim(*item)) continue;
    points.push_back(PointsOf(*item));
    last = static_cast<size_t>(places.max - places.min);
  }
  std::ranges::sort(points, std::greater());
  return last < points.size() ? points[last] : 0;
}

Seq<Ref<ItemInstance>> RecommendedItems() {
  Best best[std::size(kEquipPlaces)], forBothHands;
  for (const auto& item : *client().ItemInventory) {
    const Str group = item->GetStringOrDefault("Group");
    const auto* place = std::ranges::find(kEquipPlaces, group.view(), [](const EquipPlace& each) { return std::string_view(each.Group); });
    if (group.empty() || place == std::end(kEquipPlaces)) continue;
    const bool isOneOfSeveral = item->EquipSlotRange.min < item->EquipSlotRange.max;
    if ((isOneOfSeveral && client().Character->SlotOf(item) != -1) || !IsForHim(*item)) continue;
    (place == kEquipPlaces && IsTHWeapon(*item) ? forBothHands : best[place - kEquipPlaces]).Try(item);
  }

  // Something for both hands, or something for each of them: he changes that only for more.
  const auto weapon = WornAt(0);
  const bool usesBoth = weapon && IsTHWeapon(*weapon);
  const int32_t withBoth = forBothHands.Points, withEach = best[0].Points + best[1].Points;
  const bool isForBoth = withBoth > withEach || (usesBoth && withBoth == withEach);
  const bool isOtherGrip = weapon && usesBoth != isForBoth;
  if (isForBoth) best[0] = forBothHands, best[1] = {};

  Seq<Ref<ItemInstance>> items{empty};
  for (int32_t slot = 0; slot < static_cast<int32_t>(std::size(best)); ++slot) {
    const auto& [points, item] = best[slot];
    if (!item) continue;
    const auto worn = item->CanEquip() ? WornAt(PlaceFor(*item)) : nullptr;
    const bool isBetter = worn ? PointsOf(*worn) < points : item->CanEquip();
    if (isBetter || (isOtherGrip && slot < kHands && worn != item)) items.Add(item);
  }
  return items;
}

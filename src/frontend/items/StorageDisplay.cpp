/*
 * Shows which stored weapon and armor stand on display, and lets the player change them. The
 * current tab decides which items are listed and which stand is looked at: 0 holds the weapon, 1
 * the armor. TargetItemVm is the choice that Equip, UnEquip and UpdateDesc share.
 * CheckDisplayFurnitureLocationInBarrack has to run before UpdateViewModel, which does nothing
 * while no fitting stand is known to be placed.
 */
#include "frontend/items/StorageDisplay.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/WebGameService/FamilyStorage.h"

namespace ViewModel {

using ClientLib::ItemInstance;

namespace {

using Stats = OrderedMap<Str, double>;

// Adds to what the map already holds, so several items can be summed. A null item adds nothing,
// and properties of 0 are left out, so a stat that is missing from the map counts as 0.
void AddStats(const Ref<ItemInstance>& item, Stats& stats) {
  using namespace PureFormula::DisplayItemExtensions;
  const auto qualities = IES::IESTableManager::GetTable("EquipmentQuality");
  for (const Str& name : item ? DisplayItemPropNames() : Seq<Str>{empty})
    if (const double value = GetDisplayItemProperty(*item, name, 0, qualities)) stats[name] += value;
}
// A stat without a row is shown under its raw name.
Str StatName(const Str& name) {
  const auto row = IES::IESTableManager::GetClass("Stat", name);
  return row ? IES::GetName(*row) : name;
}

Ref<ItemInstance> OnStand(int32_t number) { return client().FamilyData->Storage->FindDisplaySlot(number); }

}  // namespace

bool StorageDisplayItemViewModel::Fits(const ItemInstance& item) const {
  // Every tab but Armor is taken as the weapon tab.
  return CurTabCategory() == TabCategory::Armor ? PureFormula::ItemUtil::IsArmor(item) : PureFormula::ItemUtil::IsWeapon(item);
}

void StorageDisplayItemViewModel::CheckDisplayFurnitureLocationInBarrack() {
  const auto& furniture = client().FamilyData->FurnitureInven->All();
  if (furniture.empty()) return;  // it isn't loaded yet
  // The enumerator's name is compared with StandType in the table, so renaming one would break the
  // match.
  const Str kind = EnumName(CurTabCategory());
  IsFurnitureLocationed(std::ranges::any_of(furniture, [&](const auto& piece) {
    const auto& [guid, stand] = piece;
    return stand->IES->Category() == "Stand" && stand->IES->GetStringOrDefault("StandType") == kind && stand->IsInBarrack();
  }));
}

void StorageDisplayItemViewModel::UpdateViewModel() {
  if (!IsFurnitureLocationed()) return;
  if (CurTabCategory() == TabCategory::Armor) {
    ArmorItemInst(OnStand(1));
  } else {
    WeaponItemInst(OnStand(0));
  }
}

void StorageDisplayItemViewModel::RefreshInventory() {
  Seq<Ref<IconViewModel>> icons{empty};
  for (const auto& [handle, item] : client().FamilyData->Storage->Items())
    if (item->IdSpace() == "Item" && item->CanEquip() && Fits(*item)) icons.Add(IconOf(item));
  // After a change of tab the choice may be of the other kind; it is dropped before the new list
  // is told.
  if (TargetItemVm() && !Fits(*TargetItemVm()->ItemInstance)) TargetItemVm(nullptr);
  ItemInfos(icons);
}
void StorageDisplayItemViewModel::ClearViewModel() {
  TargetItemVm(nullptr);
  Desc("");
}

// Works as a switch. If the chosen item, say with handle 7, already stands there, 0 is sent and
// clears the stand; otherwise 7 is sent.
void StorageDisplayItemViewModel::Equip() {
  if (!TargetItemVm()) return;
  const ItemInstance& item = *TargetItemVm()->ItemInstance;
  // The stand follows from the item itself, not from the tab.
  const int32_t stand = PureFormula::ItemUtil::IsArmor(item) ? 1 : 0;
  const auto shown = OnStand(stand);
  const int32_t handle = shown && shown->Handle == item.Handle ? 0 : item.Handle;
  // While connected the zone is asked, by handle. Without a connection the request goes over the
  // web and names the item by its Guid.
  if (client().Connection() != ClientLib::ConnectType::None) return ReqZoneDisplaySlotSet(client(), stand, handle);
  Busy([&] { return ClientLib::BarrackRequests::WebReqFamilyStorageItemDisplay(client(), stand, handle ? item.Guid : 0); });
}
void StorageDisplayItemViewModel::UnEquip() {
  // Relies on Equip's switch, so the chosen item has to be the one on the stand.
  Equip();
  TargetItemVm(nullptr);
}

void StorageDisplayItemViewModel::CheckAllStatusTip() {
  Stats stats;
  // Both stands go into one map: 10 and 5 of the same stat are shown as 15.
  for (const int32_t stand : {0, 1}) AddStats(OnStand(stand), stats);
  std::string tip;
  for (const auto& [name, value] : stats) tip += Format("{0} {1}\n", StatName(name), Signed(value));
  AllStatusTip(tip.empty() ? Text(1003, Text(1728)) : Str(tip));
}

// The item on the stand against the chosen one.
void StorageDisplayItemViewModel::UpdateDesc() {
  // The tab's value serves as the stand's number, so the two numberings must agree.
  const auto current = OnStand(static_cast<int32_t>(CurTabCategory()));
  const auto chosen = TargetItemVm() ? TargetItemVm()->ItemInstance : nullptr;
  Stats before, after;
  AddStats(current, before);
  // With no choice, or one of the other kind, the current item is compared with itself, and the
  // lines show no change.
  AddStats(chosen && Fits(*chosen) ? chosen : current, after);
  const Str worse = GetColorTag(LabelColorType::LightRed), better = GetColorTag(LabelColorType::Mint);
  const Str name = chosen ? IES::GetName(*chosen) : Str("");
  std::string lines;
  for (const auto& [stat, value] : before) {
    lines += Format("{0} {1}", StatName(stat), Signed(value));
    const double* changed = after.Find(stat);
    // A stat that the chosen item lacks falls to 0 and is marked worse. One that goes from 10 to
    // 12 is marked better, and an equal one gets no arrow.
    if (!changed) {
      lines += Format("   >>    {0}0[-]  ({1})", worse, name);
    } else if (*changed != value) {
      lines += Format("   >>   {0}{1}[-]  ({2})", *changed > value ? better : worse, Signed(*changed), name);
    }
    lines += '\n';
  }
  // The first pass went only through the current item's stats, so those that the chosen one brings
  // anew are added here, starting from 0.
  for (const auto& [stat, value] : after)
    if (!before.Find(stat)) lines += Format("{0}{1}(New) 0   >>   {2}[-]  ({3})\n", better, StatName(stat), Grouped(value), name);
  Desc(lines);
}

}  // namespace ViewModel

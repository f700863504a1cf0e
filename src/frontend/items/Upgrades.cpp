#include "frontend/items/Upgrades.h"

#include <cmath>

#include "base/Numbers.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/TryGet.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Price.h"
#include "frontend/kit/Text.h"
#include "rules/PureFormula/ItemStats.h"

namespace ViewModel {

using ClientLib::ItemInstance;

namespace {

// It only shows: clicks on it change nothing.
Ref<IconViewModel> ShownIcon() {
  const auto icon = Ref<IconViewModel>::New();
  icon->ClickCommand = ClickCommand();
  icon->SetEmpty();
  return icon;
}

bool Refuse(int32_t text) {
  if (text) Toast(Text(text));
  return text != 0;
}

}  // namespace

NeededMaterial::NeededMaterial() : Icon(ShownIcon()) {}
void NeededMaterial::Read(const std::optional<PureFormula::ItemUtil::MaterialSet>& set, const Dict<int32_t, int32_t>& spent) {
  Held = 0;
  Needed = set ? set->count : 0;
  Icon->IconIES = nullptr;
  Icon->SetEmpty();
  if (set && !set->items.empty()) {
    for (const auto& material : set->items)
      for (const auto& item : client().ItemInventory->FindAllByClassId(material->ClassId())) {
        const int32_t* gone = spent.Find(item->Handle);
        Held += item->StackCount() - (gone ? *gone : 0);
      }
    Icon->IconIES = set->items.front();
    Icon->SetIconByIES({});
  }
  Suffices = set && Held >= Needed;
}

UpgradeViewModel::UpgradeViewModel(InventoryViewModel& inventory) : PanelViewModel(inventory), TargetItemVm(ShownIcon()) {}

void UpgradeViewModel::SetTargetItem(const Ref<ItemInstance>& item) {
  TargetItemVm->ItemInstance = item;
  item ? TargetItemVm->SetByItemInstance() : TargetItemVm->SetEmpty();
  Update();
}
void UpgradeViewModel::Choose(IconViewModel& listed) {
  if (HasTarget()) CleanUp();
  Inventory.SelectItem(listed);
  SetTargetItem(listed.ItemInstance);
  Inventory.RefreshInventory();
  OnPropertyChanged("HasTarget");
}
void UpgradeViewModel::Refresh() {
  if (!HasTarget()) return;
  const auto item = client().ItemInventory->FindByHandle(TargetItemInstance()->Handle);
  if (!item || !Keeps(*item)) return CleanUp();
  SetTargetItem(item);
}
void UpgradeViewModel::CleanUp() {
  Inventory.DropTarget(true);
  SetTargetItem(nullptr);
}

void UpgradeViewModel::Update() {
  RequiredMoney = 0;
  ReadStep();
  OnPropertyChanged("TargetItemInstance");
  Check();
  IsReady(IsReady());
}
void UpgradeViewModel::Check() {
  const bool isAffordable = Price{PriceType::GameMoney}.Held() >= RequiredMoney, isReady = HasTarget() && isAffordable && HasMaterials();
  if (isAffordable == IsAffordable && isReady == IsReady()) return;
  IsAffordable = isAffordable;
  IsReady(isReady);
}

ClickCommand UpgradeViewModel::Command() {
  return {[this](IconViewModel& clicked) {
            if (!clicked.ItemInstance || Refuse(HasTarget() ? RefusalOfMaterial(clicked) : RefusalOfTarget(clicked))) return false;
            if (HasTarget()) return AddMaterial(clicked);
            Choose(clicked);
            return true;
          },
          [this](IconViewModel& clicked) {
            if (!clicked.IsOfSameItem(*TargetItemVm)) return TakeBack(clicked);
            CleanUp();
            return true;
          }};
}
void UpgradeViewModel::Mark(IconViewModel& listed) const {
  if (listed.IsOfSameItem(*TargetItemVm) || Inventory.Material(listed)) listed.OnlySelected(true);
}

PairViewModel::PairViewModel(InventoryViewModel& inventory) : UpgradeViewModel(inventory), SubItemVm(ShownIcon()) {
  SubItemVm->ClickCommand = ClickCommand{[this](IconViewModel&) {
                                           DeSelectSubItem();
                                           return false;
                                         },
                                         {}};
}
bool PairViewModel::AddMaterial(IconViewModel& listed) {
  DeSelectSubItem();
  SubItemVm->ItemInstance = listed.ItemInstance;
  SubItemVm->SetByItemInstance();
  Inventory.SelectMaterialItem(listed);
  Update();
  return true;
}
bool PairViewModel::TakeBack(IconViewModel&) {
  DeSelectSubItem();
  return true;
}
void PairViewModel::DeSelectSubItem() {
  if (!HasSubItem()) return;
  Inventory.ClearSelectedItems();
  SubItemVm->ItemInstance = nullptr;
  SubItemVm->SetEmpty();
  Update();
}
void PairViewModel::Refresh() {
  if (HasSubItem() && !client().ItemInventory->FindByHandle(SubItemVm->ItemInstanceHandle())) DeSelectSubItem();
  UpgradeViewModel::Refresh();
}
void PairViewModel::CleanUp() {
  DeSelectSubItem();
  UpgradeViewModel::CleanUp();
}

// The stats after the next step.

int32_t OptionOf(const ItemInstance& item, std::string_view stat) {
  const auto option = IES::IESTableManager::TryGetClass("ItemOption", Format("Option_{0}", stat));
  if (!option) return 0;
  for (int32_t i = 0; i < item.GetIntOrDefault("OptionCount"); ++i)
    if (item.GetIntOrDefault(Format("OptionSlot{0}", i)) == option->ClassId()) return item.GetIntOrDefault(Format("OptionSlotValue{0}", i));
  return 0;
}

std::vector<UpgradedStat> RaisedStats(const ItemInstance& item, Upgrade upgrade, int32_t step) {
  using namespace PureFormula::ItemUtil;
  const bool isLevel = upgrade == Upgrade::Level;
  const auto part = isLevel ? GetItemLevelUpValue : GetItemReinforceValue;
  const int32_t before = item.GetIntOrDefault(EnumName(upgrade)), grade = item.GetIntOrDefault("Grade");
  const Seq<Str> raised = item.GetStringArray(isLevel ? "LevelUpProp" : "ReinforceProp");
  std::vector<UpgradedStat> stats;
  for (const auto& row : IES::IESTableManager::GetByCategory("Dictionary", "StatList")) {
    if (stats.size() == (isLevel ? 4 : 5)) break;
    const Str stat = row->ClassName();
    const double value = item.GetOrDefault(stat), fix = item.GetOrDefault(Format("{0}Fix", stat));
    if (!raised.Contains(stat) || (isLevel ? item.GetOrDefault(Format("Base{0}", stat)) : value) == 0) continue;
    const double gain = step == before ? 0 : part(grade, step, stat, fix) - part(grade, before, stat, fix);
    const int64_t now = ToInt64(value), next = ToInt64(std::ceil((value + gain) * (1 + OptionOf(item, stat) * 0.01)));
    if (isLevel || now != next) stats.push_back({row->GetStringOrDefault("Description"), now, next});
  }
  return stats;
}

}  // namespace ViewModel

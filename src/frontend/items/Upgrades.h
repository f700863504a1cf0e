// What the models of the upgrade panels have in common; the panels themselves: UpgradePanel.h.
#pragma once

#include <optional>
#include <vector>

#include "frontend/items/SidePanels.h"
#include "frontend/items/UpgradeResult.h"
#include "rules/PureFormula/ItemUpgrade.h"

namespace ViewModel {

// A value before and after.
struct UpgradedStat {
  Str Name;
  int64_t Before = 0, After = 0;
};
// The first few stats that a level or a refinement raises, as they would be at that step.
std::vector<UpgradedStat> RaisedStats(const ClientLib::ItemInstance& item, Upgrade upgrade, int32_t step);
// How many percent an option of the item adds to the stat.
int32_t OptionOf(const ClientLib::ItemInstance& item, std::string_view stat);

// One of the kinds of material that a step takes; also none.
struct NeededMaterial {
  const Ref<IconViewModel> Icon;  // of the first item that serves
  int32_t Held = 0, Needed = 0;
  bool Suffices = false;

  NeededMaterial();
  // Without a set the tables don't allow the step. What is `spent` on another kind, by the items' handles, can't serve here, too.
  void Read(const std::optional<PureFormula::ItemUtil::MaterialSet>& set, const Dict<int32_t, int32_t>& spent = {});
};

class UpgradeViewModel : public PanelViewModel {
 public:
  explicit UpgradeViewModel(InventoryViewModel& inventory);

  // The item to be upgraded. Its icon is empty until it is chosen.
  const Ref<IconViewModel> TargetItemVm;
  const Ref<ClientLib::ItemInstance>& TargetItemInstance() const { return TargetItemVm->ItemInstance; }  // told: all is to be drawn anew
  bool HasTarget() const { return !!TargetItemInstance(); }                                              // told: one was chosen
  void Choose(IconViewModel& listed);
  virtual void Refresh();  // the client's items have changed
  virtual void CleanUp();  // lets go of it, and of all materials

  // The next step's costs, and whether it can be asked for. Told when one of them has changed.
  int64_t RequiredMoney = 0;
  bool IsAffordable = true;
  PROP(bool, IsReady, Always)
  void Check();  // in each frame

  // The list beside it: first it shows what can become better, then what helps.
  ClickCommand Command();
  bool Hides(const ClientLib::ItemInstance& item) const { return HasTarget() ? !IsMaterial(item) : !IsTarget(item); }
  virtual void Mark(IconViewModel& listed) const;  // as chosen

 protected:
  void Update();                // after a change of what is chosen
  virtual void ReadStep() = 0;  // fills in what the next step costs and brings; nothing without a target
  virtual bool HasMaterials() const = 0;

  virtual bool IsTarget(const ClientLib::ItemInstance& item) const = 0;
  virtual bool IsMaterial(const ClientLib::ItemInstance&) const { return false; }
  virtual bool Keeps(const ClientLib::ItemInstance& target) const { return IsTarget(target); }  // once a step is done
  // Why the clicked item can't be chosen: the number of a text for the player, or 0.
  virtual int32_t RefusalOfTarget(const IconViewModel& clicked) const = 0;
  virtual int32_t RefusalOfMaterial(const IconViewModel& clicked) const = 0;
  // These return whether the icon's mark follows.
  virtual bool AddMaterial(IconViewModel&) { return false; }
  virtual bool TakeBack(IconViewModel&) { return false; }

 private:
  void SetTargetItem(const Ref<ClientLib::ItemInstance>& item);
};

// Takes a second item, of which there is one at a time.
class PairViewModel : public UpgradeViewModel {
 public:
  explicit PairViewModel(InventoryViewModel& inventory);

  const Ref<IconViewModel> SubItemVm;  // a click on it takes the item out
  bool HasSubItem() const { return !!SubItemVm->ItemInstance; }
  void DeSelectSubItem();
  void Refresh() override;
  void CleanUp() override;

 protected:
  bool AddMaterial(IconViewModel& listed) override;
  bool TakeBack(IconViewModel&) override;
};

// The row of such a panel beside the inventory.
template <auto Member>
PanelRow UpgradeRow(InventoryElement element, PanelRow::Parts shown = {}) {
  return {
      .Element = element,
      .Command = [](InventoryViewModel& inventory) { return (inventory.*Member)->Command(); },
      .Hides = [](const InventoryViewModel& inventory, const ClientLib::ItemInstance& item) { return (inventory.*Member)->Hides(item); },
      .SetTarget = [](InventoryViewModel& inventory, IconViewModel& chosen) { (inventory.*Member)->Choose(chosen); },
      .Mark = [](InventoryViewModel& inventory, IconViewModel& listed) { (inventory.*Member)->Mark(listed); },
      .Shown = shown};
}

}  // namespace ViewModel

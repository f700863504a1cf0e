// What the models of the upgrade panels have in common; the panels themselves: UpgradePanel.h.
#pragma once

#include <vector>

#include "frontend/items/Icon.h"
#include "frontend/items/Inventory.h"
#include "frontend/items/UpgradeResult.h"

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

class UpgradeViewModel : public PanelViewModel {
 public:
  explicit UpgradeViewModel(InventoryViewModel& inventory);

  // What is to become better. Its icon is empty until it is chosen.
  const Ref<IconViewModel> TargetItemVm;
  const Ref<ClientLib::ItemInstance>& TargetItemInstance() const { return TargetItemVm->ItemInstance; }  // told: all is to be drawn anew
  bool HasTarget() const { return !!TargetItemInstance(); }                                              // told: one was chosen
  void Choose(IconViewModel& listed);  // the list then shows what goes with it
  void Refresh();                      // the client's items have changed
  virtual void CleanUp();              // lets go of it, and of all materials

  // What the next step costs, and whether it can be asked for. Told when one of them has changed.
  int64_t RequiredMoney = 0;
  bool IsAffordable = true;
  PROP(bool, IsReady, Always)
  void Check();  // in each frame

 protected:
  void Update();                // after a change of what is chosen
  virtual void ReadStep() = 0;  // fills in what the next step costs and brings; nothing without a target
  virtual bool HasMaterials() const = 0;
  virtual bool IsAble(const ClientLib::ItemInstance&) const { return true; }  // to become any better

 private:
  void SetTargetItem(const Ref<ClientLib::ItemInstance>& item);
};

// Takes a second item, of which there is one at a time.
class PairViewModel : public UpgradeViewModel {
 public:
  explicit PairViewModel(InventoryViewModel& inventory);

  const Ref<IconViewModel> SubItemVm;  // a click on it takes the item out
  bool HasSubItem() const { return !!SubItemVm->ItemInstance; }
  void ChooseSubItem(IconViewModel& listed);
  void DeSelectSubItem();
  void CleanUp() override;
};

// Tells why something can't be chosen, by the number of a text; 0: it can.
bool Refuse(int32_t text);

// An icon that only shows; clicks on it change nothing.
Ref<IconViewModel> ShownIcon();

}  // namespace ViewModel

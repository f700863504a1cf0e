/*
 * Answers from the game tables which jobs can wear an item and what durability it has; a missing
 * job, table or column gives a plain default instead of an error.
 */
#include "frontend/items/ItemHelper.h"

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/Client.h"
#include "rules/PureFormula/ItemUtil.h"

using ClientLib::Behaviors::ItemHelper::IsAvailableEquip;

bool IsAvailableEquip(const IES::IESClass& item) {
  const auto job = client().Character->Job();
  return job && IsAvailableEquip(Ptr<const IES::IESClass>(&item), Ptr<const IES::IESClass>(job->BaseClass.get()));
}

IES::RowList AvailableJobs(const IES::IESClass& item) {
  IES::RowList jobs{empty};
  const auto table = IES::IESTableManager::GetTable("Job");
  if (!table || item.Idspace() != "Item" || !item.ContainsKey("EquipSlot")) return jobs;
  for (const Str& category : table->GetCategoryList()) {
    // The first row stands for its whole category. "Extends" is left out, and JobText relies on
    // that when it compares counts.
    const auto first = category == "Extends" ? nullptr : table->GetByCategory(category)[0];
    if (first && IsAvailableEquip(Ptr<const IES::IESClass>(&item), Ptr<const IES::IESClass>(first.get()))) jobs.Add(first);
  }
  return jobs;
}

// The item's own column wins, even if it is 0. Without one, a reinforced item gives 0 and any
// other the table's default, or 30 if that row is missing.
int32_t GetItemDurability(const IES::IPropertyView& item) {
  if (!PureFormula::ItemUtil::IsAbleToReinforce(item)) return 0;
  if (item.ContainsKey("Durability")) return item.GetIntOrDefault("Durability");
  if (item.GetIntOrDefault("Reinforce") > 0) return 0;
  const auto usual = IES::IESTableManager::GetClass("ItemReinforceCost", "Durability");
  return usual ? usual->GetIntOrDefault("DefaultValue") : 30;
}

/*
 * Tracks what the family has spent in each dungeon category and turns it into what is left,
 * against limits read from the table "DungeonCategory". Loaded records and single updates both go
 * through Fee, which finds or makes the stored entry, then through that entry's setters, and end
 * in OnFeeChanged, which sends the remaining amounts to subscribers. Init has to run before Load,
 * because Load touches just the categories it is given.
 */
#include "client/Account/DungeonFeeInventory.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/StoredFamily.h"

namespace ClientLib::Family {

namespace {

int32_t Limit(int32_t categoryId, std::string_view column) {
  const auto row = IES::IESTableManager::GetClass("DungeonCategory", categoryId);
  return row ? row->GetIntOrDefault(column) : 0;
}

}  // namespace

// Without a row both limits are 0 and the object is still made, so callers get an entry instead of
// a failure.
DungeonFee::DungeonFee(int32_t categoryId)
    : CategoryId(categoryId), MaxFee(Limit(categoryId, "MaxFee")), maxResettableCount_(Limit(categoryId, "ResetCount")) {
  if (!IES::IESTableManager::GetClass("DungeonCategory", categoryId))
    Logger::Log::Error("DungeonFee", "not found dungeon category : {0}", categoryId);
}

void DungeonFee::SetUsedFee(int32_t usedFee) {
  usedFee_ = usedFee;
  OnPropertyChanged("CurFee");
}
void DungeonFee::SetResetCount(int32_t resetCount) {
  resetCount_ = resetCount;
  OnPropertyChanged("ResettableCount");
}

void DungeonFeeInventory::Init() {
  const auto table = IES::IESTableManager::GetTable("DungeonCategory");
  if (!table) return;
  for (const auto& row : table->Rows()) feeList_[row->ClassId()] = Ref<DungeonFee>::New(row->ClassId());
}

void DungeonFeeInventory::Load(const Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>& feeList) {
  for (const auto& entry : feeList) {
    DungeonFee& fee = Fee(entry.CategoryId);
    fee.SetUsedFee(entry.UsedFee);
    fee.SetResetCount(entry.ResetCount);
    // Raised once both setters have run, so the event carries matching amounts: MaxFee 5 with
    // UsedFee 2 is sent as CurFee 3.
    OnFeeChanged(fee);
  }
}

void DungeonFeeInventory::UpdateUsedFee(int32_t categoryId, int32_t usedFee) {
  DungeonFee& fee = Fee(categoryId);
  fee.SetUsedFee(usedFee);
  OnFeeChanged(fee);
}
void DungeonFeeInventory::UpdateResetCount(int32_t categoryId, int32_t resetCount) {
  DungeonFee& fee = Fee(categoryId);
  fee.SetResetCount(resetCount);
  OnFeeChanged(fee);
}

Ref<DungeonFee> DungeonFeeInventory::GetDungeonFee(int32_t categoryId) const {
  const auto* fee = feeList_.Find(categoryId);
  // The new object isn't stored in feeList_, so later updates don't reach it.
  return fee ? *fee : Ref<DungeonFee>::New(categoryId);
}
Ref<DungeonFee> DungeonFeeInventory::GetDungeonFee(const Func<bool(const DungeonFee&)>& pred) const {
  for (const auto& [categoryId, fee] : feeList_)
    if (pred(*fee)) return fee;
  return {};
}

DungeonFee& DungeonFeeInventory::Fee(int32_t categoryId) {
  // An unknown category gets an empty reference here, which must be filled before it is
  // dereferenced.
  Ref<DungeonFee>& fee = feeList_[categoryId];
  if (!fee) fee = Ref<DungeonFee>::New(categoryId);
  return *fee;
}
void DungeonFeeInventory::OnFeeChanged(const DungeonFee& fee) {
  ChangedEventHandler({fee.CategoryId, fee.CurFee(), fee.ResettableCount()});
}

}  // namespace ClientLib::Family

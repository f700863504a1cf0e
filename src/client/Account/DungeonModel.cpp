/*
 * Keeps the data behind the dungeon screens and raises OnPropertyChanged after a fee or the list
 * of cleared dungeons has been stored. Init fills the map that GetDungeonGroup reads. SetFeeList
 * replaces the fees as a whole, UpdateFeeList amends single ones, and Fee answers from the result
 * with a copy.
 */
#include "client/Account/DungeonModel.h"

#include <algorithm>

#include "client/ViewModels/DungeonSelection.h"
#include "services/WebGameService/StoredFamily.h"

namespace ClientLib {

using DungeonModel = Client::DungeonModel;

DungeonModel::DungeonModel(const Client& client) : client_(client) {}
DungeonModel::~DungeonModel() = default;

void DungeonModel::Init() {
  for (const auto kind : {DungeonKind::Adventure, DungeonKind::BattleField, DungeonKind::Challenge, DungeonKind::Guild})
    if (!dungeonGroups_.Find(kind)) dungeonGroups_.Add(kind, Ref<ViewModels::DungeonGroup>::New(client_, kind));
}
Ptr<ViewModels::DungeonGroup> DungeonModel::GetDungeonGroup(DungeonKind kind) const {
  const auto* group = dungeonGroups_.Find(kind);
  return group ? group->get() : nullptr;
}

DungeonModel::DungeonFee DungeonModel::Fee(int32_t dungeonType) const {
  const auto* fee = feeList_.Find(dungeonType);
  return fee ? *fee : DungeonFee();
}
void DungeonModel::SetFeeList(const Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>& feeList) {
  feeList_.clear();
  // These are amounts spent, not amounts left. If a category occurs twice, the last entry wins.
  for (const auto& fee : feeList) feeList_[fee.CategoryId] = {fee.CategoryId, fee.UsedFee, fee.ResetCount};
  OnPropertyChanged("FeeList");
}
void DungeonModel::UpdateFeeList(int32_t dungeonType, int32_t usedFee) {
  auto* fee = feeList_.Find(dungeonType);
  // A category that isn't in the list is ignored: nothing is stored and no change is told.
  if (!fee) return;
  fee->UsedFee = usedFee;
  OnPropertyChanged("FeeList");
}

void DungeonModel::SetClearedDungeon(std::vector<int32_t> clearedList) {
  clearedList_ = std::move(clearedList);
  OnPropertyChanged("ClearedList");
}
void DungeonModel::AddClearedDungeon(int32_t classId) {
  // An id that is listed already causes neither a second entry nor a notification.
  if (std::ranges::count(clearedList_, classId)) return;
  clearedList_.push_back(classId);
  OnPropertyChanged("ClearedList");
}

}  // namespace ClientLib

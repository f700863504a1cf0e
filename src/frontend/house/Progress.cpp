/*
 * Answers what the products and facilities standing in the house have ready, and takes the
 * finished products. Init must run first, because the other methods of the class read only the two
 * lists it fills; furniture placed or removed later counts after the next Init. The lists refer to
 * the inventory's pieces, so progress is read anew at each call. Take sends one request for the
 * ready pieces of a group and shows the summed rewards. IsLevelUpComplete stands apart and
 * searches the whole inventory.
 */
#include "frontend/house/Progress.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/Text.h"

using WebGameService::Contracts::ProductComplete, WebGameService::Contracts::ProductsComplete;

namespace ViewModel {

// Whether the piece has made something by now.
static bool IsReady(ClientLib::Family::Product& piece) {
  piece.Update();
  return piece.IsReceivedProduct();
}

void HouseProgress::Init() {
  const auto& inventory = *client().FamilyData->FurnitureInven;
  const auto stands = [](const auto& piece) { return piece->IsInBarrack(); };
  products_.clear(), facilities_.clear();
  std::ranges::copy_if(inventory.Products(), std::back_inserter(products_), stands);
  std::ranges::copy_if(inventory.Facilities(), std::back_inserter(facilities_), stands);
}

// The best that there is to say of one of them.
ProgressionState HouseProgress::StateOf(std::string_view product) const {
  using enum ProgressionState;
  auto state = Empty;
  // Relies on the order of the enum, Empty below Progress below AbleToReceive: with one piece at
  // work and one ready, the ready one decides. A piece that is being improved counts as Empty,
  // even if it holds something.
  for (const auto& piece : products_)
    if (piece->IES->Group() == product) state = std::max(state, piece->IsLevelUp ? Empty : IsReady(*piece) ? AbleToReceive : Progress);
  return state;
}

void HouseProgress::Take(std::string_view product) {
  Seq<uint64_t> guids{empty};
  for (const auto& piece : products_)
    if (piece->IES->Group() == product && !piece->IsLevelUp && IsReady(*piece)) guids.Add(piece->Guid);
  // No request goes out if nothing is ready.
  if (guids.empty()) return;
  Busy([&] { return WebReqBarrackProductComplete(client(), guids); },
       [](const ProductsComplete::Response& answer) {
         Dict<int32_t, int32_t> counts{empty};
         // Each piece has its own result. Pieces that give the same item are summed, so 3 and 4 of
         // one item show as 7. The toast comes only if no piece succeeded.
         for (const auto& piece : answer.Responses)
           if (piece.Error == ProductComplete::Response::ErrorCode::Ok)
             counts.Edit()[piece.RewardFamilyItem] += piece.RewardFamilyItemCount;
         if (counts.empty()) return Toast(Text(1130));
         Rewards rewards;
         rewards.Add(RewardType::FamilyItem, counts);
         ShowRewards(rewards, Text(1688));
       });
}

HouseProgress::Stock HouseProgress::StockOf(std::string_view product) const {
  Stock stock;
  for (const auto& piece : products_) {
    if (!(piece->IES->Group() == product) || piece->IsLevelUp) continue;
    const auto level = piece->GetCurrentLevelTable();
    // Brings ReceivedProductEA up to date before it is read.
    piece->Update();
    stock.Ready += piece->ReceivedProductEA;
    stock.Most += level ? level->MaxReward : 0;
  }
  return stock;
}

static bool IsOfType(const ClientLib::Family::Facility& place, std::string_view type) {
  // A row without a FacilityType counts as "Task".
  return place.IES->GetStringOrDefault("FacilityType", "Task") == type;
}

HouseProgress::Stock HouseProgress::StockOfTasks(std::string_view facilityType) const {
  Stock stock;
  for (const auto& place : facilities_) {
    if (!IsOfType(*place, facilityType) || place->IsLevelUp) continue;
    const auto level = place->GetCurrentLevelTable();
    stock.Most += level ? level->MaxSlotCount : 0;
    for (const auto& [guid, task] : place->ProgressList()) stock.Ready += task->Completed();
  }
  return stock;
}

ProgressionState HouseProgress::StateOfTasks(std::string_view facilityType) const {
  size_t taken = 0, places = 0;
  for (const auto& place : facilities_) {
    if (!IsOfType(*place, facilityType)) continue;
    const auto level = place->GetCurrentLevelTable();
    places += static_cast<size_t>(level ? level->MaxSlotCount : 0);
    taken += place->ProgressList().size();
    if (std::ranges::any_of(place->ProgressList(), [](const auto& task) { return task.second->Completed(); }))
      return ProgressionState::AbleToReceive;
  }
  // Slots and tasks are summed over all places of the type: with two places of 3 slots each, 6
  // running tasks give Progress and 5 give Empty. The first test keeps 0 of 0 from counting as
  // full.
  return taken > 0 && taken >= places ? ProgressionState::Progress : ProgressionState::Empty;
}

Ref<ClientLib::Family::Facility> HouseProgress::FacilityOf(std::string_view type) const {
  const auto place = std::ranges::find_if(facilities_, [&](const auto& each) { return IsOfType(*each, type); });
  return place == facilities_.end() ? nullptr : *place;
}

bool IsLevelUpComplete() {
  const auto& pieces = client().FamilyData->FurnitureInven->All();
  return std::ranges::any_of(pieces, [](const auto& entry) {
    const auto leveled = entry.second->AsLeveled();
    // Pieces that can't be improved give null and are passed over.
    return leveled && leveled->IsLevelUp && leveled->LevelUpEndTime <= DateTime::UtcNow();
  });
}

}  // namespace ViewModel

// Boxes whose contents are left to chance: what is open now, and what a box costs.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "client/Account/FamilyInventories.h"
#include "data/IES/IESClass.h"
#include "engine/Math.h"
#include "frontend/kit/Price.h"
#include "frontend/kit/ViewModelBase.h"
#include "services/WebGameService/Shop.h"

// Boxes are rows of "LootBox", "VidaruBox" or "FellowBox".
namespace Boxes {

Price PriceOf(const IES::IESClass& box);
int32_t CountOf(const IES::IESClass& box);  // how many come out
// The contents that a box may have: categories of "GachaDropTable".
Seq<Str> ContentsOf(const IES::IESClass& box);
// The buff that opens it for nothing, once a day, and whether it does so today.
Ref<ClientLib::Family::FamilyBuffInstance> BuffOf(const IES::IESClass& box);
bool IsFree(const IES::IESClass& box);

}  // namespace Boxes

namespace ViewModel {

// A tab: boxes that are open until some day.
struct ShopData final : Counted {
  int32_t GachaId = 0;
  Str Key, Name, Banner, PickupCategory;
  Ptr<IES::IESClass> MainTarget = nullptr;  // the partner that is shown beside them
  engine::Vector3 QuorraPos, QuorraScale{1, 1, 1};
  std::optional<DateTime> EndTime;  // here
  IES::RowList LootShopList;
};

struct LootBoxViewModel final : ViewModelBase {
  PROP(Seq<Ref<ShopData>>, ShopList, Always)
  // Asks the service. ShopList stays as it is until the answer comes.
  Promise<> UpdateLootBox();

 private:
  static Ref<ShopData> Read(const Str& key, const WebGameService::Contracts::LoadGachaList::Response::Gacha& schedule);
  uint32_t loads_ = 0;
};

}  // namespace ViewModel

#include "frontend/house/FurnitureShop.h"

#include <algorithm>

#include "base/DateTime.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/BarrackUtil.h"

namespace ViewModel {

using IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;

static const ClientLib::Family::FamilyInfo& Family() { return *client().FamilyData; }

// Pieces and packages.

int32_t FurnitureGood::Owned() const { return Family().FurnitureInven->GetCount(Row->ClassId()); }
int32_t FurnitureGood::Limit() const { return ServiceCommon::Util::BarrackUtil::LimitCount(*Row, Family().FamilyLevel); }

std::vector<FurniturePackage::Piece> FurniturePackage::Pieces() const {
  std::vector<Piece> pieces;
  for (const auto& [name, count] : IES::GetStringIntDictionary(*Row, "Goods")) {
    const auto row = GetClass("Furniture", name);
    if (!row || row->GetBoolOrDefault("NotSale")) continue;
    const auto good = Ref<FurnitureGood>::New(row, true);
    const bool isLimited = row->GetIntOrDefault("LimitCount") > 0;
    pieces.push_back({good, isLimited ? std::clamp(good->Limit() - good->Owned(), 0, std::max(count, 0)) : count});
  }
  return pieces;
}
int32_t FurniturePackage::FullPrice() const {
  int32_t sum = 0;
  for (const auto& [good, count] : Pieces()) sum += count * good->Price();
  return sum;
}
// In this order: what is charged depends on how it is rounded.
int32_t FurniturePackage::Price() const { return static_cast<int32_t>((100 - DiscountRate()) * 0.01 * FullPrice()); }
int32_t FurniturePackage::Owned() const { return Family().FurnitureInven->GetPackagePurchaseCount(Row->ClassId()); }

// Goods on sale.

Promise<> FurnitureShopViewModel::Load() {
  if (isLoaded_) return Refresh(), Promise<>::Resolved();
  return Once(
      isLoading_, [this] { return WebReqFurnitureShopLoad(client()); },
      [this](const WebGameService::Contracts::FurnitureShopListGet::Response& answer) {
        isLoaded_ = true;
        for (const auto& good : answer.furnitures)
          if (const auto row = GetClass("Furniture", good.ClassId)) goods_.Add(Ref<FurnitureGood>::New(row, !good.IsLock()));
        for (const auto& package : answer.PackageItems)
          if (const auto row = GetClass("Furniture_Shop", package.PackageId)) packages_.Add(Ref<FurniturePackage>::New(row));
      });
}

namespace {

// Themes with furniture for that place, not only with pieces that may stand everywhere.
IES::RowList ThemesOf(std::string_view place) {
  IES::RowList themes;
  for (const auto& theme : GetByCategory("Furniture_Filter", "Theme")) {
    if (theme->ClassName() == "Theme_All") continue;
    const IES::RowList furniture = GetByCategory("Furniture", theme->ClassName());
    if (furniture.empty()) Logger::Log::Error("BarrackShopThemeFilter", "There is no furniture of the theme {0}.", theme->ClassName());
    if (std::ranges::any_of(furniture, [&](const auto& piece) { return piece->GetStringOrDefault("Place") == place; })) themes.Add(theme);
  }
  return themes;
}
IES::RowList GroupsOf(std::string_view type) {
  IES::RowList groups;
  for (const auto& group : GetByCategory("Furniture_Filter", "Group"))
    if (group->GetStringOrDefault("Type") == type) groups.Add(group);
  return groups;
}

// Of the tabs "ThemeIndoor" and "ThemeOutdoor".
std::string_view PlaceOf(const Str& tab) { return tab == "ThemeIndoor" ? "Indoor" : tab == "ThemeOutdoor" ? "Outdoor" : ""; }

}  // namespace

void FurnitureShopViewModel::ChooseTab(const Str& tab) {
  tab_ = tab;
  filter_ = "";
  const std::string_view place = PlaceOf(tab);
  Filters(!place.empty()      ? ThemesOf(place)
          : tab == "Interior" ? GroupsOf("Surface")
          : tab == "Product"  ? GroupsOf("Product")
                              : IES::RowList());
  if (filter_.empty()) Show();
}
void FurnitureShopViewModel::ChooseFilter(const Str& filter) {
  filter_ = filter;
  Show();
}

bool FurnitureShopViewModel::IsShown(const IES::IESClass& furniture) const {
  if (tab_ == "Premium") return furniture.GetBoolOrDefault("Premium");
  if (filter_.empty()) return false;
  const std::string_view place = PlaceOf(tab_);
  if (place.empty()) return furniture.Group() == filter_;
  const Str its = furniture.GetStringOrDefault("Place");
  return furniture.Category() == filter_ && (its == "Place_All" || its == place);
}
void FurnitureShopViewModel::Show() {
  const bool arePackages = tab_ == "Package";
  Seq<Ref<FurnitureOffer>> shown{empty};
  for (const auto& offer : arePackages ? packages_ : goods_)
    if (arePackages ? PureFormula::ShopUtil::Display(DateTime::UtcNow(), offer->Row) : IsShown(*offer->Row)) shown.Add(offer);
  Offers(shown);
}
void FurnitureShopViewModel::Refresh() {
  for (const auto& offer : Offers()) offer->OnPropertyChanged("Owned");
}

}  // namespace ViewModel

// The market between players: what they offer each other, and what became of the family's own offers.
#pragma once

#include <array>
#include <vector>

#include "client/Account/ItemInstance.h"
#include "client/Market/MarketOperations.h"
#include "frontend/kit/Filter.h"

namespace kit {
struct DropLine;
}

namespace ViewModel {

// An offer, or something that was sold.
struct MarketInstance final : Counted {
  Ref<ClientLib::ItemInstance> Item;
  uint64_t Guid = 0;
  bool Mine = false, Expired = false;
  int32_t Cost = 0;  // of one
  DateTime RegisterTime;
};
using MarketList = Seq<Ref<MarketInstance>>;
// Offers of items that the tables don't have are left out.
MarketList Convert(const Seq<ClientLib::Events::MarketLoadEventArgs::Item>& items);
MarketList Convert(const Seq<::Market::Interfaces::MarketItemModel>& models);

// The result of selling so many at that price.
struct MarketSale {
  int64_t Total = 0, Commission = 0, Proceeds = 0;
  int32_t Share = 0;  // that the seller gets, of 100
  bool CanPay = false;
};
MarketSale SaleOf(int64_t count, int64_t cost);
// A price has two digits and zeros.
int64_t RoundCost(std::string_view typed);

// The names of the seven categories: here, at the service, and in the table of kinds. What a job can wear of them stands in its column
// "EquipWeaponCategory", or in one for each kind: "EquipShirtsCategory".
struct MarketCategory {
  const char *Name, *Group, *Kinds;
  enum class Wearing : uint8_t { Nothing, ByCategory, ByKind } Worn = Wearing::Nothing;
};
inline constexpr std::array<MarketCategory, 7> kMarketCategories = {
    {{"Weapon", "Weapon", "Weapon", MarketCategory::Wearing::ByCategory},
     {"SubWeapon", "SubWeapon", "SubWeapon", MarketCategory::Wearing::ByCategory},
     {"Armor", "Armor", "Armor", MarketCategory::Wearing::ByKind},
     {"Card", "BossCard", "BossCard"},
     {"Acc", "Accessory", "Accessory", MarketCategory::Wearing::ByKind},
     {"Material", "Material", "Manufacture"},
     {"Consume", "Consume", "Consume"}}};

// Names with what items are of, to find them by a part of these.
class MarketNames {
 public:
  // The last of the first ten comes first. None for a single character.
  std::vector<DropLine> Find(std::string_view part);

 private:
  struct Name {
    std::string Text;
    int32_t Item;
  };
  std::vector<Name> names_;  // made when they are first asked for
};

struct MarketSearchViewModel final : ViewModelBase {
  PROP(MarketList, Offers, Always)  // absent until the market has answered
  PROP(int32_t, Page, Always, 1)
  PROP(size_t, Category, Always)
  PROP(Str, Order, Always, "highPrice")  // or "lowPrice"

  // The filters of a search.
  Seq<Ref<Filter>> Orders{empty}, Grades{empty};
  const Seq<Ref<Filter>>& Kinds() const { return kinds_[Category()]; }
  bool IsEquipAble = false;  // what the hero's job can wear, beside the chosen kinds
  bool IsUseAble = false;    // whichever kinds are chosen

  void Init();
  void Choose(size_t category);
  void ChooseOrder(const Str& order);  // for the next search
  // As the service gets them: "Sword,Bow", empty for all. Absent if the hero's job can wear none of them: then nothing is asked.
  Str WantedKinds() const;
  void Search(int32_t item = 0);  // -1 for a name without an item
  void Next();
  void Prev();
  // So many of it are gone.
  void Bought(uint64_t offer, int32_t count);

 private:
  std::vector<Str> Wearable() const;
  void Load(int32_t page);

  std::array<Seq<Ref<Filter>>, kMarketCategories.size()> kinds_;
  int32_t item_ = 0;
  bool isFull_ = false;  // there may be another page
  uint32_t loads_ = 0;
  Promise<Seq<::Market::Interfaces::MarketItemModel>> search_ = nullptr;  // the newest one
};

// The items of the bag that can be offered, by the tabs above it.
ENUM(InventorySortType, int32_t, All, Equip, Costume, Consume, ETC, Card);
std::vector<Ref<ClientLib::ItemInstance>> SellableItems(InventorySortType sort);

}  // namespace ViewModel

// The furniture of the family: what stands in its house, and what waits in the inventory.
#pragma once

#include <optional>
#include <vector>

#include "base/Event.h"
#include "client/Account/Furniture.h"
#include "client/Fwd.h"

namespace ClientLib::Family {

class FurnitureInventory {
 public:
  using Record = WebGameService::Contracts::BarrackFurniture;
  using Pieces = std::vector<Ref<Furniture>>;
  using PiecesByGuid = OrderedMap<uint64_t, Ref<Furniture>>;
  ENUM(EChange, int32_t, Load, Add, Update, Remove, Location);

  base::Event<EChange, uint64_t> OnFurnituresChanged;  // the change, and the piece's guid; 0 for all

  // Replaces all. Pieces that the tables don't know are logged and left out.
  void Load(Client& parent, const Seq<Record>& furnitures);
  void Add(Client& parent, const Seq<Record>& list);
  bool Remove(uint64_t guid);
  void ChangeLocation(uint64_t guid, const Str& newLocation);
  // How often packages were bought stays known.
  void Clear();

  // In the order in which they came; null or empty if there is none.
  const PiecesByGuid& All() const { return pieces_; }
  Ref<Furniture> GetByGuid(uint64_t guid) const;
  Ref<Furniture> FirstByClassId(int32_t classId, const Str& location) const;
  int32_t GetCount(int32_t classId) const { return static_cast<int32_t>(GetListByClassId(classId).size()); }
  const Pieces& GetListByClassId(int32_t classId) const;
  const Pieces& GetListByType(EFurnitureType type) const { return byType_[static_cast<int32_t>(type)]; }
  const PiecesByGuid& GetByLocation(const Str& location) const;
  const PiecesByGuid& GetListToBarrack() const { return GetByLocation(Furniture::kBarrack); }
  const PiecesByGuid& GetListToInven() const { return GetByLocation(Furniture::kInven); }
  const std::vector<Ref<Facility>>& Facilities() const { return facilities_; }
  const std::vector<Ref<Product>>& Products() const { return products_; }
  const std::vector<Ref<LeveledFurniture>>& Premiums() const { return premiums_; }

  // Of a package of the furniture shop.
  int32_t GetPackagePurchaseCount(int32_t furnitureShopId) const;
  void SetPackagePurchaseCount(int32_t furnitureShopId, int32_t userPurchaseCount) { purchases_[furnitureShopId] = userPurchaseCount; }
  void ClearPackagePurchaseCounts() { purchases_.clear(); }

  // Unlock the tasks whose conditions hold by now.
  void RefreshTask(Client& parent);
  static void RefreshTask(Client& parent, Facility& facility);

  // When the barrack next has something to collect, as of the last refresh; the largest moment if it has nothing.
  DateTime ReddotInvokeTime = DateTime::MaxValue;
  void RefreshReddotInvoke();
  // When to notify the player. Of tasks it is the end that the order of the facilities leaves.
  std::optional<DateTime> GetProductsLastCompleteTime() const;
  std::optional<DateTime> GetCookTaskLastCompleteTime() const { return GetLastCompleteTime("Cook"); }
  std::optional<DateTime> GetTaskLastCompleteTime() const { return GetLastCompleteTime("Task"); }

 private:
  // When products are full: the last one of each group, and the first upgrade that ends.
  struct ProductTimes {
    std::optional<DateTime> LevelUpEnd;
    OrderedMap<Str, int32_t> SecondsByGroup;
  };

  Ref<Furniture> Add(const Record& record);
  void AddAll(Client& parent, const Seq<Record>& list, bool tellOfEach);
  ProductTimes GetProductTimes() const;
  std::optional<DateTime> GetLastCompleteTime(std::string_view facilityType) const;

  PiecesByGuid pieces_;
  OrderedMap<int32_t, Pieces> byClass_;
  OrderedMap<Str, PiecesByGuid> byLocation_;
  Pieces byType_[4];
  std::vector<Ref<Facility>> facilities_;
  std::vector<Ref<Product>> products_;
  std::vector<Ref<LeveledFurniture>> premiums_;
  OrderedMap<int32_t, int32_t> purchases_;
};

}  // namespace ClientLib::Family

// Items that belong to all characters of a family.
#pragma once

#include <memory>

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Fwd.h"
#include "zone/Items/Confirming.h"

namespace ZoneServerLib {
class FamilyItem;
}

namespace ZoneServerLib::Components::Family {

class FocFamilyItems : public Confirming<FocFamilyItems> {
 public:
  static constexpr std::string_view kLogger = "FocFamilyItems";

  FocFamilyItems();
  ~FocFamilyItems();

  // Replaces all items.
  void Load(const Seq<DbFamilyItem>& familyItems);
  // Sets new counts; an item with the count 0 is removed.
  void Update(const Seq<DbFamilyItem>& familyItems);
  // Null if there is none.
  virtual Ptr<FamilyItem> FindFamilyItem(int32_t classId);
  virtual Ptr<FamilyItem> FindFamilyItem(std::string_view className);
  // Sells, recycles or uses an item. Sends the client the answer, but none for an impossible request.
  void Use(WebGameService::Contracts::EFamilyItemContents type, int32_t classId, int32_t count);

  void OnUpdate(double elapsedTime) override;

 private:
  enum class Kind { Contents };

  // Null if there is no such row.
  std::shared_ptr<FamilyItem> Make(const DbFamilyItem& info);

  OrderedMap<int32_t, std::shared_ptr<FamilyItem>> items_;  // by class id
  // Counts that the client hasn't been told yet.
  Dict<int32_t, int32_t> changed_{empty};
  bool loaded_ = false;
};

}  // namespace ZoneServerLib::Components::Family

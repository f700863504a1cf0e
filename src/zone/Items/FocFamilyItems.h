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

  // In place of all that were there.
  void Load(const Seq<DbFamilyItem>& familyItems);
  // New counts of some of them; one of 0 is gone.
  void Update(const Seq<DbFamilyItem>& familyItems);
  // Null if there is none.
  virtual Ptr<FamilyItem> FindFamilyItem(int32_t classId);
  virtual Ptr<FamilyItem> FindFamilyItem(std::string_view className);
  // Sells, recycles or uses them; answers the client itself, but not if it isn't possible.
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

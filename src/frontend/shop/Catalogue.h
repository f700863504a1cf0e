// What the shop sells.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "frontend/items/Icon.h"
#include "frontend/kit/Price.h"
#include "services/WebGameService/Fwd.h"

namespace ViewModel {

class ShopSlot final : public ViewModelBase {
 public:
  Str Category;  // the tab that sells it
  Str Group;     // one of the tabs below that
  int32_t ShopId = 0;
  Ptr<IES::IESClass> IesData;
  kit::Price Price;  // of one
  std::optional<DateTime> EndUtcTime, RestrictedResetUtcTime;
  bool IsPurchaseRestrict = false;  // then so many are left for the family
  int32_t RestrictedStockCount = 0;
  Func<void()> Pick;  // what is tried on first, and bought with the rest of the look

  bool IsBattlePass() const { return IesData->GetStringOrDefault("Type") == "BattlePass"; }
  kit::Price Total(int32_t count) const { return {Price.Type, Price.Amount * count, Price.Item}; }
  int32_t MaxCount() const;  // at once
  bool IsLocked() const;     // sold out, or the family has what it would bring
  bool IsOwned() const;      // a look that he could try on, and has
  Str StockText() const;
  Str TimeText() const;    // until there are new ones, or it isn't sold any more
  Str TimeOrBuff() const;  // the same, else how long the family's buff lasts that it brings

  // Asks first if it is paid with TP.
  void Buy(int32_t count);

 private:
  double BuffSeconds() const;  // of the family's buff that it brings; 0 for none
};
Ref<ShopSlot> ShopSlotOf(const Str& category, const WebGameService::Contracts::ShopItem& item);
// The contents of a bundle.
Seq<Ref<IconViewModel>> BundleOf(const IES::IESClass& row);

Str NameOfGroup(const Str& group);

class CatalogueViewModel final : public ViewModelBase {
 public:
  // Asks the service for the goods of a tab. Those of the last tab are gone at once.
  Promise<> Load(const Str& category);
  void Reload() { Load(category_); }

  // Goods may come in groups, one of which is shown.
  PROP(Seq<Str>, Groups, Always)
  PROP(Seq<Ref<ShopSlot>>, SlotList, Always)
  void ChooseGroup(const Str& group);
  Str NameOf(const Str& group) const;
  Seq<Str> CostItems() const;  // the family items that the shown ones cost

  // Called when the client's data have changed.
  void Refresh();  // what the player has
  void ChangeStock(int32_t shopId, int32_t left, std::optional<DateTime> resetTime);

 private:
  Str category_;
  uint32_t loads_ = 0;
  Seq<Ref<ShopSlot>> all_{empty};
};

}  // namespace ViewModel

// Popups that show one of them: to buy it, or only what it is.
void ShowShopSlot(const Ref<ViewModel::ShopSlot>& slot, bool isForSale);

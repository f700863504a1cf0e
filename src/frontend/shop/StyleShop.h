// Looks and costumes: tried on first, one of each group, and then bought together.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "client/Account/ItemInstance.h"
#include "frontend/shop/Catalogue.h"

namespace ViewModel {

class StyleShopViewModel final : public ViewModelBase {
 public:
  // Looks, or costumes. All picks are dropped.
  Promise<> Load(bool isLook);
  void Reload() { Load(isLook_); }
  bool IsLook() const { return isLook_; }

  PROP(Seq<Str>, Groups, Always)
  PROP(Seq<Ref<ShopSlot>>, SlotList, Always)  // of the chosen group, what the hero can use
  const Str& Group() const { return group_; }
  void ChooseGroup(const Str& group);

  // The picked good of each group.
  const OrderedMap<Str, Ref<ShopSlot>>& Picks() const { return picks_; }
  Ptr<IES::IESClass> PickOf(const Str& group) const;  // null if there is none
  void Unpick(const Str& group);
  void Reset();

  // The colours of the picked hair.
  struct HairColor {
    Str Name;
    int32_t Cost = 0;
  };
  std::vector<HairColor> HairColors() const;
  size_t ChosenColor() const;
  void ChooseColor(size_t index);
  Str HairValue() const;  // as heroes have it: "hair:colour"

  // The one that is shown is used; it lowers what needn't be paid with paid TP.
  Ref<ClientLib::ItemInstance> Coupon() const { return HasCoupon(0) ? coupons_[coupon_] : nullptr; }
  bool HasCoupon(int32_t step) const { return coupon_ + step < coupons_.size(); }  // before the first one it wraps around
  void ChooseCoupon(int32_t step);

  int64_t Total() const;
  void Buy();
  void Bought();

 private:
  struct Costs {
    int64_t Tp = 0, PaidTp = 0;
  };
  Costs Sum() const;
  int64_t Discount() const;
  void Pick(const Str& group, int32_t shopId);
  void FindCoupons();

  bool isLook_ = false;
  uint32_t loads_ = 0;
  Str group_;
  std::vector<Ref<ShopSlot>> all_;
  OrderedMap<Str, Ref<ShopSlot>> picks_;
  size_t color_ = 0, coupon_ = 0;
  std::vector<Ref<ClientLib::ItemInstance>> coupons_;
};

}  // namespace ViewModel

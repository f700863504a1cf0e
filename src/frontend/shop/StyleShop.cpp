#include "frontend/shop/StyleShop.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/FamilyRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemHelper.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "rules/PureFormula/Availability.h"

namespace ViewModel {

using IES::IESTableManager::GetClass, WebGameService::Contracts::CustomizeShopList, WebGameService::Contracts::Models::CustomizeType;

namespace {

constexpr int32_t kWoman = 2;

bool IsForPlayer(const IES::IESClass& row) {
  const auto player = client().Player;
  const int32_t gender = player ? player->Gender : 0;
  if (row.Idspace() == "Item") {
    const int32_t only = row.GetIntOrDefault("AvailableGender");
    return IsAvailableEquip(row) && (only == 0 || only == gender);
  }
  const char* table = row.Category() == "Hair" ? "CustomizeHair" : row.Category() == "Eyebrow" ? "CustomizeFace" : nullptr;
  const auto look = table ? GetClass(table, row.ClassName()) : nullptr;
  const Str only = look ? look->GetStringOrDefault("Gender") : Str("");
  return only.empty() || (only == "female") == (gender == kWoman);
}

Ref<ShopSlot> StyleOf(Ptr<IES::IESClass> row, const Str& group, int32_t cost, bool isPaidOnly) {
  const auto slot = Ref<ShopSlot>::New();
  slot->ShopId = row->ClassId();
  slot->Group = group;
  slot->IesData = row;
  slot->Price = {cost <= 0 ? PriceType::GameMoney : isPaidOnly ? PriceType::PaidTp : PriceType::Tp, std::max(cost, 0)};
  return slot;
}

}  // namespace

Promise<> StyleShopViewModel::Load(bool isLook) {
  isLook_ = isLook;
  all_.clear();
  picks_ = {};
  group_ = "";
  Groups(Seq<Str>{empty});
  SlotList(Seq<Ref<ShopSlot>>{empty});
  FindCoupons();
  return Newest(
      loads_,
      [&] {
        return kit::Busy([&] { return WebReqStyleShop(client(), isLook ? "customize" : "costume"); },
                         {.Text = Text(2054), .IsClear = true});
      },
      [this](const CustomizeShopList::Response& answer) {
        if (isLook_) {
          for (const auto& each : answer.Customizes) {
            if (each.Category == "Information" || each.Category == "NotForSale_Hair") continue;
            if (const auto row = FindRow("CustomizeShop", each.ClassId))
              all_.push_back(StyleOf(row, each.Category, each.CostTp, each.IsPurchaseCashTP));
          }
        } else {
          for (const auto& each : answer.Costumes) {
            const auto row = FindRow("Item", each.ClassId);
            if (!row) continue;
            all_.push_back(StyleOf(row, row->GetStringOrDefault("Group"), each.Tp, each.IsPurchaseCashTP));
            all_.back()->EndUtcTime = each.EndUtcTime;
          }
        }
        Seq<Str> groups{empty};
        for (const auto& slot : all_) {
          slot->Pick = IfAlive([this, group = slot->Group, id = slot->ShopId] { Pick(group, id); });
          if (!groups.Contains(slot->Group)) groups.Add(slot->Group);
        }
        Groups(groups);
      });
}

// Goods that are sold out, or that the hero has, come last (IsLocked).
void StyleShopViewModel::ChooseGroup(const Str& group) {
  group_ = group;
  std::vector<Ref<ShopSlot>> slots;
  for (const auto& slot : all_)
    if (slot->Group == group && IsForPlayer(*slot->IesData)) slots.push_back(slot);
  std::ranges::sort(slots, {}, [](const auto& slot) { return std::pair(slot->IsLocked(), slot->ShopId); });
  Seq<Ref<ShopSlot>> shown{empty};
  for (const auto& slot : slots) shown.Add(slot);
  SlotList(shown);
  OnPropertyChanged("Picks");
}

void StyleShopViewModel::Pick(const Str& group, int32_t shopId) {
  for (const auto& slot : all_) {
    if (!(slot->Group == group) || slot->ShopId != shopId || slot->IsLocked()) continue;
    picks_[group] = slot;
    return OnPropertyChanged("Picks");
  }
}
Ptr<IES::IESClass> StyleShopViewModel::PickOf(const Str& group) const {
  const auto* pick = picks_.Find(group);
  return pick ? (*pick)->IesData : nullptr;
}
void StyleShopViewModel::Unpick(const Str& group) {
  picks_.Remove(group);
  OnPropertyChanged("Picks");
}
void StyleShopViewModel::Reset() {
  picks_ = {};
  OnPropertyChanged("Picks");
}

std::vector<StyleShopViewModel::HairColor> StyleShopViewModel::HairColors() const {
  std::vector<HairColor> colors;
  const auto hair = isLook_ ? PickOf("Hair") : nullptr;
  if (hair)
    for (const auto& [name, cost] : PureFormula::ShopUtil::HairColors(*hair)) colors.push_back({name, cost});
  return colors;
}
size_t StyleShopViewModel::ChosenColor() const { return color_ < HairColors().size() ? color_ : 0; }
void StyleShopViewModel::ChooseColor(size_t index) {
  color_ = index;
  OnPropertyChanged("Picks");
}
Str StyleShopViewModel::HairValue() const {
  const auto colors = HairColors();
  return Format("{0}:{1}", PickOf("Hair")->ClassName(), colors.empty() ? Str("") : colors[ChosenColor()].Name);
}

void StyleShopViewModel::FindCoupons() {
  coupons_.clear();
  coupon_ = 0;
  for (const auto& item : *client().ItemInventory)
    if (item->GetStringOrDefault("Group") == "Coupon" && item->GetStringOrDefault("CouponTarget") == (isLook_ ? "Customize" : "Costume"))
      coupons_.push_back(item);
  OnPropertyChanged("Picks");
}
void StyleShopViewModel::ChooseCoupon(int32_t step) {
  if (!HasCoupon(step)) return;
  coupon_ += step;
  OnPropertyChanged("Picks");
}
int64_t StyleShopViewModel::Discount() const {
  const auto coupon = Coupon();
  return coupon ? coupon->GetIntOrDefault("CouponTP") : 0;
}

StyleShopViewModel::Costs StyleShopViewModel::Sum() const {
  Costs sum;
  for (const auto& [group, slot] : picks_) {
    int64_t& share = slot->Price.Type == PriceType::PaidTp ? sum.PaidTp : sum.Tp;
    share += slot->Price.Amount;
    const auto colors = isLook_ && group == "Hair" ? HairColors() : std::vector<HairColor>();
    if (!colors.empty()) share += colors[ChosenColor()].Cost;
  }
  return sum;
}
int64_t StyleShopViewModel::Total() const {
  const Costs sum = Sum();
  return std::max<int64_t>(sum.Tp - Discount(), 0) + sum.PaidTp;
}

void StyleShopViewModel::Buy() {
  Seq<int32_t> costumes{empty};
  Seq<ClientLib::PKS_CZ_CHANGE_CUSTOMIZE::CustomizeInfo> looks{empty};
  for (const auto& [group, slot] : picks_) {
    const int32_t id = slot->IesData->ClassId();
    CustomizeType type{};
    if (!isLook_) {
      if (!slot->IsOwned()) costumes.Add(id);
    } else if (!TryParseEnum(group, type)) {
      Logger::Log::Error("StyleShop", "CustomizeShop error - unknown category {0}", group);
    } else if (type != CustomizeType::Hair) {
      looks.Add({static_cast<int32_t>(type), id, 0});
    } else if (const auto colors = HairColors(); !colors.empty()) {
      // The zone refuses hair without a colour.
      if (const auto color = FindRow("CustomizeHairColor", colors[ChosenColor()].Name))
        looks.Add({static_cast<int32_t>(type), id, color->ClassId()});
    }
  }
  if (costumes.empty() && looks.empty()) return;

  Costs sum = Sum();
  Str message = Text(1347);
  const auto coupon = Coupon();
  if (coupon) {
    const int64_t worth = Discount(), left = std::max<int64_t>(sum.Tp - worth, 0);
    message = Format("{0}\n[[F1F134]{1}[-]] {2}\n", message, IES::GetName(*coupon), Text(1749));
    if (sum.Tp < worth) message = Format("{0}{1}\n{2}\n", message, Text(1815), Text(1816));
    message = Format("{0}{1}: [s]{2}[/s]  >  {3}", message, Text(1751), Grouped(sum.Tp), Grouped(left));
    sum.Tp = left;
  }
  if (!kit::Price{PriceType::Tp, sum.Tp}.Shortage().empty() || !kit::Price{PriceType::PaidTp, sum.PaidTp}.Shortage().empty())
    return NotEnoughTP();
  if (sum.PaidTp > 0) message = Format("{0}\n{1}", message, AppendColor(Text(2086), LabelColorType::LightRed));
  AskToBuy({.PaidTp = sum.PaidTp, .Tp = sum.Tp, .Message = message, .Buy = [costumes, looks, handle = coupon ? coupon->Handle : 0] {
              ReqChangeCustomize(client(), costumes, looks, false, handle);
            }});
}
void StyleShopViewModel::Bought() {
  picks_ = {};
  FindCoupons();
  ChooseGroup(group_);
  Toast(Text(1281));
}

}  // namespace ViewModel

// The shop of looks and costumes, which sells the offers of the categories "customize" and "costume".
#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTable.h"
#include "rules/PureFormula/Availability.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;

// The extra price of the hair in that colour; -1 if it doesn't come in it.
static int32_t ColorPrice(const IES::IESClass& hair, std::string_view color) {
  for (const auto& [name, price] : PureFormula::ShopUtil::HairColors(hair))
    if (name == color) return price;
  return -1;
}

// Whether it lowers the price of looks, or of costumes.
static bool IsCouponFor(const GameData::Row& item, std::string_view target) {
  return item.Text("Group") == "Coupon" && item.Text("CouponTarget") == target;
}

void WebGameServer::AddStyleRules() {
  On<CustomizeShopList>([this](Account&, const CustomizeShopList& request) {
    CustomizeShopList::Response answer;
    for (const ShopOffer& offer : offers_) {
      if (!(offer.Category == request.Type) || HasEnded(offer)) continue;
      if (offer.Idspace == "Item")
        answer.Costumes.Add({offer.ShopId, offer.ClassId, offer.CostTp, offer.EndUtcTime, offer.IsPurchaseCashTP});
      else
        answer.Customizes.Add({offer.Group, offer.ClassId, offer.CostTp, offer.IsPurchaseCashTP});
    }
    return answer;
  });

  On<CustomizeChange>([this](Account& account, const CustomizeChange& request) {
    using enum CustomizeChange::Response::ErrorCode;
    using Models::CustomizeInfo, Models::CustomizeType;
    CustomizeChange::Response answer;
    auto& player = account.Player();
    Price price;
    const auto add = [&](std::string_view category, int32_t classId, int32_t more) {
      const auto isIt = [&](const ShopOffer& each) { return each.Category == category && each.ClassId == classId; };
      const auto offer = std::ranges::find_if(offers_, [&](const ShopOffer& each) { return isIt(each) && !HasEnded(each); });
      if (more < 0 || std::ranges::none_of(offers_, isIt)) return InvalidClassId;
      if (offer == offers_.end()) return Refresh;
      const int64_t cost = int64_t{offer->CostTp} + more;
      price += offer->IsPurchaseCashTP ? Price{.PaidTP = cost} : Price{.TP = cost};
      return Ok;
    };

    CustomizeInfo look = player.Customize.empty() ? CustomizeInfo() : CustomizeInfo(player.Customize);
    auto more = look.TempVariable.empty() ? CustomizeInfo::CustomizeTempInfo() : CustomizeInfo::ToTempInfo(look.TempVariable);
    for (const auto& part : request.Customizes) {
      const auto* row = options_.Data.Find("CustomizeShop", part.CustomizeShopId);
      const auto* color = options_.Data.Find("CustomizeHairColor", part.CustomizeColorId);
      const bool isHair = part.CustomType == CustomizeType::Hair;
      answer.TotalError = !row || (isHair && !color)
                              ? InvalidClassId
                              : add("customize", part.CustomizeShopId,
                                    isHair ? ColorPrice(*options_.Data.Table("CustomizeShop").Get(row->ClassId), color->ClassName) : 0);
      if (answer.TotalError != Ok) return answer;
      if (isHair) look.CustomizeHairValue = Format("{0}:{1}", row->ClassName, color->ClassName);
      if (part.CustomType == CustomizeType::Eyebrow) more.Eyebrow = row->ClassName;
      if (part.CustomType == CustomizeType::FaceTatoo) more.FaceTatoo = row->ClassName;
    }
    Goods costumes;
    for (const int32_t costume : request.Items) {
      answer.TotalError = add("costume", costume, 0);
      if (answer.TotalError != Ok) return answer;
      costumes.push_back({.Kind = GoodsKind::Item, .ClassId = costume});
    }

    const DbItemObject* coupon = request.CouponItem ? FindItem(account, request.CouponItem) : nullptr;
    const auto* worth = coupon ? options_.Data.Find("Item", coupon->ClassId) : nullptr;
    if (request.CouponItem && !(worth && IsCouponFor(*worth, request.Items.empty() ? "Customize" : "Costume")))
      return answer.TotalError = InvalidData, answer;
    const auto left = worth ? Ref<DbItemObject>::New(*coupon) : nullptr;
    if (left) {
      left->StackCount(left->StackCount() - 1);
      price.TP = std::max<int64_t>(price.TP - worth->Int("CouponTP"), 0);
      price.Stacks[request.CouponItem] = 1;
    }
    if (!Pay(account, price)) return answer.TotalError = NotEnoughTp, answer;
    answer.CouponItem = left;

    if (!request.Customizes.empty()) {
      look.TempVariable = CustomizeInfo::ToTempString(more);
      answer.CurrentCustomizeString = player.Customize = look.ToRawString();
    }
    answer.Items = Give(account, costumes, &player).CreatedItems;
    answer.CurrentCash = CashOf(account);
    answer.TotalError = Ok;
    return answer;
  });
}

}  // namespace LocalServices

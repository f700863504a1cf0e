// The shop of looks and costumes, which sells the offers of the categories "customize" and "costume".
#include <algorithm>

#include "base/Format.h"
#include "foundation/Util/StringParserNew.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;

// The extra price of the hair in that colour; -1 if it doesn't come in it.
static int32_t ColorPrice(const GameData::Row& hair, std::string_view color) {
  for (int32_t i = 1; !hair.Text(Format("Color{0}", i)).empty(); ++i) {
    const auto [name, price] = Util::StringParserNew::ToStringInt(hair.Text(Format("Color{0}", i)));
    if (name == color) return price;
  }
  return -1;
}

void WebGameServer::AddStyleRules() {
  On<CustomizeShopList>([this](Account&, const CustomizeShopList& request) {
    CustomizeShopList::Response answer;
    for (const ShopOffer& offer : offers_) {
      if (!(offer.Category == request.Type)) continue;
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
    int32_t price = 0, paidOnly = 0;
    const auto add = [&](std::string_view category, int32_t classId, int32_t more) {
      const auto offer =
          std::ranges::find_if(offers_, [&](const ShopOffer& each) { return each.Category == category && each.ClassId == classId; });
      if (offer == offers_.end() || more < 0) return false;
      (offer->IsPurchaseCashTP ? paidOnly : price) += offer->CostTp + more;
      return true;
    };

    CustomizeInfo look = player.Customize.empty() ? CustomizeInfo() : CustomizeInfo(player.Customize);
    auto more = look.TempVariable.empty() ? CustomizeInfo::CustomizeTempInfo() : CustomizeInfo::ToTempInfo(look.TempVariable);
    for (const auto& part : request.Customizes) {
      const auto* row = options_.Data.Find("CustomizeShop", part.CustomizeShopId);
      const auto* color = options_.Data.Find("CustomizeHairColor", part.CustomizeColorId);
      const bool isHair = part.CustomType == CustomizeType::Hair;
      if (!row || (isHair && !color) || !add("customize", part.CustomizeShopId, isHair ? ColorPrice(*row, color->ClassName) : 0))
        return answer.TotalError = InvalidClassId, answer;
      if (isHair) look.CustomizeHairValue = Format("{0}:{1}", row->ClassName, color->ClassName);
      if (part.CustomType == CustomizeType::Eyebrow) more.Eyebrow = row->ClassName;
      if (part.CustomType == CustomizeType::FaceTatoo) more.FaceTatoo = row->ClassName;
    }
    for (const int32_t costume : request.Items)
      if (!add("costume", costume, 0)) return answer.TotalError = InvalidClassId, answer;

    const DbItemObject* coupon = request.CouponItem ? FindItem(account, request.CouponItem) : nullptr;
    const auto* worth = coupon ? options_.Data.Find("Item", coupon->ClassId) : nullptr;
    if (request.CouponItem && !worth) return answer.TotalError = InvalidData, answer;
    if (worth) price = std::max(price - worth->Int("CouponTP"), 0);
    const auto& cash = account.Family.CurrentCash;
    if (price + paidOnly > 0 && (!cash || cash->TP < paidOnly || cash->TP + cash->BonusTP < price + paidOnly))
      return answer.TotalError = NotEnoughTp, answer;
    if (paidOnly > 0) PayCash(account, paidOnly, true);
    if (price > 0) PayCash(account, price);
    if (coupon) {
      answer.CouponItem = Ref<DbItemObject>::New(*coupon);
      answer.CouponItem->StackCount(coupon->StackCount() - 1);
      TakeItem(account, request.CouponItem, 1);
    }

    if (!request.Customizes.empty()) {
      look.TempVariable = CustomizeInfo::ToTempString(more);
      answer.CurrentCustomizeString = player.Customize = look.ToRawString();
    }
    for (const int32_t costume : request.Items) AddStacks(player.Items, costume, 1, answer.Items);
    if (cash) answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*cash);
    answer.TotalError = Ok;
    return answer;
  });
}

}  // namespace LocalServices

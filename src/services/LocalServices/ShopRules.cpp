// The shop: what content/local_services/shop.json offers, to all alike, and so many of it a day.
#include <algorithm>

#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

bool HasEnded(const ShopOffer& offer) { return offer.EndUtcTime && *offer.EndUtcTime <= DateTime::UtcNow(); }

static Price PriceOf(const GameData& data, const ShopOffer& offer, CostType type) {
  if (type == CostType::GameMoney) return {.GameMoney = offer.CostGameMoney};
  if (type == CostType::TP) return offer.IsPurchaseCashTP ? Price{.PaidTP = offer.CostTp} : Price{.TP = offer.CostTp};
  const auto* item = type == CostType::FamilyItem ? data.Find("FamilyItem", offer.CostFamilyItemName) : nullptr;
  return item ? Price{.FamilyItems = {{item->ClassId, offer.CostFamilyItemCount}}} : Price{.GameMoney = -1};
}

static DateTime Tomorrow() { return DateTime::Now().Date().AddDays(1).ToUniversalTime(); }

void WebGameServer::AddShopRules() {
  On<ShopOpen>([this](Account& account, const ShopOpen& request) {
    BeginDay(account);
    ShopOpen::Response answer{.ItemList = empty, .Result = "Success"};
    for (const ShopOffer& offer : offers_) {
      if (!(offer.Category == request.Category) || HasEnded(offer)) continue;
      ShopItem& item = answer.ItemList.Add(offer);
      if (!item.IsPurchaseRestrict) continue;
      item.RestrictedStockCount = LeftOf(account, offer);
      item.RestrictedResetUtcTime = Tomorrow();
    }
    return answer;
  });
  On<CharItemShopTrade>([this](Account& account, const CharItemShopTrade& request) {
    using enum CharItemShopTrade::Response::ResultCode;
    BeginDay(account);
    CharItemShopTrade::Response answer;
    const auto offer = std::ranges::find(offers_, request.ItemId, &ShopOffer::ShopId);
    if (offer == offers_.end() || !(offer->Category == request.Category)) return answer.Result = InvalidItemId, answer;
    if (HasEnded(*offer)) return answer.Result = Refresh, answer;
    const int32_t most = offer->IsPurchaseRestrict ? LeftOf(account, *offer) : 99;
    if (request.Count < 1 || request.Count > most) return answer.Result = OverLimitCount, answer;
    const auto* package = offer->Idspace == "Package" ? options_.Data.Find("Package", offer->ClassId) : nullptr;
    const bool isBattlePass = package && package->Text("Type") == PureFormula::PackageUtil::Type::BattlePass;
    auto& passes = account.Progress.BattlePasses;
    if (isBattlePass && (request.Count > 1 || Find(passes, offer->ClassId, &Models::BattlePass::Id)))
      return answer.Result = OverLimitCount, answer;

    // What the answer has no room for comes by mail.
    Goods goods = ThingsOf(options_.Data, offer->Idspace, offer->ClassId);
    goods *= request.Count;
    if (!isBattlePass && !Brings(account, options_.Data, goods)) return answer.Result = Failed, answer;
    if (!offer->CostType.empty() && !TryParseEnum(offer->CostType, answer.CostType)) return answer.Result = InvalidCostType, answer;
    Price price = PriceOf(options_.Data, *offer, answer.CostType);
    const Paid paid = Pay(account, price *= request.Count);
    answer.Result = paid                                     ? Success
                    : paid.Missing == Lack::TP               ? NotEnoughTp
                    : paid.Missing == Lack::FamilyItem       ? NotEnoughFamilyItem
                    : answer.CostType != CostType::GameMoney ? InvalidCostType
                                                             : NotEnoughMoney;
    if (answer.Result != Success) return answer;

    using enum GoodsKind;
    const GoodsKind money = answer.CostType == CostType::GameMoney ? GameMoney : Item;  // the zone takes it over only from such a purchase
    const Given given = Give(account, MailOthers(account, goods, {Item, FamilyItem, FamilyBuff, TP, BonusTP, money},
                                                 ServiceCommon::Util::MailUtil::ETitle::Product));
    answer.CreatedItems = given.CreatedItems;
    answer.UpdatedItems = given.UpdatedItems;
    answer.CurrentFamilyItems = paid.FamilyItems;
    for (const DbFamilyItem& item : given.FamilyItems) answer.CurrentFamilyItems.Add(item);
    answer.FamilyBuffList = given.FamilyBuffs;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    if (answer.CostType == CostType::TP || given.TP || given.BonusTP) answer.CurrentCash = CashOf(account);
    answer.IdSpace = offer->Idspace;
    answer.ClassId = offer->ClassId;
    if (offer->IsPurchaseRestrict) {
      account.Progress.Purchases.Edit()[offer->ShopId] += request.Count;
      answer.ShopItemInfo = Ref<ShopItemPurchaseInfo>::New(offer->ShopId, LeftOf(account, *offer), Tomorrow());
    }
    if (isBattlePass) {
      passes.Add({.Id = offer->ClassId});
      CompletePackages(account);
    }
    return answer;
  });
  On<LoadBattlePass>([](Account& account, const LoadBattlePass&) { return LoadBattlePass::Response{account.Progress.BattlePasses}; });
}

void WebGameServer::CompletePackages(Account& account) {
  using namespace ServiceCommon::Util::MailUtil;
  if (account.Progress.BattlePasses.empty()) return;
  int32_t level = 0;
  for (const PcLoadInfo& hero : account.Characters) level = std::max(level, hero.Level);
  for (Models::BattlePass& pass : account.Progress.BattlePasses.Edit()) {
    const auto* package = options_.Data.Find("Package", pass.Id);
    for (const auto* step : options_.Data.OfCategory("LevelUpPackage", package ? package->Text("Source") : "")) {
      if (step->Int("Level") > level || pass.CompletedList.Contains(step->ClassId)) continue;
      pass.CompletedList.Add(step->ClassId);
      StoredMail mail;
      mail.Sender = ESender::System;
      mail.Title = ETitle::BattlePass;
      mail.attach = Attachments(options_.Data, Util::StringParserNew::ToStringIntDictionary(step->Text("RewardItem"), 1),
                                step->Int("RewardGameMoney"), step->Int("RewardBonusTP"));
      SendMail(account, mail);
    }
  }
}

int32_t WebGameServer::LeftOf(const Account& account, const ShopOffer& offer) {
  const int32_t* bought = account.Progress.Purchases.Find(offer.ShopId);
  return std::max(offer.RestrictedStockCount - (bought ? *bought : 0), 0);
}

}  // namespace LocalServices

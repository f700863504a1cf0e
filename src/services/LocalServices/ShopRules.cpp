// The shop: what content/local_services/shop.json offers, to all alike, and so many of it a day.
#include <algorithm>

#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

static DateTime Tomorrow() { return DateTime::Now().Date().AddDays(1).ToUniversalTime(); }

void WebGameServer::AddShopRules() {
  On<ShopOpen>([this](Account& account, const ShopOpen& request) {
    BeginDay(account);
    ShopOpen::Response answer{.ItemList = empty, .Result = "Success"};
    for (const ShopOffer& offer : offers_) {
      if (!(offer.Category == request.Category)) continue;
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
    auto& family = account.Family;
    const auto offer = std::ranges::find(offers_, request.ItemId, &ShopOffer::ShopId);
    if (offer == offers_.end() || !(offer->Category == request.Category)) return answer.Result = InvalidItemId, answer;
    const int32_t most = offer->IsPurchaseRestrict ? LeftOf(account, *offer) : 99;
    if (request.Count < 1 || request.Count > most) return answer.Result = OverLimitCount, answer;
    const auto* package = offer->Idspace == "Package" ? options_.Data.Find("Package", offer->ClassId) : nullptr;
    const bool isBattlePass = package && package->Text("Type") == PureFormula::PackageUtil::Type::BattlePass;
    auto& passes = account.Progress.BattlePasses;
    if (isBattlePass && (request.Count > 1 || Find(passes, offer->ClassId, &Models::BattlePass::Id)))
      return answer.Result = OverLimitCount, answer;

    TryParseEnum(offer->CostType, answer.CostType);
    if (answer.CostType == CostType::GameMoney) {
      answer.Result = Pay(account, offer->CostGameMoney * request.Count) ? Success : NotEnoughMoney;
    } else if (answer.CostType == CostType::TP) {
      answer.Result = PayCash(account, offer->CostTp * request.Count, offer->IsPurchaseCashTP) ? Success : NotEnoughTp;
      answer.CurrentCash = family.CurrentCash;
    } else {
      const auto* cost = options_.Data.Find("FamilyItem", offer->CostFamilyItemName);
      auto* held = cost ? Find(family.FamilyItems, cost->ClassId, &DbFamilyItem::ClassId) : nullptr;
      const int32_t count = offer->CostFamilyItemCount * request.Count;
      answer.Result = held && held->StackCount >= count ? Success : NotEnoughFamilyItem;
      if (answer.Result == Success) answer.CurrentFamilyItems.Add({held->ClassId, held->StackCount -= count});
    }
    if (answer.Result != Success) return answer;
    answer.CurrentGameMoney = family.CurrentGameMoney;
    answer.IdSpace = offer->Idspace;
    answer.ClassId = offer->ClassId;
    if (offer->IsPurchaseRestrict) {
      account.Progress.Purchases.Edit()[offer->ShopId] += request.Count;
      answer.ShopItemInfo = Ref<ShopItemPurchaseInfo>::New(offer->ShopId, LeftOf(account, *offer), Tomorrow());
    }

    if (offer->Idspace == "Item") Gain(account, offer->ClassId, request.Count, answer.CreatedItems, answer.UpdatedItems);
    if (offer->Idspace == "FamilyItem") {
      DbFamilyItem& item = FindOrAdd(family.FamilyItems, offer->ClassId, &DbFamilyItem::ClassId);
      item.StackCount += request.Count;
      answer.CurrentFamilyItems.Add(item);
    }
    if (isBattlePass) {
      passes.Add({.Id = offer->ClassId});
      CompletePackages(account);
    }
    if (const auto* buff = package ? options_.Data.Find("FamilyBuff", package->Text("Buff")) : nullptr) {
      constexpr double kMonth = 30 * 24 * 3600;
      answer.FamilyBuffList = {GiveFamilyBuff(account, buff->ClassId, kMonth * request.Count)};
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

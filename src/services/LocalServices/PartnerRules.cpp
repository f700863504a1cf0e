// The family's fellows, kupoles and companions, as the stand-in keeps them.
#include <algorithm>

#include "base/Format.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/IESCache.h"
#include "services/LocalServices/BoxRules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using namespace PureFormula::IESCache;

static FellowData* FindFellow(Account& account, int32_t id) { return Find(account.Family.FamilyFellows, id, &FellowData::ClassId); }

// Takes as many off the family's items; null, and nothing taken, if there are fewer.
static DbFamilyItem* TakeFamilyItem(Account& account, int32_t id, int32_t count) {
  DbFamilyItem* item = Find(account.Family.FamilyItems, id, &DbFamilyItem::ClassId);
  if (!item || count < 1 || item->StackCount < count) return nullptr;
  item->StackCount -= count;
  return item;
}

// `otherwise` if there is no such row.
static int32_t ColumnOf(const GameData& data, std::string_view table, int32_t id, std::string_view column, int32_t otherwise) {
  const auto* row = data.Find(table, id);
  return row ? row->Int(column, otherwise) : otherwise;
}

// "Badge:2" off the family's items. Null, and nothing taken, if there are fewer.
static DbFamilyItem* TakeCost(Account& account, const GameData& data, std::string_view cost) {
  const auto [name, count] = Util::StringParserNew::ToStringInt(cost);
  const auto* item = data.Find("FamilyItem", name);
  return item ? TakeFamilyItem(account, item->ClassId, count) : nullptr;
}

void WebGameServer::AddPartnerRules() {
  AddBoxRules(*this, options_.Data, [this](Account& account, int32_t item, Seq<DbItemObject>& created, Seq<DbItemObject>& updated) {
    Gain(account, item, 1, created, updated);
  });
  static constexpr int32_t kExpOfItem = 100;  // unless the table says something else
  // Each brings its price when it is sold, and becomes what its row says when it is taken apart.
  On<FamilyItemContents>([this](Account& account, const FamilyItemContents& request) {
    FamilyItemContents::Response answer;  // refuses
    const auto* row = options_.Data.Find("FamilyItem", request.FamilyItemId);
    const auto [name, count] = Util::StringParserNew::ToStringInt(row ? Str(row->Text("RecycleItem")) : Str(""));
    const bool isApart = request.Type == EFamilyItemContents::Recycle;
    const auto* part = isApart && !name.empty() ? options_.Data.Find("Item", name.view()) : nullptr;
    if (isApart && !part) return answer;
    const DbFamilyItem* item = TakeFamilyItem(account, request.FamilyItemId, request.Count);
    answer.Error = FamilyItemContents::Response::ErrorCode::NotEnoughCount;
    if (!item) return answer;
    answer.Error = FamilyItemContents::Response::ErrorCode::Ok;
    answer.FamilyItems.Add(*item);
    if (request.Type == EFamilyItemContents::Sell)
      answer.CurrentGameMoney = account.Family.CurrentGameMoney += (row ? row->Int("SellPrice") : 0) * request.Count;
    if (part) {
      const int32_t gained = std::max(count, 1) * request.Count;
      answer.RewardItems = {{part->ClassId, gained}};
      Gain(account, part->ClassId, gained, answer.CreateItems, answer.UpdateItems);
    }
    return answer;
  });
  On<SummonFellow>([this](Account& account, const SummonFellow& request) {
    using Code = SummonFellow::Response::ErrorCode;
    RestFellows(account, options_.Data);
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow) return SummonFellow::Response{Code::NotFoundData, request.FellowId};
    if (fellow->Locked) return SummonFellow::Response{Code::InTask, request.FellowId, fellow->Stamina};
    const int32_t price = ColumnOf(options_.Data, "Fellow", request.FellowId, "OnPartnerConsumeStamina", 0);
    if (fellow->Stamina <= 1 || fellow->Stamina < price)
      return SummonFellow::Response{Code::ShortageStamina, request.FellowId, fellow->Stamina};
    fellow->Stamina -= price;
    account.Player().SummonedFellowId = request.FellowId;
    return SummonFellow::Response{Code::Ok, request.FellowId, fellow->Stamina};
  });
  On<UnSummonFellow>([](Account& account, const UnSummonFellow&) {
    account.Player().SummonedFellowId = 0;
    return UnSummonFellow::Response{UnSummonFellow::Response::ResultCode::Success};
  });
  On<UpdateFellowExp>([this](Account& account, const UpdateFellowExp& request) {
    using Code = UpdateFellowExp::Response::ResultCode;
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (fellow) {
      fellow->Exp = request.Exp;
      fellow->Level = LevelOf(options_.Data, "FellowExp", fellow->Exp);
    }
    return UpdateFellowExp::Response{fellow ? Code::Success : Code::NotFoundFellow, request.FellowId};
  });
  On<UpdateFellowStamina>([](Account& account, const UpdateFellowStamina& request) {
    using Code = UpdateFellowStamina::Response::ResultCode;
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (fellow) fellow->Stamina = request.Stamina;
    account.Progress.FellowsRested.Set(request.FellowId, DateTime::UtcNow());
    return UpdateFellowStamina::Response{fellow ? Code::Success : Code::NotFoundFellow, request.FellowId};
  });
  On<FellowStaminaRecoveryItem>([this](Account& account, const FellowStaminaRecoveryItem& request) {
    FellowStaminaRecoveryItem::Response answer{FellowStaminaRecoveryItem::Response::ResultCode::Error, request.FellowId};
    FellowData* fellow = FindFellow(account, request.FellowId);
    const DbFamilyItem* item = fellow ? TakeFamilyItem(account, request.FamilyItemId, 1) : nullptr;
    if (!item) return answer;
    if (account.Player().SummonedFellowId != request.FellowId) RestFellow(account, options_.Data, *fellow);
    answer.Result = FellowStaminaRecoveryItem::Response::ResultCode::Success;
    const int32_t most = MaxStaminaOf(options_.Data.Find("Fellow", request.FellowId));
    const int32_t gain = ColumnOf(options_.Data, "FamilyItem", request.FamilyItemId, "ResumeFellowStamina", most);
    answer.Stamina = fellow->Stamina = std::max(fellow->Stamina, std::min(most, fellow->Stamina + gain));
    answer.ResultItemInfo = Ref<DbFamilyItem>::New(*item);
    return answer;
  });
  On<FellowStaminaRecoveryTp>([this](Account& account, const FellowStaminaRecoveryTp& request) {
    FellowStaminaRecoveryTp::Response answer{FellowStaminaRecoveryTp::Response::ResultCode::Error, request.FellowId};
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow || !PayCash(account, ColumnOf(options_.Data, "Fellow", request.FellowId, "RecoveryStaminaCostTp", 0))) return answer;
    answer.Result = FellowStaminaRecoveryTp::Response::ResultCode::Success;
    answer.Stamina = fellow->Stamina = MaxStaminaOf(options_.Data.Find("Fellow", request.FellowId));
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*account.Family.CurrentCash);
    return answer;
  });
  On<FellowLevelUp>([this](Account& account, const FellowLevelUp& request) {
    FellowLevelUp::Response answer{FellowLevelUp::Response::ErrorCode::ShortageFamilyItem};
    FellowData* fellow = FindFellow(account, request.FellowId);
    const DbFamilyItem* item = fellow ? TakeFamilyItem(account, request.FamilyItemId, request.Count) : nullptr;
    if (!item) return answer;
    answer.Error = FellowLevelUp::Response::ErrorCode::Ok;
    fellow->Exp = Grow(fellow->Exp, ColumnOf(options_.Data, "FamilyItem", request.FamilyItemId, "AddFellowExp", kExpOfItem) * request.Count,
                       GetFellowCache(&options_.Data.Table("Exp"), &options_.Data.Table("MaxLevelLimit")).MaxExp);
    fellow->Level = LevelOf(options_.Data, "FellowExp", fellow->Exp);
    answer.CurrentExp = static_cast<int32_t>(fellow->Exp);
    answer.CurrentFamilyItems = {*item};
    return answer;
  });
  On<RankUpFellow>([this](Account& account, const RankUpFellow& request) {
    RankUpFellow::Response answer{RankUpFellow::Response::ResultCode::NotFoundFellow, request.FellowId};
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow) return answer;
    const auto* row = options_.Data.Find("Fellow", request.FellowId);
    const auto ranks = row ? options_.Data.OfCategory("FellowRankUp", row->Text("RankUpCategory")) : std::vector<const GameData::Row*>();
    answer.Result = RankUpFellow::Response::ResultCode::AlreadyMax;
    if (!ranks.empty() && fellow->Rank >= static_cast<int32_t>(ranks.size())) return answer;
    answer.Result = RankUpFellow::Response::ResultCode::NotEnoughCost;
    const auto step = std::ranges::find_if(ranks, [&](const auto* each) { return each->Int("Rank") == fellow->Rank; });
    if (step != ranks.end()) {
      const DbFamilyItem* cost = TakeCost(account, options_.Data, (*step)->Text("CostItem"));
      if (!cost) return answer;
      answer.CurrentFamilyItems = {*cost};
    }
    answer.Result = RankUpFellow::Response::ResultCode::Success;
    answer.Rank = ++fellow->Rank;
    return answer;
  });
  // The more the kupole likes a present's category, the more experience it gives; other categories give none.
  On<QueryVidaruPresentItem>([this](Account& account, const QueryVidaruPresentItem& command) {
    auto answer = Granted<QueryVidaruPresentItem::Response>();
    using enum QueryVidaruPresentItem::Response::ResultCode;
    DbFamilyVidaru* vidaru = Find(account.Family.FamilyVidarus, command.VidaruId, &DbFamilyVidaru::ClassId);
    const auto *row = options_.Data.Find("Vidaru", command.VidaruId), *present = options_.Data.Find("FamilyItem", command.VidaruPresentId);
    answer.Result = vidaru && row ? InvalidPresent : InvalidVidaru;
    const DbFamilyItem* item = vidaru && row && present ? TakeFamilyItem(account, command.VidaruPresentId, command.Count) : nullptr;
    if (!item) return answer;
    const auto likes = Util::StringParserNew::ToStringDoubleDictionary(row->Text("FavoritePresentCategory"));
    const double* liking = likes.Find(present->Text("PresentCategory"));
    const auto each =
        static_cast<int32_t>(static_cast<float>(present->Int("BaseAddStackCount")) * static_cast<float>(liking ? *liking : 0));
    vidaru->Exp += each * command.Count;
    answer.Result = Success;
    answer.Updated = Ref<DbFamilyVidaru>::New(*vidaru);
    answer.ResultFamilyItem = Ref<DbFamilyItem>::New(*item);
    return answer;
  });
  On<QueryVidaruRankUp>([this](Account& account, const QueryVidaruRankUp& command) {
    auto answer = Granted<QueryVidaruRankUp::Response>();
    using enum QueryVidaruRankUp::Response::ErrorCode;
    DbFamilyVidaru* vidaru = Find(account.Family.FamilyVidarus, command.VidaruId, &DbFamilyVidaru::ClassId);
    const auto* row = options_.Data.Find("Vidaru", command.VidaruId);
    answer.Result = NotFoundVidaru;
    if (!vidaru || !row) return answer;
    answer.Result = DataSettingError;
    for (const auto* step : options_.Data.OfCategory("VidaruRankUp", Format("Grade{0}", row->Int("Grade", 1)))) {
      if (step->Int("Rank") != vidaru->Rank + 1) continue;
      const DbFamilyItem* cost = TakeCost(account, options_.Data, step->Text("CostFamilyItem"));
      answer.Result = ShortageCost;
      if (!cost) return answer;
      ++vidaru->Rank;
      answer.Result = Ok;
      answer.ChangedVidaru = Ref<DbFamilyVidaru>::New(*vidaru);
      answer.ChangedFamilyItem = Ref<DbFamilyItem>::New(*cost);
      break;
    }
    return answer;
  });
  On<QueryVidaruEquip>([](Account& account, const QueryVidaruEquip& command) {
    account.Player().EquipVidaruId = command.VidaruId;
    return Granted<QueryVidaruEquip::Response>();
  });
  On<CompanionFeeding>([this](Account& account, const CompanionFeeding& request) {
    CompanionFeeding::Response answer{CompanionFeeding::Response::ResultCode::Invalid};
    DbCompanionInfo* companion = Find(account.Family.FamilyCompanions, request.CompanionId, &DbCompanionInfo::ClassId);
    if (!companion) return answer;
    const int64_t most = CompanionCache(&options_.Data.Table("Exp"), &options_.Data.Table("MaxLevelLimit")).MaxExp;
    answer.Result = CompanionFeeding::Response::ResultCode::FailedAlreadyMaxLevel;
    if (most > 0 && companion->Exp >= most) return answer;
    answer.Result = CompanionFeeding::Response::ResultCode::FailedShortageCount;
    const DbFamilyItem* food = TakeFamilyItem(account, request.FamilyItemId, request.UseItemCount);
    if (!food) return answer;
    answer.Result = CompanionFeeding::Response::ResultCode::Success;
    companion->Exp = Grow(companion->Exp,
                          ColumnOf(options_.Data, "FamilyItem", request.FamilyItemId, "AddCompanionExp", 0) * request.UseItemCount, most);
    companion->Level = LevelOf(options_.Data, "CompanionExp", companion->Exp);
    answer.Info = Ref<DbCompanionInfo>::New(*companion);
    answer.ResultItem = Ref<DbFamilyItem>::New(*food);
    return answer;
  });
  On<UpdateCompanionStatus>([](Account& account, const UpdateCompanionStatus& request) {
    DbCompanionInfo* companion = Find(account.Family.FamilyCompanions, request.CompanionId, &DbCompanionInfo::ClassId);
    if (companion) {
      companion->Status = static_cast<int16_t>(request.Status);
      companion->FollowCharIdx = companion->Status == 0 ? 0 : account.Player().Guid;
    }
    return UpdateCompanionStatus::Response{companion != nullptr};
  });
}

}  // namespace LocalServices

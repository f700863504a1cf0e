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

// So many of one of the family's items.
static Paid PayItems(Account& account, int32_t id, int64_t count) {
  Price price{.FamilyItems = {{id, 1}}};
  return Pay(account, price *= count);
}

// 0 if there is no such row, or nothing in it.
static int32_t ColumnOf(const GameData& data, std::string_view table, int32_t id, std::string_view column) {
  const auto* row = data.Find(table, id);
  return row ? row->Int(column) : 0;
}

void WebGameServer::AddPartnerRules() {
  AddBoxRules(*this, options_.Data);
  // Each brings its price when it is sold, and becomes what its row says when it is taken apart.
  On<FamilyItemContents>([this](Account& account, const FamilyItemContents& request) {
    FamilyItemContents::Response answer;  // refuses
    const GameData& data = options_.Data;
    const auto* row = data.Find("FamilyItem", request.FamilyItemId);
    Goods goods;
    if (request.Type == EFamilyItemContents::Sell) {
      goods = {{.Kind = GoodsKind::GameMoney, .Count = row ? row->Int("SellPrice") : 0}};
    } else if (request.Type == EFamilyItemContents::Recycle) {
      if (row) goods = GoodsIn(data, *row, "RecycleItem", GoodsKind::Item);
      if (row && goods.empty()) goods = GoodsIn(data, *row, "RecycleFamilyItem", GoodsKind::FamilyItem);
      if (goods.empty()) return answer;
    }
    const Paid paid = PayItems(account, request.FamilyItemId, request.Count);
    answer.Error = paid ? FamilyItemContents::Response::ErrorCode::Ok : FamilyItemContents::Response::ErrorCode::NotEnoughCount;
    if (!paid) return answer;
    const Given given = Give(account, goods *= request.Count);
    if (request.Type == EFamilyItemContents::Sell) answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.FamilyItems = paid.FamilyItems;
    for (const DbFamilyItem& item : given.FamilyItems) FindOrAdd(answer.FamilyItems, item.ClassId, &DbFamilyItem::ClassId) = item;
    answer.RewardItems = given.ItemCounts;
    answer.CreateItems = given.CreatedItems;
    answer.UpdateItems = given.UpdatedItems;
    return answer;
  });
  On<SummonFellow>([this](Account& account, const SummonFellow& request) {
    using Code = SummonFellow::Response::ErrorCode;
    RestFellows(account, options_.Data);
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow) return SummonFellow::Response{Code::NotFoundData, request.FellowId};
    if (fellow->Locked) return SummonFellow::Response{Code::InTask, request.FellowId, fellow->Stamina};
    const int32_t price = ColumnOf(options_.Data, "Fellow", request.FellowId, "OnPartnerConsumeStamina");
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
    const int32_t gain = ColumnOf(options_.Data, "FamilyItem", request.FamilyItemId, "ResumeFellowStamina");
    const Paid paid = fellow && gain > 0 ? PayItems(account, request.FamilyItemId, 1) : Paid{.Missing = Lack::FamilyItem};
    if (!paid) return answer;
    if (account.Player().SummonedFellowId != request.FellowId) RestFellow(account, options_.Data, *fellow);
    answer.Result = FellowStaminaRecoveryItem::Response::ResultCode::Success;
    const int32_t most = MaxStaminaOf(options_.Data.Find("Fellow", request.FellowId));
    answer.Stamina = fellow->Stamina = std::max(fellow->Stamina, std::min(most, fellow->Stamina + gain));
    answer.ResultItemInfo = Ref<DbFamilyItem>::New(paid.FamilyItems[0]);
    return answer;
  });
  On<FellowStaminaRecoveryTp>([this](Account& account, const FellowStaminaRecoveryTp& request) {
    FellowStaminaRecoveryTp::Response answer{FellowStaminaRecoveryTp::Response::ResultCode::Error, request.FellowId};
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow || !PayCash(account, ColumnOf(options_.Data, "Fellow", request.FellowId, "RecoveryStaminaCostTp"))) return answer;
    answer.Result = FellowStaminaRecoveryTp::Response::ResultCode::Success;
    answer.Stamina = fellow->Stamina = MaxStaminaOf(options_.Data.Find("Fellow", request.FellowId));
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*account.Family.CurrentCash);
    return answer;
  });
  On<FellowLevelUp>([this](Account& account, const FellowLevelUp& request) {
    FellowLevelUp::Response answer{FellowLevelUp::Response::ErrorCode::ShortageFamilyItem};
    FellowData* fellow = FindFellow(account, request.FellowId);
    const int64_t most = GetFellowCache(&options_.Data.Table("Exp"), &options_.Data.Table("MaxLevelLimit")).MaxExp;
    if (fellow && most > 0 && fellow->Exp >= most) return answer.Error = FellowLevelUp::Response::ErrorCode::AlreadyMaxLevel, answer;
    const int64_t each = ColumnOf(options_.Data, "FamilyItem", request.FamilyItemId, "AddFellowExp");
    const Paid paid = fellow && each > 0 ? PayItems(account, request.FamilyItemId, request.Count) : Paid{.Missing = Lack::FamilyItem};
    if (!paid) return answer;
    answer.Error = FellowLevelUp::Response::ErrorCode::Ok;
    fellow->Exp = Grow(fellow->Exp, each * request.Count, most);
    fellow->Level = LevelOf(options_.Data, "FellowExp", fellow->Exp);
    answer.CurrentExp = static_cast<int32_t>(fellow->Exp);
    answer.CurrentFamilyItems = paid.FamilyItems;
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
      const Paid paid = PayFor(account, options_.Data, **step);
      if (!paid) return answer;
      answer.CurrentFamilyItems = paid.FamilyItems;
    }
    answer.Result = RankUpFellow::Response::ResultCode::Success;
    answer.Rank = ++fellow->Rank;
    if (options_.Data.Find("Achievement", Models::AchievementIds::FellowRankUp))
      CountAchievement(account, Models::AchievementIds::FellowRankUp, 1);
    return answer;
  });
  // The more the kupole likes a present's category, the more experience it gives. Those that its row doesn't name it won't take.
  On<QueryVidaruPresentItem>([this](Account& account, const QueryVidaruPresentItem& command) {
    auto answer = Granted<QueryVidaruPresentItem::Response>();
    using enum QueryVidaruPresentItem::Response::ResultCode;
    DbFamilyVidaru* vidaru = Find(account.Family.FamilyVidarus, command.VidaruId, &DbFamilyVidaru::ClassId);
    const auto *row = options_.Data.Find("Vidaru", command.VidaruId), *present = options_.Data.Find("FamilyItem", command.VidaruPresentId);
    answer.Result = vidaru && row ? InvalidPresent : InvalidVidaru;
    if (!vidaru || !row || !present) return answer;
    const auto likes = Util::StringParserNew::ToStringDoubleDictionary(row->Text("FavoritePresentCategory"));
    const double* liking = likes.Find(present->Text("PresentCategory"));
    if (!liking) return answer.Result = FailedCategory, answer;
    const Paid paid = PayItems(account, command.VidaruPresentId, command.Count);
    if (!paid) return answer;
    const auto each = static_cast<int32_t>(static_cast<float>(present->Int("BaseAddStackCount")) * static_cast<float>(*liking));
    vidaru->Exp = static_cast<int32_t>(Grow(vidaru->Exp, int64_t{each} * command.Count, INT32_MAX));
    answer.Result = Success;
    answer.Updated = Ref<DbFamilyVidaru>::New(*vidaru);
    answer.ResultFamilyItem = Ref<DbFamilyItem>::New(paid.FamilyItems[0]);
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
      const Paid paid = PayFor(account, options_.Data, *step);
      answer.Result = ShortageCost;
      if (!paid) return answer;
      ++vidaru->Rank;
      answer.Result = Ok;
      answer.ChangedVidaru = Ref<DbFamilyVidaru>::New(*vidaru);
      if (!paid.FamilyItems.empty()) answer.ChangedFamilyItem = Ref<DbFamilyItem>::New(paid.FamilyItems[0]);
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
    const int64_t each = ColumnOf(options_.Data, "FamilyItem", request.FamilyItemId, "AddCompanionExp");
    if (!companion || each <= 0) return answer;
    const int64_t most = CompanionCache(&options_.Data.Table("Exp"), &options_.Data.Table("MaxLevelLimit")).MaxExp;
    answer.Result = CompanionFeeding::Response::ResultCode::FailedAlreadyMaxLevel;
    if (most > 0 && companion->Exp >= most) return answer;
    answer.Result = CompanionFeeding::Response::ResultCode::FailedShortageCount;
    const Paid paid = PayItems(account, request.FamilyItemId, request.UseItemCount);
    if (!paid) return answer;
    answer.Result = CompanionFeeding::Response::ResultCode::Success;
    companion->Exp = Grow(companion->Exp, each * request.UseItemCount, most);
    companion->Level = LevelOf(options_.Data, "CompanionExp", companion->Exp);
    answer.Info = Ref<DbCompanionInfo>::New(*companion);
    answer.ResultItem = Ref<DbFamilyItem>::New(paid.FamilyItems[0]);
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

// The family's fellows, kupoles and companions, as the stand-in keeps them.
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

static FellowData* FindFellow(Account& account, int32_t id) { return Find(account.Family.FamilyFellows, id, &FellowData::ClassId); }

// Takes as many off the family's items; null, and nothing taken, if there are fewer.
static DbFamilyItem* TakeFamilyItem(Account& account, int32_t id, int32_t count) {
  DbFamilyItem* item = Find(account.Family.FamilyItems, id, &DbFamilyItem::ClassId);
  if (!item || count < 1 || item->StackCount < count) return nullptr;
  item->StackCount -= count;
  return item;
}

void WebGameServer::AddPartnerRules() {
  static constexpr int32_t kMaxStamina = 100, kExpOfItem = 100;
  // Each brings its price when it is sold.
  On<FamilyItemContents>([](Account& account, const FamilyItemContents& request) {
    FamilyItemContents::Response answer;
    const DbFamilyItem* item = TakeFamilyItem(account, request.FamilyItemId, request.Count);
    answer.Error = FamilyItemContents::Response::ErrorCode::NotEnoughCount;
    if (!item) return answer;
    answer.Error = FamilyItemContents::Response::ErrorCode::Ok;
    answer.FamilyItems.Add(*item);
    if (request.Type == EFamilyItemContents::Sell) answer.CurrentGameMoney = account.Family.CurrentGameMoney += Price * request.Count;
    return answer;
  });
  On<SummonFellow>([](Account& account, const SummonFellow& request) {
    using Code = SummonFellow::Response::ErrorCode;
    const FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow) return SummonFellow::Response{Code::NotFoundData, request.FellowId};
    if (fellow->Stamina <= 1) return SummonFellow::Response{Code::ShortageStamina, request.FellowId, fellow->Stamina};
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
    return UpdateFellowStamina::Response{fellow ? Code::Success : Code::NotFoundFellow, request.FellowId};
  });
  On<FellowStaminaRecoveryItem>([](Account& account, const FellowStaminaRecoveryItem& request) {
    FellowStaminaRecoveryItem::Response answer{FellowStaminaRecoveryItem::Response::ResultCode::Error, request.FellowId};
    FellowData* fellow = FindFellow(account, request.FellowId);
    const DbFamilyItem* item = fellow ? TakeFamilyItem(account, request.FamilyItemId, 1) : nullptr;
    if (!item) return answer;
    answer.Result = FellowStaminaRecoveryItem::Response::ResultCode::Success;
    answer.Stamina = fellow->Stamina = kMaxStamina;
    answer.ResultItemInfo = Ref<DbFamilyItem>::New(*item);
    return answer;
  });
  On<FellowStaminaRecoveryTp>([](Account& account, const FellowStaminaRecoveryTp& request) {
    FellowStaminaRecoveryTp::Response answer{FellowStaminaRecoveryTp::Response::ResultCode::Error, request.FellowId};
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow || !PayCash(account)) return answer;
    answer.Result = FellowStaminaRecoveryTp::Response::ResultCode::Success;
    answer.Stamina = fellow->Stamina = kMaxStamina;
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*account.Family.CurrentCash);
    return answer;
  });
  On<FellowLevelUp>([this](Account& account, const FellowLevelUp& request) {
    FellowLevelUp::Response answer{FellowLevelUp::Response::ErrorCode::ShortageFamilyItem};
    FellowData* fellow = FindFellow(account, request.FellowId);
    const DbFamilyItem* item = fellow ? TakeFamilyItem(account, request.FamilyItemId, request.Count) : nullptr;
    if (!item) return answer;
    answer.Error = FellowLevelUp::Response::ErrorCode::Ok;
    fellow->Exp += kExpOfItem * request.Count;
    fellow->Level = LevelOf(options_.Data, "FellowExp", fellow->Exp);
    answer.CurrentExp = static_cast<int32_t>(fellow->Exp);
    answer.CurrentFamilyItems = {*item};
    return answer;
  });
  On<RankUpFellow>([](Account& account, const RankUpFellow& request) {
    using Code = RankUpFellow::Response::ResultCode;
    FellowData* fellow = FindFellow(account, request.FellowId);
    if (!fellow) return RankUpFellow::Response{Code::NotFoundFellow, request.FellowId};
    return RankUpFellow::Response{Code::Success, request.FellowId, ++fellow->Rank};
  });
  On<QueryVidaruEquip>([](Account& account, const QueryVidaruEquip& command) {
    account.Player().EquipVidaruId = command.VidaruId;
    return Granted<QueryVidaruEquip::Response>();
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

// The family's house: what its shop sells, what stands where, and how furniture is improved.
#include <algorithm>

#include "data/IES/IESTable.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/LocalServices/HomeRules.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Row = GameData::Row;

namespace {

// The values of a piece's Location. Harvest in the home rules compares with the same text as
// kHouse, so the two must change together.
constexpr char kInventory[] = "Inven", kHouse[] = "barrack";

// Null for a guid the family doesn't have. The pointer leads into the furniture list and mustn't
// be kept once pieces are added.
BarrackFurniture* FindPiece(Account& account, uint64_t guid) { return Find(account.Progress.Furniture, guid, &BarrackFurniture::Guid); }

// How many more of it the family may have; as many as one buys at once where nothing limits it.
int32_t RoomFor(const Account& account, const GameData& data, const Row& furniture) {
  const int32_t familyLevel = PureFormula::Pure::CalcFamilyLevel(&data.Table("Exp"), static_cast<double>(account.Family.Exp));
  const int32_t limit = ServiceCommon::Util::BarrackUtil::LimitCount(*data.Table("Furniture").Get(furniture.ClassId), familyLevel);
  // A limit below 1 means that there is none.
  if (limit < 1) return 99;
  // Pieces in the house and in the inventory count alike. With a limit of 5, owning 3 leaves room
  // for 2, and owning 6 gives 0 instead of -1.
  const auto owned = std::ranges::count(account.Progress.Furniture, furniture.ClassId, &BarrackFurniture::ClassId);
  return std::max(limit - static_cast<int32_t>(owned), 0);
}

// The furniture that a package would give the family now, as its popup lists it.
Goods GoodsOf(const Account& account, const GameData& data, const Row& package) {
  Goods goods = GoodsIn(data, package, "Goods", GoodsKind::Furniture);
  // Pieces marked NotSale go first, so they are neither given nor counted in the price.
  std::erase_if(goods, [&](const Good& good) { return data.Find("Furniture", good.ClassId)->Bool("NotSale"); });
  for (Good& good : goods) {
    const Row& furniture = *data.Find("Furniture", good.ClassId);
    good.Count = std::max<int64_t>(good.Count, 0);
    // Only furniture with a limit of its own is cut down: a package of 3 with room for 1 gives 1.
    // Without this condition, RoomFor's 99 would cap furniture that has no limit.
    if (furniture.Int("LimitCount") > 0) good.Count = std::min<int64_t>(good.Count, RoomFor(account, data, furniture));
  }
  return goods;
}
// Adds up the counts that GoodsOf has already cut, so the family doesn't pay for pieces it can't
// have. The discount applies to the sum, and a fraction is dropped: 150 at a DiscountRate of 25 is
// 112.5 and costs 112.
int64_t PriceOf(const GameData& data, const Row& package, const Goods& goods) {
  int64_t sum = 0;
  for (const Good& good : goods) sum += good.Count * data.Find("Furniture", good.ClassId)->Int("CostTP");
  return static_cast<int64_t>((100 - package.Int("DiscountRate")) * 0.01 * static_cast<double>(sum));
}

// Ends an improvement, either because its time is over or because the family pays to skip the
// wait. The level rises only here, and a refusal changes nothing.
BarrackInteriorUpgradeCompleteResponse::ResultCode Complete(Account& account, const GameData& data, uint64_t guid, bool isPaid) {
  using enum BarrackInteriorUpgradeCompleteResponse::ResultCode;
  BarrackFurniture* piece = FindPiece(account, guid);
  const DateTime* end = account.Progress.FurnitureUpgrades.Find(guid);
  // Without an end time no improvement is under way, even if the piece exists.
  if (!piece || !end) return NOT_FOUND_OBJECT;
  const Row* level = FurnitureLevelOf(data, *piece);
  // The price is that of the level being left, so the row is looked up before Level goes up.
  if (isPaid && !PayCash(account, level ? level->Int("CostTP") : 0)) return SHORTAGE_TP;
  if (!isPaid && DateTime::UtcNow() < *end) return NOT_YET_COMPLETE;
  // With the end time gone, a second request for the same improvement finds nothing to complete.
  account.Progress.FurnitureUpgrades.Remove(guid);
  ++piece->Level;
  piece->ProductFlowTimeSec = SecondsNow();  // it makes nothing meanwhile, and begins anew
  return OK;
}

}  // namespace

// The furniture's Level text names a group of rows, and the one whose Condition equals the piece's
// level is taken. A level beyond the last row gives null too, which is how the upgrade rule
// notices that a piece can't be improved further.
const Row* FurnitureLevelOf(const GameData& data, const BarrackFurniture& piece) {
  const Row* furniture = data.Find("Furniture", piece.ClassId);
  for (const Row* level : data.OfCategory("Furniture_Level", furniture ? furniture->Text("Level") : ""))
    if (level->Int("Condition") == piece.Level) return level;
  return nullptr;
}

// Each piece becomes an entry of its own with its own guid, as furniture doesn't stack. New pieces
// start in the inventory and are also appended to created for the answer. A count of 0 adds none.
// Pointers into the furniture list mustn't be used after this.
void WebGameServer::AddFurniture(Account& account, int32_t classId, int32_t count, Seq<BarrackFurniture>& created) {
  CountAchievements(account, options_.Data, "BarrackShop", count);
  for (; count > 0; --count) {
    BarrackFurniture piece;
    piece.Guid = NextGuid();
    piece.ClassId = classId;
    piece.Location = kInventory;
    account.Progress.Furniture.Add(piece);
    created.Add(piece);
  }
}

void WebGameServer::AddHouseRules() {
  AddHomeRules(*this, options_.Data, state_.GuestBooks);
  // The shop.
  On<FurnitureShopListGet>([this](Account& account, const FurnitureShopListGet&) {
    FurnitureShopListGet::Response answer;
    // The room is worked out for this family at this moment, so it changes with its level and with
    // what it owns.
    for (const Row* row : options_.Data.All("Furniture")) answer.furnitures.Add({row->ClassId, RoomFor(account, options_.Data, *row)});
    for (const Row* row : options_.Data.All("Furniture_Shop")) {
      const int32_t* bought = account.Progress.FurniturePackages.Find(row->ClassId);
      answer.PackageItems.Add({.PackageId = row->ClassId, .PurchaseCount = bought ? *bought : 0});
    }
    return answer;
  });
  On<FurnitureShopBuy>([this](Account& account, const FurnitureShopBuy& request) {
    using enum FurnitureShopBuy::Response::ErrorCode;
    FurnitureShopBuy::Response answer;
    const Row* row = options_.Data.Find("Furniture", request.FurnitureId);
    // The order matters: PayFor takes the money as it's asked, so it's reached only when the
    // furniture exists and the amount fits. Ok therefore means that it's already paid, and Give
    // below must follow.
    answer.Error = !row                                                                           ? NotFoundObject
                   : request.Amount < 1 || request.Amount > RoomFor(account, options_.Data, *row) ? CanNotBuy
                   : PayFor(account, options_.Data, *row, request.Amount)                         ? Ok
                                                                                                  : SHORTAGE_TP;
    // A refusal too answers with an empty list and not a null one.
    answer.CreateFurnitures = empty;
    if (answer.Error == Ok)
      answer.CreateFurnitures = Give(account, {{.Kind = GoodsKind::Furniture, .ClassId = row->ClassId, .Count = request.Amount}}).Furniture;
    answer.CurrentCash = account.Family.CurrentCash;
    return answer;
  });
  On<FurniturePackageShopBuy>([this](Account& account, const FurniturePackageShopBuy& request) {
    using enum FurniturePackageShopBuy::Response::ErrorCode;
    FurniturePackageShopBuy::Response answer;
    const Row* row = options_.Data.Find("Furniture_Shop", request.PackageId);
    if (!row) return answer.Error = InvalidPackageId, answer;
    // A reference into the account, so that the increment below is stored.
    auto& purchases = account.Progress.FurniturePackages.Edit()[row->ClassId];
    // The same list is priced and then given, so what is paid always matches what arrives.
    const Goods goods = GoodsOf(account, options_.Data, *row);
    const int64_t price = PriceOf(options_.Data, *row, goods);
    const bool isOnSale = PureFormula::ShopUtil::Display(DateTime::UtcNow(), options_.Data.Table("Furniture_Shop").Get(row->ClassId));
    // Payment again comes last, after the sale period, the purchase limit and the price. A price
    // below 1 also catches a package of which nothing is left, because the family already has as
    // many of its pieces as it may.
    answer.Error = !isOnSale                                                ? InvalidDisplayTime
                   : purchases >= row->Int("PurchaseLimitCount")            ? InvalidPurchaseCount
                   : price < 1                                              ? InvalidGoods
                   : PayCash(account, price, row->Bool("IsPurchaseCashTP")) ? Ok
                                                                            : FailedNotEnoughTP;
    answer.CreateFurnitures = empty;
    if (answer.Error == Ok) {
      ++purchases;
      answer.CreateFurnitures = Give(account, goods).Furniture;
    }
    answer.PackageId = row->ClassId;
    answer.PurchaseCount = purchases;
    answer.CurrentCash = account.Family.CurrentCash;
    return answer;
  });

  // In the house, and back.
  On<FurniturePlacement>([](Account& account, const FurniturePlacement& request) {
    // The request may come without an Adornment, which is answered like an unknown piece.
    BarrackFurniture* piece = request.Adornment ? FindPiece(account, request.Adornment->Guid) : nullptr;
    if (!piece) return FurniturePlacement::Response{FurniturePlacement::Response::ErrorCode::NotFoundObject};
    piece->Location = kHouse;
    piece->X = request.Adornment->X;
    piece->Y = request.Adornment->Y;
    piece->Place = request.Adornment->Place;
    piece->Direction = request.Adornment->Direction;
    // Time spent in the inventory doesn't count as production. The clock also starts over for a
    // piece that is only moved within the house.
    piece->ProductFlowTimeSec = SecondsNow();
    return FurniturePlacement::Response{FurniturePlacement::Response::ErrorCode::Ok};
  });
  On<BarrackInteriorWithdraw>([](Account& account, const BarrackInteriorWithdraw& request) {
    using enum BarrackInteriorPlacementOrWithdrawResponse::ResultCode;
    BarrackInteriorPlacementOrWithdrawResponse answer{.result = Ok};
    for (const auto& asked : request.Furnitures) {
      BarrackFurniture* piece = FindPiece(account, asked.Guid);
      // Each piece is judged by itself: those that can go back do so, and the others are listed in
      // Errors under their guid with the reason. A piece being improved stays where it is.
      const auto result = !piece ? NotFoundObject : account.Progress.FurnitureUpgrades.contains(asked.Guid) ? DoingUpgrade : Ok;
      if (result == Ok) {
        piece->Location = kInventory;
      } else {
        answer.result = HaveSomeError;
        answer.Errors.Set(asked.Guid, result);
      }
    }
    return answer;
  });

  // Improvements.
  On<BarrackInteriorUpgrade>([this](Account& account, const BarrackInteriorUpgrade& request) {
    using enum BarrackInteriorUpdateResponse::ResultCode;
    const BarrackFurniture* piece = FindPiece(account, request.objectGuid);
    const Row* level = piece ? FurnitureLevelOf(options_.Data, *piece) : nullptr;
    if (!level) return BarrackInteriorUpdateResponse{NOT_FOUND_OBJECT};
    if (account.Progress.FurnitureUpgrades.contains(piece->Guid)) return BarrackInteriorUpdateResponse{BeOnLevelUp};
    // The next level is tried on a copy, since the stored piece must keep its level until Complete
    // raises it.
    BarrackFurniture better = *piece;
    ++better.Level;
    if (!FurnitureLevelOf(options_.Data, better)) return BarrackInteriorUpdateResponse{ALREADY_MAX_LEVEL};
    // Duration is in minutes and belongs to the current level's row. Nothing is paid at the start;
    // only skipping the wait costs something.
    account.Progress.FurnitureUpgrades.Set(piece->Guid, DateTime::UtcNow().AddMinutes(level->Int("Duration")));
    return BarrackInteriorUpdateResponse{OK};
  });
  On<BarrackInteriorUpgradeComplete>([this](Account& account, const BarrackInteriorUpgradeComplete& request) {
    const auto result = Complete(account, options_.Data, request.objectGuid, false);
    return BarrackInteriorUpgradeCompleteResponse{result, account.Family.CurrentCash};
  });
  On<BarrackInteriorUpgradeCashComplete>([this](Account& account, const BarrackInteriorUpgradeCashComplete& request) {
    // Kept as a statement of its own, so that the cash in the answer is read after the payment.
    const auto result = Complete(account, options_.Data, request.objectGuid, true);
    return BarrackInteriorUpgradeCompleteResponse{result, account.Family.CurrentCash};
  });
  On<BarrackInteriorUpgradeCancel>([](Account& account, const BarrackInteriorUpgradeCancel& request) {
    using enum BarrackInteriorUpgradeCancelResponse::ErrorCode;
    BarrackFurniture* piece = FindPiece(account, request.ObjectGuid);
    // Must be known before the entry is removed, as nothing would tell afterwards whether there
    // was an improvement to cancel.
    const bool isUnderWay = piece && account.Progress.FurnitureUpgrades.contains(request.ObjectGuid);
    account.Progress.FurnitureUpgrades.Remove(request.ObjectGuid);
    if (isUnderWay) piece->ProductFlowTimeSec = SecondsNow();
    return BarrackInteriorUpgradeCancelResponse{isUnderWay ? Ok : NotFoundObject};
  });
}

}  // namespace LocalServices

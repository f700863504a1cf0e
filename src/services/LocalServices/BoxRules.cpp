#include "services/LocalServices/BoxRules.h"

#include <cmath>
#include <optional>

#include "base/Numbers.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/StringParserNew.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Row = GameData::Row;

static constexpr int32_t kStarShard = 10301;  // given in place of a drawn partner that the family has already

// Adds so many of the category to those that were drawn, by their rates, which may be parts of a percent.
static void Draw(const GameData& data, std::string_view category, int32_t count, std::vector<int32_t>& drawn) {
  constexpr double kParts = 10000;
  std::vector<std::pair<int32_t, int32_t>> rates;
  int32_t sum = 0;
  for (const Row* row : data.OfCategory("GachaDropTable", category)) {
    double rate = 0;
    TryParse(row->Text("Rate"), rate);
    sum += rates.emplace_back(row->Int("ItemId"), static_cast<int32_t>(std::lround(rate * kParts))).second;
  }
  if (sum <= 0) return;
  for (; count > 0; --count) {
    int32_t at = Util::RAND::RangeInt(0, sum);
    for (const auto& [item, rate] : rates) {
      if ((at -= rate) >= 0) continue;
      drawn.push_back(item);
      break;
    }
  }
}
static std::vector<int32_t> Draw(const GameData& data, const Row& box, const char* count, const char* category) {
  std::vector<int32_t> drawn;
  Draw(data, box.Text(category), box.Int(count), drawn);
  Draw(data, box.Text("BonusGroupCategory"), box.Int("BonusCount"), drawn);
  return drawn;
}

// Takes the family items of a price, and returns the rest of the stacks.
static bool PayItem(const GameData& data, Account& account, std::string_view cost, Seq<DbFamilyItem>& left) {
  const auto [name, count] = Util::StringParserNew::ToStringInt(cost);
  const Row* row = data.Find("FamilyItem", name);
  DbFamilyItem* item = row ? Find(account.Family.FamilyItems, row->ClassId, &DbFamilyItem::ClassId) : nullptr;
  if (!item || item->StackCount < count) return false;
  item->StackCount -= count;
  left.Add(*item);
  return true;
}
// False if it isn't enough.
static bool PayFor(const GameData& data, Account& account, const Row& box, Seq<DbFamilyItem>& left) {
  if (box.Text("CostType") == "TP") return PayCash(account, box.Int("CostTP"), box.Text("IsPurchaseCashTP") == "true");
  if (box.Text("CostType") == "GameMoney") return Pay(account, box.Int("CostGameMoney"));
  return PayItem(data, account, box.Text("CostFamilyItem"), left);
}
// A buff may open it for nothing, once a day; here is what becomes of that buff.
static Ref<FamilyBuffData> OpenedFree(const GameData& data, Account& account, const Row& box) {
  const Row* row = data.Find("FamilyBuff", box.Text("CheckFamilyBuffName"));
  FamilyBuffData* buff = row ? Find(account.Family.FamilyBuffList, row->ClassId, &FamilyBuffData::ClassId) : nullptr;
  const DateTime begin(1970, 1, 1), now = DateTime::Now();
  if (!buff || begin.AddSeconds(buff->ExtraValue) >= now.Date()) return nullptr;
  buff->ExtraValue = static_cast<int32_t>((now - begin).TotalSeconds());
  return Ref<FamilyBuffData>::New(*buff);
}
static DbFamilyItem Console(Account& account) {
  DbFamilyItem& item = FindOrAdd(account.Family.FamilyItems, kStarShard, &DbFamilyItem::ClassId);
  ++item.StackCount;
  return item;
}
static FellowData NewFellow(int32_t id) {
  FellowData fellow;
  fellow.ClassId = id, fellow.Level = fellow.Rank = 1, fellow.Stamina = 100;
  return fellow;
}

// Null if it says nothing, else that moment.
static std::optional<DateTime> TimeIn(const Row& schedule, std::string_view column) {
  DateTime time;
  if (!TryParse(schedule.Text(column), time)) return {};
  return time.ToUniversalTime();
}
// As the client reckons: without both ends it is always open.
static bool IsOpen(const Row& schedule) {
  const auto open = TimeIn(schedule, "OpenDateTime"), close = TimeIn(schedule, "CloseDateTime");
  const DateTime now = DateTime::UtcNow();
  return !open || !close || (*open <= now && now <= *close);
}
// Null if there is none, or it isn't open now. A box stands in the category of its schedule.
static const Row* FindBox(const GameData& data, std::string_view table, int32_t id) {
  const Row* box = data.Find(table, id);
  const Row* schedule = box ? data.Find("GachaScheduling", box->Category) : nullptr;
  return schedule && !IsOpen(*schedule) ? nullptr : box;
}

void AddBoxRules(WebGameServer& server, const GameData& data, const GiveItem& give) {
  server.On<LoadGachaList>([&data](Account&, const LoadGachaList&) {
    LoadGachaList::Response answer;
    for (const Row* row : data.All("GachaScheduling")) {
      if (!IsOpen(*row)) continue;
      LoadGachaList::Response::Gacha schedule{.GachaType = row->Text("GachaType"),
                                              .GachaSchedulingId = row->ClassId,
                                              .PickUpClassName = row->Text("PickUpClassName"),
                                              .CloseUtcTime = TimeIn(*row, "CloseDateTime"),
                                              .MainTarget = row->Text("MainTarget"),
                                              .Banner = row->Text("Banner"),
                                              .QuorraScale = "(75,75,75)",
                                              .QuorraPos = "(0,0,0)",
                                              .Name = row->Text("Name")};
      for (const Row* box : data.OfCategory(row->Text("GachaType"), row->ClassName)) schedule.BoxList.Add(box->ClassId);
      answer.GachaList.Set(row->ClassName, schedule);
    }
    return answer;
  });

  server.On<LootBoxRequest>([&data, give](Account& account, const LootBoxRequest& request) {
    using enum LootBoxRequest::Response::ResultCode;
    LootBoxRequest::Response answer{.Created = empty, .Updated = empty};
    const Row* box = FindBox(data, "LootBox", request.LootBoxId);
    Seq<DbFamilyItem> left{empty};
    answer.Result = !box                                ? InvalidRequest
                    : PayFor(data, account, *box, left) ? Success
                    : box->Text("CostType") == "TP"     ? NotEnoughTp
                                                        : NotEnoughGamemoney;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.CurrentCash = CashOf(account);
    if (answer.Result != Success) return answer;
    answer.Rewarded = empty;
    for (const int32_t item : Draw(data, *box, "LootBoxCount", "LootBoxGroupCategory")) {
      answer.Rewarded.Add(item);
      give(account, item, answer.Created, answer.Updated);
    }
    return answer;
  });

  server.On<QueryVidaruBoxOpen>([&data](Account& account, const QueryVidaruBoxOpen& command) {
    using enum QueryVidaruBoxOpen::Response::ResultCode;
    auto answer = Granted<QueryVidaruBoxOpen::Response>();
    const Row* box = FindBox(data, "VidaruBox", command.VidaruBoxId);
    answer.UpdatedBuffData = box ? OpenedFree(data, account, *box) : nullptr;
    if (!box || !(answer.UpdatedBuffData || PayFor(data, account, *box, answer.UpdatedFamilyItems))) {
      answer.Result = !box ? InvalidRequest : box->Text("CostType") == "TP" ? NotEnoughTP : NotEnoughItem;
      return answer;
    }
    answer.CurrentCash = CashOf(account);
    for (const int32_t id : Draw(data, *box, "Count", "VidaruBoxGroupCategory")) {
      const bool isKnown = Find(account.Family.FamilyVidarus, id, &DbFamilyVidaru::ClassId);
      answer.GachaList.Add({id, isKnown, isKnown ? kStarShard : 0});
      if (isKnown)
        answer.UpdatedFamilyItems.Add(Console(account));
      else
        answer.CreateVidarus.Add(account.Family.FamilyVidarus.Add({.ClassId = id, .Rank = 1}));
    }
    return answer;
  });

  server.On<FellowLootBoxRequest>([&data](Account& account, const FellowLootBoxRequest& request) {
    using enum FellowLootBoxRequest::Response::ResultCode;
    FellowLootBoxRequest::Response answer{.CurrentFamilyItems = empty, .GachaResult = empty};
    const Row* box = FindBox(data, "FellowBox", request.FellowBoxId);
    answer.UpdatedBuffData = box ? OpenedFree(data, account, *box) : nullptr;
    answer.Result = !box                                                                               ? NotFoundFellowBox
                    : answer.UpdatedBuffData || PayFor(data, account, *box, answer.CurrentFamilyItems) ? Success
                    : box->Text("CostType") == "TP"                                                    ? NotEnoughTp
                                                                                                       : NotEnoughCostItem;
    if (answer.Result != Success) return answer;
    answer.CurrentCash = CashOf(account);
    for (const int32_t id : Draw(data, *box, "Count", "GroupCategory")) {
      if (Find(account.Family.FamilyFellows, id, &FellowData::ClassId)) {
        answer.CurrentFamilyItems.Add(Console(account));
        answer.GachaResult.Add({.ClassId = id, .RankUpItem = kStarShard});
      } else {
        answer.GachaResult.Add({.ClassId = id, .Fellow = Ref<FellowData>::New(account.Family.FamilyFellows.Add(NewFellow(id)))});
      }
    }
    answer.FellowTotalCount = static_cast<int32_t>(account.Family.FamilyFellows.size());
    return answer;
  });

  server.On<PickUpTrade>([&data](Account& account, const PickUpTrade& request) {
    using enum PickUpTrade::Response::ErrorCode;
    PickUpTrade::Response answer;
    const Row* target = data.Find("PickUpGroupCategory", request.PickUpId);
    const int32_t id = target ? target->Int("TargetId") : 0;
    const bool isFellow = target && target->Text("Type") == "Fellow";
    const bool isKnown = isFellow ? Find(account.Family.FamilyFellows, id, &FellowData::ClassId) != nullptr
                                  : Find(account.Family.FamilyVidarus, id, &DbFamilyVidaru::ClassId) != nullptr;
    answer.Error = !target                                                                      ? DataFail
                   : isKnown                                                                    ? AlreadyHave
                   : PayItem(data, account, target->Text("CostFamilyItem"), answer.FamilyItems) ? Ok
                                                                                                : NotEnoughCount;
    if (answer.Error != Ok) return answer;
    if (isFellow)
      answer.Fellow = Ref<FellowData>::New(account.Family.FamilyFellows.Add(NewFellow(id)));
    else
      answer.Vidaru = Ref<DbFamilyVidaru>::New(account.Family.FamilyVidarus.Add({.ClassId = id, .Rank = 1}));
    return answer;
  });
}

}  // namespace LocalServices

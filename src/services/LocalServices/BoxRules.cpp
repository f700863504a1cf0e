#include "services/LocalServices/BoxRules.h"

#include <cmath>
#include <optional>

#include "base/Numbers.h"
#include "foundation/Util/RAND.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Row = GameData::Row;

// One of the drawn kind: by its name, as the screen lists it, or else by its number.
static Good GoodOf(const GameData& data, GoodsKind kind, const Row& drop) {
  const Row* named = data.Find(EnumName(kind), drop.Text("TargetClassName"));
  return {.Kind = kind, .ClassId = named ? named->ClassId : drop.Int("ItemId")};
}
// Adds so many of the category to those that were drawn, by their rates, which may be parts of a percent.
static void Draw(const GameData& data, GoodsKind kind, std::string_view category, int32_t count, Goods& drawn) {
  constexpr double kParts = 10000;
  std::vector<std::pair<Good, int32_t>> rates;
  int32_t sum = 0;
  for (const Row* row : data.OfCategory("GachaDropTable", category)) {
    double rate = 0;
    TryParse(row->Text("Rate"), rate);
    sum += rates.emplace_back(GoodOf(data, kind, *row), static_cast<int32_t>(std::lround(rate * kParts))).second;
  }
  if (sum <= 0) return;
  for (; count > 0; --count) {
    int32_t at = Util::RAND::RangeInt(0, sum);
    for (const auto& [good, rate] : rates) {
      if ((at -= rate) >= 0) continue;
      drawn.push_back(good);
      break;
    }
  }
}
static Goods Draw(const GameData& data, GoodsKind kind, const Row& box, const char* count, const char* category) {
  Goods drawn;
  Draw(data, kind, box.Text(category), box.Int(count), drawn);
  Draw(data, kind, box.Text("BonusGroupCategory"), box.Int("BonusCount"), drawn);
  return drawn;
}

// Null if it says nothing, else that moment.
static std::optional<DateTime> TimeIn(const Row& schedule, std::string_view column) {
  DateTime time;
  if (!TryParse(schedule.Text(column), time)) return {};
  return time.ToUniversalTime();
}
// Null if there is none, or it isn't open now. A box stands in the category of its schedule.
static const Row* FindBox(const GameData& data, std::string_view table, int32_t id) {
  const Row* box = data.Find(table, id);
  const Row* schedule = box ? data.Find("GachaScheduling", box->Category) : nullptr;
  return schedule && !IsOpen(*schedule) ? nullptr : box;
}

// A pick-up is on sale as long as one of the schedules that show it.
static bool IsOnSale(const GameData& data, const Row& pickUp) {
  bool isShown = false;
  for (const Row* schedule : data.All("GachaScheduling")) {
    if (schedule->Text("PickUpClassName") != pickUp.Category) continue;
    if (IsOpen(*schedule)) return true;
    isShown = true;
  }
  return !isShown;
}

// The family item that came in place of a partner whom the family has. 0 for a new one.
static int32_t InPlace(const Given& given) { return given.FamilyItems.empty() ? 0 : given.FamilyItems[0].ClassId; }

void AddBoxRules(WebGameServer& server, const GameData& data) {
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

  server.On<LootBoxRequest>([&server, &data](Account& account, const LootBoxRequest& request) {
    using enum LootBoxRequest::Response::ResultCode;
    LootBoxRequest::Response answer{.Created = empty, .Updated = empty};
    const Row* box = FindBox(data, "LootBox", request.LootBoxId);
    if (!box) return answer.Result = InvalidRequest, answer;
    const Paid paid = PayFor(account, data, *box);
    answer.Result = paid ? Success : paid.Missing == Lack::TP ? NotEnoughTp : NotEnoughGamemoney;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.CurrentCash = CashOf(account);
    if (!paid) return answer;
    const Goods drawn = Draw(data, GoodsKind::Item, *box, "LootBoxCount", "LootBoxGroupCategory");
    answer.Rewarded = empty;
    for (const Good& item : drawn) answer.Rewarded.Add(item.ClassId);
    const Given given = server.Give(account, drawn);
    answer.Created = given.CreatedItems;
    answer.Updated = given.UpdatedItems;
    return answer;
  });

  server.On<QueryVidaruBoxOpen>([&server, &data](Account& account, const QueryVidaruBoxOpen& command) {
    using enum QueryVidaruBoxOpen::Response::ResultCode;
    auto answer = Granted<QueryVidaruBoxOpen::Response>();
    const Row* box = FindBox(data, "VidaruBox", command.VidaruBoxId);
    if (!box) return answer.Result = InvalidRequest, answer;
    const Paid paid = PayFor(account, data, *box);
    answer.Result = paid ? Success : paid.Missing == Lack::TP ? NotEnoughTP : NotEnoughItem;
    if (!paid) return answer;
    answer.UpdatedBuffData = paid.FreeBy;
    answer.UpdatedFamilyItems = paid.FamilyItems;
    answer.CurrentCash = CashOf(account);
    for (const Good& vidaru : Draw(data, GoodsKind::Vidaru, *box, "Count", "VidaruBoxGroupCategory")) {
      const Given given = server.Give(account, {vidaru});
      answer.GachaList.Add({vidaru.ClassId, given.Vidarus.empty(), InPlace(given)});
      for (const DbFamilyVidaru& joined : given.Vidarus) answer.CreateVidarus.Add(joined);
      for (const DbFamilyItem& item : given.FamilyItems) answer.UpdatedFamilyItems.Add(item);
    }
    return answer;
  });

  server.On<FellowLootBoxRequest>([&server, &data](Account& account, const FellowLootBoxRequest& request) {
    using enum FellowLootBoxRequest::Response::ResultCode;
    FellowLootBoxRequest::Response answer{.CurrentFamilyItems = empty, .GachaResult = empty};
    const Row* box = FindBox(data, "FellowBox", request.FellowBoxId);
    if (!box) return answer.Result = NotFoundFellowBox, answer;
    const Paid paid = PayFor(account, data, *box);
    answer.Result = paid ? Success : paid.Missing == Lack::TP ? NotEnoughTp : NotEnoughCostItem;
    if (!paid) return answer;
    answer.UpdatedBuffData = paid.FreeBy;
    answer.CurrentFamilyItems = paid.FamilyItems;
    answer.CurrentCash = CashOf(account);
    for (const Good& fellow : Draw(data, GoodsKind::Fellow, *box, "Count", "GroupCategory")) {
      const Given given = server.Give(account, {fellow});
      auto& drawn = answer.GachaResult.Add({.ClassId = fellow.ClassId, .RankUpItem = InPlace(given)});
      if (!given.Fellows.empty()) drawn.Fellow = Ref<FellowData>::New(given.Fellows[0]);
      for (const DbFamilyItem& item : given.FamilyItems) answer.CurrentFamilyItems.Add(item);
    }
    answer.FellowTotalCount = static_cast<int32_t>(account.Family.FamilyFellows.size());
    return answer;
  });

  server.On<PickUpTrade>([&server, &data](Account& account, const PickUpTrade& request) {
    using enum PickUpTrade::Response::ErrorCode;
    PickUpTrade::Response answer;
    const Row* row = data.Find("PickUpGroupCategory", request.PickUpId);
    const Row* target = row ? data.Find(row->Text("Type"), row->Text("Name")) : nullptr;
    const bool isFellow = row && row->Text("Type") == "Fellow";
    if (!target || !(isFellow || row->Text("Type") == "Vidaru") || !IsOnSale(data, *row)) return answer.Error = DataFail, answer;
    const bool isKnown = isFellow ? Find(account.Family.FamilyFellows, target->ClassId, &FellowData::ClassId) != nullptr
                                  : Find(account.Family.FamilyVidarus, target->ClassId, &DbFamilyVidaru::ClassId) != nullptr;
    if (isKnown) return answer.Error = AlreadyHave, answer;
    const Paid paid = PayFor(account, data, *row);
    if (!paid) return answer.Error = NotEnoughCount, answer;
    answer.Error = Ok;
    answer.FamilyItems = paid.FamilyItems;
    const Given given = server.Give(account, {{.Kind = isFellow ? GoodsKind::Fellow : GoodsKind::Vidaru, .ClassId = target->ClassId}});
    if (!given.Fellows.empty()) answer.Fellow = Ref<FellowData>::New(given.Fellows[0]);
    if (!given.Vidarus.empty()) answer.Vidaru = Ref<DbFamilyVidaru>::New(given.Vidarus[0]);
    return answer;
  });
}

}  // namespace LocalServices

// The family's rewards for attending each day, and for resting.
#include "data/IES/IESTable.h"
#include "rules/PureFormula/DailyEventUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;

void WebGameServer::AddEventRules() {
  On<UserEventList>([this](Account& account, const UserEventList&) {
    Seq<FamilyEventStatus> events{empty};
    // Lists each event in the table, open or not; whether it is open is tested when the reward is
    // asked for.
    for (const auto* event : options_.Data.All("DailyEvents")) {
      // An event that was never cleared counts as cleared 30 days ago.
      const EventProgress* known = Find(account.Progress.Events, event->ClassId, &EventProgress::EventId);
      // The time is sent as negative seconds: a clear one hour ago gives -3600, and an event
      // without an entry gives -2592000.
      const double since = known ? (DateTime::Now() - known->ClearedAt).TotalSeconds() : 30 * 24 * 3600;
      events.Add({event->ClassId, known ? known->ClearCount : 0, -static_cast<int32_t>(since)});
    }
    return events;
  });
  // The one that the board shows as the next.
  On<UserEventReward>([this](Account& account, const UserEventReward& request) {
    using enum UserEventReward::Response::ResultCode;
    namespace Rules = PureFormula::DailyEventUtil;
    UserEventReward::Response answer{.EventId = request.EventId, .Created = empty, .Updated = empty};
    const auto event = options_.Data.Table("DailyEvents").TryGet(request.EventId);
    std::vector<Goods> rewards;
    // Rows that name no item are left out, and the index of the next reward counts what remains.
    // With rows A, empty and B, index 1 is B.
    for (const auto* row : options_.Data.OfCategory("DailyEventsRewards", event ? event->GetStringOrDefault("RewardCategory") : Str("")))
      if (const Goods goods = GoodsIn(options_.Data, *row, "ItemReward", GoodsKind::Item); !goods.empty()) rewards.push_back(goods);
    if (!event || rewards.empty()) return answer.Result = FailedInvalidParameters, answer;
    if (!Rules::IsOpen(*event)) return answer.Result = FailedInvalidEventDateTime, answer;
    // The entry is made only once the event is known to exist, to have rewards and to be open, so
    // a bad request leaves none behind.
    EventProgress& known = FindOrAdd(account.Progress.Events, request.EventId, &EventProgress::EventId);
    // Calendar days count, not 24 hours: after a clear at 23:50 the next one is possible at 00:10.
    if (known.ClearedAt.Date() == DateTime::Now().Date()) return answer.Result = FailedAlreadyAttendanceToday, answer;
    // The clears that count can differ from the stored number, and they decide both the reward and
    // the new count. If 0 count, the store holds 1 afterwards, whatever it held before. This needs
    // the old ClearedAt, so the time is set further down.
    const int32_t count = static_cast<int32_t>(rewards.size()), clears = Rules::ClearsThatCount(*event, known.ClearCount, known.ClearedAt),
                  next = Rules::NextReward(*event, clears, count);
    // Keeps the index within the list before it is used below.
    if (next < 0 || next >= count) return answer.Result = FailedInvalidRewardType, answer;

    const Given given = Give(account, rewards[static_cast<size_t>(next)]);
    answer.Created = given.CreatedItems;
    answer.Updated = given.UpdatedCounts();
    known.ClearedAt = DateTime::Now();
    answer.UpdateValue = known.ClearCount = clears + 1;
    return answer;
  });
  // Gives all rewards that the points suffice for, and takes the points.
  On<GetRestPointReward>([this](Account& account, const GetRestPointReward&) {
    Goods goods;
    int32_t& points = account.Family.RestPoint;
    for (const auto* reward : options_.Data.All("RestPointReward")) {
      // Each reward is measured against the full points, not against what others leave. With 100
      // points, rewards for 50 and for 100 both come.
      if (reward->Int("UsePoint") > points) continue;
      const std::string_view type = reward->Text("Type");
      if (type == "Item" || type == "FamilyItem")
        goods += GoodsIn(options_.Data, *reward, "RewardValue", type == "Item" ? GoodsKind::Item : GoodsKind::FamilyItem);
      else
        goods.push_back({.Kind = GoodsKind::GameMoney, .Count = reward->Int("RewardValue")});
    }
    // All points go, even those beyond the dearest reward: 120 become 0. If no reward was within
    // reach, they stay and can grow further.
    if (!goods.empty()) points = 0;
    const Given given = Give(account, goods);
    return GetRestPointReward::Response{.CurrentGameMoney = account.Family.CurrentGameMoney,
                                        .RewardFamilyItem = given.FamilyItems,
                                        .RewardUpdatedItems = given.UpdatedItems,
                                        .RewardCreatedItems = given.CreatedItems};
  });
}

}  // namespace LocalServices

// The family's rewards for attending each day, and for resting.
#include "foundation/Util/StringParserNew.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;

void WebGameServer::AddEventRules() {
  On<UserEventList>([this](Account& account, const UserEventList&) {
    Seq<FamilyEventStatus> events{empty};
    for (const auto* event : options_.Data.All("DailyEvents")) {
      // An event that was never cleared counts as cleared 30 days ago.
      const EventProgress* known = Find(account.Progress.Events, event->ClassId, &EventProgress::EventId);
      const double since = known ? (DateTime::Now() - known->ClearedAt).TotalSeconds() : 30 * 24 * 3600;
      events.Add({event->ClassId, known ? known->ClearCount : 0, -static_cast<int32_t>(since)});
    }
    return events;
  });
  On<UserEventReward>([this](Account& account, const UserEventReward& request) {
    using enum UserEventReward::Response::ResultCode;
    UserEventReward::Response answer{.EventId = request.EventId, .Created = empty, .Updated = empty};
    const auto* event = options_.Data.Find("DailyEvents", request.EventId);
    const auto rewards = options_.Data.OfCategory("DailyEventsRewards", event ? event->Text("RewardCategory") : "");
    if (!event || rewards.empty()) return answer.Result = FailedInvalidParameters, answer;
    EventProgress& known = FindOrAdd(account.Progress.Events, request.EventId, &EventProgress::EventId);
    if (known.ClearedAt.Date() == DateTime::Now().Date()) return answer.Result = FailedAlreadyAttendanceToday, answer;
    if (known.ClearCount >= static_cast<int32_t>(rewards.size()) && event->Text("RewardType") == "Once")
      return answer.Result = FailedInvalidRewardType, answer;

    const auto [name, count] = Util::StringParserNew::ToStringInt(rewards[known.ClearCount % rewards.size()]->Text("ItemReward"), 1);
    Seq<DbItemObject> updated{empty};
    if (const auto* item = options_.Data.Find("Item", name)) Gain(account, item->ClassId, count, answer.Created, updated);
    for (const DbItemObject& item : updated) answer.Updated.Set(item.Guid, item.StackCount());
    known.ClearedAt = DateTime::Now();
    answer.UpdateValue = ++known.ClearCount;
    return answer;
  });
  // Gives all rewards that the points suffice for, and takes the points.
  On<GetRestPointReward>([this](Account& account, const GetRestPointReward&) {
    GetRestPointReward::Response answer{.RewardFamilyItem = empty, .RewardUpdatedItems = empty, .RewardCreatedItems = empty};
    int32_t& points = account.Family.RestPoint;
    for (const auto* reward : options_.Data.All("RestPointReward")) {
      if (reward->Int("UsePoint") > points) continue;
      if (reward->Text("Type") == "GameMoney") account.Family.CurrentGameMoney += reward->Int("RewardValue");
      if (reward->Text("Type") != "Item") continue;
      const auto [name, count] = Util::StringParserNew::ToStringInt(reward->Text("RewardValue"), 1);
      if (const auto* item = options_.Data.Find("Item", name))
        Gain(account, item->ClassId, count, answer.RewardCreatedItems, answer.RewardUpdatedItems);
    }
    points = 0;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
}

}  // namespace LocalServices

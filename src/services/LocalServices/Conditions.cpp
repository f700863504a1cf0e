/*
 * Tests the conditions in a data row against an account and a moment. FirstUnmet goes through them
 * in a fixed order and returns at the first that fails, so its answer names one reason even when
 * several apply. Quests and dungeons are named in the row, looked up in the game data and then
 * sought in the account's records by class id; a name that the data doesn't know counts as not
 * done.
 */
#include "services/LocalServices/Conditions.h"

#include <algorithm>
#include <functional>

#include "rules/PureFormula/Availability.h"
#include "services/LocalServices/Rules.h"
#include "services/WebGameService/QuestNames.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

// Both ends are inclusive and compared in UTC. An empty column sets no limit, so a row with just a
// start holds from then on.
bool IsWithin(const GameData::Row& row, std::string_view from, std::string_view until, const DateTime& now) {
  const auto holds = [&](std::string_view column, const auto& fits) {
    const std::string_view text = row.Text(column);
    DateTime time;
    return text.empty() || (TryParse(text, time) && fits(time.ToUniversalTime(), now.ToUniversalTime()));
  };
  return holds(from, std::less_equal()) && holds(until, std::greater_equal());
}

// One missing or unreadable end lifts both limits: with just an OpenDateTime in the future the row
// is open, where IsWithin would refuse it.
bool IsOpen(const GameData::Row& row, const DateTime& now) {
  DateTime open, close;
  return !TryParse(row.Text("OpenDateTime"), open) || !TryParse(row.Text("CloseDateTime"), close) ||
         IsWithin(row, "OpenDateTime", "CloseDateTime", now);
}

bool IsQuestDone(Account& account, const GameData& data, std::string_view quest) {
  const auto* row = data.Find("Quest", quest);
  const auto* known = row ? Find(account.Player().QuestProgressCheckers, row->ClassId, &DbIESObject::ClassId) : nullptr;
  return known && known->GetOrDefault("Status", 0) == static_cast<int32_t>(Models::Quest::ProgressCheckerState::Completed);
}

bool IsDungeonCleared(const Account& account, const GameData& data, std::string_view dungeon) {
  const auto* row = data.Find("Dungeon", dungeon);
  // One record of the dungeon is enough; nothing else in it is looked at.
  return row && std::ranges::count(account.Progress.DungeonRecords, row->ClassId, &DungeonHistoryInfo::DungeonClass) > 0;
}

Unmet FirstUnmet(Account& account, const GameData& data, const GameData::Row& row, const DateTime& now) {
  namespace ScheduleUtil = PureFormula::ScheduleUtil;
  // The higher of the two columns applies: 10 and 30 ask for level 30.
  const int32_t level = std::max(row.Int("LevelCondition"), row.Int("UnlockConditionLevel"));
  if (level > 0 && account.Player().Level < level) return Unmet::Level;
  const Str key = row.Text("UnlockKey");
  const int32_t* isOpen = account.Family.Props.Find(key);
  // A property that is absent and one that is 0 both count as closed.
  if (!key.empty() && !(isOpen && *isOpen)) return Unmet::Unlock;
  if (const auto quest = row.Text("UnlockConditionQuest"); !quest.empty() && !IsQuestDone(account, data, quest)) return Unmet::Quest;
  if (const auto dungeon = row.Text("UnlockConditionDungeon"); !dungeon.empty() && !IsDungeonCleared(account, data, dungeon))
    return Unmet::Dungeon;
  if (!IsOpen(row, now) || !IsWithin(row, "DisplayStartTime", "DisplayEndTime", now) || !IsWithin(row, "StartDateTime", "EndDateTime", now))
    return Unmet::Date;
  if (!ScheduleUtil::IsItsHour(row.Text("DailyOpenTime"), row.Text("DailyCloseTime"), now)) return Unmet::Time;
  return ScheduleUtil::IsItsDay(row.Text("DayoftheWeek"), now.ToUniversalTime()) ? Unmet::None : Unmet::DayOfWeek;
}

}  // namespace LocalServices

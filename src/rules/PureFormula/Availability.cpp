/*
 * Answers questions about rows by comparing their columns with a given moment, level or name.
 * Hours, days and display periods are checked against a time that the caller passes, except in
 * GachaUtil::Display, which reads the clock itself. The storage and market functions work out
 * prices in whole numbers, and the market ones take a row such as GetLevel finds, or null. Nothing
 * is kept between calls.
 */
#include "rules/PureFormula/Availability.h"

#include <algorithm>

#include "base/DateTime.h"
#include "base/EnumInfo.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/TableNames.h"

namespace PureFormula {

bool FamilyItemUtil::AbleToSell(const IES::IPropertyView& prop) { return prop.GetBoolOrDefault("EnableSell"); }
bool FamilyItemUtil::AbleToUse(const IES::IPropertyView& prop) { return prop.GetBoolOrDefault("Consume"); }

bool DungeonUtil::IsFeeEnterLimit(std::string_view entryType) { return entryType == "LimitTicket" || entryType == "Limit"; }
bool DungeonUtil::IsFeeAdditionalReward(std::string_view entryType) { return entryType == "AdditionalReward"; }
bool DungeonUtil::UseEntranceTicket(std::string_view entryType) { return entryType == "LimitTicket"; }

static bool ReadHour(std::string_view text, TimeSpan& hour) {
  DateTime moment;
  if (TryParse(text, hour)) return TimeSpan::Zero <= hour && hour < TimeSpan::FromDays(1);
  if (!TryParse(text, moment)) return false;
  hour = moment.TimeOfDay();
  return true;
}

bool ScheduleUtil::IsItsHour(std::string_view open, std::string_view close, const DateTime& now) {
  TimeSpan from, until;
  if (!ReadHour(open, from) || !ReadHour(close, until)) return true;
  const TimeSpan time = now.TimeOfDay();
  // The closing hour itself is excluded. From 22:00 until 02:00, the start isn't less than the
  // end, so 23:00 passes the first test and 01:00 the second. Equal hours mean the whole day.
  return from < until ? from <= time && time < until : from <= time || time < until;
}

bool ScheduleUtil::IsItsDay(std::string_view dayOfTheWeek, const DateTime& utcNow) {
  if (dayOfTheWeek.empty()) return true;
  const auto parts = Split(dayOfTheWeek, ':');
  int32_t offset = 1;
  // The day is that of the shifted clock: with "Monday:9", Sunday 20:00 UTC is already Monday
  // 05:00. An offset that can't be read counts as 0, not as the usual 1.
  if (parts.size() > 1 && !TryParse(parts[1], offset)) offset = 0;
  const DayOfWeek today = utcNow.AddHours(offset).DayOfWeek();
  const auto* day = EnumInfoOf<DayOfWeek>().Find(parts[0]);
  return today == DayOfWeek::Sunday || !day || static_cast<DayOfWeek>(day->Value) == today;
}

bool ShopUtil::Display(const DateTime& utcNow, Ptr<const IES::IESClass> iesClass) {
  if (!iesClass) return false;
  const auto read = [&](const char* column) { return DateTime::Parse(iesClass->GetString(column)).ToUniversalTime(); };
  // A missing column leaves its side open, and a moment equal to a bound is outside.
  return (!iesClass->ContainsKey("DisplayStartTime") || read("DisplayStartTime") < utcNow) &&
         (!iesClass->ContainsKey("DisplayEndTime") || utcNow < read("DisplayEndTime"));
}

std::vector<std::pair<Str, int32_t>> ShopUtil::HairColors(const IES::IESClass& hair) {
  constexpr int32_t kMost = 99;  // there may be gaps
  std::vector<std::pair<Str, int32_t>> colors;
  // The whole range is tried, since a gap doesn't end the list; with Color1 and Color3 alone, the
  // results are at 0 and 1.
  for (int32_t i = 1; i <= kMost; ++i)
    if (const Str color = hair.GetStringOrDefault(Format("Color{0}", i)); !color.empty())
      colors.push_back(Util::StringParserNew::ToStringInt(color));
  return colors;
}

bool GachaUtil::Display(std::string_view className) {
  const auto gacha = IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::GachaScheduling, className);
  return gacha && Display(*gacha);
}

bool GachaUtil::Display(const IES::IESClass& gacha) {
  const Str open = gacha.GetStringOrDefault("OpenDateTime"), close = gacha.GetStringOrDefault("CloseDateTime");
  if (open.empty() || close.empty()) return true;
  const DateTime now = DateTime::UtcNow();
  return DateTime::Parse(open).ToUniversalTime() <= now && now <= DateTime::Parse(close).ToUniversalTime();
}

static const DateTime kFirstMoment(1970, 1, 1);
// The box is free again from midnight, not after 24 hours: one opened at 23:59 counts as
// yesterday's a minute later.
bool GachaUtil::IsFreeToday(int32_t openedAt, const DateTime& now) { return kFirstMoment.AddSeconds(openedAt) < now.Date(); }
int32_t GachaUtil::OpenedAt(const DateTime& now) { return static_cast<int32_t>((now - kFirstMoment).TotalSeconds()); }

StorageUtil::ECost StorageUtil::GetCostTp(const IES::IESTable& storageTable, int32_t currentExtendClassId, int32_t increase,
                                          int32_t& costTp, int32_t& nextId) {
  costTp = nextId = 0;
  const auto limit = storageTable.TryGet("LimitAddCount");
  if (!limit) return ECost::InvalidData;
  const int64_t target = int64_t{currentExtendClassId} + increase;
  if (target > limit->GetIntOrDefault("Value")) return ECost::AlreadyMax;
  int64_t sum = 0;
  // Adds the rows after the current step up to the target: from step 2 with an increase of 3,
  // those of 3, 4 and 5. A gap in the table ends the extension as the limit does.
  for (int64_t id = int64_t{currentExtendClassId} + 1; id <= target; ++id) {
    const auto step = storageTable.TryGet(static_cast<int32_t>(id));
    if (!step) return ECost::AlreadyMax;
    sum += step->GetIntOrDefault("CostTP");
  }
  // The sum is held at the largest 32-bit value instead of wrapping round.
  costTp = static_cast<int32_t>(std::min<int64_t>(sum, INT32_MAX));
  nextId = static_cast<int32_t>(target);
  return ECost::Ok;
}

// Adding 99 before the division rounds up what isn't negative: 201 gives 300 / 100 = 3, and 200
// gives 2.
static int64_t HundredthsUp(int64_t value) { return (value + 99) / 100; }

Ptr<IES::IESClass> MarketUtil::GetLevel(const IES::IESTable& marketTable, const IES::IESTable& familyLevelEffectTable, int32_t familyLevel,
                                        bool hasToken) {
  const IES::RowList& rows = marketTable.Rows();
  if (rows.empty()) return nullptr;
  if (hasToken) return rows.back();
  const auto effect = familyLevelEffectTable.TryGet(familyLevel);
  const int32_t level = effect ? effect->GetIntOrDefault("MarketLevel") : 0;
  // Levels count from 1 and rows from 0, so level 3 takes rows[2]. Missing or lower levels take
  // the first row, and a level beyond the rows gets null.
  return level <= static_cast<int32_t>(rows.size()) ? rows[std::max(level, 1) - 1] : nullptr;
}
int32_t MarketUtil::GetShare(Ptr<const IES::IESClass> level) {
  constexpr int32_t kLeast = 70;
  return kLeast + (level ? level->GetIntOrDefault("Commission") : 0);
}
int64_t MarketUtil::GetProceeds(int64_t price, Ptr<const IES::IESClass> level) { return HundredthsUp(price * GetShare(level)); }
int64_t MarketUtil::GetCommission(int64_t price) { return HundredthsUp(price * 3); }
int64_t MarketUtil::GetDailyLimit(Ptr<const IES::IESClass> level) { return level ? level->GetIntOrDefault("MaxLimit") : 0; }

}  // namespace PureFormula

/*
 * Builds the tree of dungeons from the tables, from the top down: a group makes its categories, a
 * category its slots, a slot its dungeons, and a dungeon its rewards. Locks, fees and resets are
 * worked out from the client's data at each call, so the tree needn't be rebuilt for them. The
 * lookups hand out pointers into the vectors of the tree, and DungeonUIViewModel keeps such
 * pointers as its selection, so these lists must not grow or move while a selection is held.
 */
#include "client/ViewModels/DungeonSelection.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/Quests/QuestLog.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "rules/PureFormula/Availability.h"
#include "services/WebGameService/QuestNames.h"

namespace ClientLib::ViewModels {

using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;

namespace {

// Gives 0 for an empty or unknown name, which IsUnLock reads as no condition.
int32_t IdOf(std::string_view table, const Str& className) {
  const auto row = className.empty() ? nullptr : GetClass(table, className);
  return row ? row->ClassId() : 0;
}

template <class List>
auto At(List& list, int32_t index) {
  // Null for an index outside the list, negative ones included, so callers can probe an index
  // before they use it, as SelectNextDungeon does with selected_ + 1.
  return index >= 0 && static_cast<size_t>(index) < list.size() ? Ptr(&list[static_cast<size_t>(index)]) : nullptr;
}
template <class List>
auto WithName(List& list, std::string_view className) {
  const auto found = std::ranges::find_if(list, [&](const auto& entry) { return entry.ClassName == className; });
  return found != list.end() ? Ptr(&*found) : nullptr;
}

// "{Difficulty} Lv.{DungeonLevel}": columns of the row, whose values may be names of the dictionary.
Str SlotName(const IES::IESClass& row, int32_t dungeonLevel) {
  constexpr int kMostSteps = 100;  // a value may name itself
  std::string text(row.GetString("Name"));
  // Each round replaces the first placeholder that is left and then searches the text from its
  // start, because a value may bring in placeholders of its own.
  for (int step = 0; text.find('{') != text.npos; ++step) {
    const size_t open = text.find('{'), close = text.find('}', open);
    // An opening brace without a closing one, or text that still has braces after 100 rounds, ends
    // in an error instead of an endless loop.
    if (close == text.npos || step == kMostSteps) throw Error(Format("miss matched argument string : {0}", text));
    // The placeholder keeps its braces for the replacement, the column loses them:
    // "{DungeonLevel}" has 14 characters, its column the 12 in between.
    const std::string placeholder = text.substr(open, close + 1 - open), column = placeholder.substr(1, placeholder.size() - 2);
    Str value = column == "DungeonLevel" ? Format("{0}", dungeonLevel) : row.GetStringOrDefault(column);
    if (const auto entry = GetClass("Dictionary", value)) value = entry->GetStringOrDefault("Description");
    // Replaces each occurrence and steps over the inserted value. Without that step, a value that
    // contains its own placeholder would keep this inner loop going for ever, out of reach of the
    // limit on rounds.
    for (size_t at = open; (at = text.find(placeholder, at)) != text.npos; at += value.size()) text.replace(at, placeholder.size(), value);
  }
  return text;
}

}  // namespace

std::optional<DateTime> GetDateTime(std::string_view text) {
  DateTime moment;
  if (TryParse(text, moment)) return moment;
  TimeSpan time;
  // The time has to lie within one day, from zero up to but not including 24 hours, or the sum
  // below would fall on another date.
  if (!TryParse(text, time) || time < TimeSpan::Zero || time >= TimeSpan::FromDays(1)) return {};
  return DateTime::Now().Date() + time;
}

// Rewards.

DungeonReward::DungeonReward(int32_t dungeonClassId) {
  // Goes from the dungeon to the name of its rewards and on to their row. If a link is missing,
  // the rewards stay at zero and empty.
  const auto dungeon = GetClass("Dungeon", dungeonClassId);
  const Str name = dungeon ? dungeon->GetStringOrDefault("DungeonReward") : Str();
  const auto row = name.empty() ? nullptr : GetClass("DungeonRewards", name);
  if (!row) return;
  Exp = row->GetIntOrDefault("RewardExp");
  JobExp = row->GetIntOrDefault("RewardJobExp");
  GameMoney = row->GetIntOrDefault("RewardGameMoney");
  FirstClearItems = GetStringIntDictionary(*row, "FirstClearRewardItem");
  HostItems = GetStringIntDictionary(*row, "HostItem");
  if (const auto items = GetStringArray(*row, "RewardFamilyItems"); !items.empty()) FamilyItems = items;
  Items* const ranks[] = {&Rank1, &Rank2, &Rank3};
  for (const auto& entry : GetByCategory("DungeonRewardsCategory", row->GetStringOrDefault("RewardItemCategory"))) {
    const int32_t rank = entry->GetIntOrDefault("Rank");
    // The check of the rank also guards the index into ranks, which has three places for ranks 1
    // to 3.
    if (entry->GetStringOrDefault("RewardType") != "Item" || rank < 1 || rank > 3) continue;
    // Counts add up: if two entries of rank 2 name the same item with counts 3 and 2, Rank2 holds
    // 5 of it.
    for (const Str& item : GetStringArray(*entry, "RewardClassName"))
      ranks[rank - 1]->Edit()[item] += entry->GetIntOrDefault("RewardCount");
  }
}

// Dungeons.

DungeonData::DungeonData(const Client& client, int32_t index, int32_t classId)
    : Index(index), ClassId(classId), Reward(classId), client_(&client) {
  // The class id has to be one of the "Dungeon" table, because the row is used without a check.
  // DungeonSlot takes the id from such a row.
  const auto dungeon = GetClass("Dungeon", classId);
  LimitSeconds = dungeon->GetInt("PlayTime");
  MaxPlayer = dungeon->GetIntOrDefault("MaxPlayer", 1);
  if (const auto unlock = IES::IESTableManager::TryGetClass("Unlock", dungeon->ClassName())) {
    const Str quest = unlock->GetStringOrDefault("UnlockConditionQuest"), first = unlock->GetStringOrDefault("UnlockConditionDungeon");
    // The quest's name ends with a space so that the dungeon's name can follow: quest "A" and
    // dungeon "B" give "A B".
    if (!quest.empty()) UnlockCondition = Format("{0} ", GetClass("Quest", quest)->GetStringOrDefault("Name"));
    if (!first.empty()) UnlockCondition = Format("{0}{1}", UnlockCondition, GetClass("Dungeon", first)->GetStringOrDefault("Name"));
  }

  // Without an entrance row the fields below keep their defaults. The category's name is then
  // empty too, and IsUnLock says no unless the family has the general unlock.
  const auto entrance = GetClass("DungeonEntranceInfo", classId);
  if (!entrance) return;
  Name = GetName(*entrance);
  OverallPoint = entrance->GetInt("OverAllPoint");
  OpenDateStr = GetDateTime(entrance->GetStringOrDefault("OpenDateTime"));
  CloseDateStr = GetDateTime(entrance->GetStringOrDefault("CloseDateTime"));
  OpenTimeStr = GetDateTime(entrance->GetStringOrDefault("DailyOpenTime"));
  CloseTimeStr = GetDateTime(entrance->GetStringOrDefault("DailyCloseTime"));
  RankDescription = entrance->GetStringOrDefault("RankDescription", "\n랭크 조건 없음");
  BossName = entrance->GetStringOrDefault("BossInfo");
  MonsterNames = GetStringArray(*entrance, "MonsterInfo");
  DayoftheWeek = entrance->GetStringOrDefault("DayoftheWeek");
  const auto category = GetClass("DungeonCategory", entrance->Category());
  if (!category) return;
  categoryName_ = category->ClassName();
  if (const auto unlock = IES::IESTableManager::TryGetClass("Unlock", entrance->ClassName())) {
    unlockCondQuestId_ = IdOf("Quest", unlock->GetStringOrDefault("UnlockConditionQuest"));
    unlockCondDungeonId_ = IdOf("Dungeon", unlock->GetStringOrDefault("UnlockConditionDungeon"));
  }
}

bool DungeonData::IsUnLock() const {
  const Family::FamilyInfo& family = *client_->FamilyData;
  // This family value opens the dungeon before any of the conditions below is looked at.
  if (family.GetOrDefault("DungeonConditionUnlock", 0) == 1) return true;
  const auto category = categoryName_.empty() ? nullptr : GetClass("DungeonCategory", categoryName_);
  if (!category) return false;
  // A category without a key sets no condition here, whereas DungeonCategory::IsUnlock gives false
  // for it.
  if (const Str key = category->GetStringOrDefault("UnlockKey"); !key.empty() && !family.GetBool(key)) return false;
  constexpr auto completed = static_cast<int32_t>(WebGameService::Contracts::Models::Quest::ProgressCheckerState::Completed);
  const auto isDone = [&](const QuestRecord& record) { return record.questId == unlockCondQuestId_ && record.state == completed; };
  // An id of 0 means that no quest is asked for. Otherwise a record of that very quest has to be
  // in the completed state; having accepted it isn't enough.
  if (unlockCondQuestId_ && std::ranges::none_of(client_->Quests->Records(), isDone)) return false;
  return !unlockCondDungeonId_ || std::ranges::count(client_->DungeonData->ClearedList(), unlockCondDungeonId_);
}

bool DungeonData::IsValidOpenEndTime() const {
  // The period counts only if both dates are known; with one of them missing the dungeon is open.
  if (!OpenDateStr || !CloseDateStr) return true;
  const DateTime now = DateTime::Now();
  // The opening moment belongs to the period, the closing moment doesn't.
  return *OpenDateStr <= now && now < *CloseDateStr;
}

// Passes UTC, not the local time that IsValidOpenEndTime compares with, since the days are
// reckoned in a fixed time zone.
bool DungeonData::IsValidDayOfTheWeek() const { return PureFormula::ScheduleUtil::IsItsDay(DayoftheWeek, DateTime::UtcNow()); }

// Slots.

DungeonSlot::DungeonSlot(const Client& client, int32_t index, const Str& className) : Index(index) {
  const auto row = GetClass("DungeonSlot", className);
  // A slot without a row stays empty and therefore locked.
  if (!row) return;
  for (const Str& name : GetStringArray(*row, "DungeonList")) {
    const auto dungeon = GetClass("Dungeon", name);
    // The first dungeon in the list gives the level of the whole slot, so the order in the table
    // matters.
    if (DungeonDataList.empty()) DungeonLevel = dungeon->GetIntOrDefault("DungeonLevel");
    // The size before the insertion is the new entry's index, so indexes run from 0 and match the
    // positions that SelectDungeonData takes.
    DungeonDataList.emplace_back(client, static_cast<int32_t>(DungeonDataList.size()), dungeon->ClassId());
  }
  // Has to follow the loop, because the name may contain the level that the loop finds.
  Name = SlotName(*row, DungeonLevel);
  ClassName = row->ClassName();
}

// Only looks the dungeon up; the selection stays where it is.
Ptr<DungeonData> DungeonSlot::FindDungeon(int32_t classId) {
  const auto found = std::ranges::find(DungeonDataList, classId, &DungeonData::ClassId);
  return found != DungeonDataList.end() ? Ptr(&*found) : nullptr;
}
Ptr<DungeonData> DungeonSlot::GetSelectedDungeon() { return At(DungeonDataList, selected_); }
void DungeonSlot::SelectDungeonData(int32_t index) {
  if (At(DungeonDataList, index)) selected_ = index;
}
// With three dungeons the selection goes 0, 1, 2 and back to 0. In an empty list index 0 is
// refused, and nothing changes.
void DungeonSlot::SelectNextDungeon() { SelectDungeonData(At(DungeonDataList, selected_ + 1) ? selected_ + 1 : 0); }
// From 0 it goes to the size less one, so to 2 with three dungeons. An empty list gives -1, which
// SelectDungeonData ignores.
void DungeonSlot::SelectPrevDungeon() { SelectDungeonData((selected_ ? selected_ : static_cast<int32_t>(DungeonDataList.size())) - 1); }

// Categories.

DungeonCategory::DungeonCategory(const Client& client, int32_t index, const IES::IESClass& row)
    : Index(index),
      ClassId(row.ClassId()),
      ClassName(row.ClassName()),
      Name(row.GetString("Name")),
      BannerName(row.GetStringOrDefault("Banner")),
      MaxFee(row.GetInt("MaxFee")),
      MaxResetCount(row.GetInt("ResetCount")),
      type(row.GetEnumOrDefault("EnterType", DungeonEnterType::LimitTicket)),
      CostItem(row.GetStringOrDefault("CostItem")),
      Icon(row.GetStringOrDefault("Icon")),
      Description(row.GetStringOrDefault("Description")),
      OpenDateTime(GetDateTime(row.GetStringOrDefault("OpenDateTime"))),
      CloseDateTime(GetDateTime(row.GetStringOrDefault("CloseDateTime"))),
      client_(&client),
      unlockKey_(row.GetStringOrDefault("UnlockKey")) {
  // Slots are found by the category's class name and numbered in the order in which the table
  // gives them.
  for (const auto& slot : GetByCategory("DungeonSlot", ClassName))
    DungeonSlotList.emplace_back(client, static_cast<int32_t>(DungeonSlotList.size()), slot->ClassName());
}

Ptr<DungeonSlot> DungeonCategory::GetDungeonSlot(int32_t index) { return At(DungeonSlotList, index); }
Ptr<DungeonSlot> DungeonCategory::GetDungeonSlot(std::string_view className) { return WithName(DungeonSlotList, className); }
bool DungeonCategory::IsUnlock() const { return !unlockKey_.empty() && client_->FamilyData->GetBool(unlockKey_); }
// Never below zero: with a maximum of 3 and 5 used, 0 are left.
int32_t DungeonCategory::CurFee() const { return std::max(0, MaxFee - client_->DungeonData->GetUsedFee(ClassId)); }
int32_t DungeonCategory::CurResetCount() const { return std::max(0, MaxResetCount - client_->DungeonData->GetResetedCount(ClassId)); }

// Groups.

DungeonGroup::DungeonGroup(const Client& client, DungeonKind kind) : Kind(kind) {
  // The name of the enum value serves as the key to the dictionary and to the categories, so
  // renaming a value breaks both lookups.
  const Str name = EnumName(kind);
  const auto entry = GetClass("Dictionary", name);
  Name = entry ? entry->GetStringOrDefault("Description") : Str();
  // A missing or empty description shows up as this text in place of the name, with the key that
  // wasn't found.
  if (Name.empty()) Name = Format("Dictionary.xml GetClass == Null({0})", name);
  for (const auto& row : GetByCategory("DungeonCategory", name))
    CategoryList.emplace_back(client, static_cast<int32_t>(CategoryList.size()), *row);
}
Ptr<DungeonCategory> DungeonGroup::GetCategory(int32_t index) { return At(CategoryList, index); }
Ptr<DungeonCategory> DungeonGroup::FindCategory(std::string_view className) { return WithName(CategoryList, className); }

// The selection.

DungeonUIViewModel::DungeonUIViewModel(const Client& client)
    : dungeonData_(client.DungeonData->OnChanged.Subscribe([this](std::string_view name) {
        // The selected category is the same, but its CurFee now gives another number, so listeners
        // have to read it again. The event comes even if nothing is selected, so they must be
        // ready for null.
        if (name == "FeeList") OnPropertyChanged("CurCategory");
        // IsUnLock and the reward checks of a dungeon read these values from the client, so the
        // selected dungeon has to be shown anew.
        if (name == "ClearedList" || name == "IsExistRankRewardSeason" || name == "IsExistRankRewardDaily") OnPropertyChanged("CurDungeon");
        if (name == "TotalDamage") OnPropertyChanged(name);
      })) {}

// Setting null raises no event, so a caller that displays the selection has to refresh it itself
// afterwards.
void DungeonUIViewModel::ClearSelects() {
  CurGroup(nullptr);
  CurCategory(nullptr);
  CurDungeonSlot(nullptr);
  CurDungeon(nullptr);
}

}  // namespace ClientLib::ViewModels

// All dungeons that the player can pick, as the tables describe them: groups, their categories, slots, and the dungeons of
// each slot by difficulty; and which of them the dungeon gateway has selected. The tree is made once. What changes is asked
// of the client each time.
#pragma once

#include <optional>
#include <vector>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Seq.h"
#include "client/Account/DungeonModel.h"

namespace ClientLib::ViewModels {

// The rewards of a dungeon by its tables, or of one run of it.
struct DungeonReward {
  using Items = Dict<Str, int32_t>;  // by name, with counts

  int32_t Exp = 0, JobExp = 0, GameMoney = 0;
  Items FirstClearItems{empty};
  Seq<Str> FamilyItems;
  Items Rank1, Rank2, Rank3;
  Items HostItems;
  // Of a run.
  bool IsFirst = false;
  Items RewardItems;

  DungeonReward() = default;
  // The rewards by the tables.
  explicit DungeonReward(int32_t dungeonClassId);
};

struct DungeonData {
  int32_t Index = 0;
  int32_t ClassId = 0;
  Str Name;
  int32_t OverallPoint = 0;  // a score that will do
  int32_t LimitSeconds = 0;
  int32_t MaxPlayer = 0;
  Str UnlockCondition;
  std::optional<DateTime> OpenDateStr, CloseDateStr;
  std::optional<DateTime> OpenTimeStr, CloseTimeStr;  // of each day
  Str DayoftheWeek;                                   // "Saturday:9": on that day, and on Sundays, in the time zone of UTC+9
  Str RankDescription, BossName;
  Seq<Str> MonsterNames;
  DungeonReward Reward;

  DungeonData(const Client& client, int32_t index, int32_t classId);
  bool IsUnLock() const;
  bool IsValidOpenEndTime() const;
  bool IsValidDayOfTheWeek() const;
  bool IsExistRankRewardSeason() const { return client_->DungeonData->IsExistRankRewardSeason(); }
  bool IsExistRankRewardDaily() const { return client_->DungeonData->IsExistRankRewardDaily(); }

 private:
  const Client* client_;
  Str categoryName_;
  int32_t unlockCondQuestId_ = 0, unlockCondDungeonId_ = 0;  // to be completed first
};

struct DungeonSlot {
  int32_t Index = 0;
  Str Name, ClassName;
  int32_t DungeonLevel = 0;
  std::vector<DungeonData> DungeonDataList;

  DungeonSlot(const Client& client, int32_t index, const Str& className);
  bool IsUnlock() const { return !DungeonDataList.empty() && DungeonDataList[0].IsUnLock(); }

  int32_t SelectedDungeonIdx() const { return selected_; }
  // Null if there is none.
  Ptr<DungeonData> FindDungeon(int32_t classId);
  Ptr<DungeonData> GetSelectedDungeon();
  // An index outside the list changes nothing.
  void SelectDungeonData(int32_t index);
  // From the last to the first, and back.
  void SelectNextDungeon();
  void SelectPrevDungeon();

 private:
  int32_t selected_ = 0;
};

ENUM(DungeonEnterType, int32_t, LimitTicket, AdditionalReward, Limit, NoLimit);

struct DungeonCategory {
  int32_t Index = 0;
  int32_t ClassId = 0;
  Str ClassName, Name, BannerName;
  int32_t MaxFee = 0, MaxResetCount = 0;
  DungeonEnterType type{};
  Str CostItem, Icon, Description;
  std::optional<DateTime> OpenDateTime, CloseDateTime;
  std::vector<DungeonSlot> DungeonSlotList;

  DungeonCategory(const Client& client, int32_t index, const IES::IESClass& row);
  // Null if there is none.
  Ptr<DungeonSlot> GetDungeonSlot(int32_t index);
  Ptr<DungeonSlot> GetDungeonSlot(std::string_view className);

  // False without a key to unlock it.
  bool IsUnlock() const;
  // The fee and the resets that are left.
  int32_t CurFee() const;
  int32_t CurResetCount() const;

 private:
  const Client* client_;
  Str unlockKey_;
};

struct DungeonGroup {
  using DungeonKind = Client::DungeonModel::DungeonKind;

  Str Name;
  DungeonKind Kind{};
  std::vector<DungeonCategory> CategoryList;

  DungeonGroup(const Client& client, DungeonKind kind);
  // Null if there is none.
  Ptr<DungeonCategory> GetCategory(int32_t index);
  Ptr<DungeonCategory> FindCategory(std::string_view className);
};

// Raises the event for selected entries, not for deselected ones. Also for "TotalDamage", and again for "CurCategory" and "CurDungeon"
// when the client's data about them has changed.
class DungeonUIViewModel final : public PropertyChanged {
 public:
  explicit DungeonUIViewModel(const Client& client);

  Ptr<DungeonGroup> CurGroup() const { return group_; }
  void CurGroup(Ptr<DungeonGroup> value) { Select(group_, value, "CurGroup"); }
  Ptr<DungeonCategory> CurCategory() const { return category_; }
  void CurCategory(Ptr<DungeonCategory> value) { Select(category_, value, "CurCategory"); }
  Ptr<DungeonSlot> CurDungeonSlot() const { return slot_; }
  void CurDungeonSlot(Ptr<DungeonSlot> value) { Select(slot_, value, "CurDungeonSlot"); }
  Ptr<DungeonData> CurDungeon() const { return dungeon_; }
  void CurDungeon(Ptr<DungeonData> value) { Select(dungeon_, value, "CurDungeon"); }
  Ptr<DungeonReward> CurDungeonReward() const { return reward_; }
  void CurDungeonReward(Ptr<DungeonReward> value) { Select(reward_, value, "CurDungeonReward"); }
  void ClearSelects();

 private:
  template <class T>
  void Select(Ptr<T>& field, Ptr<T> value, std::string_view name) {
    if (field == value) return;
    field = value;
    if (value) OnPropertyChanged(name);
  }

  Ptr<DungeonGroup> group_;
  Ptr<DungeonCategory> category_;
  Ptr<DungeonSlot> slot_;
  Ptr<DungeonData> dungeon_;
  Ptr<DungeonReward> reward_;
  Subscription dungeonData_;
};

// A date and time; a time alone is today's.
std::optional<DateTime> GetDateTime(std::string_view text);

}  // namespace ClientLib::ViewModels

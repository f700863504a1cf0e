// The model of the dungeon screens: groups, fees, cleared dungeons, scores.
#pragma once

#include <vector>

#include "client/PropertyChanged.h"
#include "client/Session/Client.h"

namespace ClientLib {

namespace ViewModels {
struct DungeonGroup;
}

// Each change is told by the name of what changed: "TotalDamage", "HighScorePoint", "FeeList", "ClearedList", "BossPoint",
// "IsExistRankRewardSeason", "IsExistRankRewardDaily".
class Client::DungeonModel : public PropertyChanged {
 public:
  ENUM(DungeonKind, int32_t, Adventure, Challenge, BattleField, Guild);
  // Of one category.
  struct DungeonFee {
    int32_t CategoryId = 0, UsedFee = 0, ResetedCount = 0;
  };

  explicit DungeonModel(const Client& client);
  ~DungeonModel();

  // Makes the groups that aren't there yet.
  void Init();
  const OrderedMap<DungeonKind, Ref<ViewModels::DungeonGroup>>& DungeonGroups() const { return dungeonGroups_; }
  // Null if there is none.
  Ptr<ViewModels::DungeonGroup> GetDungeonGroup(DungeonKind kind) const;

  // As the screens last loaded them; 0 for unknown ones.
  int32_t GetUsedFee(int32_t dungeonType) const { return Fee(dungeonType).UsedFee; }
  int32_t GetResetedCount(int32_t dungeonType) const { return Fee(dungeonType).ResetedCount; }
  void SetFeeList(const Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>& feeList);
  void UpdateFeeList(int32_t dungeonType, int32_t usedFee);

  const std::vector<int32_t>& ClearedList() const { return clearedList_; }  // class ids
  void SetClearedDungeon(std::vector<int32_t> clearedList);
  void AddClearedDungeon(int32_t classId);

  // The damage to the boss in this run.
  int64_t BossPoint() const { return bossPoint_; }
  void InitBossPoint() { SetBossPoint(0); }
  void SetBossPoint(int32_t damage) { Set(bossPoint_, damage, "BossPoint"); }
  // The hit points that the selected dungeon's boss has left.
  uint64_t TotalDamage() const { return totalDamage_; }
  void TotalDamage(uint64_t value) { Set(totalDamage_, value, "TotalDamage"); }
  int32_t HighScorePoint() const { return highScorePoint_; }
  void HighScorePoint(int32_t value) { Set(highScorePoint_, value, "HighScorePoint"); }
  // Whether such a reward waits.
  bool IsExistRankRewardSeason() const { return isExistRankRewardSeason_; }
  void IsExistRankRewardSeason(bool value) { Set(isExistRankRewardSeason_, value, "IsExistRankRewardSeason"); }
  bool IsExistRankRewardDaily() const { return isExistRankRewardDaily_; }
  void IsExistRankRewardDaily(bool value) { Set(isExistRankRewardDaily_, value, "IsExistRankRewardDaily"); }

 private:
  template <class T>
  void Set(T& field, std::type_identity_t<T> value, std::string_view name) {
    field = value;
    OnPropertyChanged(name);
  }
  DungeonFee Fee(int32_t dungeonType) const;

  const Client& client_;
  OrderedMap<DungeonKind, Ref<ViewModels::DungeonGroup>> dungeonGroups_;
  OrderedMap<int32_t, DungeonFee> feeList_;
  std::vector<int32_t> clearedList_;
  int64_t bossPoint_ = 0;
  uint64_t totalDamage_ = 1;
  int32_t highScorePoint_ = 0;
  bool isExistRankRewardSeason_ = false, isExistRankRewardDaily_ = false;
};

}  // namespace ClientLib

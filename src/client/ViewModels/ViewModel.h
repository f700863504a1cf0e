// The root of the client's view models, and what the dungeon, mail and ranking screens do with them.
#pragma once

#include "base/Promise.h"
#include "client/ViewModels/DungeonInGame.h"
#include "client/ViewModels/LocalRewards.h"
#include "client/ViewModels/MailBox.h"
#include "client/ViewModels/Ranking.h"

namespace ClientLib::ViewModels {

// Web requests throw UnAuthorizedException without an access token.
class ViewModel {
 public:
  explicit ViewModel(Client& client);

  DungeonUIViewModel dungeonUI;
  DungeonInGameViewModel dungeonInGameView;
  MailRootViewModel MailBoxViewModel;
  ViewModels::RankingViewModel RankingViewModel;
  ViewModels::RankingRewardViewModel RankingRewardViewModel;
  // Null until InitLocalRewards, which makes new ones each time.
  Ref<LocalRewardsViewModel> LocalRewards;
  Ref<LocalRewardsModelControl> LocalRewardsControl;
  void InitLocalRewards();
  void UpdateLocalRewards() { LocalRewardsControl->Update(); }

  // Data about dungeons: the groups from the tables, the rest from the web game service.
  void InitDungeonModel();
  Promise<> InitDungeonData();
  Promise<Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>> UpdateDungeonFee();
  Promise<Seq<WebGameService::Contracts::DungeonHistoryInfo>> UpdateClearedDungeon();

  // Selects in dungeonUI. ArgumentError for a group that there isn't; a category that there isn't leaves none selected;
  // OutOfRangeError for a slot or dungeon.
  void SelectGroup(Client::DungeonModel::DungeonKind kind);
  void SelectCategory(int32_t categoryIdx) { dungeonUI.CurCategory(dungeonUI.CurGroup()->GetCategory(categoryIdx)); }
  void SelectCategory(std::string_view name) { dungeonUI.CurCategory(dungeonUI.CurGroup()->FindCategory(name)); }
  void SelectDungeonSlot(int32_t index) { SelectSlot(dungeonUI.CurCategory()->GetDungeonSlot(index)); }
  void SelectDungeonSlot(std::string_view name) { SelectSlot(dungeonUI.CurCategory()->GetDungeonSlot(name)); }
  // Also asks for what its boss has left, and for the high score.
  void SelectDungeonData(int32_t index);
  void SelectNextDungeon();
  void SelectPrevDungeon();
  // From any group, if it is there.
  void SelectDirectDungeon(std::string_view className);
  void SelectDirectCategory(std::string_view categoryName);

  void UpdateGoalInfo() { dungeonInGameView.UpdateDungeonGoalInfo(); }
  void UpdateRankInfo() { dungeonInGameView.UpdateDungeonRankInfo(); }

  // The answers go to the ranking view models, failures to events of the client.
  void GetMyRankData(int32_t contentsId);
  void GetRankDataList(int32_t rank, int32_t contentsId);
  void ReqRankReward(int32_t contentsId);
  // The row of the table "Ranking" with the period that runs now, else with the next one, else with the last.
  const IES::IESClass& GetRankRewardInfo(int32_t contentsId) const;

 private:
  void SelectSlot(Ptr<DungeonSlot> slot);

  Client& client_;
};

}  // namespace ClientLib::ViewModels

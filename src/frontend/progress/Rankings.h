// Rankings: their seasons, and the players' places in them.
#pragma once

#include <map>
#include <vector>

#include "frontend/kit/Tabs.h"
#include "frontend/kit/ViewModelBase.h"
#include "services/WebGameService/Ranking.h"

using WebGameService::Contracts::Models::RankingEventType;

// The season's row, with its dates and rewards. Null, with a line in the log, if there is none.
Ptr<IES::IESClass> FindSeason(const IES::IESClass& ranking, int32_t season);
// With the dungeon that it is about.
Str NameOfSeason(const IES::IESClass& season);
// Of a row of "PC".
Str NameOfClass(const IES::IESClass& row);
// The lists that the ranking has: of the season, of the day, of the best. Their keys are the names of RankingEventType.
std::vector<TabInfo> ListsOf(const IES::IESClass& ranking);
RankingEventType ListOf(std::string_view tab);

namespace ViewModel {

// A ranking list, as far as it was asked for.
struct RankingInfoViewModel final : ViewModelBase {
  using RankInfo = WebGameService::Contracts::Models::RankInfo;
  using Ranks = std::map<int32_t, RankInfo>;

  int32_t ContentsId = 0;
  RankingEventType CurEventType{};
  Str CurSubKey = "Default";  // or the class id of the heroes that it is about

  PROP(int32_t, MyRank, Always)  // 0: none
  PROP(int32_t, MyRankPoint, Always)
  PROP(Ranks, RankingSlots, Always)

  // The family's own place, then those around it.
  void LoadMine();
  // The families around that place: in place of the others, or beside them.
  void Load(int32_t rank, bool isAnew);

 private:
  void Add(const Seq<RankInfo>& ranks, bool isAnew);
  uint32_t loads_ = 0;
};

}  // namespace ViewModel

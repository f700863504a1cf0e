/*
 * Finds the rows and names of rankings, seasons and classes for the ranking screens, and loads the
 * places themselves into RankingInfoViewModel. LoadMine asks for the family's own place and, when
 * that is answered, calls Load for the places around it; Load hands its answer to Add, which mends
 * the rows and publishes them as RankingSlots. Both requests read ContentsId, CurEventType and
 * CurSubKey, so these have to be set first. They also share the counter loads_.
 */
#include "frontend/progress/Rankings.h"

#include "base/Numbers.h"
#include "client/Session/Client.h"
#include "client/Web/RankingRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"

using IES::IESClass, IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;

// The seasons of a ranking are the rows of "Ranking" whose category is the ranking's class name;
// the first with that number counts.
Ptr<IESClass> FindSeason(const IESClass& ranking, int32_t season) {
  for (const auto& row : GetByCategory("Ranking", ranking.ClassName()))
    if (row->GetIntOrDefault("SeasonIdx") == season) return row;
  Logger::Log::Error("Ranking", "Not Found RankingClass! : {0}_{1}", ranking.ClassName(), season);
  return nullptr;
}

Str NameOfSeason(const IESClass& season) {
  const Str name = IES::GetName(season, "SeasonName"), dungeon = TextIn("Dungeon", season.GetStringOrDefault("DungeonName"), "Name");
  return dungeon.empty() ? name : Format("{0} [c19246]<{1}>[-]", name, dungeon);
}
Str NameOfClass(const IESClass& row) {
  const Str name = IES::GetName(row);
  // The class name stands in for a missing name, so that the row still has a text to be shown and
  // found by.
  return name.empty() ? row.ClassName() : name;
}

std::vector<TabInfo> ListsOf(const IESClass& ranking) {
  std::vector<TabInfo> lists;
  // The tabs follow the order in "Events", not that of "UITabList". A name that is no
  // RankingEventType is logged and left out, since ListOf couldn't turn it back into a list.
  for (const Str& name : IES::GetStringArray(ranking, "Events")) {
    if (!EnumInfoOf<RankingEventType>().Find(name)) {
      Logger::Log::Error("Ranking", "Unknown RankingEventType! : {0}", name);
      continue;
    }
    for (const auto& row : GetByCategory("UITabList", "Ranking"))
      if (row->ClassName() == name) lists.push_back({name, IES::GetName(*row)});
  }
  return lists;
}
RankingEventType ListOf(std::string_view tab) {
  const auto* member = EnumInfoOf<RankingEventType>().Find(tab);
  // An unknown name gives the list with the value 0.
  return member ? static_cast<RankingEventType>(member->Value) : RankingEventType{};
}

namespace ViewModel {

using ClientLib::Events::FailedGetRankArgs, ClientLib::RankInfoListResponse, ClientLib::RankInfoResponse;

namespace {

// Each list is another request.
constexpr decltype(&ClientLib::WebReqGetPeriodRankInfo) kMine[] = {ClientLib::WebReqGetPeriodRankInfo, ClientLib::WebReqGetDailyRankInfo,
                                                                   ClientLib::WebReqGetHighScoreRankInfo};
// Indexed by CurEventType like kMine above, so both have to keep the order of RankingEventType.
constexpr decltype(&ClientLib::WebReqGetPeriodRankInfoList) kRanks[] = {
    ClientLib::WebReqGetPeriodRankInfoList, ClientLib::WebReqGetDailyRankInfoList, ClientLib::WebReqGetHighScoreRankInfoList};

void Fail(FailedGetRankArgs::EErrorCode error) { client().OnFailedGetRanking({error}); }

// Of a job that the tables don't know, that with which the class begins. False if there is none.
bool HasJob(WebGameService::Contracts::Models::RankInfo& rank, const Str& subKey) {
  if (GetClass("Job", rank.JobId)) return true;
  Logger::Log::Error("Ranking", "Not Found JobClass! : {0}", rank.JobId);
  int32_t id = 0;
  // With the key "3", this takes the class with id 3 and the first job in its category. The key
  // "Default" isn't a number, so there is no class to go by and the row is refused.
  const auto hero = TryParse(subKey, id) ? GetClass("PC", id) : nullptr;
  const IES::RowList jobs = hero ? GetByCategory("Job", hero->ClassName()) : IES::RowList();
  if (jobs.empty()) return false;
  rank.JobId = jobs[0]->ClassId();
  return true;
}

}  // namespace

void RankingInfoViewModel::LoadMine() {
  Busy([this] {
    const auto send = [this] { return kMine[static_cast<size_t>(CurEventType)](client(), ContentsId, CurSubKey); };
    return Newest(loads_, send, [this](const RankInfoResponse& answer) {
      using enum RankInfoResponse::ErrorCode;
      // NotFound is no failure here: the family has no place yet, so both numbers become 0 and the
      // list is loaded all the same.
      if (answer.Error != Ok && answer.Error != NotFound) return Fail(FailedGetRankArgs::EErrorCode::UNKNOWN);
      const bool hasRank = answer.Error == Ok && answer.RankingInfo;
      MyRankPoint(hasRank ? answer.RankingInfo->Point : 0);
      MyRank(hasRank ? answer.RankingInfo->Rank : 0);
      // After MyRank is set, both because it is the place to load around and because the board
      // marks the family's row by it.
      Load(MyRank(), true);
    });
  });
}

void RankingInfoViewModel::Load(int32_t rank, bool isAnew) {
  Busy([this, rank, isAnew] {
    const auto send = [this, rank] { return kRanks[static_cast<size_t>(CurEventType)](client(), rank, ContentsId, CurSubKey); };
    return Newest(loads_, send, [this, isAnew](const RankInfoListResponse& answer) {
      using enum RankInfoListResponse::ErrorCode;
      if (answer.Error == Ok) return Add(answer.RankingData, isAnew);
      // NotFound also empties the list, while after another error the places already there stay.
      if (answer.Error == NotFound) RankingSlots({});
      Fail(answer.Error == NotFound ? FailedGetRankArgs::EErrorCode::NOT_FOUND : FailedGetRankArgs::EErrorCode::UNKNOWN);
    });
  });
}

void RankingInfoViewModel::Add(const Seq<RankInfo>& ranks, bool isAnew) {
  // Starting from the places already held, a drag makes one longer list: 1 to 10 joined by 8 to 17
  // gives 1 to 17.
  Ranks all = isAnew ? Ranks() : RankingSlots();
  // By value, because HasJob and the loop below change the row.
  for (RankInfo rank : ranks) {
    if (!HasJob(rank, CurSubKey)) continue;
    for (Str* name : {&rank.FamilyName, &rank.CharName})
      if (name->empty()) *name = "Unknown";
    // A place that comes a second time takes the newer row.
    all.insert_or_assign(rank.Rank, rank);
  }
  // Set once at the end, so that the list is drawn whole and not row by row.
  RankingSlots(std::move(all));
}

}  // namespace ViewModel

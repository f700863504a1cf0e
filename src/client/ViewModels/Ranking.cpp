#include "client/ViewModels/Ranking.h"

#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "services/WebGameService/Ranking.h"

namespace ClientLib::ViewModels {

void RankingViewModel::MyRankingInfo(std::optional<RankingInfo> value) {
  mine_ = std::move(value);
  OnPropertyChanged("MyRankingInfo");
}
void RankingViewModel::SetRankingList(const Seq<WebGameService::Contracts::Models::RankInfo>& records) {
  list_.clear();
  for (const auto& record : records) list_.push_back({record.Rank, record.FamilyName, record.Point, record.CharName, record.JobId});
  OnPropertyChanged("RankingList");
}

void RankingRewardViewModel::LastRankingInfo(std::optional<RankingInfo> value) {
  last_ = std::move(value);
  OnPropertyChanged("LastRankingInfo");
}
void RankingRewardViewModel::SetRankingReward(const IES::IESClass& rewardClass) {
  rewardItems_ = GetStringIntDictionary(rewardClass, "RewardItem");
  OnPropertyChanged("Reward");
}

}  // namespace ClientLib::ViewModels

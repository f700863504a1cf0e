// Ranks and what they are rewarded with.
#pragma once

#include <optional>
#include <vector>

#include "base/Dict.h"
#include "base/Str.h"
#include "client/PropertyChanged.h"
#include "data/IES/Fwd.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib::ViewModels {

struct RankingInfo {
  int32_t rank = 0;
  Str familyName;
  int32_t point = 0;
  Str charName;
  int32_t jobId = 0;
};

class RankingViewModel final : public PropertyChanged {
 public:
  // The player's own, if it is known.
  const std::optional<RankingInfo>& MyRankingInfo() const { return mine_; }
  void MyRankingInfo(std::optional<RankingInfo> value);
  const std::vector<RankingInfo>& RankingList() const { return list_; }
  void SetRankingList(const Seq<WebGameService::Contracts::Models::RankInfo>& records);

 private:
  std::optional<RankingInfo> mine_;
  std::vector<RankingInfo> list_;
};

class RankingRewardViewModel final : public PropertyChanged {
 public:
  const std::optional<RankingInfo>& LastRankingInfo() const { return last_; }
  void LastRankingInfo(std::optional<RankingInfo> value);
  const Dict<Str, int32_t>& RewardItems() const { return rewardItems_; }  // by name, with counts
  void SetRankingReward(const IES::IESClass& rewardClass);

 private:
  std::optional<RankingInfo> last_;
  Dict<Str, int32_t> rewardItems_{empty};
};

}  // namespace ClientLib::ViewModels

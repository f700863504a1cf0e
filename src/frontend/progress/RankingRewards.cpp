// What a place in a ranking brings: all that can be had in this season, and what the family has won in the last one.
#include <algorithm>
#include <deque>

#include "base/Text.h"
#include "client/Account/Achievements.h"
#include "client/Session/Client.h"
#include "client/Web/RankingRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Log.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/progress/Rankings.h"
#include "frontend/rules/Seasons.h"
#include "frontend/windows/OpenMessages.h"
#include "rules/PureFormula/SeasonUtil.h"

using IES::IESClass, IES::IESTableManager::GetByCategory;

namespace {

// The season's rewards in that list, by the places that they are for. Empty, with a line in the log, if it has none.
Str RewardsFor(const IESClass& season, RankingEventType list) {
  // The number of the list is the index, so the columns have to stand in the order of
  // RankingEventType. A new list needs a column here too.
  constexpr const char* kColumns[] = {"PeriodReward", "DailyReward", "HighScoreReward"};
  const Str rewards = season.GetStringOrDefault(kColumns[static_cast<size_t>(list)]);
  if (rewards.empty()) Logger::Log::Error("Ranking", "RewardClassName is Empty! : {0}", EnumName(list));
  return rewards;
}

// What both popups below have in common; they differ only in what they show.
struct RankingPopup : UIElement {
  RankingPopup() {
    UIGroupName = ViewModel::UIGroupName::Popup;
    UIContentName = ViewModel::UIContentName::Ignore;
  }
};

struct Slot_RankingRewardInfo final : Slot {
  Use<Label> label_title, label_desc;
  Rows<UISlot_ItemView> grid_rewardItem;
  FIELDS(label_title, label_desc, grid_rewardItem)

  void Show(const IESClass& reward) {
    // A row for places 4 to 10 is headed "4~10", one for place 1 alone just "1", each followed by
    // text 1956. An "Extra" row isn't about places and brings its own heading.
    const int32_t first = reward.GetIntOrDefault("MinRanking"), last = reward.GetIntOrDefault("MaxRanking");
    SetLabelText(label_title, reward.SubCategory() == "Extra" ? reward.GetStringOrDefault("RewardTextExtra")
                              : first == last                 ? Format("{0}{1}", first, Text(1956))
                                                              : Format("{0}~{1}{2}", first, last, Text(1956)));
    // The names and the icons are made from the same Rewards, so the text and the grid can't
    // disagree.
    Rewards rewards;
    rewards.Add(RewardType::DefaultItem, IES::GetStringIntDictionary(reward, "RewardItem"));
    std::vector<Str> names;
    for (const RewardInfo& each : rewards) names.push_back(Format("{0} x{1}", IES::GetName(*each.Row), each.Count));
    SetLabelText(label_desc, Join(", ", names));
    grid_rewardItem.Fill(IconsOf(rewards));
  }
};

// Shows what could be won, without asking the server: the rows come from the tables, by the season
// last started and the list whose tab is chosen.
struct UIElement_RankingRewardInfo final : RankingPopup, Hears<RankingViewOpenMessage> {
  Use<Label> label_Title;
  Tabs grid_Tab;
  Rows<Slot_RankingRewardInfo> grid_RewardInfo;
  Use<engine::ScrollView> scrollView_RewardInfo;
  FIELDS(label_Title, grid_Tab, grid_RewardInfo, scrollView_RewardInfo)

  void On(const RankingViewOpenMessage& message) override { contentsId_ = message.ContentsId; }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)

 private:
  void OnShown() override {
    const auto ranking = FindRow("RankingCategory", contentsId_);
    const auto current = ranking ? CalcLastStartedSeason(contentsId_) : std::nullopt;
    // Null if the ranking, its season or the season's row is missing; the popup then stays without
    // heading, tabs and rows.
    const auto season = current ? FindSeason(*ranking, current->seasonIdx) : nullptr;
    if (!season) return;
    SetLabelText(label_Title, NameOfSeason(*season));
    const auto lists = ListsOf(*ranking);
    // The lambda holds the season itself, because a tab may be chosen long after OnShown has
    // returned.
    grid_Tab.Fill(lists, IfAlive([this, season](const Str& tab) { Show(RewardsFor(*season, ListOf(tab))); }));
    if (!lists.empty()) grid_Tab.Choose(lists[0].Key);
  }
  void Show(const Str& category) {
    if (category.empty()) return;
    std::vector<Ptr<IESClass>> rewards;
    // Two passes over the same rows put all "Extra" ones before the "Season" ones and keep the
    // table's order within each. A row of another kind isn't shown.
    for (const char* kind : {"Extra", "Season"})
      for (const auto& row : GetByCategory("RankingRewards", category))
        if (row->SubCategory() == kind) rewards.push_back(row);
    grid_RewardInfo.Fill(rewards, [](Slot_RankingRewardInfo& slot, const auto& reward) { slot.Show(*reward); });
    scrollView_RewardInfo->ToStart();
  }

  int32_t contentsId_ = 0;
};
SCREEN(UIElement_RankingRewardInfo, "RankingRewardInfoPopup");

// Claims what the family has won, then shows it one reward at a time. The message sends the
// request, the answer fills rewards_, and OnClick_Process takes from its front: first by itself
// when the request is over, then at each click, until nothing is left and the popup closes.
struct UIElement_RankingReward final : RankingPopup, Hears<RankingViewOpenMessage> {
  Use<Label> label_rankingName, label_ranking, label_point;
  Rows<UISlot_ItemView> grid_rewards;
  Use<GameObject> UIActive;
  FIELDS(label_rankingName, label_ranking, label_point, grid_rewards, UIActive)

  // Each opening claims once, however often the popup comes into sight.
  void On(const RankingViewOpenMessage& message) override {
    using Answer = WebGameService::Contracts::Models::Response::RankingRewardListResponse;
    contentsId_ = message.ContentsId;
    // What an earlier opening left unseen goes, and the contents stay hidden until there is a
    // reward to show.
    rewards_.clear();
    SetActive(UIActive, false);
    Busy([this] { return ClientLib::WebReqGetRankRewards(client(), contentsId_); },
         [this](const Answer& answer) {
           if (answer.Error == Answer::ErrorCode::Ok) {
             for (const auto& reward : answer.RewardedList) rewards_.push_back(reward);
           } else if (answer.Error != Answer::ErrorCode::Duplicate) {
             // Duplicate isn't logged as an error. Like any other refusal it adds nothing to
             // rewards_, so the call to OnClick_Process that follows finds it empty and closes the
             // popup.
             Logger::Log::Error("UIElement_RankingReward", "Fail to Reward. : {0}", EnumName(answer.Error));
           }
         })
        .Finally(IfAlive([this] { OnClick_Process(); }));
  }
  // The next one; after the last, the popup goes.
  void OnClick_Process() {
    SetActive(UIActive, false);
    // Goes on past rewards whose result the client doesn't have. If the first of two has none, the
    // second is shown at the same click; if neither has, the popup closes.
    while (!rewards_.empty()) {
      // A copy, not a reference, since the entry is removed on the next line and both values are
      // still needed after it.
      const auto [list, damage] = rewards_.front();
      rewards_.pop_front();
      const auto result = client().Achievements->Reward(contentsId_, list);
      if (!result) continue;
      Show(*result, damage);
      // Leaves the loop with the rest still queued for the next click.
      return SetActive(UIActive, true);
    }
    Close();
  }
  ACTIONS(OnClick_Process)

 private:
  void Show(const ClientLib::RewardRankingInfo& result, uint64_t damage) {
    SetLabelText(label_ranking, Format("{0}", result.rank));
    SetLabelText(label_point, Grouped(result.point));
    const auto ranking = FindRow("RankingCategory", result.contentsId);
    // Found by the season in the result, not by the one last started, because a reward may be for
    // a season that is already over.
    const auto season = ranking ? FindSeason(*ranking, result.seasonIdx) : nullptr;
    SetLabelText(label_rankingName, season ? NameOfSeason(*season) : Str(""));

    Rewards rewards;
    const auto table = IES::IESTableManager::GetTable("RankingRewards");
    // Without the season or the table, Rewards stays empty, and filling the grid with it clears
    // the icons of the reward shown before.
    if (season && table) {
      // Only the list of the whole season also pays for the damage done; the others hand on an
      // empty text.
      const Str damages = result.type == RankingEventType::Period ? season->GetStringOrDefault("TotalDamageReward") : Str("");
      rewards.Add(RewardType::DefaultItem,
                  PureFormula::SeasonUtil::GetRankingRewards(*table, RewardsFor(*season, result.type), result.rank, damages, damage));
    }
    grid_rewards.Fill(IconsOf(rewards));
  }

  int32_t contentsId_ = 0;
  std::deque<std::pair<RankingEventType, uint64_t>> rewards_;  // with the damage done to the boss
};
SCREEN(UIElement_RankingReward, "RankingRewardPopup");

}  // namespace

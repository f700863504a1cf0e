// Panels over a dungeon's details: its best players, and what that brings. Each is opened by Init. They arrange tabs, dates and
// lists; the dungeon's screen puts in the rows.
#pragma once

#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Tabs.h"
#include "frontend/progress/Rankings.h"

// The layers of the gateway, from the back to the front.
enum class DungeonLayer : uint8_t { DungeonSubGateway, DungeonInfo, DungeonPopUp, Exit };

// Somebody's place, and what it brings.
struct Slot_ListInfo final : Slot {
  Use<Label> label_rank, label_FamilyName, label_charName, label_Job, label_value, descLabel, rewardCountLabel;
  Use<Sprite> SpriteIcon;
  FIELDS(label_rank, label_FamilyName, label_charName, label_Job, label_value, descLabel, rewardCountLabel, SpriteIcon)

  void UpdateRewardItem(const IES::IESClass& item, int32_t count);
  void UpdateRewardItem(RewardType type);  // money or experience
  void SetDescLabel(const Str& name, int64_t count);
  void OnClick_FamilyInfo();
  ACTIONS(OnClick_FamilyInfo)
};

class DungeonRankingPanel : public View {
 public:
  // Where to go when the panel is closed.
  using Callback = Func<void(DungeonLayer layer)>;

  Tabs grid_RankKindTab;
  void OnClick_Close();

 protected:
  void Open(int32_t dungeonId, Callback callback);
  // At first the day's list is chosen.
  void FillKinds(Func<void(RankingEventType kind)> chosen);

  int32_t dungeonId_ = 0;

 private:
  Callback callback_;
};

class DungeonPopupRanking final : public DungeonRankingPanel {
 public:
  Tabs grid_Class;
  Use<Label> Label_SelectedPage;
  Rows<Slot_ListInfo> grid_RankingData;
  Use<engine::ScrollView> scrollView_RankingData;
  FIELDS(grid_RankKindTab, grid_Class, Label_SelectedPage, grid_RankingData, scrollView_RankingData)

  // Which ranks the board is to show: from that one on, of heroes of that class (of "PC").
  RankingEventType SelectedRankingKind = RankingEventType::Daily;
  int32_t ShowRankingCharPCClass = 0, LoadRankIdx = 0;
  // Which it shows, and the player's own; 0: none.
  int32_t MinRankInRankingBoard = 0, MaxRankInRankingBoard = 0, MyRank = 0;

  void Init(int32_t dungeonId, Callback callback);
  void ScrollToMyRanking();
  // To the player's own place, and back to the top.
  void ClickToggle();
  ACTIONS(OnClick_Close, ClickToggle)

 private:
  void OnShown() override;
  void ShowPage(bool isMine);
  void ShowClass(const Str& name);
  void Clear();

  bool isLoadedMyRankPage_ = false;
};

class DungeonRewardPanel : public DungeonRankingPanel {
 public:
  Rows<UISlot_ItemView> gridRewardSlot;
  Use<engine::ScrollView> scrollView_RankingRewardData;

  // Without a dungeon it closes at once.
  void Init(Ptr<const DungeonData> dungeon, Callback callback);

 protected:
  virtual void ShowRewards(RankingEventType kind);
};

// Rewards that wait to be taken.
struct DungeonPopupGetReward final : DungeonRewardPanel {
  FIELDS(grid_RankKindTab, gridRewardSlot, scrollView_RankingRewardData)
  ACTIONS(OnClick_Close)
};

// Rewards that can be won, and until when.
struct DungeonPopupReward final : DungeonRewardPanel {
  Use<Label> label_season_beg, label_season_end;
  FIELDS(grid_RankKindTab, gridRewardSlot, scrollView_RankingRewardData, label_season_beg, label_season_end)
  ACTIONS(OnClick_Close)

 private:
  void ShowRewards(RankingEventType kind) override;
};

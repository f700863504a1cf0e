// The end of a run: stars, why, what it brought, and whether to go on.
#pragma once

#include "client/ViewModels/DungeonInGame.h"
#include "frontend/dungeons/DungeonRun.h"
#include "frontend/items/ItemView.h"

// A star and its condition.
struct DungeonRankRow final : Slot {
  Use<Sprite> Star;
  Use<Label> Text;
  FIELDS(Star, Text)

  void Show(const Str& condition, bool isAchieved);
};

// FirstClearItems are among RewardItems, too, which may have more of them.
Rewards RewardsOf(const ClientLib::ViewModels::DungeonReward& reward);

struct DungeonResult final : View {
  engine::Uses<GameObject, 3> rankUpList;
  engine::Uses<DungeonRankRow, 3> rankUpSlotList;
  Use<Label> Label_DungeonName, playTimeLabel, Label_RankingPoint, Label_TotalPoint, Label_HighScorePoint;
  Rows<UISlot_ItemView> rewardListGrid;
  Use<engine::ScrollView> rewardScrollview;
  Use<GameObject> Obj_DealCount, Obj_Ranking;
  Use<Grid> Grid_DungeonEndBtn;
  Use<GameObject> ReEnterButton, ReEnterCaption, NextStageButton;
  Use<Label> ReEnterFeeText, ReEnterFeeCount, ReEnterKeyCount;
  Use<engine::Texture> ReEnterKeyIcon;
  FIELDS(rankUpList, rankUpSlotList, Label_DungeonName, playTimeLabel, Label_RankingPoint, Label_TotalPoint, Label_HighScorePoint,
         rewardListGrid, rewardScrollview, Obj_DealCount, Obj_Ranking, Grid_DungeonEndBtn, ReEnterButton, ReEnterCaption, NextStageButton,
         ReEnterFeeText, ReEnterFeeCount, ReEnterKeyCount, ReEnterKeyIcon)

  void Show(const ClientLib::ViewModels::DungeonResultInfo& result);
  void Show(const RankDungeonResult& points);

  void OnClick_ReEnter();
  void OnClick_NextStage();
  ACTIONS(OnClick_ReEnter, OnClick_NextStage)

 private:
  void OnShown() override;
  void Update() override;
  void DrawButtons();
  void ShowRank(int32_t rank);

  bool isOutdated_ = false;
};

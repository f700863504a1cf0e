// One dungeon of the chosen kind: its monsters, what it brings, and the way in.
#pragma once

#include "engine/Ui/FigureView.h"
#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/dungeons/DungeonTower.h"
#include "frontend/dungeons/InfoIcons.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/FixedTabs.h"

// A reward of the dungeon.
struct RewardSlotInfo final : Slot {
  Use<UISlot_ItemView> Icon;
  Use<GameObject> FirstReward;
  FIELDS(Icon, FirstReward)

  struct Reward {
    RewardInfo What;
    bool IsFirst = false;  // only for the first time that the player clears it
  };
  void Show(const Reward& reward);
};

struct DungeonDetails final : View {
  Use<Label> Label_Name, Label_Rule, Label_PlayTime, Label_RemainTime, Label_ResetTime, Label_RankDesc, Label_Combat, Label_CombatPlayer;
  Use<Sprite> Sprite_Up, Sprite_Down;
  Rows<RewardSlotInfo> Grid_Reward;
  Use<engine::ScrollView> ScrollView_Reward, ScrollView_MonsterInformation;
  Rows<Slot_MonsterIcon> Grid_MonsterInformation;
  Rows<Slot_BuffIcon> Table_Buffs;
  Use<engine::FigureView> ModelView;
  Use<GameObject> BossName, Text_Buffs;
  Use<Label> Label_MonInfoName;
  Use<Sprite> sprite_icon_Race, sprite_icon_Attribute;
  FIELDS(Label_Name, Label_Rule, Label_PlayTime, Label_RemainTime, Label_ResetTime, Label_RankDesc, Label_Combat, Label_CombatPlayer,
         Sprite_Up, Sprite_Down, Grid_Reward, ScrollView_Reward, ScrollView_MonsterInformation, Grid_MonsterInformation, Table_Buffs,
         ModelView, BossName, Text_Buffs, Label_MonInfoName, sprite_icon_Race, sprite_icon_Attribute)

  void Show(const DungeonData& dungeon);

 private:
  void ShowRewards(const DungeonData& dungeon);
  void ShowMonsters(const DungeonData& dungeon, Ptr<const IES::IESClass> entrance);

  int32_t shown_ = 0;  // whose boss stands there
};
// Whether today lies within the season of a dungeon that has one.
bool IsInPeriod(const DungeonData& dungeon);

class DungeonInfo final : public View {
 public:
  // The dungeon that is selected now.
  void Draw();

  void Click_EnterDungeon();
  void Click_StartMatching() { StartMatching(); }
  void Click_StartHostMatching() { StartMatching(); }
  void OnClick_ResetDungeonOkButton();
  void OnClick_ChallengeRanking();
  void OnClick_TotalDamage();
  void OnClick_MatchingKeyTip();
  ACTIONS(Click_EnterDungeon, Click_StartMatching, Click_StartHostMatching, OnClick_ResetDungeonOkButton, OnClick_ChallengeRanking,
          OnClick_TotalDamage, OnClick_MatchingKeyTip)

  Use<DungeonDetails> Dungeon;
  Use<::DungeonTower> DungeonTower;
  Use<GameObject> DungeonLevelFilter;
  engine::Uses<Slot_Tab, 3> Grid_DungeonLevel;
  Use<GameObject> Challenge, obj_TotalDamage, PriceBox, Label_EntranceFee;
  Use<Label> label_TotalDamage, Label_DungeonUnlockMessage, Label_DungeonFeeMsg, Label_Price, Label_ResetFeeKind;
  Use<GameObject> Single, LockMask_Single, Matching, Matching1, Matching2, LockMask_Matching2, TestEntranceUI;
  Use<Label> Label_SingleDungeonFee, Label_Matching1DungeonFee, Label_Matching2DungeonFee1;
  Use<engine::Texture> Texture_SingleCostItem;
  FIELDS(Dungeon, DungeonTower, DungeonLevelFilter, Grid_DungeonLevel, Challenge, obj_TotalDamage, PriceBox, Label_EntranceFee,
         label_TotalDamage, Label_DungeonUnlockMessage, Label_DungeonFeeMsg, Label_Price, Label_ResetFeeKind, Single, LockMask_Single,
         Matching, Matching1, Matching2, LockMask_Matching2, Label_SingleDungeonFee, Label_Matching1DungeonFee, Label_Matching2DungeonFee1,
         TestEntranceUI, Texture_SingleCostItem)

 private:
  void Awake() override;
  void OnShown() override;
  void Update() override;
  void DrawLevels();
  void DrawEntry();
  void StartMatching();

  bool isOutdated_ = false;
};

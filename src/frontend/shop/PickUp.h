// Partners that the family can get for sure, for what it has collected with boxes.
#pragma once

#include "engine/Ui/Effects.h"
#include "engine/Ui/FigureView.h"
#include "frontend/kit/FixedTabs.h"
#include "frontend/kit/Price.h"
#include "frontend/kit/Screen.h"
#include "frontend/shop/LootBoxSlots.h"

struct Slot_PickupSkill final : Slot {
  Use<engine::Texture> texture_icon;
  Use<Label> label_name, label_desc;
  FIELDS(texture_icon, label_name, label_desc)

  void UpdateSlot(const IES::IESClass& partner, const IES::IESClass& skill);
  void UpdateSlot(const Str& caption, const Str& text);
};

class UIelement_LootBoxPickUp final : public UIElement {
 public:
  struct SlotInfo {
    int32_t id = 0;
    Ptr<IES::IESClass> targetIes = nullptr;
    bool has = false;
    kit::Price Cost;
  };
  static std::vector<SlotInfo> Read(const Str& category);
  // The item that the rows of a category cost; null without any.
  static Ptr<IES::IESClass> CoinOf(const Str& category);

  void UpdatePickUpList(const Str& category, int32_t gachaId);

  Rows<Slot_PickupItem> grid_Target;
  Rows<Slot_PickupSkill> table_Skill;
  Use<engine::ScrollView> scrollView_Target, scrollView_Skill;
  Use<Sprite> sprite_gradeBg, sprite_attribute;
  Use<Label> label_grade, label_name, label_job, label_cost;
  Use<engine::Texture> texture_jobIcon, texture_cost;
  Use<engine::FigureView> texture_model;
  Use<GameObject> btn_StoryVideo, obj_Lock;
  engine::Uses<Slot_Tab, 2> tabs;
  FIELDS(grid_Target, table_Skill, scrollView_Target, scrollView_Skill, sprite_gradeBg, sprite_attribute, label_grade, label_name,
         label_job, label_cost, texture_jobIcon, texture_cost, texture_model, btn_StoryVideo, obj_Lock, tabs)

  void OnClick_Recruit();
  void OnClick_ShowFellowStoryVideo();
  void OnClick_CloseView() { Object().Active(false); }
  ACTIONS(OnClick_Recruit, OnClick_ShowFellowStoryVideo, OnClick_CloseView)

 private:
  void OnShown() override;
  void OnClick_SelectItem(size_t index);
  void UpdatePickUpInfo();
  void RefreshSkillInfoView();
  void RefreshAbilityInfoView();
  bool IsFellow() const;

  std::vector<SlotInfo> slotInfos_;
  SlotInfo select_;
  int32_t gachaId_ = 0;
};

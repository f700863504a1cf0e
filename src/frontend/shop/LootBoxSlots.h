// Loot boxes: those for sale, what the current one makes more likely, and what came out.
#pragma once

#include "engine/Tween.h"
#include "frontend/kit/Rows.h"

struct Slot_LootBox final : Slot {
  static constexpr int32_t kGrades = 3;

  engine::Uses<GameObject, kGrades> textureList;  // what lies behind it, by how rare it is
  Use<engine::Texture> texture_Icon;
  Use<GameObject> obj_plusOne;
  Use<engine::Panel> Panel;
  FIELDS(textureList, texture_Icon, obj_plusOne, Panel)

  Ptr<IES::IESClass> itemIes;
  // Fades in within that time, still without its picture.
  void UpdateInfoByIes(Ptr<IES::IESClass> row, int32_t index, float seconds);
  void ShowIcon();
};

struct Slot_ShopLootBox final : Slot {
  Use<Label> label_Name, label_Cost, label_FreeText, label_FamilyBuff, label_RemainTime;
  Use<engine::Texture> texture_cost;
  Use<GameObject> RadDot, Btn_ReqItem;
  FIELDS(label_Name, label_Cost, label_FreeText, label_FamilyBuff, label_RemainTime, texture_cost, RadDot, Btn_ReqItem)

  Ptr<IES::IESClass> reqIes;  // what it is opened with
  bool IsFree = false;
  Func<void()> Select;

  void OnClick_SelectLootBox() {
    if (Select) Select();
  }
  void OnClick_ReqItem();
  ACTIONS(OnClick_SelectLootBox, OnClick_ReqItem)

  void SetRadDotActive(bool isShown) { SetActive(RadDot, isShown); }
};

struct Slot_PickupItem final : Slot {
  Use<Sprite> sprite_gradeBg, sprite_grade, sprite_attribute;
  Use<engine::Texture> texture_icon;
  Use<GameObject> obj_has, obj_select;
  FIELDS(sprite_gradeBg, sprite_grade, sprite_attribute, texture_icon, obj_has, obj_select)

  Func<void()> Select;
  void OnClick_Select() {
    if (Select) Select();
  }
  ACTIONS(OnClick_Select)

  void UpdateSlot(const IES::IESClass& row, bool isHeld);
};

// A box of which the player chooses what he gets.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/widgets/ActorView.h"

namespace ViewModel {

struct ItemBoxSlot {
  Ref<IconViewModel> IconItem;
  Str Type;
  int32_t SelectIndex = 0;  // what the zone calls it
};

class ItemBoxViewModel final : public ViewModelBase {
 public:
  PROP(Ref<IconViewModel>, MainItem, Always)
  PROP(Str, ItemBoxName, Always)
  PROP(Seq<ItemBoxSlot>, BoxList, Always)

  // So many are to be chosen; the last choice gives way to another one.
  int32_t LimitChoiceCount = 0;
  int32_t Count() const { return static_cast<int32_t>(selectList_.size()); }
  PROP(Str, ChoiceState, Always)  // how many still

  // The row that was chosen last, and its description.
  PROP(Str, Description, Always)
  PROP(Ptr<IES::IESClass>, SelectITargetIes, Always)

  void Init(const Ref<ClientLib::ItemInstance>& box);
  bool HasSome() const;  // of what is chosen
  // Opens the box. Otherwise tells why not.
  Str RewardRequest();

 private:
  ItemBoxSlot CreateItemSlot(const IES::IESClass& reward);
  bool SelectSlot(IconViewModel& icon);
  bool DeSelectSlot(IconViewModel& icon);
  void SetSelectedItemInfo(const ItemBoxSlot* slot);

  Seq<ItemBoxSlot> selectList_{empty};
};

}  // namespace ViewModel

class UIElement_ItemBox final : public Follows<UIElement, ViewModel::ItemBoxViewModel> {
 public:
  Use<Label> Label_ItemName, Label_ChoiceMsg, Label_Desc;
  Rows<UISlot_ItemView> grid;
  One<UISlot_ItemView> ItemBoxPosition;
  Use<GameObject> RewardRequestButton;
  Use<engine::ScrollView> Scroll;
  Use<engine::FigureView> texture_model;
  Use<engine::Texture> texture_selectIcon;
  FIELDS(Label_ItemName, Label_ChoiceMsg, Label_Desc, grid, ItemBoxPosition, RewardRequestButton, Scroll, texture_model, texture_selectIcon)

  Func<void()> OnBoxClosed;  // it was opened, or the player doesn't want to

  CHANGES;
  void OnClick();
  void OnClick_CloseSelf() { OnBoxClosed(); }
  ACTIONS(OnClick, OnClick_CloseSelf)
};

// Lists that open, slide in or are laid out by hand, and what tells that there is more of them.
#pragma once

#include "frontend/kit/Rows.h"

struct UIListViewItem final : Slot {
  Use<Label> label_Name;
  FIELDS(label_Name)
  void Init(int32_t index, const Str& name, Func<void(int32_t)> onClick);
  void OnClick() {
    if (onClick_) onClick_(index_);
  }
  ACTIONS(OnClick)

 private:
  int32_t index_ = 0;
  Func<void(int32_t)> onClick_;
};

// A text that tells the list's owner when it is clicked.
struct ListView final : Slot {
  Use<Label> label;
  FIELDS(label)
  void UpdateData(const Str& text, Func<void(const Str&)> callback) {
    SetLabelText(label, text);
    text_ = text;
    callback_ = callback;
  }
  void OnClick() {
    if (!text_.empty() && callback_) callback_(text_);
  }
  ACTIONS(OnClick)

 private:
  Str text_;
  Func<void(const Str&)> callback_;
};

// Shows what is chosen; a click shows what else there is.
struct UIListView final : View {
  Use<GameObject> obj_SelectedItem, obj_ItemList;
  Use<Label> label_SelectedItem, label_List_SelectedItem;
  Rows<UIListViewItem> grid_ItemList;
  FIELDS(obj_SelectedItem, obj_ItemList, label_SelectedItem, label_List_SelectedItem, grid_ItemList)

  // Tells of the one chosen at first, too.
  void Init(const Seq<Str>& names, Func<void(int32_t)> onSelect, int32_t defaultIdx = 0);
  void OnClick_Item(int32_t index);
  void OnClick_SelectedObj() { Open(true); }
  void OnClick_SelectCancel() { Open(false); }
  ACTIONS(OnClick_SelectedObj, OnClick_SelectCancel)

 private:
  void Open(bool isOpen);
  Seq<Str> names_;
  Func<void(int32_t)> onSelect_;
};

// Puts its object's children into a row or a column, from an edge of its widget or from its middle.
struct UILayoutFixer final : View {
  ENUM(LayoutFixerTypeVertical, int32_t, Center, Top, Bottom);
  ENUM(LayoutFixerTypeHorizontal, int32_t, Center, Left, Right);
  LayoutFixerTypeVertical TypeVertical{};
  LayoutFixerTypeHorizontal TypeHorizontal{};
  float PivotX = 0, PaddingX = 0, PivotY = 0, PaddingY = 0;
  bool UseTableX = false, UseTableY = false;  // their own sizes count, too
  FIELDS(TypeVertical, TypeHorizontal, PivotX, PaddingX, PivotY, PaddingY, UseTableX, UseTableY)

  std::vector<engine::Live<GameObject>> TargetObjects;  // others than the children
  void ResetUI();
  ACTIONS(ResetUI)
};

// Each time that it comes into sight, the grid below it shows its children one after the other.
struct UIAutoSlideGrid final : View {
  ENUM(SlideGridType, int32_t, OnlyMoveX, OnlyMoveY, MoveXY);
  Use<Grid> UIGrid_Target;
  SlideGridType MoveType = SlideGridType::OnlyMoveY;
  float Duration = 0.15f, MoveRateX = 0, MoveRateY = 0;
  FIELDS(UIGrid_Target, MoveType, Duration, MoveRateX, MoveRateY)

  Func<float(float)> Curve;

 private:
  void OnShown() override;
  void OnHidden() override;
  static base::Routine<engine::Wait> Slide(engine::Live<UIAutoSlideGrid> self);
  std::vector<engine::Live<GameObject>> waiting_;
};

// Arrows that show whether there is more of a list above and below.
struct UIScrollArrow final : View {
  Use<engine::Panel> FixingPanel;
  Use<engine::Grid> Grid;
  Use<GameObject> Up, Down;
  FIELDS(FixingPanel, Grid, Up, Down)

 private:
  void LateUpdate() override;
};
struct UIScrollBarArrow final : View {
  Use<engine::ScrollBar> ScrollBar_EventChecker;
  Use<GameObject> GObj_ArrowUp, GObj_ArrowDown;
  FIELDS(ScrollBar_EventChecker, GObj_ArrowUp, GObj_ArrowDown)

  void ArrowUp(bool isShown) { SetActive(GObj_ArrowUp, isShown); }
  void ArrowDown(bool isShown) { SetActive(GObj_ArrowDown, isShown); }
  void SetDefaultUI() { ArrowUp(false), ArrowDown(false); }

 private:
  void Awake() override;
};

// Long lists make their slots step by step: more of them as the last one scrolls into view.
struct ScrollViewOptimization final : View {
  int32_t DefaultSlotLineCount = 1;  // lines of the first batch, and slots of each further step
  FIELDS(DefaultSlotLineCount)
  bool IsSlotMaxCountOver = false;  // there are more to come

  void Init(int32_t slotsPerLine);
  void SetMaxCount(int32_t count) { maxCount_ = count; }
  int32_t GetMaxCount() const { return maxCount_; }
  void SetMaxCountOverState() { IsSlotMaxCountOver = defaultSlotCount_ < maxCount_; }
  // Whether that place in the world is in view.
  bool Check(engine::Vector3 place);
  int32_t GetCreateCount(int32_t current, int32_t max);

 private:
  int32_t defaultSlotCount_ = 0, maxCount_ = 0;
};

#include "frontend/widgets/Lists.h"

#include <algorithm>
#include <cmath>

#include "engine/Log.h"
#include "engine/Tween.h"
#include "engine/Wait.h"
#include "foundation/Logger/Log.h"

using namespace engine;

// Choices

void UIListViewItem::Init(int32_t index, const Str& name, Func<void(int32_t)> onClick) {
  index_ = index;
  onClick_ = onClick;
  SetLabelText(label_Name, name);
}

void UIListView::Init(const Seq<Str>& names, Func<void(int32_t)> onSelect, int32_t defaultIdx) {
  names_ = names;
  onSelect_ = onSelect;
  int32_t index = 0;
  grid_ItemList.Fill(names, [&](UIListViewItem& item, const Str& name) {
    item.Init(index++, name, IfAlive([this](int32_t chosen) { OnClick_Item(chosen); }));
  });
  if (names.empty()) return;
  OnClick_Item(defaultIdx);
  Open(false);
}
void UIListView::OnClick_Item(int32_t index) {
  if (index < 0 || static_cast<size_t>(index) >= names_.size()) return;
  for (const auto& label : {label_SelectedItem, label_List_SelectedItem})
    if (label) label->Text = names_[static_cast<size_t>(index)];
  Open(false);
  if (const auto tell = onSelect_) tell(index);
}
void UIListView::Open(bool isOpen) {
  SetActive(obj_SelectedItem, !isOpen);
  SetActive(obj_ItemList, isOpen);
}

// Rows

void UILayoutFixer::ResetUI() {
  const auto widget = Object().GetComponent<Widget>();
  if (!widget) return Logger::Log::Warn("UILayoutFixer", "You can't use LayoutFixer When MainWidget is Null");
  if (TargetObjects.empty())
    for (const auto& child : Object().Children()) TargetObjects.push_back(child.get());
  const Vector2 half{std::trunc(std::trunc(widget->Size().x) / 2), std::trunc(std::trunc(widget->Size().y) / 2)};
  // Towards the middle from an edge; from the middle to the left and upwards.
  const bool isLeft = TypeHorizontal == LayoutFixerTypeHorizontal::Left, isTop = TypeVertical == LayoutFixerTypeVertical::Top;
  const Vector2 start{isLeft                                               ? PivotX - half.x
                      : TypeHorizontal == LayoutFixerTypeHorizontal::Right ? half.x - PivotX
                                                                           : PivotX,
                      isTop                                             ? half.y - PivotY
                      : TypeVertical == LayoutFixerTypeVertical::Bottom ? PivotY - half.y
                                                                        : PivotY};
  Vector2 taken;
  float count = 0;
  for (const auto& target : TargetObjects) {
    if (!target) continue;
    const auto own = target->GetComponent<Widget>();
    const Vector2 size = own ? own->Size() : Vector2{};
    const auto add = [&](bool isFirstToo) {
      if (UseTableX && (isFirstToo || taken.x > 0)) taken.x += std::trunc(size.x / 2);
      if (UseTableY && (isFirstToo || taken.y > 0)) taken.y += std::trunc(size.y / 2);
    };
    add(false);
    const float x = PaddingX * count + taken.x, y = PaddingY * count + taken.y;
    target->Position(Object().ToWorld({start.x + (isLeft ? x : -x), start.y + (isTop ? -y : y), 0}));
    add(true);
    ++count;
  }
}

void UIAutoSlideGrid::OnShown() {
  SetActive(UIGrid_Target, false);
  StartRoutine(Slide(this));
}
base::Routine<Wait> UIAutoSlideGrid::Slide(Live<UIAutoSlideGrid> self) {
  auto wait = Wait::Seconds(0.2f);
  co_yield wait;
  if (!self || !self->UIGrid_Target) co_return;
  GameObject& grid = self->UIGrid_Target->Object();
  auto& waiting = self->waiting_;
  for (const auto& child : grid.Children())
    if (child->Active()) waiting.push_back(child.get()), Tween::StopAll(*child);
  self->UIGrid_Target->Reposition();
  for (const auto& child : waiting) child->Active(false);
  grid.Active(true);
  while (self && !self->waiting_.empty()) {
    const Live<GameObject> child = self->waiting_.front();
    self->waiting_.erase(self->waiting_.begin());
    if (!child) continue;
    const Vector3 place = child->LocalPosition;
    const bool isAcross = self->MoveType != SlideGridType::OnlyMoveY, isDown = self->MoveType != SlideGridType::OnlyMoveX;
    child->Active(true);
    child->LocalPosition = {isAcross ? self->MoveRateX : place.x, isDown ? self->MoveRateY : place.y, place.z};
    Tween::Begin(*child, Tween::What::Place, {place.x, place.y, place.z}, self->Duration).Eases = self->Curve;
    auto next = Wait::Seconds(0.1f);
    co_yield next;
  }
}
// Children that haven't slid in yet are there next time.
void UIAutoSlideGrid::OnHidden() {
  for (const auto& child : std::exchange(waiting_, {}))
    if (child) child->Active(true);
}

// Arrows

void UIScrollArrow::LateUpdate() {
  if (!Up || !Down || !Grid || !FixingPanel) return;
  const Box area = FixingPanel->Bounds();
  Ptr<GameObject> first, last;
  for (const auto& child : Grid->Object().Children()) {
    if (!child->Active()) continue;
    if (!first) first = child;
    last = child;
  }
  const auto isSeen = [&](Ptr<GameObject> child) {
    if (!child) return true;
    const Vector3 place = FixingPanel->Object().ToLocal(child->Position());
    return area.Holds({place.x, place.y});
  };
  SetActive(Up, !isSeen(first));
  SetActive(Down, !isSeen(last));
}

void UIScrollBarArrow::Awake() {
  SetDefaultUI();
  if (!ScrollBar_EventChecker) return;
  ScrollBar_EventChecker->OnChange.SubscribeForever([self = Live<UIScrollBarArrow>(this)] {
    if (!self) return;
    const engine::ScrollBar& bar = *self->ScrollBar_EventChecker;
    self->ArrowUp(bar.Size <= 0.92f && bar.Value > 0.1f);
    self->ArrowDown(bar.Size <= 0.92f && bar.Value < 0.9f);
  });
}

// Slots step by step

void ScrollViewOptimization::Init(int32_t slotsPerLine) {
  if (!Object().GetComponent<Panel>()) return engine::Log::Error("Not Found ClippingRangePanel");
  defaultSlotCount_ = slotsPerLine * DefaultSlotLineCount;
}
bool ScrollViewOptimization::Check(Vector3 place) {
  const auto panel = Object().GetComponent<Panel>();
  if (!IsSlotMaxCountOver || !panel) return false;
  const Vector3 own = Object().ToLocal(place);
  return panel->Bounds().Holds({own.x, own.y});
}
int32_t ScrollViewOptimization::GetCreateCount(int32_t current, int32_t max) {
  if (max >= current + DefaultSlotLineCount) return DefaultSlotLineCount;
  IsSlotMaxCountOver = false;
  return max - current;
}

// Layouts name them.
LAYOUT_CLASS(UIAutoSlideGrid);
LAYOUT_CLASS(UILayoutFixer);
LAYOUT_CLASS(UIScrollArrow);
LAYOUT_CLASS(UIScrollBarArrow);

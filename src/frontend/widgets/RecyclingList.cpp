/*
 * Fills a scrolling list with a small ring of slots that are placed again as the view moves. Init
 * measures one sample and makes the slots, Refresh takes in a new count, and LateUpdate follows
 * the panel's upper edge. Init needs a panel above, the sample and OnGetItemCount; without them it
 * changes nothing.
 */
#include "frontend/widgets/RecyclingList.h"

#include <algorithm>
#include <cmath>

#include "engine/Ui/Widget.h"

using namespace engine;

void CUIListView::Init() {
  const auto panel = Object().GetComponentAbove<Panel>();
  if (!panel || !Item || !OnGetItemCount) return;
  for (const CListViewItem& item : items_)
    if (item.Object) item.Object->Destroy();
  items_.clear();
  const Vector2 area = panel->Size();
  items_.push_back({-1, &Item.Make(Object())});
  const Box sample = BoundsOfAll(*items_[0].Object, &Object());
  step_ = {sample.Width() + Padding.x, sample.Height() + Padding.y};
  if (step_.x <= 0 || step_.y <= 0) return;
  // A panel of 300 by 500 and steps of 100 by 120 give 3 columns and 5 + 1 rows, so 18 slots. The
  // added row covers the case that rows are cut at both edges.
  columns_ = std::max(1, static_cast<int32_t>(std::lround(area.x / step_.x)));
  const int32_t rows = static_cast<int32_t>(std::ceil(area.y / step_.y)) + 1;
  for (int32_t i = 1; i < rows * columns_; ++i) items_.push_back({-1, &Item.Make(Object())});
  if (!end_) {
    end_ = &GameObject::Create("End", &Object());
    end_->AddComponent<Widget>().Size({1, 1});
  }
  Refresh();
}

void CUIListView::Place(CListViewItem& item, int32_t index) {
  item.Index = index;
  const bool isThere = index >= 0 && index < OnGetItemCount();
  item.Object->Active(isThere);
  if (!isThere) return;
  item.Object->LocalPosition = {static_cast<float>(index % columns_) * step_.x, -static_cast<float>(index / columns_) * step_.y, 0};
  if (OnUpdateItem) OnUpdateItem(index, *item.Object);
}

void CUIListView::Refresh() {
  // Makes LateUpdate place all slots again, even if the first row stays the same.
  first_ = -1;
  const int32_t count = OnGetItemCount ? OnGetItemCount() : 0, rows = (count + columns_ - 1) / columns_;
  if (end_) end_->LocalPosition = {0, -static_cast<float>(std::max(rows - 1, 0)) * step_.y - step_.y / 2, 0};
  LateUpdate();
}

void CUIListView::LateUpdate() {
  const auto panel = Object().GetComponentAbove<Panel>();
  if (items_.empty() || !panel) return;
  // The upper edge of what is seen, in the list's own units.
  const Box area = panel->Bounds();
  const float top = Object().ToLocal(panel->Object().ToWorld({area.left, area.top, 0})).y;
  // With a step of 120 and the edge at -200, floor(260 / 120) is row 2; with 3 columns the first
  // index is 6.
  const int32_t first = std::max(0, static_cast<int32_t>(std::floor((step_.y / 2 - top) / step_.y))) * columns_;
  if (first == first_) return;
  const bool isAll = first_ < 0;
  first_ = first;
  const auto size = static_cast<int32_t>(items_.size());
  // Of 18 slots with first at 6, indices 18 to 23 take over slots 0 to 5, and 6 to 17 stay
  // untouched.
  for (int32_t index = first; index < first + size; ++index)
    if (CListViewItem& item = items_[static_cast<size_t>(index % size)]; item.Object && (isAll || item.Index != index)) Place(item, index);
}

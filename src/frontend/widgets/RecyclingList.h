// A list of any length that has only as many slots as are seen: those that scroll out of sight come back at the other end.
#pragma once

#include <vector>

#include "base/Fields.h"
#include "base/Func.h"
#include "engine/Scene.h"
#include "engine/Ui/Layout.h"

struct CUIListView final : engine::Component {
  engine::Sample<engine::GameObject> Item;
  engine::Vector2 Padding;
  FIELDS(Item, Padding)

  Func<void(int32_t index, engine::GameObject& item)> OnUpdateItem;
  Func<int32_t()> OnGetItemCount;

  void Init();     // below a scroll view that goes down, once both are set
  void Refresh();  // all that is seen, with a new count

 private:
  struct CListViewItem {
    int32_t Index = -1;
    engine::Live<engine::GameObject> Object;
  };
  void LateUpdate() override;
  void Place(CListViewItem& item, int32_t index);

  std::vector<CListViewItem> items_;
  engine::Live<engine::GameObject> end_;  // makes the list as high as all of its slots
  engine::Vector2 step_;
  int32_t columns_ = 1, first_ = -1;
};

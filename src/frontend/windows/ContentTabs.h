// The tabs of a content, from the tables or from what the client knows.
#pragma once

#include <optional>
#include <vector>

#include "frontend/kit/Contents.h"
#include "frontend/kit/Tabs.h"

namespace ViewModel {

struct ContentTabs {
  std::vector<TabInfo> Tabs;
  int32_t First = 0;  // to be chosen; -1 for none
  int32_t Depth = 0;  // 0: whatever it was
  Str Title;          // empty: whatever it was
};
// None if the content has no tabs.
std::optional<ContentTabs> TabsOf(UIContentName content);

}  // namespace ViewModel

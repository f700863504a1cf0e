#include "frontend/items/ItemState.h"

#include <algorithm>

#include "frontend/session/Events.h"

namespace UI {

void ItemLog::Add(const Str& idspace, int32_t classId, int32_t count) {
  if (items_.empty()) start_ = DateTime::Now();
  const auto item = std::ranges::find_if(items_, [&](const NewItemInfo& i) { return i.classId == classId && i.IdSpace == idspace; });
  if (item != items_.end()) {
    item->Count += count;
  } else {
    items_.push_back({idspace, classId, count});
  }
  ItemLogChangedEventHandler({NewItemLogChangedEventArgs::E_EVT::ADDED});
}

void ItemLog::Clear() {
  items_.clear();
  start_ = DateTime::Now();
}

}  // namespace UI

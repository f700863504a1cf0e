#include "client/Account/BarrackPartner.h"

#include <algorithm>

namespace ClientLib::Family {

bool PartnerBatchInfo::Contains(std::string_view idspace, int32_t classId) const {
  const auto holds = [classId](const std::vector<int32_t>& list) { return std::ranges::find(list, classId) != list.end(); };
  return (idspace == "Vidaru" && holds(Vidarus)) || (idspace == "Fellow" && holds(Fellows));
}

void BarrackPartnerContainer::Load(const List& list) {
  slots_.clear();
  Vidarus.clear();
  Fellows.clear();
  Add(list);
}

void BarrackPartnerContainer::Add(const List& list) {
  for (const auto& [type, slot, classId] : list) {
    PartnerBatchInfo& info = slots_[slot];
    info.Slot = slot;
    const auto kind =
        type == WebGameService::Contracts::BarrackPartnerBatch::EType::Fellow ? &PartnerBatchInfo::Fellows : &PartnerBatchInfo::Vidarus;
    (info.*kind).push_back(classId);
    (kind == &PartnerBatchInfo::Fellows ? Fellows : Vidarus).push_back(classId);
  }
  OnChanged();
}

void BarrackPartnerContainer::Clear(int32_t slot) {
  PartnerBatchInfo* info = slots_.Find(slot);
  if (!info) return;
  const auto remove = [](std::vector<int32_t>& all, std::vector<int32_t>& those) {
    for (const int32_t id : those)
      if (const auto found = std::ranges::find(all, id); found != all.end()) all.erase(found);
    those.clear();
  };
  remove(Vidarus, info->Vidarus);
  remove(Fellows, info->Fellows);
}

bool BarrackPartnerContainer::Contains(std::string_view idspace, int32_t classId) const {
  return PartnerBatchInfo{0, Vidarus, Fellows}.Contains(idspace, classId);
}
bool BarrackPartnerContainer::ContainsSlot(int32_t slot, std::string_view idspace, int32_t classId) const {
  const PartnerBatchInfo* info = slots_.Find(slot);
  return info && info->Contains(idspace, classId);
}
bool BarrackPartnerContainer::ContainsWithoutSlot(int32_t slot, std::string_view idspace, int32_t classId) const {
  return std::ranges::any_of(slots_, [&](const auto& entry) { return entry.first != slot && entry.second.Contains(idspace, classId); });
}

}  // namespace ClientLib::Family

/*
 * Keeps the family's characters in a map by slot and tells listeners when one arrives, changes or
 * leaves. Load passes its entries through AddOrUpdate, and the other removals end in Remove by
 * slot, so each event is raised in one place. Searches by guid, by name and for expired characters
 * share one walk over the map.
 */
#include "client/Account/CharacterInventory.h"

namespace ClientLib::Family {

using WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;

void CharacterInventory::Load(const Seq<SimplePcLoadInfo>& chars) {
  if (chars.IsNull()) return;
  // Raises no RemoveEvent; listeners hear just of the characters that follow. An empty list that
  // isn't null therefore empties the map in silence.
  Clear();
  for (const SimplePcLoadInfo& info : chars) AddOrUpdate(Info::New(info));
}

void CharacterInventory::AddOrUpdate(const Info& info) {
  info->DeleteTime = DateTime::Now().AddSeconds(info->DeletedRemainTime);
  // Asked before the assignment, after which the slot would be found in any case.
  const bool isNew = !chars_.Find(info->Slot);
  chars_[info->Slot] = info;
  AddOrUpdateEvent(info, isNew);
}

void CharacterInventory::Remove(int32_t slot) {
  // This reference keeps the summary for RemoveEvent after the map has let go of it.
  const Info info = GetOrDefault(slot);
  if (!info) return;
  chars_.Remove(slot);
  RemoveEvent(info);
}
void CharacterInventory::Remove(uint64_t guid) {
  if (const auto* entry = Find([&](const SimplePcLoadInfo& info) { return info.Guid == guid; })) Remove(entry->first);
}

void CharacterInventory::DeleteCounting() {
  // One moment serves for all. The search starts over after each removal, as the entry it found is
  // gone by then.
  const DateTime now = DateTime::Now();
  while (const auto* due = Find([&](const SimplePcLoadInfo& info) { return info.Deleted && info.DeleteTime <= now; })) Remove(due->first);
}

CharacterInventory::Info CharacterInventory::GetOrDefault(int32_t slot) const {
  const Info* info = chars_.Find(slot);
  return info ? *info : nullptr;
}
CharacterInventory::Info CharacterInventory::GetOrDefault(uint64_t guid) const {
  const auto* entry = Find([&](const SimplePcLoadInfo& info) { return info.Guid == guid; });
  return entry ? entry->second : nullptr;
}
CharacterInventory::Info CharacterInventory::GetOrDefault(std::string_view name) const {
  const auto* entry = Find([&](const SimplePcLoadInfo& info) { return info.Name == name; });
  return entry ? entry->second : nullptr;
}
const std::pair<const int32_t, CharacterInventory::Info>* CharacterInventory::Find(
    const Func<bool(const SimplePcLoadInfo&)>& predicate) const {
  for (const auto& entry : chars_)
    if (predicate(*entry.second)) return &entry;
  return nullptr;
}

}  // namespace ClientLib::Family

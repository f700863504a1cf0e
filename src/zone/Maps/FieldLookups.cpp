/*
 * Keeps two indexes of a map's objects: a list of those with a client, along with their sectors,
 * and a table by handle. Both hold bare pointers, so an object must be removed before it is
 * destroyed.
 */
#include "zone/Maps/FieldLookups.h"

#include <algorithm>

#include "foundation/Util/Time.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

using Util::Time;

FieldClientLookup::FieldClientLookup() : lastChanged_(Time::GetAppTime()) {}

void FieldClientLookup::Add(FieldObject& fo) {
  if (!fo.Client()) return;
  list_.push_back({fo.SectorX(), fo.SectorY(), &fo});
  lastChanged_ = Time::GetAppTime();
}

void FieldClientLookup::Remove(FieldObject& fo) {
  // The time moves only if an entry was really erased.
  if (std::erase_if(list_, [&](const Entry& entry) { return entry.player == &fo; })) lastChanged_ = Time::GetAppTime();
}

// Refreshes the copied sector; lastChanged_ stays, as nobody came or left.
void FieldClientLookup::SectorChanged(FieldObject& fo) {
  for (Entry& entry : list_)
    if (entry.player == &fo) entry = {fo.SectorX(), fo.SectorY(), &fo};
}

double FieldClientLookup::UnchangedSeconds() const { return Time::GetAppTime() - lastChanged_; }

Ptr<FieldObject> FieldClientLookup::FindByHandle(int32_t handle) const {
  for (const Entry& entry : list_)
    if (entry.player->Handle() == handle) return entry.player;
  return nullptr;
}

// A later object with the same handle replaces the earlier one.
void FieldHandleLookup::Add(FieldObject& fo) { lookup_[fo.Handle()] = &fo; }
void FieldHandleLookup::Remove(FieldObject& fo) { lookup_.erase(fo.Handle()); }

Ptr<FieldObject> FieldHandleLookup::GetFieldObject(int32_t handle) const {
  const auto found = lookup_.find(handle);
  return found == lookup_.end() ? nullptr : found->second;
}

}  // namespace ZoneServerLib

#include "data/IES/GUID.h"

#include <chrono>
#include <mutex>
#include <thread>

#include "base/OrderedMap.h"

namespace IES {
namespace {

constexpr int kMaxCount = 4096;

struct Generator {
  std::mutex lock;
  DateTime origin;
  uint16_t machineId = 0;
  int64_t last = 0;  // millisecond of the newest id
  int count = 0;     // ids of that millisecond

  int64_t Milliseconds(DateTime time) const { return (time - origin).Ticks() / TimeSpan::TicksPerMillisecond; }
  GUID Make(int64_t milliseconds) {
    if (milliseconds != last) {
      last = milliseconds;
      count = 0;
    }
    return {static_cast<uint64_t>(milliseconds) << 22 | static_cast<uint64_t>(count++) << 10 | machineId};
  }
  GUID MakeNow() {
    int64_t now = Milliseconds(DateTime::Now());
    if (now <= last && count == kMaxCount) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      // The clock may have been set back: don't wait until it is here again.
      now = std::max(Milliseconds(DateTime::Now()), last + 1);
    }
    return Make(std::max(now, last));
  }
};

struct Group {
  std::mutex lock;
  OrderedMap<int32_t, GUID> guids;
  OrderedMap<GUID, int32_t> handles;
  int32_t last = 0;
};

Generator generator;
Group group;

}  // namespace

DateTime GUID::TimeStamp() const {
  return GUIDGen::TimeOrigin() + TimeSpan(static_cast<int64_t>(Value >> 22) * TimeSpan::TicksPerMillisecond);
}

void GUIDGen::Init(uint16_t machineId) {
  std::lock_guard guard(generator.lock);
  generator.origin = DateTime(2015, 7, 14);
  generator.machineId = machineId;
}
DateTime GUIDGen::TimeOrigin() { return generator.origin; }

GUID GUIDGen::CreateGUID() {
  std::lock_guard guard(generator.lock);
  return generator.MakeNow();
}
GUID GUIDGen::CreateGUID(DateTime now) {
  std::lock_guard guard(generator.lock);
  const int64_t milliseconds = generator.Milliseconds(now);
  return milliseconds == generator.last && generator.count == kMaxCount ? generator.MakeNow() : generator.Make(milliseconds);
}

int32_t GUIDGroup::ConvertHandle(GUID guid) {
  std::lock_guard guard(group.lock);
  if (const int32_t* handle = group.handles.Find(guid)) return *handle;
  do ++group.last;
  while (group.guids.contains(group.last));
  group.guids.Add(group.last, guid);
  group.handles.Add(guid, group.last);
  return group.last;
}
int32_t GUIDGroup::CreateHandle() { return ConvertHandle(GUIDGen::CreateGUID()); }
int32_t GUIDGroup::CreateHandleTemporary() {
  std::lock_guard guard(group.lock);
  return ++group.last;
}
void GUIDGroup::RemoveHandleTemporary(int32_t) {}

std::optional<GUID> GUIDGroup::GetGUID(int32_t handle) {
  std::lock_guard guard(group.lock);
  const GUID* guid = group.guids.Find(handle);
  return guid ? std::optional(*guid) : std::nullopt;
}
int32_t GUIDGroup::GetHandle(GUID guid) {
  std::lock_guard guard(group.lock);
  const int32_t* handle = group.handles.Find(guid);
  return handle ? *handle : 0;
}

bool GUIDGroup::UpdateGuid(GUID oldGuid, GUID newGuid) {
  std::lock_guard guard(group.lock);
  const int32_t* found = group.handles.Find(oldGuid);
  if (!found || group.handles.contains(newGuid)) return false;
  const int32_t handle = *found;
  group.handles.Remove(oldGuid);
  group.handles.Add(newGuid, handle);
  group.guids.at(handle) = newGuid;
  return true;
}

void GUIDGroup::RemoveHandle(int32_t handle) {
  std::lock_guard guard(group.lock);
  const GUID* guid = group.guids.Find(handle);
  if (!guid) return;
  group.handles.Remove(*guid);
  group.guids.Remove(handle);
}

void GUIDGroup::QueryStatisticsInfo(int32_t& handleGroupCount, int32_t& guidGroupCount, int32_t& lastHandleIssued) {
  std::lock_guard guard(group.lock);
  handleGroupCount = static_cast<int32_t>(group.guids.size());
  guidGroupCount = static_cast<int32_t>(group.handles.size());
  lastHandleIssued = group.last;
}

}  // namespace IES

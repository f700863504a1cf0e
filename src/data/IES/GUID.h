// Ids of persistent objects: 64 bits from a clock, a count and the machine. Within a
// run an object is also known by a small number, its handle; 0 is none.
#pragma once

#include <optional>

#include "base/DateTime.h"

namespace IES {

struct GUID {
  uint64_t Value = 0;
  static const GUID Empty;

  // 42 bits of milliseconds, 12 of the count within one, 10 of the machine.
  DateTime TimeStamp() const;
  int32_t Uniquifier() const noexcept { return Value >> 10 & 0xFFF; }
  int32_t MachineId() const noexcept { return Value & 0x3FF; }
  friend constexpr bool operator==(GUID a, GUID b) noexcept = default;
};
inline constexpr GUID GUID::Empty;

namespace GUIDGen {

// Before the first id; 0 to 1023.
void Init(uint16_t machineId);
DateTime TimeOrigin();
// Ids never repeat, even if the clock is set back.
GUID CreateGUID();
// For that very moment.
GUID CreateGUID(DateTime now);

}  // namespace GUIDGen

// Any thread may call these.
namespace GUIDGroup {

// The id's handle; a new id gets a new one.
int32_t ConvertHandle(GUID guid);
int32_t CreateHandle();
// A number that no handle will have, without an id.
int32_t CreateHandleTemporary();
void RemoveHandleTemporary(int32_t handle);
std::optional<GUID> GetGUID(int32_t handle);
int32_t GetHandle(GUID guid);
inline int32_t GetHandle(uint64_t guid) { return GetHandle(GUID{guid}); }
// Gives the handle to another id. False if that one has a handle, or the old one has none.
bool UpdateGuid(GUID oldGuid, GUID newGuid);
void RemoveHandle(int32_t handle);
void QueryStatisticsInfo(int32_t& handleGroupCount, int32_t& guidGroupCount, int32_t& lastHandleIssued);

}  // namespace GUIDGroup

}  // namespace IES

template <>
struct std::hash<IES::GUID> {
  size_t operator()(IES::GUID guid) const noexcept { return guid.Value; }
};

// What scripts ask of an object's kind, and a few values that they share through its properties.
#pragma once

#include "zone/Contracts/IPC.h"

namespace ScriptLib::Kv7ScriptHelper {

using ZoneServerLib::Contracts::EFOTag;
using ZoneServerLib::Contracts::IFieldChar;
using ZoneServerLib::Contracts::IFieldObject;

inline bool IsPC(IFieldObject& fo) { return fo.HasTag(EFOTag::PC); }
inline bool IsNpc(IFieldObject& fo) { return fo.HasTag(EFOTag::Npc); }
inline bool IsFc(IFieldObject& fo) { return fo.HasTag(EFOTag::FieldChar); }
inline bool IsResource(IFieldObject& fo) { return fo.HasTag(EFOTag::Resource); }

// Whether HP and MP come back by themselves: "True" or "False" as texts.
inline bool IsRegenerateHP(const IFieldChar& fc) { return fc.GetString("IsRegenerateHP") == "True"; }
inline void SetRegenerateHP(IFieldChar& fc, bool on) { fc.Set("IsRegenerateHP", on ? "True" : "False"); }
inline bool IsRegenerateMP(const IFieldChar& fc) { return fc.GetString("IsRegenerateMP") == "True"; }
inline void SetRegenerateMP(IFieldChar& fc, bool on) { fc.Set("IsRegenerateMP", on ? "True" : "False"); }
// Several may hold HP or MP back at a time: each adds 1, and -1 when it lets go. It comes back after the last one.
inline int32_t AddHolders(IFieldChar& fc, const char* count, int32_t change) {
  const int32_t holders = fc.GetIntOrDefault(count) + change;
  fc.Set(count, holders);
  return holders;
}
inline void HoldBackHP(IFieldChar& fc, int32_t change) { SetRegenerateHP(fc, AddHolders(fc, "HPHolders", change) <= 0); }
inline void HoldBackMP(IFieldChar& fc, int32_t change) { SetRegenerateMP(fc, AddHolders(fc, "MPHolders", change) <= 0); }

// How often the player has taken the free resurrection on this map.
inline void SetRevivedCount(IFieldChar& pc, int32_t count) { pc.Set("RevivedCount", count); }
inline int32_t GetRevivedCount(const IFieldChar& pc) { return pc.GetInt("RevivedCount"); }

}  // namespace ScriptLib::Kv7ScriptHelper

// Helpers of scripts: the kinds of objects, and a few values that scripts share through an object's properties.
#pragma once

#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"

namespace ScriptLib::Kv7ScriptHelper {

using ZoneServerLib::FieldObject;
using ZoneServerLib::Contracts::EFOTag;

inline bool IsPC(FieldObject& fo) { return fo.HasTag(EFOTag::PC); }
inline bool IsNpc(FieldObject& fo) { return fo.HasTag(EFOTag::Npc); }
inline bool IsFc(FieldObject& fo) { return fo.HasTag(EFOTag::FieldChar); }
inline bool IsResource(FieldObject& fo) { return fo.HasTag(EFOTag::Resource); }

// Whether HP and MP regenerate: "True" or "False" as texts.
inline bool IsRegenerateHP(const FieldObject& fc) { return fc.GetString("IsRegenerateHP") == "True"; }
inline void SetRegenerateHP(FieldObject& fc, bool on) { fc.Set("IsRegenerateHP", on ? "True" : "False"); }
inline bool IsRegenerateMP(const FieldObject& fc) { return fc.GetString("IsRegenerateMP") == "True"; }
inline void SetRegenerateMP(FieldObject& fc, bool on) { fc.Set("IsRegenerateMP", on ? "True" : "False"); }
// Several holders may stop the regeneration at a time: each adds 1, and -1 at its end. It resumes after the last one.
inline int32_t AddHolders(FieldObject& fc, const char* count, int32_t change) {
  const int32_t holders = fc.GetIntOrDefault(count) + change;
  fc.Set(count, holders);
  return holders;
}
inline void HoldBackHP(FieldObject& fc, int32_t change) { SetRegenerateHP(fc, AddHolders(fc, "HPHolders", change) <= 0); }
inline void HoldBackMP(FieldObject& fc, int32_t change) { SetRegenerateMP(fc, AddHolders(fc, "MPHolders", change) <= 0); }

// How often the player has taken the free resurrection on this map.
inline void SetRevivedCount(FieldObject& pc, int32_t count) { pc.Set("RevivedCount", count); }
inline int32_t GetRevivedCount(const FieldObject& pc) { return pc.GetInt("RevivedCount"); }

}  // namespace ScriptLib::Kv7ScriptHelper

// What developers see over the field: what each agent does and where it stands, where skills strike, the navigation mesh. All of it is off
// until somebody switches it on, which takes a player.
#pragma once

#include <cstdint>

namespace GameManager {

enum class Overlay : uint8_t {
  ChaseTargetHandle,  // what each agent does
  Stat,
  Position,
  Skill,
  BuffList,
  AggroTable,
  Distance,  // from the player to his target
  PacketInfo,
  NavMesh,
  AutoStatus,  // where automatic play goes
};
bool IsDebugOn(Overlay overlay);
void SwitchDebug(Overlay overlay, bool active);

#define SWITCH(Name) \
  inline void OnDebug##Name##On(bool active) { SwitchDebug(Overlay::Name, active); }
SWITCH(ChaseTargetHandle)
SWITCH(Stat)
SWITCH(Position)
SWITCH(Skill)
SWITCH(BuffList)
SWITCH(AggroTable)
SWITCH(Distance)
SWITCH(PacketInfo)
SWITCH(NavMesh)
SWITCH(AutoStatus)
#undef SWITCH

// What else developers switch: every episode of revelations is open; the tower's floors can be chosen by their numbers.
inline bool DebugModeRevelationCheat = false, DebugModeInfiniteTowerScrollCheat = false;

// By the field's scene: an agent has come, it goes, all are gone.
void AddDebugOverlays(int32_t handle);
void RemoveDebugOverlays(int32_t handle);
void ClearDebugOverlays();

}  // namespace GameManager

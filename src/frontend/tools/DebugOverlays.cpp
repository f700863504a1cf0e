/*
 * Keeps the debug objects that hang on agents or on the scene in step with ten switches.
 * SwitchDebug turns a kind on or off and fills or empties its map; afterwards the field's scene
 * reports agents through AddDebugOverlays and RemoveDebugOverlays. The table kKinds says how each
 * kind behaves, and states, indexed by the same number, holds whether it is on and what it shows.
 * A kind that is off shows nothing, because switching it off destroys its objects.
 */
#include "frontend/tools/DebugOverlays.h"

#include <iterator>

#include "client/Chat/ChatOperations.h"
#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "engine/Log.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/tools/Overlays.h"

namespace GameManager {
namespace {

enum class For : uint8_t { Agents, AgentsOfClientToo, Player, Scene };
// The row's index is the Overlay's value, so a new Overlay needs its row at the same place; states
// grows with the table.
struct Kind {
  const char* Name;
  engine::GameObject& (*Make)(int32_t handle);
  For Whom = For::Agents;
  bool FollowsAgents = false;  // new ones get it, too, and it goes with the zone
};
// In the order of the overlays.
const Kind kKinds[] = {{"OnDebugChaseTargetHandleOn", Overlays::State, For::AgentsOfClientToo, true},
                       {"OnDebugStatOn", Overlays::Stat, For::Agents, true},
                       {"OnDebugPosOn", Overlays::Position, For::Agents, true},
                       {"OnDebugSkillOn", Overlays::Skill, For::Agents, true},
                       {"OnDebugBuffListOn", Overlays::BuffList},
                       {"OnDebugAggroTableOn", Overlays::AggroTable},
                       {"OnDebugDistanceOn", Overlays::Distance, For::Player},
                       {"OnDebugPacketInfoOn", Overlays::PacketInfo, For::Player},
                       {"OnDebugNavMeshOn", Overlays::NavMesh, For::Scene},
                       {"OnDebugAutoStatusOn", Overlays::AutoStatus, For::Scene}};

struct {
  bool IsOn = false;
  OrderedMap<int32_t, engine::Live<engine::GameObject>> Shown;  // by the agent's handle; that of the scene has 0
} states[std::size(kKinds)];
bool isAnyOn = false;  // or shown: agents come and go all the time

void Add(size_t kind, int32_t handle) {
  auto& shown = states[kind].Shown;
  // An entry counts even if its object has died meanwhile, so a handle gets a second object only
  // after Remove or Clear.
  if (!shown.Find(handle)) shown[handle] = &kKinds[kind].Make(handle);
}
void Remove(size_t kind, int32_t handle) {
  if (const auto* found = states[kind].Shown.Find(handle); found && *found) (*found)->Destroy();
  states[kind].Shown.Remove(handle);
}
void Clear(size_t kind) {
  // The map is emptied before the first Destroy, so nothing that runs from there meets the entry
  // of an object already destroyed.
  for (const auto& [handle, object] : std::exchange(states[kind].Shown, {}))
    if (object) object->Destroy();
}

void AddAll(size_t kind) {
  const For whom = kKinds[kind].Whom;
  if (whom == For::Scene) return Add(kind, 0);
  if (whom == For::Player) {
    if (FieldObjectGenerator::GetAgent(client().Player->Handle)) Add(kind, client().Player->Handle);
    return;
  }
  for (const auto& [handle, agent] : FieldObjectGenerator::Agents())
    if (agent) Add(kind, handle);
  if (whom != For::AgentsOfClientToo) return;
  for (const auto& [handle, agent] : FieldObjectGenerator::FollowerAgents())
    if (agent) Add(kind, handle);
}

}  // namespace

bool IsDebugOn(Overlay overlay) { return states[static_cast<size_t>(overlay)].IsOn; }

void SwitchDebug(Overlay overlay, bool active) {
  const auto kind = static_cast<size_t>(overlay);
  engine::Log::Message(kKinds[kind].Name);
  // Without a player nothing can be switched off either; only the name is logged.
  if (!client().Player) return;
  states[kind].IsOn = active;
  isAnyOn |= active;
  if (overlay == Overlay::Position) ReqZoneChat(client(), 0, active ? "@@_debug true" : "@@_debug false");
  if (overlay == Overlay::Skill) client().SkillManager->SkillInven.CheatSkillAreaActivate = active;
  if (!active || kKinds[kind].Whom == For::Scene) Clear(kind);  // that of the scene is made anew
  if (active) AddAll(kind);
}

void AddDebugOverlays(int32_t handle) {
  if (!isAnyOn) return;
  // An agent that GetAgent doesn't find counts as the client's own: with State and Stat both on,
  // it gets State alone. So an ordinary agent must be known there before this is called.
  const bool isClients = !FieldObjectGenerator::GetAgent(handle);
  for (size_t kind = 0; kind < std::size(kKinds); ++kind)
    if (states[kind].IsOn && kKinds[kind].FollowsAgents && (!isClients || kKinds[kind].Whom == For::AgentsOfClientToo)) Add(kind, handle);
}
// Kinds that new agents don't get, such as the buff list, are removed here too. Distance keeps its
// object until it is switched off.
void RemoveDebugOverlays(int32_t handle) {
  if (!isAnyOn) return;
  for (size_t kind = 0; kind < std::size(kKinds); ++kind)
    if (states[kind].IsOn && kKinds[kind].Whom != For::Scene && static_cast<Overlay>(kind) != Overlay::Distance) Remove(kind, handle);
}
// IsOn stays as it is, so agents that come later get these overlays again.
void ClearDebugOverlays() {
  for (size_t kind = 0; kind < std::size(kKinds); ++kind)
    if (kKinds[kind].FollowsAgents) Clear(kind);
}

}  // namespace GameManager

/*
 * Turns reports of objects that come and go into agents. The functions at the end only queue
 * handles; FieldObjects::Update takes a few each frame and makes or destroys the agents. Their
 * actors take longer, so they wait in a queue for each kind, and a Build routine works through
 * each queue one actor at a time. Queues and maps lie at file scope and are shared by all of this.
 * A new quality setting clears actors and sends them through the same queues again.
 */
#include "frontend/field/FieldObjectGenerator.h"

#include <algorithm>
#include <deque>

#include "base/Text.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Casts.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "engine/Wait.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/field/Agent.h"
#include "frontend/field/TestCamera.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/Display.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/tools/DebugOverlays.h"

using namespace engine;

namespace {

// Holds only the handle: the object is looked up when its turn comes and may have left by then.
struct Change {
  int32_t handle;
  bool isNew;
};
// Field objects and followers wait separately, each in the order of the reports, so a removal
// can't overtake the adding before it.
std::deque<Change> changes, clientChanges;
OrderedMap<int32_t, Live<Agent>> agents;
OrderedMap<int32_t, Live<FollowerAgent>> clientAgents;
// Entries aren't taken out here when an agent goes; its Live reference then reads as null.
OrderedMap<int32_t, Live<Agent>> specialObjects;  // by class id

// Actors that are still to be built, one of each kind at a time.
struct Builds {
  std::deque<int32_t> waiting;  // handles
  RoutineHandle running;
};
// None gives the size, so it has to stay the last value and must not be used as an index.
Builds builds[static_cast<size_t>(AgentBase::Turn::None)];

// Null both for an unknown handle and for an agent that has been destroyed.
template <class T>
Ptr<T> Find(const OrderedMap<int32_t, Live<T>>& all, int32_t handle) {
  const auto* agent = all.Find(handle);
  return agent ? agent->get() : nullptr;
}
// These kinds are looked up among the followers' agents, the others among those of field objects.
bool IsClients(AgentBase::Turn turn) { return turn == AgentBase::Turn::Vidaru || turn == AgentBase::Turn::Companion; }

void Enqueue(AgentBase& agent) {
  // Of kupoles that the player doesn't want to see something is shown all the same.
  if (agent.waits == AgentBase::Turn::None || !agent.actor) return;
  if (agent.actor->IsShowActor() || agent.waits == AgentBase::Turn::Vidaru)
    builds[static_cast<size_t>(agent.waits)].waiting.push_back(agent.Handle());
}

// Counted anew each time, so the number can't drift from the map.
void CountOthers() {
  int32_t others = 0;
  for (const auto& [handle, agent] : agents) others += agent && agent->Info->IsPlayer() && !agent->Info->IsMyPlayer();
  GameManager::OtherUsersCount(others);
}

// What the player touches, as high and wide as its row says.
void MakeTouchable(Agent& agent) {
  const ClientLib::FieldObject& fo = *agent.Info;
  // Only a column that says no prevents touching; a row without it can be touched.
  if (fo.ContainsKey("UseClick") && !fo.GetBoolOrDefault("UseClick")) return;
  // The collider is scaled with its object, so the sizes are divided by that scale: a Height of 3
  // at scale 1.5 gives 2.
  const float scale = agent.Object().LocalScale.x > 0 ? agent.Object().LocalScale.x : 1;
  auto& body = agent.Object().AddComponent<CapsuleCollider>();
  if (fo.ContainsKey("Height"))
    body.Height = static_cast<float>(fo.GetOrDefault("Height")) / scale;
  else
    Log::Message(Format("[{0}] {1} 액터에 Height 값이 없습니다. Its row has no Height.", fo.IdSpace(), fo.ClassName()));
  // Raised by half its height, so that it stands on the agent's feet.
  body.Center = {0, body.Height / 2, 0};
  body.Radius = static_cast<float>(fo.GetOrDefault("Radius")) / scale;
}

void RemoveAgent(int32_t handle) {
  Hud::OnAgentRemoved(handle);
  GameManager::RemoveDebugOverlays(handle);
  const Live<Agent> agent = Find(agents, handle);
  // The entry goes first, so that CountOthers below no longer counts this agent.
  agents.Remove(handle);
  if (!agent) return;
  const ClientLib::FieldObject& fo = *agent->Info;
  if (agent->actor && agent->actor->IsShowEffect() && (fo.IsPlayer() || fo.Faction() == "Fellow"))
    EffectSystem::Create("eff_spawn", {.Position = agent->Position()});
  agent->Object().Destroy();
  if (fo.IsPlayer()) CountOthers();
}

void AddAgent(GameObject& parent, int32_t handle) {
  const auto* found = client().GetFieldObjectList().Find(handle);
  if (!found) return;  // it has left again
  const Ref<ClientLib::FieldObject> fo = *found;
  if (const auto known = Find(agents, handle)) {
    // The same object reported again is only put on the ground.
    if (known->Info == fo) return known->PutOnGround();
    RemoveAgent(handle);  // another object has got its handle
  }
  GameObject& object = GameObject::Create(Format("[{0}] [{1}] {2}", handle, fo->IdSpace(), fo->Name), &parent);
  Agent& agent = object.AddComponent<Agent>(fo);
  // Entered before it is built, so that lookups by handle already find it meanwhile.
  agents[handle] = &agent;
  agent.BuildAgent();
  // Comes after BuildAgent, as an agent without an actor isn't queued.
  Enqueue(agent);
  if (fo->IsPlayer()) CountOthers();

  const Str idspace = fo->IdSpace(), category = fo->Category();
  if (idspace == "StaticNpc" && (Contains(category, "DistrictObj") || category == "Warp_statue")) specialObjects[fo->ClassId()] = &agent;
  if (idspace == "Item") {
    // From grade 3 on an item has this sound instead of its own.
    const Str sound = fo->GetIntOrDefault("Grade") >= 3 ? Str("reinforce_success") : fo->GetStringOrDefault("DropSound");
    if (!sound.empty()) SOUND::PlayPelbrinSound(sound);
  }
  if (fo->IsMyPlayer()) {
    if (TestCamera::inst) TestCamera::inst->SetTarget(agent);
  } else {
    MakeTouchable(agent);
  }
  Hud::OnAgentAdded(agent);
  GameManager::AddDebugOverlays(handle);
  // The target may have been chosen before its agent existed, so the HUD is told now.
  if (handle == client().Targets->MainHandle()) Hud::SwapChaseTargetOfPlayer(handle);
  fo->LateInit();
}

void AddFollowerAgent(GameObject& parent, int32_t handle) {
  const auto* found = client().Followers().Find(handle);
  // Unlike a field object, a follower that is already shown is left as it is.
  if (!found || Find(clientAgents, handle)) return;
  const Ref<ClientLib::Follower> fo = *found;
  FollowerAgent& agent = GameObject::Create(fo->Name(), &parent).AddComponent<FollowerAgent>(fo);
  clientAgents[handle] = &agent;
  agent.BuildAgent();
  Enqueue(agent);
  Hud::OnAgentAdded(agent);
  GameManager::AddDebugOverlays(handle);
}
void RemoveFollowerAgent(int32_t handle) {
  Hud::OnAgentRemoved(handle);
  GameManager::RemoveDebugOverlays(handle);
  const Live<FollowerAgent> agent = Find(clientAgents, handle);
  clientAgents.Remove(handle);
  if (!agent) return;
  if (agent->actor && agent->actor->IsShowEffect()) EffectSystem::Create("eff_spawn", {.Position = agent->Position()});
  agent->Object().Destroy();
}

}  // namespace

// Below it stand all agents.
struct FieldObjects final : Component {
  int32_t maxChangeCountInFrame = 1;  // making an agent takes a while
  FIELDS(maxChangeCountInFrame)

  static inline Live<FieldObjects> inst;
  RoutineHandle unloading;

 private:
  void Awake() override {
    // The first one stays in charge, and Update does nothing in any other.
    if (inst) return Log::Error("ActorGenerator는 여러개 존재할 수 없음. The scene has a second one.");
    inst = this;
  }

  void Update() override {
    if (inst.get() != this) return;
    // Limited to what is waiting now, so changes queued by these calls wait for the next frame.
    // The queue is still checked each time, since a call may empty it.
    size_t count = std::min(changes.size(), static_cast<size_t>(maxChangeCountInFrame));
    for (; count > 0 && !changes.empty(); --count) {
      const Change change = changes.front();
      changes.pop_front();
      change.isNew ? AddAgent(Object(), change.handle) : RemoveAgent(change.handle);
    }
    // Each kind has its own routine, started again when something waits and the last one has
    // finished.
    for (Builds& each : builds)
      if (!each.waiting.empty() && !each.running.IsRunning())
        each.running = StartRoutine(Build(this, static_cast<AgentBase::Turn>(&each - builds)));
    if (clientChanges.empty()) return;
    const Change change = clientChanges.front();
    clientChanges.pop_front();
    change.isNew ? AddFollowerAgent(Object(), change.handle) : RemoveFollowerAgent(change.handle);
  }

  // The next one begins in the frame after the last was there.
  static Routine<Wait> Build(Live<FieldObjects> self, AgentBase::Turn turn) {
    auto frame = Wait::Frame();
    auto& waiting = builds[static_cast<size_t>(turn)].waiting;
    while (!waiting.empty()) {
      // No build begins while UnloadUnusedAssets is running.
      if (self->unloading.IsRunning()) {
        co_yield frame;
        continue;
      }
      const int32_t handle = waiting.front();
      waiting.pop_front();
      // The agent can be destroyed while this routine waits, which a Live reference shows.
      Live<AgentBase> agent;
      if (IsClients(turn))
        agent = Ptr<AgentBase>(Find(clientAgents, handle).get());
      else
        agent = Ptr<AgentBase>(Find(agents, handle).get());
      if (!agent || agent->isRemoving || !agent->actor) continue;
      // Asked again, because the player's choice may have changed since the agent was queued.
      if (agent->actor->IsShowActor()) {
        agent->BuildActor();
        while (agent && agent->actor && agent->actor->IsActive() && agent->actor->IsInLoadingOperation()) co_yield frame;
      } else if (turn == AgentBase::Turn::Vidaru) {
        // The simple figure is tried each frame until it's there, for about five seconds at most.
        for (float waited = 0; agent && waited < 5 && !agent->BuildSimple(); waited += Time::deltaTime()) co_yield frame;
      } else {
        // Goes on without waiting a frame, as nothing was built.
        continue;
      }
      co_yield frame;
    }
  }
};
LAYOUT_CLASS(FieldObjects);

namespace {

Routine<Wait> UnloadUnusedAssets() {
  auto frame = Wait::Frame();
  // Lets a frame pass after ApplyActorQuality has cleared the actors before looking for what is
  // unused.
  co_yield frame;
  ActorResourceManager::RemoveUnusedAssets();
  const Promise<> freed = Scenes::FreeUnused();
  auto untilFreed = Wait::While([freed] { return freed.IsPending(); });
  co_yield untilFreed;
}

// With what the player has chosen by now. Whether that is new.
bool Rebuild(AgentBase& agent, Actor::QualityMode quality) {
  if (agent.actorQuality == quality) return false;
  agent.actorQuality = quality;
  agent.ClearActor();
  // The agent may still be waiting from before; without this it would be queued twice.
  std::erase(builds[static_cast<size_t>(agent.waits)].waiting, agent.Handle());
  Enqueue(agent);
  return true;
}

}  // namespace

namespace FieldObjectGenerator {

void FieldObjectInfoAdd(int32_t handle) { changes.push_back({handle, true}); }
void FieldObjectInfoRemove(int32_t handle, bool force) {
  if (const auto agent = GetAgent(handle)) {
    // Unless forced, an agent that is showing its death stays for now.
    if (!force && agent->isPlayDeadEffect) return;  // it asks for this itself once it has lain there for long enough
    // Set at once, so that Build skips the agent although its removal is still queued.
    agent->isRemoving = true;
  }
  changes.push_back({handle, false});
}
void AddFollower(int32_t handle) { clientChanges.push_back({handle, true}); }
void RemoveFollower(int32_t handle) { clientChanges.push_back({handle, false}); }
// Followers' changes aren't counted.
int32_t GetQueueCount() { return static_cast<int32_t>(changes.size()); }

void DestroyAllFieldObject() {
  changes.clear(), clientChanges.clear();
  // Running builds find their queue empty and end by themselves.
  for (Builds& each : builds) each.waiting.clear();
  // The map is emptied before the loop, so calls made from within it find no agents and can't
  // disturb it.
  for (const auto& [handle, agent] : std::exchange(agents, {})) {
    Hud::OnAgentRemoved(handle);
    if (agent) agent->Object().Destroy();
  }
  for (const auto& [handle, agent] : std::exchange(clientAgents, {})) {
    Hud::OnAgentRemoved(handle);
    if (agent) agent->Object().Destroy();
  }
  GameManager::ClearDebugOverlays();
  GameManager::OtherUsersCount(0);
}

Ptr<Agent> GetAgent(int32_t handle) { return Find(agents, handle); }
Ptr<FollowerAgent> GetFollowerAgent(int32_t handle) { return Find(clientAgents, handle); }
Ptr<Agent> GetSpecialObject(int32_t classId) { return Find(specialObjects, classId); }
Ptr<Agent> GetPlayerAgent() { return GetAgent(client().PlayerHandle); }
const OrderedMap<int32_t, Live<Agent>>& Agents() { return agents; }
const OrderedMap<int32_t, Live<FollowerAgent>>& FollowerAgents() { return clientAgents; }

void ApplyActorQuality() {
  using Turn = AgentBase::Turn;
  const auto players = GameManager::QualityOthersPC(), partners = GameManager::QualityOthersPartner();
  bool hasChanged = false;
  // Only agents that wait as Player or Fellow follow these settings; of the followers below, the
  // player's own are left out.
  for (const auto& [handle, agent] : agents)
    if (agent && (agent->waits == Turn::Player || agent->waits == Turn::Fellow))
      hasChanged |= Rebuild(*agent, agent->waits == Turn::Player ? players : partners);
  for (const auto& [handle, agent] : clientAgents)
    if (agent && !agent->Info->IsMine()) hasChanged |= Rebuild(*agent, partners);
  // Assets are freed only if some actor was cleared. An unloading still under way is stopped and
  // begun again, so it covers these actors too.
  if (!hasChanged || !FieldObjects::inst) return;
  FieldObjects::inst->unloading.Stop();
  FieldObjects::inst->unloading = FieldObjects::inst->StartRoutine(UnloadUnusedAssets());
}

}  // namespace FieldObjectGenerator

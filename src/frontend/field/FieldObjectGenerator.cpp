#include "frontend/field/FieldObjectGenerator.h"

#include "frontend/field/Agent.h"

namespace FieldObjectGenerator {

namespace {
OrderedMap<int32_t, engine::Live<Agent>> agents;
OrderedMap<int32_t, engine::Live<Agent_Client>> clientAgents;
}  // namespace

void FieldObjectInfoAdd(int32_t) {}
void FieldObjectInfoRemove(int32_t, bool) {}
void FieldObjectInfoAdd_ClientObject(int32_t) {}
void FieldObjectInfoRemove_ClientObject(int32_t) {}
int32_t GetQueueCount() { return 0; }
void DestroyAllFieldObject() {}

Ptr<Agent> GetAgent(int32_t handle) {
  const auto* agent = agents.Find(handle);
  return agent ? agent->get() : nullptr;
}
Ptr<Agent_Client> GetAgent_Client(int32_t handle) {
  const auto* agent = clientAgents.Find(handle);
  return agent ? agent->get() : nullptr;
}
Ptr<Agent> GetSpecialObject(int32_t) { return nullptr; }
Ptr<Agent> GetPlayerAgent() { return nullptr; }
const OrderedMap<int32_t, engine::Live<Agent>>& Agents() { return agents; }
const OrderedMap<int32_t, engine::Live<Agent_Client>>& Agents_Client() { return clientAgents; }
void ApplyActorQuality() {}

}  // namespace FieldObjectGenerator

// Gives each object that the client's model shows an agent, and takes it away again: one change in a frame, in the order of the calls.
#pragma once

#include "base/OrderedMap.h"
#include "base/Ptr.h"
#include "engine/Scene.h"

class Agent;
class FollowerAgent;

namespace FieldObjectGenerator {

void FieldObjectInfoAdd(int32_t handle);
// At once and without waiting for its death's end, if it's forced.
void FieldObjectInfoRemove(int32_t handle, bool force = false);
void AddFollower(int32_t handle);
void RemoveFollower(int32_t handle);
int32_t GetQueueCount();
void DestroyAllFieldObject();

// Null if there is none.
Ptr<Agent> GetAgent(int32_t handle);
Ptr<FollowerAgent> GetFollowerAgent(int32_t handle);
Ptr<Agent> GetSpecialObject(int32_t classId);  // a place or statue that is discovered
Ptr<Agent> GetPlayerAgent();
// By handle.
const OrderedMap<int32_t, engine::Live<Agent>>& Agents();
const OrderedMap<int32_t, engine::Live<FollowerAgent>>& FollowerAgents();

// The player has chosen other qualities for other people's figures.
void ApplyActorQuality();

}  // namespace FieldObjectGenerator

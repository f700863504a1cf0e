// The overlays of DebugOverlays.h, each on an object of its own: that of an agent by its handle, of the scene for whatever handle.
#pragma once

#include <cstdint>

namespace engine {
class GameObject;
}

namespace Overlays {

using engine::GameObject;

// Texts (AgentPanels.cpp, PacketInfo.cpp).
GameObject& State(int32_t handle);
GameObject& Stat(int32_t handle);
GameObject& BuffList(int32_t handle);
GameObject& AggroTable(int32_t handle);
GameObject& Distance(int32_t handle);
GameObject& PacketInfo(int32_t handle);

// In the scene.
GameObject& Position(int32_t handle);    // PositionMarks.cpp
GameObject& Skill(int32_t handle);       // SkillMarks.cpp
GameObject& NavMesh(int32_t handle);     // NavMeshMarks.cpp
GameObject& AutoStatus(int32_t handle);  // AutoMarks.cpp

}  // namespace Overlays

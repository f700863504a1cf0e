// Whom the player fights, touches and chases, and who is near. Handles are 0, and objects null, for nobody.
#pragma once

#include <vector>

#include "client/Session/Client.h"

namespace ClientLib {

// Tells the zone and the screens.
inline void ChangeCurrentMainTarget(Client& client, int32_t handle) {}
inline void ChangeCurrentMainTarget(Client& client, Ptr<FieldObject> target) {}
inline Ptr<FieldObject> CurrentMainTarget(const Client& client) { return {}; }
inline Ptr<FieldObject> TouchedFo(const Client& client) { return {}; }
inline void TouchedFoHandle(Client& client, int32_t handle) { client.TouchedFoHandle = handle; }
inline Ptr<FieldObject> SkillChaseTarget(const Client& client) { return {}; }
inline void SkillChaseTarget(Client& client, Ptr<FieldObject> target) {}
inline void ClearTargets(Client& client) {}
// Whether the tap was meant for an object.
inline bool ClickOnTarget(Client& client, Ptr<FieldObject> target) { return {}; }
inline void RecordTargetContext(Client& client, int32_t attackerHandle, int32_t mainTargetHandle, int32_t damage, double timestamp) {}

// The nearest of a kind.
inline Ptr<FieldObject> MostThreatenTarget(const Client& client) { return {}; }
inline Ptr<FieldObject> NearestHostileFo(const Client& client) { return {}; }
inline Ptr<FieldObject> NearestCommonEliteHostileNpc(const Client& client) { return {}; }
inline Ptr<FieldObject> NearestCommonEliteHostileTarget(const Client& client) { return {}; }
inline Ptr<FieldObject> NearestFieldItem(const Client& client) { return {}; }
inline Ptr<FieldObject> EscortNpc(const Client& client) { return {}; }
inline double EscortRange(const Client& client) { return {}; }
inline Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className) { return {}; }
inline Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className, float searchRange) { return {}; }
inline Ptr<FieldObject> GetNearestAliveTarget(const Client& client, std::string_view className) { return {}; }
inline Ptr<FieldObject> GetNearestAliveTarget(const Client& client, const std::vector<Str>& classNames) { return {}; }
inline Ptr<FieldObject> GetNearTargetWithDialogExtend(const Client& client, std::string_view dialogExtend) { return {}; }
inline Ptr<FieldObject> GetNearestNotHostileFieldObj(const Client& client, int32_t exceptHandle, Util::Vec2 center, const Str& faction,
                                                     double range) {
  return {};
}
inline Ptr<FieldObject> GetTargetByAutoTargeting(const Client& client) { return {}; }

// In each frame.
inline void PlayModeAutoTargeting(Client& client) {}
inline void AutoModeTargetReset(Client& client) {}

}  // namespace ClientLib

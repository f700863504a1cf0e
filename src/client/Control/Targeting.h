// Whom the player fights, touches and chases, and who is near. Handles are 0, and objects null, for nobody.
#pragma once

#include <vector>

#include "client/Session/Client.h"

namespace ClientLib {

// Tells the zone and the screens.
inline void ChangeCurrentMainTarget(Client& client, int32_t handle) {}
void ChangeCurrentMainTarget(Client& client, Ptr<FieldObject> target);
Ptr<FieldObject> CurrentMainTarget(const Client& client);
Ptr<FieldObject> TouchedFo(const Client& client);
inline void TouchedFoHandle(Client& client, int32_t handle) { client.TouchedFoHandle = handle; }
Ptr<FieldObject> SkillChaseTarget(const Client& client);
inline void SkillChaseTarget(Client& client, Ptr<FieldObject> target) {}
inline void ClearTargets(Client& client) {}
// Whether the tap was meant for an object.
bool ClickOnTarget(Client& client, Ptr<FieldObject> target);
inline void RecordTargetContext(Client& client, int32_t attackerHandle, int32_t mainTargetHandle, int32_t damage, double timestamp) {}

// The nearest of a kind.
Ptr<FieldObject> MostThreatenTarget(const Client& client);
Ptr<FieldObject> NearestHostileFo(const Client& client);
Ptr<FieldObject> NearestCommonEliteHostileNpc(const Client& client);
Ptr<FieldObject> NearestCommonEliteHostileTarget(const Client& client);
Ptr<FieldObject> NearestFieldItem(const Client& client);
Ptr<FieldObject> EscortNpc(const Client& client);
double EscortRange(const Client& client);
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className);
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className, float searchRange);
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, std::string_view className);
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, const std::vector<Str>& classNames);
Ptr<FieldObject> GetNearTargetWithDialogExtend(const Client& client, std::string_view dialogExtend);
Ptr<FieldObject> GetNearestNotHostileFieldObj(const Client& client, int32_t exceptHandle, Util::Vec2 center, const Str& faction,
                                              double range);
Ptr<FieldObject> GetTargetByAutoTargeting(const Client& client);

// In each frame.
inline void PlayModeAutoTargeting(Client& client) {}
inline void AutoModeTargetReset(Client& client) {}

}  // namespace ClientLib

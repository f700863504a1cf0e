// Whom the player fights, touches and chases, and who is near. Handles are 0, and objects null, for nobody.
#pragma once

#include <vector>

#include "client/Session/Client.h"

namespace ClientLib {

// Tells the zone and the screens. What isn't there or can't be a target counts as nobody.
void ChangeCurrentMainTarget(Client& client, int32_t handle);
void ChangeCurrentMainTarget(Client& client, Ptr<FieldObject> target);
Ptr<FieldObject> CurrentMainTarget(const Client& client);
Ptr<FieldObject> TouchedFo(const Client& client);
Ptr<FieldObject> SkillChaseTarget(const Client& client);
void ClearTargets(Client& client);
// Whether the tap was meant for an object.
bool ClickOnTarget(Client& client, Ptr<FieldObject> target);
void RecordTargetContext(Client& client, int32_t attackerHandle, int32_t mainTargetHandle, int32_t damage, double timestamp);

// Who hit the player last, else whom the player hit last.
Ptr<FieldObject> MostThreatenTarget(const Client& client);

// The nearest of a kind on foot, never the player. Unless it is given, the range is that of automatic combat.

Ptr<FieldObject> GetNearestTargetInList(const Client& client, const std::vector<Ptr<FieldObject>>& targets);
Ptr<FieldObject> NearestHostileFo(const Client& client);
// Outside dungeons no boss.
Ptr<FieldObject> NearestCommonEliteHostileNpc(const Client& client);
Ptr<FieldObject> NearestCommonEliteHostileTarget(const Client& client);
Ptr<FieldObject> NearestFieldItem(const Client& client);
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className);
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className, float searchRange);
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, std::string_view className);
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, const std::vector<Str>& classNames);
Ptr<FieldObject> GetNearTargetWithDialogExtend(const Client& client, std::string_view dialogExtend);
// The nearest in a straight line.
Ptr<FieldObject> GetNearestNotHostileFieldObj(const Client& client, int32_t exceptHandle, Util::Vec2 center, const Str& faction,
                                              double range);

// Whom a quest has the player escort, and how near; -1 if it has nobody. Only while automatic play follows a quest.
Ptr<FieldObject> EscortNpc(const Client& client);
double EscortRange(const Client& client);

// Whom to fight without being told: best of all somebody near and ahead. Nobody while the current target is to be kept.
Ptr<FieldObject> GetTargetByAutoTargeting(const Client& client);

// In each frame.
void PlayModeAutoTargeting(Client& client);
// The target of automatic play is dropped when it has ended and the player rests.
void AutoModeTargetReset(Client& client);

}  // namespace ClientLib

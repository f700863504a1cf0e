// Walking to a place.
#pragma once

#include "client/Session/Client.h"
#include "foundation/Util/Range.h"

namespace ClientLib {

// The place that the player walks to.
std::optional<Client::DestRequest> DestToRequest(Client& client);
inline void DestToRequest(Client& client, const std::optional<Client::DestRequest>& value) { client.m_destToRequest = value; }
std::optional<PathFinder::NavigationPoint> DestPos(const Client& client);
void FindPaths(Client& client);
bool ArrivedDest(const Client& client, Util::Vec2 point, double range);
// A tap on the ground. Whether it chose an object instead.
bool OnDestTouch(Client& client, const PathFinder::NavigationPoint& dest, bool justMove, bool clearMainTargetBeforeMove,
                 bool useRoundabout);
// Where to stand to deal with an object, and whether the player stands there.
std::optional<PathFinder::NavigationPoint> CalcArrivePos(Client& client, FieldObject& target);
bool Arrived(Client& client, FieldObject& target);
// Where to stand to use a skill on the target.
std::optional<PathFinder::NavigationPoint> CalcProperPos(Client& client, Util::Vec2 playerPos, Util::Vec2 targetPos, double targetRadius,
                                                         const SkillInstance& skill, Util::Vec2 centerPos, double range);
bool NeedToMove(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange);
bool NeedToAttack(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange);
double CollectArriveRange(double maxTargetRange);

}  // namespace ClientLib

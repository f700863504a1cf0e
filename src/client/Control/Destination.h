// Walking to a place.
#pragma once

#include "client/Session/Client.h"
#include "foundation/Util/Range.h"

namespace ClientLib {

// The place that the player walks to.
inline std::optional<Client::DestRequest> DestToRequest(Client& client) { return {}; }
inline void DestToRequest(Client& client, const std::optional<Client::DestRequest>& value) { client.m_destToRequest = value; }
inline std::optional<PathFinder::NavigationPoint> DestPos(const Client& client) { return {}; }
inline void FindPaths(Client& client) {}
inline bool ArrivedDest(const Client& client, Util::Vec2 point, double range) { return {}; }
// A tap on the ground. Whether it chose an object instead.
inline bool OnDestTouch(Client& client, const PathFinder::NavigationPoint& dest, bool justMove, bool clearMainTargetBeforeMove,
                        bool useRoundabout) {
  return {};
}
// Where to stand to deal with an object, and whether the player stands there.
inline std::optional<PathFinder::NavigationPoint> CalcArrivePos(Client& client, FieldObject& target) { return {}; }
inline bool Arrived(Client& client, FieldObject& target) { return {}; }
// Where to stand to use a skill on the target.
inline std::optional<PathFinder::NavigationPoint> CalcProperPos(Client& client, Util::Vec2 playerPos, Util::Vec2 targetPos,
                                                                double targetRadius, const SkillInstance& skill, Util::Vec2 centerPos,
                                                                double range) {
  return {};
}
inline bool NeedToMove(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange) { return {}; }
inline bool NeedToAttack(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange) { return {}; }
inline double CollectArriveRange(double maxTargetRange) { return {}; }

}  // namespace ClientLib

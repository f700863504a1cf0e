// Walking to a place, and where to stand to deal with an object.
#pragma once

#include "client/Session/Client.h"
#include "foundation/Util/Range.h"

namespace ClientLib {

using PathFinder::NavigationPoint;

// The place that the player walks to, with the way there.
void DestToRequest(Client& client, const std::optional<Client::DestRequest>& value);
std::optional<NavigationPoint> DestPos(const Client& client);
// Whether the place is that near to the point.
bool ArrivedDest(const Client& client, Util::Vec2 point, double range);
// A tap on the ground. Whether it chose an object instead, which it never does with `justMove`.
bool OnDestTouch(Client& client, const NavigationPoint& dest, bool justMove, bool clearMainTargetBeforeMove, bool useRoundabout);

// Where to stand to touch an object, and whether the player stands there.
std::optional<NavigationPoint> CalcArrivePos(Client& client, FieldObject& target);
bool Arrived(Client& client, FieldObject& target);
// A place within reach of the object that doesn't lie behind the player.
std::optional<NavigationPoint> PlaceAround(Client& client, const FieldObject& target, double reach);
// Where to stand to use a skill on the target: within `range` of the centre, unless a quest leads the player. None if the
// player stands right, or if there is no such place.
std::optional<NavigationPoint> CalcProperPos(Client& client, Util::Vec2 playerPos, Util::Vec2 targetPos, double targetRadius,
                                             const SkillInstance& skill, Util::Vec2 centerPos, double range);
// The skill's range counts from the target's rim. To attack, the player may stand a little farther off.
bool NeedToMove(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange);
bool NeedToAttack(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange);
// How near one must be to gather with a skill of that range.
double CollectArriveRange(double maxTargetRange);

}  // namespace ClientLib

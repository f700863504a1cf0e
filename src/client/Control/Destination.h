// Walking to a place, and where to stand to deal with an object.
#pragma once

#include "client/Session/Client.h"
#include "foundation/Util/Range.h"
#include "navigation/PathFinder/NavigationPoint.h"

namespace ClientLib {

using PathFinder::NavigationPoint;

// A tap on the ground. Whether it chose an object instead, which it never does with `justMove`.
bool OnDestTouch(Client& client, const NavigationPoint& dest, bool justMove, bool clearMainTargetBeforeMove, bool useRoundabout);

// Where to stand to touch an object, and whether the player stands there.
std::optional<NavigationPoint> CalcArrivePos(Client& client, FieldObject& target);
bool Arrived(Client& client, FieldObject& target);
// A place within reach of the object that doesn't lie behind the player.
std::optional<NavigationPoint> PlaceAround(Client& client, const FieldObject& target, double reach);
// Where to stand to use a skill on the target: in the area of the main target, unless a quest leads the player. None if the
// player stands right, or if there is no such place.
std::optional<NavigationPoint> CalcProperPos(Client& client, Util::Vec2 playerPos, Util::Vec2 targetPos, double targetRadius,
                                             const SkillInstance& skill);
// The skill's range counts from the target's rim. To attack, the player may stand a little farther off.
bool NeedToMove(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange);
bool NeedToAttack(Util::Vec2 pcPos, Util::Vec2 targetPos, double targetRadius, Util::Range<double> skillRange);
// How near one must be to gather with a skill of that range.
double CollectArriveRange(double maxTargetRange);

}  // namespace ClientLib
